/*
 * Sorts the phrases into groups by type while they are read, keeping file order within a group.
 */
#include "game/table/PvpChatTable.h"

void PvpChatTable::readline(TableRow& row) {
    KeyedTable::readline(row);
    groups[rows.back().type].push_back(&rows.back());
}

const std::vector<const PvpChat*>* PvpChatTable::getChatType(int type) const {
    const auto found = groups.find(type);
    return found == groups.end() ? nullptr : &found->second;
}
