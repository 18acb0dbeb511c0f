#pragma once

#include <string>
#include <vector>

// Taking table cells and map properties apart, and a random number that repeats within a second.
class HelperFunc {
public:
    // Changes the text in place and answers a copy of it. An empty pattern changes nothing.
    static std::string replaceAllCharacters(std::string& text, const std::string& pattern,
                                            const std::string& replacement);

    // Splits at every one of the separator characters and keeps empty pieces. Both throw
    // std::invalid_argument when the text or the separators are empty: test first.
    static std::vector<std::string> tokenize(const std::string& text, const std::string& separators);
    static std::vector<int> tokenize_2int(const std::string& text, const std::string& separators);

    // Uniform in [lowest, highest], seeded by the second of each call: the same bounds give the same number
    // within one second.
    static int getRandomValule(int lowest, int highest);
};
