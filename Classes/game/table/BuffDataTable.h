#pragma once

#include "game/table/KeyedTable.h"

// A buff changes one stat of a camp: (stat + value) x (1 + rate).
struct BuffData {
    int id = 0;
    int type = 0;  // 1 move speed, 2 attack speed, 3 defence, 4 fills soldiers, 5 breeding speed, 6 attack
    float value = 0;
    float rate = 0;
    float duration = 0;  // seconds, then it starts again
    int extra6 = 0;
    int fillCount = 0;    // type 4: how many buildings are filled
    int replaceRule = 0;  // ends running buffs: 1 of its type, 2 of its id, 3 all

    void readline(TableRow& row) {
        row >> id >> type >> value >> rate >> duration >> extra6 >> fillCount >> replaceRule;
    }
};

class BuffDataTable : public KeyedTable<BuffData, &BuffData::id> {
public:
    BuffDataTable();

    const BuffData* getBuffDataByID(int id) const;  // logs a missing one
};
