/*
 * Returns a copy of the name, so callers need no null check.
 */
#include "game/table/PlatformTable.h"

std::string PlatformTable::getPlatformName(int channelId) const {
    const PlatformItem* platform = find(channelId);
    return platform ? platform->name : "";
}
