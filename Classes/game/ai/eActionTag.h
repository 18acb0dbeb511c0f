#pragma once

// Actions of the computer players, as the AI table numbers them.
enum eActionTag : int {
    EACTION_TAG_DoNothing = 1,
    EACTION_TAG_AllAttack = 2,
    EACTION_TAG_BuildUpgrade = 3,
    EACTION_TAG_ShiftNum = 4,
    EACTION_TAG_ShiftRate = 5,
    EACTION_TAG_AttackNum = 6,
    EACTION_TAG_AttackRate = 7,
    EACTION_TAG_HelpNum = 8,
    EACTION_TAG_HelpRate = 9,
    EACTION_TAG_MonsterNum = 10,
    EACTION_TAG_MonsterRate = 11,
    EACTION_TAG_AttackRange = 12,
    EACTION_TAG_AttackNearest = 13,
    EACTION_TAG_AttackRateRange = 14,
    EACTION_TAG_AttackRateNearest = 15,
};
