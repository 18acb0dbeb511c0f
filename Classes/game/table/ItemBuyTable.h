/*
 * Holds the offers of props for diamonds, found one by one through their id or listed together,
 * sorted by id.
 */
#pragma once

#include "game/table/KeyedTable.h"

// Props for diamonds.
struct ItemBuyInfo {
    int id = 0;
    int propId = 0;
    int count = 0;
    int price = 0;
    std::string image;
    std::string logo;
    std::string desc;

    void readline(TableRow& row) { row >> id >> propId >> count >> price >> image >> logo >> desc; }
};

class ItemBuyTable : public KeyedTable<ItemBuyInfo, &ItemBuyInfo::id> {
public:
    ItemBuyTable();

    const ItemBuyInfo* getItemBuyInfoByID(int id) const { return find(id); }
    // Builds a new map on each call, so keep the result while walking it.
    std::map<unsigned, const ItemBuyInfo*> getItemBuyList() const { return list(); }
};
