#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// A reward for having bought diamonds.
class RechargeData final {
    TABLE_COLUMN(int, ID);
    TABLE_FIELD(int, StageId);
    TABLE_COLUMN(std::string, StartTime);
    TABLE_COLUMN(std::string, EndTime);
    TABLE_COLUMN(int, RechargeType);  // 1 first, 2 daily, 3 in total
    TABLE_COLUMN(int, RechargeNum);   // amount to reach
    TABLE_COLUMN(int, Reward);        // Gift
    TABLE_FIELD(int, IsGet, 2);       // no column: 0 taken, 1 can be taken, 2 not reached

public:
    void readline(TableRow& row) {
        row >> mID >> mStageId >> mStartTime >> mEndTime >> mRechargeType >> mRechargeNum >> mReward;
    }
};

// The server's answers are kept in the rows, which everyone shares.
class RechargeActivityTable : public KeyedTable<RechargeData, &RechargeData::getID> {
public:
    RechargeActivityTable();

    RechargeData* getRechargeData(int id) const { return find(id); }
    std::map<unsigned, RechargeData*> getRechargeList() const { return list<RechargeData>(); }
};
