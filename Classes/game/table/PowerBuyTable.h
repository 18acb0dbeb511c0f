#pragma once

#include "game/table/KeyedTable.h"
#include "game/table/TableField.h"

// What energy for matches costs, rising with every purchase.
class PowerBuy final {
    TABLE_COLUMN(int, ID);  // purchases made before
    TABLE_COLUMN(int, PowerNum);
    TABLE_COLUMN(int, EnergyNum);  // diamonds

public:
    void readline(TableRow& row) { row >> mID >> mPowerNum >> mEnergyNum; }
};

class PowerBuyTable : public KeyedTable<PowerBuy, &PowerBuy::getID> {
public:
    PowerBuyTable();

    const PowerBuy* getPowerBuy(int purchases) const { return find(purchases); }
};
