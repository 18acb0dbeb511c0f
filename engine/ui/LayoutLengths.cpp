/*
 * Turns text from a layout into a pair of lengths, both a part of the surroundings plus some
 * units. lengthsOf cuts the text at blanks and commas into one or two words, and wordOf reads a
 * word into a length and the axes it can stand for. Those axes then decide where the word goes. A
 * word that can't be read, or a third one, makes the whole result empty.
 */
#include "engine/ui/LayoutLengths.h"

#include <algorithm>
#include <vector>

#include "engine/draw/XmlValues.h"

namespace engine {

namespace {

enum Axes { across = 1, up = 2, both = 3 };

struct Side {
    std::string_view name;
    float part;
    Axes axes;
};

constexpr Side sides[] = {
    {"left", 0, across}, {"right", 1, across}, {"bottom", 0, up}, {"top", 1, up}, {"centre", 0.5f, both}};

constexpr LayoutLength middle = {0.5f, 0};

struct Word {
    LayoutLength length;
    Axes axes = both;  // that it can stand for
};

// Reads "right-20" as part 1 and -20 units, which gives 280 in a width of 300. "50%-20" becomes
// part 0.5 and -20 units.
std::optional<Word> wordOf(std::string_view text) {
    Word word;
    const auto side = std::find_if(std::begin(sides), std::end(sides),
                                   [text](const Side& side) { return text.starts_with(side.name); });
    const char* next = text.data();
    const char* const end = next + text.size();
    if (side != std::end(sides)) {
        word = {{side->part, 0}, side->axes};
        next += side->name.size();
    } else {
        if (!takeNumber(next, end, word.length.units)) return std::nullopt;
        if (next != end && *next == '%') {
            ++next;
            word.length = {word.length.units / 100, 0};
        }
    }
    if (next != end && (!takeNumber(next, end, word.length.units) || next != end)) return std::nullopt;
    return word;
}

}  // namespace

std::optional<LayoutLengths> lengthsOf(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n,";
    std::vector<Word> words;
    for (size_t begin = text.find_first_not_of(blanks); begin != text.npos;) {
        const size_t end = std::min(text.find_first_of(blanks, begin), text.size());
        const auto word = wordOf(text.substr(begin, end - begin));
        if (!word || words.size() == 2) return std::nullopt;
        words.push_back(*word);
        begin = text.find_first_not_of(blanks, end);
    }
    if (words.empty()) return std::nullopt;
    if (words.size() == 1) {
        const Word& only = words.front();
        // A side for one axis leaves the other at its middle: "top" gives half the width and the
        // full height.
        return LayoutLengths{only.axes & across ? only.length : middle,
                             only.axes & up ? only.length : middle};
    }
    // The order is fixed, across before up: "left top" passes, "top left" does not.
    if (!(words[0].axes & across) || !(words[1].axes & up)) return std::nullopt;
    return LayoutLengths{words[0].length, words[1].length};
}

}  // namespace engine
