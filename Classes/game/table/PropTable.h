#pragma once

#include "game/table/KeyedTable.h"

// A prop that the player can use in a battle.
struct PropInfo {
    int id = 0;
    int type = 0;  // ePropType: 1 to 3 exchange a building, 4 fill, 5 time, 6 cook, 7 freeze
    std::string extra3;
    float effectValue = 0;  // seconds; cook: lowest x 100 + highest percentage
    float cdTime = 0;       // seconds until the next use
    std::string icon;
    int sortOrder = 0;     // the smallest fills an empty slot first
    int cdAtStart = 0;     // 1: a battle starts with the wait
    int needTarget = 0;    // 1: says so when there is nothing to aim at
    std::string aimTitle;  // "0": none
    std::string propName;
    std::string propDesc;
    std::string useHint;

    void readline(TableRow& row) {
        row >> id >> type >> extra3 >> effectValue >> cdTime >> icon >> sortOrder >> cdAtStart >>
            needTarget >> aimTitle >> propName >> propDesc >> useHint;
    }
};

class PropTable : public KeyedTable<PropInfo, &PropInfo::id> {
public:
    PropTable();

    const PropInfo* getPropInfoByID(int id) const { return find(id); }
    std::map<unsigned, const PropInfo*> getPropList() const { return list(); }
};
