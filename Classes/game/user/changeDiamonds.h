#pragma once

#include <string>

// Gives the player diamonds, or takes some when the amount is negative, and tells it. The reason is the place
// in the code, one word: analytics record it.
void changeDiamonds(int amount, const std::string& reason);

void tellDiamondChange(int amount, const std::string& reason);  // the player's record has it already
