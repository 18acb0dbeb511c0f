#pragma once

#include "game/table/KeyedTable.h"

// The rewards of a day of the seven-day sign-in.
struct ActLogin {
    int id = 0;
    int day = 0;  // 1 to 7
    int newbieGiftId = 0;
    int giftId = 0;

    void readline(TableRow& row) { row >> id >> day >> newbieGiftId >> giftId; }
};

class ActLoginTable : public KeyedTable<ActLogin, &ActLogin::day> {
public:
    ActLoginTable();

    const ActLogin* getActLogin(int day) const { return find(day); }
};
