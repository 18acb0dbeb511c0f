#pragma once

#include "game/table/KeyedTable.h"

// What a camp gains from its institutes.
struct InsistuteAddAttr {
    int id = 0;  // number of institutes
    int defenceAdd = 0;
    int attackAdd = 0;  // percent

    void readline(TableRow& row) { row >> id >> defenceAdd >> attackAdd; }
};

class InsistuteAddAttrTable : public KeyedTable<InsistuteAddAttr, &InsistuteAddAttr::id> {
public:
    InsistuteAddAttrTable();

    const InsistuteAddAttr* getInsistuteAddAttrByID(int institutes) const { return find(institutes); }
};
