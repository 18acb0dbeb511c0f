/*
 * Cuts a text by repeated searches; the numeric form converts the same pieces in order, so
 * positions agree.
 */
#include "game/app/splitStr.h"

#include <cstdlib>

std::vector<std::string> splitStr(std::string text, std::string separator) {
    if (separator.empty()) return {text};
    std::vector<std::string> pieces;
    size_t start = 0;
    for (size_t end; (end = text.find(separator, start)) != std::string::npos;
         start = end + separator.size()) {
        pieces.push_back(text.substr(start, end - start));
    }
    // The rest after the last separator, which may be empty: "1+2+" gives "1", "2" and "".
    pieces.push_back(text.substr(start));
    return pieces;
}

std::vector<int> splitStrToInt(std::string text, std::string separator) {
    std::vector<int> numbers;
    for (const std::string& piece : splitStr(text, separator)) numbers.push_back(std::atoi(piece.c_str()));
    return numbers;
}
