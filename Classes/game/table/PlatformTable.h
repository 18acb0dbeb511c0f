#pragma once

#include "game/table/KeyedTable.h"

// The platforms that the game is distributed on.
struct PlatformItem {
    unsigned id = 0;  // channel
    std::string name;

    void readline(TableRow& row) { row >> id >> name; }
};

class PlatformTable : public KeyedTable<PlatformItem, &PlatformItem::id> {
public:
    PlatformTable();

    std::string getPlatformName(int channelId) const;  // empty: unknown
};
