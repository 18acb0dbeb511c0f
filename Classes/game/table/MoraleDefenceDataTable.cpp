/*
 * Returns the first row whose range holds the morale, or null when it lies outside all ranges.
 */
#include "game/table/MoraleDefenceDataTable.h"

const MoraleDefenceData* MoraleDefenceDataTable::getMoraleDefenceDataByRange(float morale) const {
    for (const MoraleDefenceData& row : rows) {
        if (row.getMoraleStart() <= morale && morale < row.getMoraleEnd()) return &row;
    }
    return nullptr;
}
