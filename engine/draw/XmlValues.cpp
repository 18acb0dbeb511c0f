/*
 * Turns XML attributes into numbers, pairs, colours and blend modes. The number readers rest on
 * takeNumber(), which sets its result only on success; realOf() can therefore pass the fallback
 * itself as the target and return it either way.
 */
#include "engine/draw/XmlValues.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstring>

namespace engine {

bool takeNumber(const char*& text, const char* end, float& number) {
    // from_chars takes neither leading spaces nor a plus sign. Skipping commas lets "3,4" read
    // like "3 4". The cast is needed because isspace is undefined for negative characters.
    while (text != end && (std::isspace(static_cast<unsigned char>(*text)) || *text == ',' || *text == '+'))
        ++text;
    float value = 0;
    const auto [rest, error] = std::from_chars(text, end, value);
    if (error != std::errc() || !std::isfinite(value)) return false;
    text = rest;
    number = value;
    return true;
}

float realOf(pugi::xml_attribute attribute, float otherwise) {
    const char* text = attribute.value();
    takeNumber(text, text + std::strlen(text), otherwise);
    return otherwise;
}

int integerOf(pugi::xml_attribute attribute, int otherwise) {
    // Keeps the value within the range of int, where the cast is defined; fractions are cut off,
    // so 2.9 gives 2.
    constexpr float limit = 1e9f;
    return static_cast<int>(std::clamp(realOf(attribute, static_cast<float>(otherwise)), -limit, limit));
}

Vec2 pairOf(pugi::xml_attribute attribute, Vec2 otherwise) {
    const char* text = attribute.value();
    const char* end = text + std::strlen(text);
    Vec2 pair;
    if (!takeNumber(text, end, pair.x)) return otherwise;
    if (!takeNumber(text, end, pair.y)) pair.y = pair.x;
    return pair;
}

Colour colourOf(pugi::xml_attribute attribute, Colour otherwise) {
    const std::string_view text = attribute.value();
    if (text.size() != 7 && text.size() != 9) return otherwise;
    uint32_t value = 0;
    const auto [rest, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    // The whole text must be used up: "#ffcc0g" stops at the g and gives the fallback.
    if (text[0] != '#' || error != std::errc() || rest != text.data() + text.size()) return otherwise;
    // Six digits get full opacity: ffcc00 becomes ffcc00ff, and both lengths unpack alike.
    if (text.size() == 7) value = value << 8 | 255;
    return {static_cast<uint8_t>(value >> 24), static_cast<uint8_t>(value >> 16),
            static_cast<uint8_t>(value >> 8), static_cast<uint8_t>(value)};
}

Blend blendOf(pugi::xml_attribute attribute, Blend otherwise) {
    if (!attribute) return otherwise;
    return std::string_view(attribute.value()) == "additive" ? Blend::additive : Blend::normal;
}

}  // namespace engine
