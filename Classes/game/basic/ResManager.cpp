/*
 * Sets up the search folders and loads what the first screens need while the loading screen runs.
 * The folder table is read on construction, and both path methods walk it. syncLoadData fills a
 * list of names and asks for a call per frame; each update then loads one entry. Once the list is
 * empty, update waits until the tables are loaded and the video has completed, and doLoadOver then
 * picks the next page.
 */
#include "game/basic/ResManager.h"

#include <sstream>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/draw/Texture.h"
#include "engine/stage/Scheduler.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/PageFunction.h"
#include "game/guide/GuideManager.h"
#include "game/login/LoginProxy.h"
#include "game/login/VideoManager.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

using engine::Files;

namespace {

// What the first screens show, parted by blanks.
constexpr const char* sheets =
    "soliderAtlas.plist jindutiaoAtlas.plist fla_paotaidengji.plist soliderAtlasPvp.plist "
    "ui/uiAtlas.plist ui/Icon/Icon.plist ui/Pause/Pause.plist ui/Friend/Friend_plist.plist "
    "ui/main/main_plist.plist ui/Map/Map.plist ui/battle/battle_plist.plist";

// Base names only: doLoadRes appends the endings, so fla_buff stands for fla_buff.png,
// fla_buff.plist and fla_buff.xml. The sheets and pictures are listed with theirs.
constexpr const char* skeletons =
    "fla_Fantuan fla_zongzi fla_BaoZi fla_Grbaozi fla_Ppbaozi fla_Redbaozi fla_Yebaozi "
    "fla_zhuanhuanTX fla_behurteffect fla_dingweiguang fla_shengjizhong fla_yingdao fla_eqp041bz "
    "fla_ghost fla_range_didui fla_QiZhiShengJi fla_QiZhiShengJiHuang fla_QiZhiShengJiLv "
    "fla_QiZhiShengJiZi fla_gaijian fla_timeback fla_beijingtx fla_huidie fla_jidan fla_dacong "
    "fla_nailao fla_suantou fla_xiami1 fla_lajiao fla_Hanbao fla_Dangao fla_buff "
    "fla_youxidingwei fla_benergy fla_sos fla_tishi fla_zbeijng fla_fail fla_HongDian "
    "fla_shenjiJT fla_libao fla_DaoJuzhizhen fla_battle_jifangguanghuan fla_daoshu_fixed "
    "fla_zhuanshi fla_guanqiasuo fla_zhujiemian fla_ZhuJieMianAN fla_XuanGuanQ fla_damianban "
    "fla_xiaomingban fla_dangqian fla_battle_xiaotishi fla_bingdong";

// Landscapes and soldiers: together they take longer to read than a screen may take to open.
constexpr const char* pictures =
    "ui/main/main_land.png ui/Map/sky.png ui/Map/mountains.png ui/Map/hills.png ui/Map/wood.png "
    "ui/Map/land.png ui/uiAtlas_Battle_bg_11.jpg ui/main/main_campaign.png ui/main/main_matches.png "
    "soldiers/bun.png soldiers/burger.png soldiers/cake.png soldiers/parcel.png soldiers/red.png "
    "soldiers/teal.png soldiers/violet.png soldiers/yellow.png";

}  // namespace

ResManager::ResManager() {
    // Read before any folder of its own is searched: the packaged file counts, not an updated one.
    mRecourcePath.init();
}

void ResManager::setResourcePath() {
    for (auto rows = mRecourcePath.getRecourcePathIterator(); rows.hasMoreElements();) {
        Files::addSearchPath(rows.getNext()->path);
    }
}

void ResManager::setUpdateResPath() {
    const std::string updates = Files::writableDirectory() + "/data/Resources";
    engine::log("[trace]ResManager::setUpdateResPath searchpath:%s.", updates.c_str());
    // The root goes in first and each folder is then put in front of it, so the root is searched
    // after its own subfolders.
    Files::addSearchPathInFront(updates);
    for (auto rows = mRecourcePath.getRecourcePathIterator(); rows.hasMoreElements();) {
        Files::addSearchPathInFront(updates + "/" + rows.getNext()->path);
    }
}

void ResManager::asyncLoadCsvData() {
    // Nothing is returned here; update learns that the tables are ready from getLoadState.
    Singleton<TableManager>::Get()->loadAllTables();
}

void ResManager::syncLoadData() {
    initSyncLoadData();
}

void ResManager::initSyncLoadData() {
    for (const auto& [names, type] : {std::pair(sheets, RES_SHEET), std::pair(skeletons, RES_SKELETON),
                                      std::pair(pictures, RES_PICTURE)}) {
        std::istringstream list(names);
        // The map sorts by name, so the three kinds are loaded mixed and not list by list. A name
        // that occurs twice is kept once, with the type it was first given.
        for (std::string name; list >> name;) mSyncRes.emplace(name, type);
    }
    // The extra one keeps the progress below 1 until doLoadOver, as the tables and the video may
    // still be pending when the last picture is in.
    mTotal = mSyncRes.size() + 1;
    engine::Scheduler::get().everyFrame(this, -1);
}

void ResManager::update(float) {
    if (!mSyncRes.empty()) {
        // The entry leaves the map before it is loaded, so the size below already counts it as
        // done. With 4 entries mTotal is 5: the first gives (5 - 1 - 3) / 5 = 0.2, the last 0.8.
        const auto next = mSyncRes.extract(mSyncRes.begin());
        doLoadRes(next.key(), next.mapped());
        mProgress = static_cast<float>(mTotal - 1 - mSyncRes.size()) / static_cast<float>(mTotal);
        return;
    }
    // First tested on the frame after the last resource, then again on each frame until both
    // conditions hold.
    if (Singleton<TableManager>::Get()->getLoadState() == TableManager::loaded &&
        Singleton<VideoManager>::Get()->getVideoState() == VideoManager::VS_COMPLETED) {
        // Without this, the next frame would find the list empty again and run doLoadOver a second
        // time.
        engine::Scheduler::get().stopEveryFrame(this);
        doLoadOver();
    }
}

void ResManager::doLoadRes(const std::string& name, eResourceType type) {
    engine::log("[trace]ResManager::doLoadRes loadres:%s!", name.c_str());
    if (type == RES_SHEET) {
        engine::SpriteFrames::get().addSheet(name);
    } else if (type == RES_PICTURE) {
        engine::Textures::get().load(name);
    } else {
        engine::Skeletons::get().add(name + ".png", name + ".plist", name + ".xml");
    }
}

void ResManager::doLoadOver() {
    mProgress = 1;
    Singleton<GuideManager>::Get()->initGuideData();  // the update may have brought other steps
    // Logged in, the sync page takes over from here. Otherwise the save data are marked as offline
    // and the sync as over, both before the hub opens.
    if (Singleton<LoginProxy>::Get()->checkLogin(false)) {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SYNC);
        return;
    }
    Singleton<UserObj>::Get()->setSaveDataOffLine(true);
    Singleton<SyncControl>::Get()->setSyncSaveDataOver(true);
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
}
