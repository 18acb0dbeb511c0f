#pragma once

#include "game/table/KeyedTable.h"

// Every text that the player sees.
struct TextHelper {
    int id = 0;
    std::string text;

    void readline(TableRow& row) { row >> id >> text; }
};

class TextHelperTable : public KeyedTable<TextHelper, &TextHelper::id> {
public:
    TextHelperTable();

    const TextHelper* getTextHelperByID(int id) const { return find(id); }
};
