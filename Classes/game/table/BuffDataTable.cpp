#include "game/table/BuffDataTable.h"

#include "engine/core/Log.h"

const BuffData* BuffDataTable::getBuffDataByID(int id) const {
    const BuffData* buff = find(id);
    if (!buff) engine::log("[error]BuffDataTable::getBuffDataByID not exist this buffID: %d", id);
    return buff;
}
