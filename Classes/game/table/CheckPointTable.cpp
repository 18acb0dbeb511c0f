/*
 * Keeps a second index, by map name, that points into the same rows as the one by id.
 */
#include "game/table/CheckPointTable.h"

void CheckPointTable::readline(TableRow& row) {
    KeyedTable::readline(row);
    // Of two rows with one map name the first stays.
    byMapName.try_emplace(rows.back().mapName, &rows.back());
}

const CheckPoint* CheckPointTable::getCheckPointByMapName(const std::string& mapName) const {
    const auto found = byMapName.find(mapName);
    return found == byMapName.end() ? nullptr : found->second;
}
