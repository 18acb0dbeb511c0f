#pragma once

#include <string>

// Is this a name that a player may have? Up to 12 plain characters, or 6 with others among them, without
// blanks. A character that names must not hold is appended to forbidden.
bool checkCharacter(const std::string& name, std::string& forbidden);
