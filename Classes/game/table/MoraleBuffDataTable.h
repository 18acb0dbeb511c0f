#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// A buff that a camp has while its morale lies in [start, end).
class MoraleBuffData final {
    TABLE_FIELD(int, ID);
    TABLE_FIELD(int, MoraleStart);
    TABLE_FIELD(int, MoraleEnd);
    TABLE_FIELD(int, BuffID);
    TABLE_FIELD(int, Level);  // of the morale, 0: no buffs

public:
    void readline(TableRow& row) { row >> mID >> mMoraleStart >> mMoraleEnd >> mBuffID >> mLevel; }
};

class MoraleBuffDataTable : public ListTable<MoraleBuffData> {
public:
    MoraleBuffDataTable();

    std::vector<const MoraleBuffData*> getMoraleBuffDataVecByRange(float morale) const;
    int getMoraleValueLevel(float morale) const;
};
