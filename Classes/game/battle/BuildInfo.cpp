/*
 * Fills a building's record from its BuildIns row; mapObject and active are left to the caller.
 */
#include "game/battle/BuildInfo.h"

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

void BuildInfo::init(int id) {
    const BuildIns* row = Singleton<TableManager>::Get()->getBuildIns(id);
    if (!row) {
        engine::log("[error] BuildInfo::init no insKey:%d.", id);
        return;
    }
    attrId = row->attrId;
    // Integer division drops the level: 3002 / 1000 is 3.
    type = static_cast<eBulidType>(attrId / 1000);
    insId = id;
    people = static_cast<int>(row->startPeople);
    camp = static_cast<eCampType>(row->camp);
    express = static_cast<eExpressType>(row->express);
}
