#pragma once

#include "game/table/KeyedTable.h"

// What a reward consists of. All rewards of the game point here.
struct GiftAward {
    int id = 0;
    int diamond = 0;
    int pvePower = 0;
    int pvpPower = 0;
    std::map<int, int> items;  // prop to count

    void readline(TableRow& row);
};

class GiftTable : public ListTable<GiftAward> {
public:
    GiftTable();

    const GiftAward* getGiftAwardById(int id) const { return findFirst(&GiftAward::id, id); }
};
