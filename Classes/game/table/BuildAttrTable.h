#pragma once

#include "game/table/KeyedTable.h"

// What a kind of building can do at a level.
struct BuildAttr {
    int id = 0;  // kind x 1000 + level
    unsigned extra2 = 0;
    unsigned extra3 = 0;
    float productCycle = 0;   // seconds to breed one soldier, 0: breeds none
    unsigned maxProduct = 0;  // breeds up to this many
    unsigned maxHold = 0;
    unsigned defence = 0;
    unsigned attackRange = 0;  // of a turret, to the left and right
    float attackSpeed = 0;     // shots per second, 0: never shoots
    unsigned upgradeCost = 0;  // soldiers
    float upgradeTime = 0;     // seconds, 0: the last level
    float upgradeMorale = 0;   // morale for the upgrade,
    float occupyMorale = 0;    // for whoever takes the building
    float lostMorale = 0;      // and for whoever loses it

    void readline(TableRow& row) {
        row >> id >> extra2 >> extra3 >> productCycle >> maxProduct >> maxHold >> defence >> attackRange >>
            attackSpeed >> upgradeCost >> upgradeTime >> upgradeMorale >> occupyMorale >> lostMorale;
    }
};

class BuildAttrTable : public KeyedTable<BuildAttr, &BuildAttr::id> {
public:
    BuildAttrTable();

    const BuildAttr* getBuildAttrByID(int id) const { return find(id); }
};
