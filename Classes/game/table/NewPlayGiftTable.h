#pragma once

#include "game/table/KeyedTable.h"

// A pack for newcomers.
struct NewPlayGiftData {
    int id = 0;
    int type = 0;
    int extra3 = 0;
    int price = 0;  // diamonds
    int giftId = 0;

    void readline(TableRow& row) { row >> id >> type >> extra3 >> price >> giftId; }
};

class NewPlayGiftTable : public KeyedTable<NewPlayGiftData, &NewPlayGiftData::id> {
public:
    NewPlayGiftTable();

    const NewPlayGiftData* getNewPlayGiftDataByType(int type) const;  // looks at the lowest id only
    std::map<unsigned, const NewPlayGiftData*> getNewPlayGiftList() const { return list(); }
};
