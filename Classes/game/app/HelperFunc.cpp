/*
 * Small helpers without state of their own: replacing and splitting text, reading lists of
 * numbers, and drawing a number from a generator made anew at each call. tokenize_2int() builds on
 * tokenize() and shares its exceptions.
 */
#include "game/app/HelperFunc.h"

#include <cstdlib>
#include <random>
#include <stdexcept>

#include "engine/core/Clock.h"

std::string HelperFunc::replaceAllCharacters(std::string& text, const std::string& pattern,
                                             const std::string& replacement) {
    if (pattern.empty()) return text;
    size_t at = 0;
    while ((at = text.find(pattern, at)) != std::string::npos) {
        text.replace(at, pattern.size(), replacement);
        // Goes on behind the replacement; otherwise replacing "a" with "aa" would never end.
        at += replacement.size();
    }
    return text;
}

std::vector<std::string> HelperFunc::tokenize(const std::string& text, const std::string& separators) {
    if (text.empty() || separators.empty()) throw std::invalid_argument("tokenize: empty string");
    std::vector<std::string> pieces;
    size_t start = 0;
    for (size_t end; (end = text.find_first_of(separators, start)) != std::string::npos; start = end + 1) {
        pieces.push_back(text.substr(start, end - start));
    }
    // What follows the last separator counts too: "1,,2," gives "1", "", "2" and "".
    pieces.push_back(text.substr(start));
    return pieces;
}

std::vector<int> HelperFunc::tokenize_2int(const std::string& text, const std::string& separators) {
    std::vector<int> numbers;
    // Pieces that are no number become 0: "3,,x" gives 3, 0, 0.
    for (const std::string& piece : tokenize(text, separators)) numbers.push_back(std::atoi(piece.c_str()));
    return numbers;
}

int HelperFunc::getRandomValule(int lowest, int highest) {
    std::minstd_rand0 generator(static_cast<uint32_t>(engine::Clock::seconds()));
    // The bounds are compared as unsigned numbers: lowest must not exceed highest, and a range
    // from below zero to above it is not allowed.
    const auto first = static_cast<uint32_t>(lowest), last = static_cast<uint32_t>(highest);
    return static_cast<int>(std::uniform_int_distribution<uint32_t>(first, last)(generator));
}
