/*
 * Pairs a number of matches won with its reward; getWinnerData() looks a row up by that number,
 * and getWinnerDataNum() tells how many rows are held.
 */
#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// Diamonds for winning matches in a row.
class WinnerData final {
    TABLE_FIELD(int, ID);  // matches won
    TABLE_FIELD(int, GoldNum);

public:
    void readline(TableRow& row) { row >> mID >> mGoldNum; }
};

class WinnerDataTable : public ListTable<WinnerData> {
public:
    WinnerDataTable();

    const WinnerData* getWinnerData(int streak) const { return findFirst(&WinnerData::getID, streak); }
    int getWinnerDataNum() const { return static_cast<int>(rows.size()); }
};
