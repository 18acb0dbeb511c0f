/*
 * Reads the game's tables from their files and answers lookups in them. A table is filled in one
 * of two ways: a load method renews and reads it at once, or a task in loadQueue does so when its
 * turn comes, one task per frame or all in one blocking loop. Both go through renew(), which puts
 * an empty table on top, so lookups turn to the new one from that moment. Lookups that pass
 * through orLog log a missing row and still give null, which the caller has to check.
 */
#include "game/table/TableManager.h"

#include <iterator>

#include "engine/core/Log.h"
#include "engine/stage/Scheduler.h"
#include "game/battle/eCampType.h"
#include "game/table/eItem.h"
#include "game/user/UserObj.h"

namespace {

// Hands the row through unchanged, so that a lookup and its log line fit into one return
// statement. It suits searches by a number; getMapCPoint() searches by name and therefore logs for
// itself.
template <class Row>
const Row* orLog(const Row* row, const char* complaint, int id) {
    if (!row) engine::log("[error] TableManager::%s:%d!", complaint, id);
    return row;
}

}  // namespace

TableManager::TableManager() = default;
TableManager::~TableManager() = default;

// Reads at once, past the queue, and leaves loadState as it is. Texts, platforms and sounds are
// queued by queueAllTables() as well, so a full load reads them a second time; rows handed out
// before that stay valid because Versions keeps the older tables. The error codes are not in that
// queue and are read here alone.
void TableManager::loadErrorCodeTables() {
    errorCodes.renew().init();
    texts.renew().init();      // what stands around them
    platforms.renew().init();  // the update of the resources asks for the platform's name
    sounds.renew().init();     // and its screen has a track
}

void TableManager::loadGuideTable() {
    guides.renew().init();
}

void TableManager::loadNoticeTable() {
    notices.renew().init();
}

void TableManager::loadShopTable() {
    shop.renew().init();
}

void TableManager::queueAllTables() {
    // The fold makes one task per table in the order of the arguments, which is thereby the order
    // of reading. A task refers to the Versions member and calls renew() when it runs, not when it
    // is queued, so the former table goes on answering until then. The references hold because
    // queue and tables belong to the same manager.
    const auto enqueue = [this](auto&... tables) {
        (loadQueue.emplace_back([&tables]() -> TableReader& { return tables.renew(); }), ...);
    };
    enqueue(buildAttrs, buildings, checkPoints, sounds, stateActions, texts, institutesAdd, props, guides,
            achievements, gifts, achievePoints, jungles, moraleDefences, moraleBuffs, buffs, winners, shop,
            itemBuys, recharges, powerBuys, missions, newPlayGifts, notices, creepsPoints, creeps, signIns,
            pvpChats, platforms, payLimits);
    // Each frame then takes one step through update(), until syncLoadCsv() finds the queue empty
    // and cancels the calls.
    engine::Scheduler::get().everyFrame(this, -1);
}

void TableManager::loadAllTablesNow() {
    // A load that is already under way is finished here and not queued a second time.
    if (loadQueue.empty()) queueAllTables();
    // The step has to come before the test: after an earlier load loadState still says loaded, and
    // a test at the top would end the loop with the new queue untouched.
    do {
        syncLoadCsv();
    } while (loadState != loaded);
}

void TableManager::update(float) {
    syncLoadCsv();
}

void TableManager::syncLoadCsv() {
    // The end is noticed one call after the last table was read, so the 30 queued tables take 31
    // calls.
    if (loadQueue.empty()) {
        loadState = loaded;
        engine::Scheduler::get().cancelAll(this);
        return;
    }
    // The task runs in its place in the queue, so it may be removed only afterwards. Its result is
    // not looked at, and a file that fails does not hold up the tables behind it.
    loadQueue.front().run();
    loadQueue.pop_front();
    loadState = loading;
}

const TextHelper* TableManager::getTextHelperByID(int id) const {
    return orLog(texts->getTextHelperByID(id), "getTextHelperByID not find TextHelper", id);
}

// Turns the null of a missing row into an empty text, so the result can be shown without a check.
// The missing id has been logged by then.
std::string TableManager::getText(int id) const {
    const TextHelper* row = getTextHelperByID(id);
    return row ? row->text : "";
}

const ErrorCode* TableManager::getErrorCodeByID(int code) const {
    return orLog(errorCodes->getErrorCodeByID(code), "getErrorCodeByID not find ErrorCode", code);
}

const MusicInfo* TableManager::getMusicInfoByID(int id) const {
    return orLog(sounds->getMusicInfoByID(id), "getMusicInfoByID not find Music", id);
}

const CheckPoint* TableManager::getCheckPointByID(int id) const {
    return orLog(checkPoints->getCheckPointByID(id), "getCheckPointByID not find CheckPoint", id);
}

const CheckPoint* TableManager::getMapCPoint(int matchType, int mapNumber) const {
    // Match type 2 and map number 3 look for "pvp_2_3".
    const std::string name = "pvp_" + std::to_string(matchType) + "_" + std::to_string(mapNumber);
    const CheckPoint* map = checkPoints->getCheckPointByMapName(name);
    if (!map) engine::log("[error] TableManager::getMapCPoint not find CheckPoint:%s!", name.c_str());
    return map;
}

