#pragma once

#include "game/table/KeyedTable.h"

// Diamonds for money.
struct ShopInfo {
    int id = 0;  // 1: the month card
    int price = 0;
    std::string priceText;
    int diamond = 0;
    std::string image;
    std::string logo;
    int bonusType = 0;  // 2 power limit, 3 match flags, 4 energy limit, 5 diamonds
    int bonusValue = 0;
    int bonusTimes = 0;  // for the first so many purchases
    std::string desc;
    std::vector<int> payFlags;  // per pay channel, 1: sold there

    void readline(TableRow& row);
};

// Only the products that the device's pay channel sells.
class ShopTable : public KeyedTable<ShopInfo, &ShopInfo::id> {
public:
    ShopTable();

    void readline(TableRow& row) override;

    const ShopInfo* getShopInfoByID(int id) const { return find(id); }
    std::map<unsigned, const ShopInfo*> getShopList() const { return list(); }
};
