#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// How much a change of morale counts while a camp's morale lies in [start, end).
class MoraleDefenceData final {
    TABLE_FIELD(int, ID);
    TABLE_FIELD(float, MoraleStart);
    TABLE_FIELD(float, MoraleEnd);
    TABLE_FIELD(float, AddDefenceMoral);  // factor

public:
    void readline(TableRow& row) { row >> mID >> mMoraleStart >> mMoraleEnd >> mAddDefenceMoral; }
};

class MoraleDefenceDataTable : public ListTable<MoraleDefenceData> {
public:
    MoraleDefenceDataTable();

    const MoraleDefenceData* getMoraleDefenceDataByRange(float morale) const;
};
