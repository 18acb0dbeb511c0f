#pragma once

#include "game/table/ConstMapIterator.h"
#include "game/table/KeyedTable.h"

struct RecourcePathItem {
    unsigned id = 0;
    std::string path;  // relative to a search root, without a final "/"

    void readline(TableRow& row) { row >> id >> path; }
};

// The folders that are searched for the game's files, in the order of their ids.
class RecourcePath : public KeyedTable<RecourcePathItem, &RecourcePathItem::id> {
public:
    RecourcePath() : KeyedTable("GameRecourcePath.csv", 1) {}

    ConstMapIterator<RecourcePathItem> getRecourcePathIterator() const { return ConstMapIterator(index); }
};
