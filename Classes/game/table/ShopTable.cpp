/*
 * Reads all products but indexes only those that the current pay channel sells, so that find and
 * list never see the others.
 */
#include "game/table/ShopTable.h"

#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/app/splitStr.h"

void ShopInfo::readline(TableRow& row) {
    std::string flags;
    row >> id >> price >> priceText >> diamond >> image >> logo >> bonusType >> bonusValue >> bonusTimes >>
        desc >> flags;
    payFlags = splitStrToInt(flags, "#");
    // Without exactly three flags the product is sold nowhere.
    if (payFlags.size() != 3) payFlags.clear();
}

void ShopTable::readline(TableRow& row) {
    // Not KeyedTable's readline, which would index the product at once.
    ListTable::readline(row);
    const std::vector<int>& flags = rows.back().payFlags;
    const auto payChannel = static_cast<size_t>(Singleton<ChannelApi>::Get()->getPaySdkType());
    // With "1#0#1" the product is sold on pay channels 0 and 2. A negative type becomes a huge
    // number in the cast and fails the size check.
    if (payChannel < flags.size() && flags[payChannel] == 1) addToIndex(rows.back());
}
