#pragma once

#include <string>
#include <vector>

// The pieces between the separators, empty ones included: n separators give n + 1 pieces, an empty text gives
// one empty piece. An empty separator splits nothing.
std::vector<std::string> splitStr(std::string text, std::string separator);
std::vector<int> splitStrToInt(std::string text, std::string separator);  // no number: 0