std::vector<int> TableManager::getNextCheckPoints(int id, int stars) const {
    const auto played = static_cast<unsigned>(id);
    const auto highestOpen = static_cast<unsigned>(Singleton<UserObj>::Get()->getMaxOpenCheckPoint());
    std::vector<int> opened;
    for (auto levels = checkPoints->getCheckPointIterator(); levels.hasMoreElements();) {
        const CheckPoint* level = levels.getNext();
        const bool follows = level->preCheckPoint == played;
        // Lets in levels whose predecessor lies below the highest open level, whatever level was
        // played. With 1005 as the highest open level, 1002 behind 1001 passes here even if 1004
        // was played. Ids that end in 0 are kept out: 1010 opens only by a result on its own
        // predecessor.
        const bool wasPassedOver = level->id % 10 != 0 && level->preCheckPoint < highestOpen;
        // The demand for stars holds in both cases: a result of 2 stars leaves a level that needs
        // 3 closed, even the one that follows directly.
        if (level->needStars <= static_cast<unsigned>(stars) && (follows || wasPassedOver)) {
            opened.push_back(level->id);
        }
    }
    return opened;
}

int TableManager::getWolrdAllStar(int world) const {
    int stars = 0;
    for (auto levels = checkPoints->getCheckPointIterator(); levels.hasMoreElements();) {
        const CheckPoint* level = levels.getNext();
        // The thousands of a level's id are its world: 3012 / 1000 gives 3.
        if (level->id / 1000 == world) stars += level->getStarCount();
    }
    return stars;
}

int TableManager::getCheckPointStars(int id) const {
    const CheckPoint* level = getCheckPointByID(id);
    return level ? level->getStarCount() : 0;
}

const BuildAttr* TableManager::getBuildAttr(int id) const {
    return orLog(buildAttrs->getBuildAttrByID(id), "getBuildAttr not find build", id);
}

const BuildIns* TableManager::getBuildIns(int id) const {
    return orLog(buildings->getBuildInsByID(id), "BuildIns not find build", id);
}

const StateAction* TableManager::getStateActionByID(int id) const {
    return orLog(stateActions->getStateActionByID(id), "getStateActionByID not find StateAction", id);
}

const CreepsPoint* TableManager::getCreepsPoint(int id) const {
    return orLog(creepsPoints->getCreepsPoint(id), "getCreepsPoint not find CreepsPoint", id);
}

const Creeps* TableManager::getCreeps(int id) const {
    return orLog(creeps->getCreeps(id), "getCreeps not find Creeps", id);
}

std::string TableManager::getAnimationNameByCamp(int camp) const {
    // The camp is the index, so the order here must match the values of the camps: 1 gives
    // "fla_baozi", 5 gives "pvp_fla_baozi". A camp outside the list gets "fla_zongzi".
    static constexpr const char* names[] = {"fla_Fantuan",
                                            "fla_baozi",
                                            "fla_zongzi",
                                            "fla_hanbao",
                                            "fla_dangao",
                                            "pvp_fla_baozi",
                                            "pvp_fla_zongzi",
                                            "pvp_fla_hanbao",
                                            "pvp_fla_dangao",
                                            "fla_lajiao",
                                            ""};
    return camp >= 0 && camp < static_cast<int>(std::size(names)) ? names[camp] : "fla_zongzi";
}

std::string TableManager::getFlagNameByCamp(int camp) const {
    switch (camp) {
        case ECAMP_TYPE_Pvp2:
            return "fla_QiZhiShengJiLv";
        case ECAMP_TYPE_Pvp3:
            return "fla_QiZhiShengJiZi";
        case ECAMP_TYPE_Pvp4:
            return "fla_QiZhiShengJiHuang";
        default:
            return "fla_QiZhiShengJi";
    }
}

std::string TableManager::getAnimationNameByExpress(int express) const {
    // Not interchangeable with the list by camp: both agree from 0 to 4, but 5 is "fla_Redbaozi"
    // here and "pvp_fla_baozi" there. A value outside the list gives an empty name instead of a
    // substitute figure.
    static constexpr const char* names[] = {"fla_Fantuan", "fla_baozi",    "fla_zongzi",  "fla_hanbao",
                                            "fla_dangao",  "fla_Redbaozi", "fla_Grbaozi", "fla_Ppbaozi",
                                            "fla_Yebaozi", "fla_lajiao",   "fla_dacong",  "fla_jidan",
                                            "fla_nailao",  "fla_suantou",  "fla_xiami"};
    return express >= 0 && express < static_cast<int>(std::size(names)) ? names[express] : "";
}

int TableManager::getPropIdByType(int type) const {
    // The map is sorted by its key, so the first match is the one with the lowest id.
    for (const auto& [id, prop] : getPropInfoList()) {
        if (prop->type == type) return prop->id;
    }
    engine::log("[error] TableManager::getPropIdByType can't find this type :%d!", type);
    return -1;
}

std::string TableManager::getItemName(int id) const {
    // Asks without orLog, because a miss is normal here: diamonds, power and energy are no props
    // and take their names from the texts 700 to 702. An id that is neither gives an empty name.
    if (const PropInfo* prop = getPropInfoById(id)) return prop->propName;
    switch (id) {
        case ITEM_DIAMONDS:
            return getText(700);
        case ITEM_POWER:
            return getText(701);
        case ITEM_ENERGY:
            return getText(702);
        default:
            return "";
    }
}

const ShopInfo* TableManager::getShopInfoById(int id) const {
    return orLog(shop->getShopInfoByID(id), "getShopInfoById not find ShopInfo", id);
}

const ItemBuyInfo* TableManager::getItemBuyById(int id) const {
    return orLog(itemBuys->getItemBuyInfoByID(id), "getItemBuyById not find ItemBuyInfo", id);
}
