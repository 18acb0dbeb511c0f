/*
 * Fills values into texts without trusting their directives, because a wrong one passed to printf
 * would read arguments that are not there. fillText() walks through the text once, directiveAt()
 * takes a directive apart, fits() compares its letter with the type of the next value, and print()
 * formats with an ending chosen by that type.
 */
#include "game/app/FormatText.h"

#include <cstdio>
#include <string_view>

namespace {

// "%[flags][width][.digits]letter", as far as our texts use it: no blank as a flag ("5% done"), and no sizes
// of more than two digits.
struct Directive {
    std::string options;
    char letter = 0;
    size_t length = 0;  // 0: there is none
};

// For "%-5.2f" the options are "-5.2", the letter is 'f' and the length is 6. A text that ends
// before the letter gives letter 0, which fits no value.
Directive directiveAt(const std::string& text, size_t start) {
    size_t at = start + 1;
    const auto skip = [&](std::string_view letters, size_t atMost) {
        for (; atMost > 0 && at < text.size() && letters.find(text[at]) != letters.npos; --atMost) ++at;
    };
    skip("-+0", 3);
    skip("0123456789", 2);
    if (at < text.size() && text[at] == '.') {
        ++at;
        skip("0123456789", 2);
    }
    if (at >= text.size()) return {};
    return {text.substr(start + 1, at - start - 1), text[at], at - start + 1};
}

// The index follows the order of types in TextValue; this table and the one in print() must keep
// to it.
bool fits(char letter, const TextValue& value) {
    constexpr std::string_view letters[] = {"diu", "f", "s"};
    return letters[value.index()].find(letter) != std::string_view::npos;
}

std::string print(const std::string& options, const TextValue& value) {
    constexpr const char* endings[] = {"lld", "f", "s"};
    const std::string format = "%" + options + endings[value.index()];
    const auto with = [&](auto argument) {
        // The first call only measures; the second writes, with one more byte for the closing
        // zero.
        std::string result(std::snprintf(nullptr, 0, format.c_str(), argument), 0);
        std::snprintf(result.data(), result.size() + 1, format.c_str(), argument);
        return result;
    };
    if (const auto* number = std::get_if<int64_t>(&value)) return with(static_cast<long long>(*number));
    if (const auto* number = std::get_if<double>(&value)) return with(*number);
    return with(std::get<std::string>(value).c_str());
}

}  // namespace

std::string fillText(const std::string& text, const std::vector<TextValue>& values) {
    std::string result;
    auto value = values.begin();
    for (size_t at = 0; at < text.size();) {
        if (text[at] != '%') {
            result += text[at++];
        } else if (text.compare(at, 2, "%%") == 0) {
            result += '%';
            at += 2;
        } else if (const Directive directive = directiveAt(text, at);
                   value != values.end() && fits(directive.letter, *value)) {
            result += print(directive.options, *value++);
            at += directive.length;
        } else {
            // Just the percent sign is copied, and the value waits for a later directive: "%s %d"
            // with 7 becomes "%s 7".
            result += text[at++];
        }
    }
    return result;
}
