#pragma once

// How a level is won, as the level table numbers it.
enum eBalanceTag : int {
    EBALANCE_TAG_Destory = 1,
    EBALANCE_TAG_Occupy = 2,
    EBALANCE_TAG_Resoure = 3,
    EBALANCE_TAG_Survival = 4,
    EBALANCE_TAG_Guard = 5,
};
