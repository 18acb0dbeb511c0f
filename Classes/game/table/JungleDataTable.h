/*
 * Holds the jungle buildings, of which a level may have several. Both lookups walk the rows in
 * file order: one gathers all rows of a level, the other stops at the first row of a building.
 */
#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// A jungle building of a level.
class JungleData final {
    TABLE_FIELD(int, ID);
    TABLE_FIELD(int, GateID);   // level
    TABLE_FIELD(int, BuildID);  // key of the building on the map
    TABLE_FIELD(int, LocationID);
    TABLE_FIELD(int, RefreshWeight);
    TABLE_FIELD(int, BuffID);
    TABLE_FIELD(int, RefreshCount);
    TABLE_FIELD(int, TotalCount);
    TABLE_FIELD(float, RefreshTime);  // seconds
    TABLE_FIELD(std::string, AnimationName);
    // Both stay 0 until a setter is called.
    TABLE_FIELD(int, RandRangeStar);  // no column fills these two
    TABLE_FIELD(int, RandRangeEnd);

public:
    void readline(TableRow& row) {
        row >> mID >> mGateID >> mBuildID >> mLocationID >> mRefreshWeight >> mBuffID >> mRefreshCount >>
            mTotalCount >> mRefreshTime >> mAnimationName;
    }
};

class JungleDataTable : public ListTable<JungleData> {
public:
    JungleDataTable();

    std::vector<const JungleData*> getJungleDataVecByID(int gateId) const;
    // Takes the building's key, not the row's id. The level is not compared, so if two levels use
    // the same key, the earlier row is returned.
    const JungleData* getJungleDataByID(int buildId) const {
        return findFirst(&JungleData::getBuildID, buildId);
    }
};
