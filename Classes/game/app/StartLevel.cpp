#include "game/app/StartLevel.h"

#include "engine/draw/SpriteFrame.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/PageFunction.h"
#include "game/table/TableManager.h"
#include "game/ui/ItemManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

namespace {

// What the start and the hub have done before any other battle.
void prepare() {
    Singleton<ItemManager>::Get()->init(0);
    Singleton<ItemManager>::Get()->loadWalkCycles();
    engine::SpriteFrames::get().addSheet("fla_paotaidengji.plist");  // the badges of the turrets

    UserObj& player = *Singleton<UserObj>::Get();
    player.setSaveDataOffLine(true);  // nobody will bring a record from a server
    player.resetPvePower(player.getPvePowerLimit());

    PropsControl& props = *Singleton<PropsControl>::Get();
    props.clean();
    props.initSaveProp();
}

}  // namespace

bool startLevel(int checkPointId) {
    TableManager& tables = *Singleton<TableManager>::Get();
    if (tables.getLoadState() != TableManager::loaded) tables.loadAllTablesNow();
    prepare();
    return Singleton<GamePrecedure>::Get()->selectLevel(checkPointId) &&
           Singleton<PageFunction>::Get()->gotoFunction(PAGE_GAME);
}
