/*
 * Collects the rows of one level in file order; the result is empty if it has none.
 */
#include "game/table/JungleDataTable.h"

std::vector<const JungleData*> JungleDataTable::getJungleDataVecByID(int gateId) const {
    std::vector<const JungleData*> found;
    for (const JungleData& row : rows) {
        if (row.getGateID() == gateId) found.push_back(&row);
    }
    return found;
}
