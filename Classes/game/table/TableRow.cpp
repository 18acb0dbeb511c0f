#include "game/table/TableRow.h"

#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>

namespace {

constexpr std::string_view blankInText = "\u00a0";  // a real one would end the cell

bool isBlank(char c) {
    return c == ',' || c == ' ' || (c >= '\t' && c <= '\r');
}

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

// Reads a number that lies between the limits, and answers where it ends; null when there is none.
template <class T>
const char* readInteger(const char* at, const char* end, T& value, uint32_t lowest, uint32_t highest) {
    if (at == end) return nullptr;
    const bool negative = *at == '-';
    if (negative || *at == '+') ++at;
    if (at == end || !isDigit(*at)) return nullptr;
    const uint32_t limit = negative ? lowest : highest;
    uint64_t number = 0;
    do {
        number = number * 10 + (*at - '0');
        if (number > limit) return nullptr;
    } while (++at != end && isDigit(*at));
    const auto magnitude = static_cast<uint32_t>(number);
    value = static_cast<T>(negative ? 0 - magnitude : magnitude);
    return at;
}

// What a number may look like; whether it is one turns out when it is converted.
const char* endOfFloat(const char* at, const char* end) {
    bool digits = false;
    const auto skipDigits = [&] {
        for (; at != end && isDigit(*at); ++at) digits = true;
    };
    skipDigits();
    if (at != end && *at == '.') ++at;
    skipDigits();
    if (digits && at != end && (*at == 'e' || *at == 'E')) {
        ++at;
        if (at != end && (*at == '+' || *at == '-')) ++at;
        skipDigits();
    }
    return at;
}

const char* readFloat(const char* at, const char* end, float& value) {
    if (at == end) return nullptr;
    const bool negative = *at == '-';
    if (negative || *at == '+') ++at;
    const char* const last = endOfFloat(at, end);
    float number = 0;
    const auto [stop, error] = std::from_chars(at, last, number);
    if (stop != last || error == std::errc::invalid_argument) return nullptr;
    // Too small is no error, too large is one; only strtof tells them apart.
    if (error != std::errc()) number = std::strtof(std::string(at, last).c_str(), nullptr);
    if (std::isinf(number)) return nullptr;
    value = negative ? -number : number;
    return last;
}

}  // namespace

const char* TableRow::nextCell() {
    ++column;
    int commas = column == 1;  // before the first cell stands none
    for (; at != end && isBlank(*at); ++at) commas += *at == ',';
    if (commas > 1 && !faultyColumn) faultyColumn = column;
    return at;
}

TableRow& TableRow::goOnFrom(const char* next) {
    const char* comma = next;  // behind a blank inside the cell there is more of it
    while (comma && comma != end && *comma != ',' && isBlank(*comma)) ++comma;
    const bool isWhole = comma && (comma == end || *comma == ',');
    if (!isWhole && !faultyColumn) faultyColumn = column;
    at = next ? next : end;
    return *this;
}

TableRow& TableRow::operator>>(int& value) {
    constexpr uint32_t highest = std::numeric_limits<int32_t>::max();
    return goOnFrom(readInteger(nextCell(), end, value, highest + 1, highest));
}

TableRow& TableRow::operator>>(unsigned& value) {
    constexpr uint32_t highest = std::numeric_limits<uint32_t>::max();
    return goOnFrom(readInteger(nextCell(), end, value, highest, highest));
}

TableRow& TableRow::operator>>(bool& value) {
    return goOnFrom(readInteger(nextCell(), end, value, 0, 1));
}

TableRow& TableRow::operator>>(float& value) {
    return goOnFrom(readFloat(nextCell(), end, value));
}

TableRow& TableRow::operator>>(std::string& value) {
    const char* const start = nextCell();
    const char* stop = start;
    bool hasBlanks = false;
    for (; stop != end && !isBlank(*stop); ++stop) hasBlanks |= *stop == blankInText[0];
    if (stop != start) value.assign(start, stop);
    for (size_t blank = 0; hasBlanks && (blank = value.find(blankInText, blank)) != std::string::npos;) {
        value.replace(blank, blankInText.size(), " ");
    }
    return goOnFrom(stop == start ? nullptr : stop);
}
