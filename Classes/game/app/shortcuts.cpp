/*
 * Short names for lookups through Singleton, so that callers don't spell out the template; text()
 * goes through tables() in turn.
 */
#include "game/app/shortcuts.h"

#include "game/app/Singleton.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

UserObj& player() {
    return *Singleton<UserObj>::Get();
}

TableManager& tables() {
    return *Singleton<TableManager>::Get();
}

BattleControl& battle() {
    return *Singleton<BattleControl>::Get();
}

std::string text(int id) {
    return tables().getText(id);
}
