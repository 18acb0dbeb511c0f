#pragma once

// What the screens report to the tutorial. Each situation has the steps from its number up to the next one.
enum eGuideSituation : int {
    SITUATION_BATTLE = 1,       // begins
    SITUATION_COUNTDOWN = 100,  // of a battle
    SITUATION_SPARE = 150,      // nobody reports it
    SITUATION_CREEPS = 200,     // appear
    SITUATION_HUB = 300,
    SITUATION_LEVEL_MAP = 350,
    SITUATION_VICTORY = 400,
    SITUATION_SIGN_IN = 450,
    SITUATION_LOBBY = 500,          // for matches
    SITUATION_LEVEL_DIALOG = 550,   // before a level
    SITUATION_OWNER_CHANGED = 600,  // of a building
    SITUATION_BATTLE_TIP = 650,
};
