#pragma once

// Loads the pictures and animations of a battle.
class ItemManager {
public:
    bool init(int);
};
