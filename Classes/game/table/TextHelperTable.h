#pragma once

#include "game/table/KeyedTable.h"

// The texts that the code shows. Fixed ones stand in the layouts.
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
