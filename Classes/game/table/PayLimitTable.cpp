/*
 * Finds the spending limits by the operator that ChannelApi reports at the time of the call.
 */
#include "game/table/PayLimitTable.h"

#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"

const PayLimit* PayLimitTable::getPayLimit() const {
    const int operatorId = Singleton<ChannelApi>::Get()->getOperatorId();
    return find(operatorId == 2 ? 3 : operatorId);  // 2 has the limits of 3
}
