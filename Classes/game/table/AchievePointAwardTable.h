#pragma once

#include "game/table/KeyedTable.h"

// A level of achievement points and its reward.
struct AchievePointAward {
    int id = 0;  // level
    int needPoint = 0;
    int giftId = 0;

    void readline(TableRow& row) { row >> id >> needPoint >> giftId; }
};

class AchievePointAwardTable : public KeyedTable<AchievePointAward, &AchievePointAward::id> {
public:
    AchievePointAwardTable();

    const AchievePointAward* getAchievePointAward(int level) const { return find(level); }
};
