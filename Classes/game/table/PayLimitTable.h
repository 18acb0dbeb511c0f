#pragma once

#include "game/table/KeyedTable.h"

// How much money a player may spend, by the operator of the channel.
struct PayLimit {
    int id = 0;
    int operatorId = 0;
    int dayLimit = 0;
    int monthLimit = 0;

    void readline(TableRow& row) { row >> id >> operatorId >> dayLimit >> monthLimit; }
};

class PayLimitTable : public KeyedTable<PayLimit, &PayLimit::operatorId, int> {
public:
    PayLimitTable();

    const PayLimit* getPayLimit() const;  // of this device's operator; null: no limit
};
