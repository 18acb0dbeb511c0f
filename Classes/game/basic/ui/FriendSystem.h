#pragma once

#include <string>

// The players' head icons.
class FriendSystem {
public:
    static std::string GetPlayerIconNameFromId(int id);  // 0 to 10; any other gives the first
};
