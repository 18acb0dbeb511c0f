/*
 * Finds the rows whose range holds a morale; several may, so that one morale can bring several
 * buffs.
 */
#include "game/table/MoraleBuffDataTable.h"

std::vector<const MoraleBuffData*> MoraleBuffDataTable::getMoraleBuffDataVecByRange(float morale) const {
    std::vector<const MoraleBuffData*> found;
    for (const MoraleBuffData& row : rows) {
        // With rows 0 to 20 and 20 to 40, a morale of 20 finds only the second.
        const float start = row.getMoraleStart(), end = row.getMoraleEnd();
        if (start <= morale && morale < end) found.push_back(&row);
    }
    return found;
}

int MoraleBuffDataTable::getMoraleValueLevel(float morale) const {
    const auto found = getMoraleBuffDataVecByRange(morale);
    // The first matching row in the file decides the level.
    return found.empty() ? 0 : found.front()->getLevel();
}
