#include "game/app/StartLevel.h"

#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/PageFunction.h"
#include "game/table/TableManager.h"
#include "game/ui/ItemManager.h"
#include "game/user/UserObj.h"

bool startLevel(int checkPointId) {
    TableManager& tables = *Singleton<TableManager>::Get();
    if (tables.getLoadState() == TableManager::notStarted) tables.loadAllTables();
    while (tables.getLoadState() != TableManager::loaded) tables.update(0);

    // What the start and the hub have done before any other battle.
    Singleton<ItemManager>::Get()->init(0);
    Singleton<ItemManager>::Get()->loadWalkCycles();
    Singleton<UserObj>::Get()->setSaveDataOffLine(true);  // nobody will bring a record from a server
    return Singleton<GamePrecedure>::Get()->selectLevel(checkPointId) &&
           Singleton<PageFunction>::Get()->gotoFunction(PAGE_GAME);
}
