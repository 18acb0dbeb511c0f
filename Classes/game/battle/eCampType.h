#pragma once

// The sides of a battle.
enum eCampType : int {
    ECAMP_TYPE_Neutral = 0,
    ECAMP_TYPE_Player = 1,     // in a level
    ECAMP_TYPE_Computer1 = 2,  // its opponents
    ECAMP_TYPE_Computer2 = 3,
    ECAMP_TYPE_Computer3 = 4,
    ECAMP_TYPE_Pvp1 = 5,  // the players of a match
    ECAMP_TYPE_Pvp2 = 6,
    ECAMP_TYPE_Pvp3 = 7,
    ECAMP_TYPE_Pvp4 = 8,
    ECAMP_TYPE_Creeps = 9,
    ECAMP_TYPE_None = 10,
};
