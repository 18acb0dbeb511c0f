/*
 * Reads the daily missions and hands them out as a map sorted by id, there being no lookup of a
 * single one here.
 */
#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// A daily mission.
class DayTaskData final {
    TABLE_COLUMN(int, ID);
    TABLE_COLUMN(int, Type);
    TABLE_COLUMN(int, HardLevel);
    TABLE_COLUMN(int, Rrequire);
    TABLE_COLUMN(int, Value);
    TABLE_COLUMN(std::string, Rewards);  // "prop=count" joined by "#", "0": none
    TABLE_COLUMN(int, Diamond);
    TABLE_COLUMN(int, PvePower);
    TABLE_COLUMN(int, PvpPower);
    TABLE_COLUMN(std::string, Title);
    TABLE_COLUMN(std::string, Desc);

public:
    // The cells are taken one after another, so this order has to be that of the file's columns.
    void readline(TableRow& row) {
        row >> mID >> mType >> mHardLevel >> mRrequire >> mValue >> mRewards >> mDiamond >> mPvePower >>
            mPvpPower >> mTitle >> mDesc;
    }
};

class DayTaskTable : public KeyedTable<DayTaskData, &DayTaskData::getID> {
public:
    DayTaskTable();

    // Builds a new map on each call, but the records in it stay the table's.
    std::map<unsigned, const DayTaskData*> getDayTaskList() const { return list(); }
};
