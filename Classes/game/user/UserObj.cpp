#include "game/user/UserObj.h"

#include <algorithm>
#include <cstdio>

#include <unistd.h>

#include "SaveData.pb.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/app/ChannelApi.h"
#include "game/app/HelperFunc.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/guide/GuideManager.h"
#include "game/login/LoginProxy.h"
#include "game/net/MessageIo.h"
#include "game/table/TableManager.h"
#include "game/user/SpendingTotals.h"
#include "game/user/StoreFile.h"

using engine::log;

namespace {

const std::string saveName = "userdata.db";
const char* const serverTimer = "save_lastserver";
constexpr int startPower = 50;
constexpr int firstLevel = 1010;
constexpr int propSlots = 3;
constexpr int operatorWithoutLimits = 999;
constexpr uint64_t secondsPerDay = 86400;
constexpr uint64_t monthCardSeconds = 30 * secondsPerDay;
constexpr float serverTimeInterval = 180;

std::string defaultLoginServer = "localhost:8083";

uint64_t deviceTime() {
    return static_cast<uint64_t>(engine::Clock::seconds());
}

// The first entry of a list whose key has that value; null when there is none.
template <class List, class Key>
auto findEntry(List& list, Key key, uint32_t value) {
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const auto& entry) { return (entry.*key)() == value; });
    return found == list.end() ? nullptr : &*found;
}

// The same, for a list that gets a new entry then.
template <class List, class Entry>
Entry& entryOf(List* list, uint32_t (Entry::*key)() const, void (Entry::*setKey)(uint32_t), uint32_t value) {
    if (Entry* found = findEntry(*list, key, value)) return *found;
    Entry* added = list->Add();
    (added->*setKey)(value);
    return *added;
}

// False: nothing could be read. Damaged bytes give what was readable of them.
bool parseRecord(const std::string& bytes, pelko::UserData& record) {
    return record.ParsePartialFromString(bytes) || record.ByteSizeLong() > 0;
}

}  // namespace

class UserObj::OneSave {
public:
    explicit OneSave(UserObj& user) : user(user) { ++user.openSaves; }
    ~OneSave() {
        if (--user.openSaves == 0 && user.saveWanted) user.savePlayerData();
    }

private:
    UserObj& user;
};

UserObj::UserObj()
    : mUserData(std::make_unique<pelko::UserData>()),
      power(*this, *mUserData, EnergyPool::Kind::pve),
      energy(*this, *mUserData, EnergyPool::Kind::pvp) {
    initPlayerData();
}

UserObj::~UserObj() = default;

// ---- The file

void UserObj::initPlayerData() {
    const uint64_t now = deviceTime();
    pelko::UserData& record = *mUserData;
    record.Clear();
    record.set_uin(static_cast<uint64_t>(HelperFunc::getRandomValule(10000, 9999999)));
    record.set_lastsave(now);
    record.set_power(startPower);
    record.set_energy(startPower);
    record.set_gold(0);
    record.set_openid("");
    record.set_maxopencheckpoint(0);
    record.set_curcheckpoint(0);
    record.set_playername("");
    record.set_playericon(0);
    record.set_inputid("");
    record.set_version(1);
    for (pelko::Recovery* recovery : {record.mutable_re_power(), record.mutable_re_energy()}) {
        recovery->set_re_0(0);
        recovery->set_re_12(0);
        recovery->set_save_t(now);
        recovery->set_limit(startPower);
    }
    pelko::CheckPtSaveData* level = record.add_checkpoint();
    level->set_id(firstLevel);
    level->set_pass(1);
    level->set_stars(0);
    // These lists begin with an empty entry, and the missions with an empty record.
    record.add_guidedata();
    record.add_propdata();
    record.add_lostpointdata();
    record.mutable_missiondata();
    mCheckPointMap.clear();
    mPropMap.clear();
    mLostPointMap.clear();
}

void UserObj::initUserObj() {
    mNoSaveData = !loadDataFromFile(saveName);
    if (mNoSaveData && access(StoreFile::temporaryPath(saveName).c_str(), F_OK) == 0) {
        if (StoreFile::recover(saveName)) {
            mNoSaveData = !loadDataFromFile(saveName);
        } else {
            log("[error]UserObj::initUserObj rename result is %d", -1);
        }
    }
    loadPlayerData();
    resetPower();
    Singleton<GuideManager>::Get()->initGuideData();
}

bool UserObj::loadDataFromFile(const std::string& name) {
    const std::string bytes = StoreFile::read(name);
    pelko::UserData read;
    if (bytes.empty() || !parseRecord(bytes, read)) return false;
    mUserData->Swap(&read);
    mCheckPointMap.clear();  // referred to the old entries
    completeLoginData();
    return true;
}

void UserObj::completeLoginData() {
    if (!mUserData->has_logindata()) return;
    pelko::LoginData& login = *mUserData->mutable_logindata();
    if (!login.has_lastservertime()) login.set_lastservertime(0);
    if (!login.has_gameservername()) login.set_gameservername("gamed0");
    if (!login.has_loginserverdir()) login.set_loginserverdir(defaultLoginServer);
}

void UserObj::loadPlayerData() {
    mPropMap.clear();
    for (const auto& prop : mUserData->propdata()) {
        if (prop.count() != 0) mPropMap.emplace(prop.id(), prop.count());
    }
    mPropItemMap.clear();
    for (const auto& slot : mUserData->propitmedata()) {
        if (slot.pos() >= 1 && slot.pos() <= propSlots) mPropItemMap.emplace(slot.pos(), slot.id());
    }
    mCheckPointMap.clear();
    for (auto& level : *mUserData->mutable_checkpoint()) mCheckPointMap.emplace(level.id(), &level);
    mLostPointMap.clear();
    for (const auto& step : mUserData->lostpointdata()) mLostPointMap.emplace(step.id(), step.pass());
    mAchieveTipMap.clear();
    for (const uint32_t tip : mUserData->achievedata().tipid()) mAchieveTipMap.emplace(tip, 1);
}

void UserObj::saveToFile() {
    using namespace pelko;
    for (const auto& [id, count] : mPropMap) {
        entryOf(mUserData->mutable_propdata(), &PropSaveData::id, &PropSaveData::set_id, id).set_count(count);
    }
    for (const auto& [slot, id] : mPropItemMap) {
        entryOf(mUserData->mutable_propitmedata(), &PropItmeSaveData::pos, &PropItmeSaveData::set_pos, slot)
            .set_id(id);
    }
    for (const auto& [key, reported] : mLostPointMap) {
        entryOf(mUserData->mutable_lostpointdata(), &LostPointData::id, &LostPointData::set_id, key)
            .set_pass(reported);
    }
    mUserData->clear_achievedata();
    for (const auto& [tip, shown] : mAchieveTipMap) mUserData->mutable_achievedata()->add_tipid(tip);
    savePlayerData();
}

void UserObj::savePlayerData() {
    if (mNoSaveData) return;  // the default profile must not take the place of the real one
    saveWanted = openSaves > 0;
    if (saveWanted) return;
    std::string bytes;
    if (MessageIo::write(*mUserData, bytes)) StoreFile::write(saveName, bytes);
}

void UserObj::update(float seconds) {
    if (mNoSaveData) return;
    updatePvpPower(seconds);
    updatePvePower(seconds);
    updateLastServerTime();
}

// ---- Who the player is

uint64_t UserObj::getUin() const {
    return mUserData->uin();
}
void UserObj::setUin(uint32_t uin) {
    mUserData->set_uin(uin);
}

std::string UserObj::getPlayerName() const {
    constexpr size_t shownOfOpenId = 7;
    const std::string& name = mUserData->playername();
    return name.empty() ? mUserData->openid().substr(0, shownOfOpenId) : name;
}

void UserObj::setPlayerName(const std::string& name) {
    mUserData->set_playername(name);
}
std::string UserObj::getOpenID() const {
    return mUserData->openid();
}
void UserObj::setOpenID(const std::string& openId) {
    mUserData->set_openid(openId);
}
std::string UserObj::getInputID() const {
    return mUserData->inputid();
}
void UserObj::setInputID(const std::string& inputId) {
    mUserData->set_inputid(inputId);
}
int UserObj::getPlayerIconID() const {
    return static_cast<int>(mUserData->playericon());
}
void UserObj::setPlayerIconID(int icon) {
    mUserData->set_playericon(static_cast<uint32_t>(icon));
}

void UserObj::resetPower() {
    if (mNoSaveData) return;
    const OneSave save(*this);
    const uint64_t now = deviceTime();
    power.recoverSince(now);
    energy.recoverSince(now);
}

// ---- Levels

int UserObj::getCheckPointState(int id) const {
    const auto level = mCheckPointMap.find(id);
    return level == mCheckPointMap.end() ? 0 : static_cast<int>(level->second->pass());
}

int UserObj::getCheckPointStar(int id) const {
    const auto level = mCheckPointMap.find(id);
    return level == mCheckPointMap.end() ? 0 : static_cast<int>(level->second->stars());
}

void UserObj::updateCheckPoint(int id, int state, int stars) {
    const auto [place, added] = mCheckPointMap.try_emplace(id, nullptr);
    if (added) place->second = mUserData->add_checkpoint();
    pelko::CheckPtSaveData& level = *place->second;
    level.set_id(static_cast<uint32_t>(id));
    level.set_pass(std::max(level.pass(), static_cast<uint32_t>(state)));
    level.set_stars(std::max(level.stars(), static_cast<uint32_t>(stars)));
}

void UserObj::setCheckPointStar(int id, int stars) {
    constexpr int passed = 2;
    if (!mCheckPointMap.contains(id)) updateCheckPoint(id, passed, stars);
    mCheckPointMap[id]->set_stars(static_cast<uint32_t>(stars));
}

int UserObj::getTotalStars() const {
    int total = 0;
    for (const auto& [id, level] : mCheckPointMap) total += static_cast<int>(level->stars());
    return total;
}

int UserObj::getTotalStars(eWorldType world) const {
    int total = 0;
    for (const auto& [id, level] : mCheckPointMap) {
        if (id / 1000 == world) total += static_cast<int>(level->stars());
    }
    return total;
}

int UserObj::getMaxOpenCheckPoint() const {
    return static_cast<int>(mUserData->maxopencheckpoint());
}
void UserObj::setMaxOpenCheckPoint(int id) {
    mUserData->set_maxopencheckpoint(static_cast<uint32_t>(id));
}

// ---- Things that happen once

void UserObj::setGuideFinish(int id) {
    entryOf(mUserData->mutable_guidedata(), &pelko::GuideSaveData::guideid,
            &pelko::GuideSaveData::set_guideid, static_cast<uint32_t>(id))
        .set_pass(1);
}

bool UserObj::getGuideFinish(int id) const {
    const auto* guide =
        findEntry(mUserData->guidedata(), &pelko::GuideSaveData::guideid, static_cast<uint32_t>(id));
    return guide && guide->pass() != 0;
}

bool UserObj::getReceiveAward(int id) const {
    const auto* gift =
        findEntry(mUserData->awarddata(), &pelko::AwardSaveData::id, static_cast<uint32_t>(id));
    return gift && gift->receive() == 1;
}

void UserObj::setReceiveAward(int id) {
    const int known = mUserData->awarddata_size();
    entryOf(mUserData->mutable_awarddata(), &pelko::AwardSaveData::id, &pelko::AwardSaveData::set_id,
            static_cast<uint32_t>(id))
        .set_receive(1);
    log("[trace]UserObj::setReceiveAward%d save to file", mUserData->awarddata_size() == known ? 1 : 2);
    savePlayerData();
}

int UserObj::getOneLostPointData(int key) const {
    const auto step = mLostPointMap.find(key);
    return step == mLostPointMap.end() ? -1 : step->second;
}

void UserObj::updateLostPointData(int key, bool reported, bool save) {
    mLostPointMap[key] = reported ? 1 : 0;
    if (!save) return;
    log("[trace]UserObj::updateLostPointData save to file");
    saveToFile();
}

bool UserObj::isAchieveTip(int id) const {
    return mAchieveTipMap.contains(id);
}
void UserObj::setAchieveTip(int id) {
    mAchieveTipMap.emplace(id, 1);
}

// ---- Diamonds, props and what was bought

int UserObj::getGoldCoin() const {
    return static_cast<int>(mUserData->gold());
}

void UserObj::setGoldCoin(int count, bool save) {
    mUserData->set_gold(static_cast<uint32_t>(count));
    if (!save) return;
    saveToFile();
    log("[trace]UserObj::setGoldCoin num is %d save to file", count);
}

void UserObj::addGoldCoin(int amount) {
    setGoldCoin(std::max(getGoldCoin() + amount, 0), true);
}

int UserObj::getProp(int id) const {
    const auto prop = mPropMap.find(id);
    return prop == mPropMap.end() ? 0 : prop->second;
}

void UserObj::setProp(int id, int count, bool save) {
    mPropMap[id] = count;
    if (!save) return;
    log("[trace]UserObj::setProp save to file");
    saveToFile();
}

void UserObj::addProp(int id, int amount) {
    setProp(id, getProp(id) + amount, true);
}

int UserObj::getPropItem(int slot) const {
    const auto item = mPropItemMap.find(slot);
    return item == mPropItemMap.end() ? 0 : item->second;
}

void UserObj::setPropItem(int slot, int id) {
    mPropItemMap[slot] = id;
    log("[trace]UserObj::setPropItem save to file");
    saveToFile();
}

void UserObj::cleanPropItem(int id) {
    for (auto& [slot, prop] : mPropItemMap) {
        if (prop == id) prop = 0;
    }
}

bool UserObj::receveGift(int giftId) {
    const GiftAward* gift = Singleton<TableManager>::Get()->getGiftAward(giftId);
    if (!gift) return false;
    const OneSave save(*this);
    MessageManager& bus = *Singleton<MessageManager>::Get();
    if (gift->diamond > 0) {
        addGoldCoin(gift->diamond);
        char change[96];
        std::snprintf(change, sizeof change, "%d %d %d %d %d %s", 1, 1, 0, gift->diamond, getGoldCoin(),
                      "UserObj::receveGift");
        bus.sendMessage(MSG_MONEY_CHANGE, change);
    }
    if (gift->pvePower > 0) {
        addPvePower(gift->pvePower, false);
        bus.sendMessage(MSG_POWER_CHANGED, "");
    }
    if (gift->pvpPower > 0) {
        addPvpPower(gift->pvpPower, false);
        bus.sendMessage(MSG_ENERGY_CHANGE, "");
    }
    for (const auto& [prop, count] : gift->items) addProp(prop, count);
    log("[trace]UserObj::receveGift save to file");
    savePlayerData();
    return true;
}

int UserObj::getBuyHisCountByID(int id) const {
    const auto* bought =
        findEntry(mUserData->shopbuyhisdata(), &pelko::ShopBuyHisData::id, static_cast<uint32_t>(id));
    return bought ? static_cast<int>(bought->count()) : 0;
}

void UserObj::setBuyHisData(int id, int count) {
    entryOf(mUserData->mutable_shopbuyhisdata(), &pelko::ShopBuyHisData::id, &pelko::ShopBuyHisData::set_id,
            static_cast<uint32_t>(id))
        .set_count(static_cast<uint32_t>(count));
}

void UserObj::addBuyHisData(int id, int amount) {
    setBuyHisData(id, getBuyHisCountByID(id) + amount);
}

int UserObj::getPvpFlag() const {
    return static_cast<int>(mUserData->pvpflag());
}
void UserObj::setPvpFlag(int value) {
    mUserData->set_pvpflag(static_cast<uint32_t>(value));
}

// ---- Servers and time

void UserObj::setDefaultLoginServer(const std::string& address) {
    defaultLoginServer = address;
}

uint64_t UserObj::getNowTime() const {
    const uint64_t serverTime = Singleton<LoginProxy>::Get()->getServerTime();
    return serverTime != 0 ? serverTime : deviceTime();
}

bool UserObj::isInitLoginData() {
    if (!mUserData->has_logindata()) {
        mUserData->mutable_logindata();
        completeLoginData();
    }
    return true;
}

uint64_t UserObj::getLastServerTime() {
    isInitLoginData();
    return mUserData->logindata().lastservertime();
}

void UserObj::setGameServerId(const std::string& name) {
    isInitLoginData();
    mUserData->mutable_logindata()->set_gameservername(name);
    TimeCalculator& timers = *Singleton<TimeCalculator>::Get();
    if (timers.hasKey(serverTimer)) return;
    serverTimeUnsaved = true;
    timers.createTimeCalcultor(serverTimer, serverTimeInterval);
}

std::string UserObj::getGameServerName() {
    isInitLoginData();
    return mUserData->logindata().gameservername();
}

void UserObj::setLoginServerDir(const std::string& address) {
    isInitLoginData();
    mUserData->mutable_logindata()->set_loginserverdir(address);
}

std::string UserObj::getLoginServerDir() {
    isInitLoginData();
    return mUserData->logindata().loginserverdir();
}

void UserObj::setGameServerDir(const std::string& address) {
    pelko::LoginData& login = *mUserData->mutable_logindata();
    // Not isInitLoginData(): a record made here has an empty login address. Its required fields must be
    // there.
    if (!login.has_gameserverdir()) {
        login.set_gameservername(login.gameservername());
        login.set_lastservertime(login.lastservertime());
        login.set_loginserverdir(login.loginserverdir());
    }
    login.set_gameserverdir(address);
}

std::string UserObj::getGameServerDir() const {
    return mUserData->logindata().gameserverdir();
}

void UserObj::updateLastServerTime() {
    TimeCalculator& timers = *Singleton<TimeCalculator>::Get();
    if (!timers.hasKey(serverTimer)) return;
    LoginProxy& login = *Singleton<LoginProxy>::Get();
    const uint64_t serverTime = login.getServerTime();
    const auto store = [&] {
        isInitLoginData();
        mUserData->mutable_logindata()->set_lastservertime(serverTime);
        savePlayerData();
    };
    if (!login.checkLogin(false)) {
        timers.removeTimeCalcultor(serverTimer);
        store();
        return;
    }
    if (serverTimeUnsaved && serverTime != 0) {
        serverTimeUnsaved = false;
        store();
    }
    if (timers.getTimeLeft(serverTimer) <= 0) {
        store();
        timers.resetTimeCalcultor(serverTimer);
    }
}

// ---- Month card, spending limits, daily missions

bool UserObj::isCanGetMonthCard() const {
    return mUserData->has_monthcardendtime() && getNowTime() <= mUserData->monthcardendtime();
}

void UserObj::buyMonthCard() {
    mUserData->set_monthcardendtime(std::max(getNowTime(), mUserData->monthcardendtime()) + monthCardSeconds);
    log("[trace] UserObj::buyMonthCard save to file ");
    Singleton<MessageManager>::Get()->sendMessage(MSG_DAY_MISSION, "1");
    savePlayerData();
}

int UserObj::getMonthCardLeft() const {
    return isCanGetMonthCard()
               ? static_cast<int>((mUserData->monthcardendtime() - getNowTime()) / secondsPerDay)
               : 0;
}

bool UserObj::isInitCostData() {
    if (!mUserData->has_mcostdata()) {
        pelko::CostData& cost = *mUserData->mutable_mcostdata();
        cost.set_costday(0);
        cost.set_costmoney(0);
        cost.set_costmonth(0);
        cost.set_costmonthmoney(0);
    }
    return true;
}

void UserObj::addCostMoney(int amount) {
    isInitCostData();
    SpendingTotals::add(*mUserData->mutable_mcostdata(), getNowTime(), static_cast<uint32_t>(amount));
}

bool UserObj::isCostMax(int amount) {
    if (Singleton<ChannelApi>::Get()->getOperatorId() == operatorWithoutLimits) return false;
    isInitCostData();
    const PayLimit* limit = Singleton<TableManager>::Get()->getPayLimit();
    return limit && SpendingTotals::passes(
                        mUserData->mcostdata(), getNowTime(), static_cast<uint32_t>(amount),
                        static_cast<uint32_t>(limit->dayLimit), static_cast<uint32_t>(limit->monthLimit));
}

pelko::MissionState* UserObj::getMissionStateObjById(int id) {
    if (!mUserData->has_missiondata()) return nullptr;
    auto& missions = *mUserData->mutable_missiondata()->mutable_missionstates();
    log("[trace mission]   local mission count: %d ", missions.size());
    for (auto& mission : missions) {
        if (mission.has_missionid() && mission.missionid() == static_cast<uint32_t>(id)) return &mission;
    }
    return nullptr;
}

bool UserObj::updateMissionInfo(int id, int state) {
    if (!mUserData->has_missiondata()) return false;
    pelko::MissionState* mission = getMissionStateObjById(id);
    if (!mission) {
        mission = mUserData->mutable_missiondata()->add_missionstates();
        mission->set_value(0);
    }
    mission->set_missionid(static_cast<uint32_t>(id));
    mission->set_state(static_cast<uint32_t>(state));
    return true;
}

bool UserObj::updateMissinValue(int id, int value) {
    if (!mUserData->has_missiondata()) return false;
    pelko::MissionState* mission = getMissionStateObjById(id);
    if (!mission) {
        mission = mUserData->mutable_missiondata()->add_missionstates();
        mission->set_state(0);
    }
    mission->set_missionid(static_cast<uint32_t>(id));
    mission->set_value(static_cast<uint32_t>(value));
    return true;
}

// The two readers take the last entry of a mission, unlike everything else.
int UserObj::getMissionStateById(int id) const {
    int state = 0;
    for (const auto& mission : mUserData->missiondata().missionstates()) {
        if (!mission.has_missionid() || mission.missionid() != static_cast<uint32_t>(id) ||
            !mission.has_state())
            continue;
        state = static_cast<int>(mission.state());
        log("[trace ] mission.state === %d", state);
    }
    return state;
}

int UserObj::getMissionValueById(int id) const {
    int value = 0;
    for (const auto& mission : mUserData->missiondata().missionstates()) {
        if (!mission.has_missionid() || mission.missionid() != static_cast<uint32_t>(id) ||
            !mission.has_state())
            continue;
        value = static_cast<int>(mission.value());
        log("[trace ] mission.value === %d", value);
    }
    return value;
}

void UserObj::setMissionUpdateTime(int time) {
    if (!mUserData->has_missiondata()) {
        mUserData->mutable_missiondata();
        return;
    }
    mUserData->mutable_missiondata()->set_missionresettime(static_cast<uint32_t>(time));
    saveToFile();
}

int UserObj::getMissionUpdateTime() const {
    return static_cast<int>(mUserData->missiondata().missionresettime());
}

// ---- The server's copy of the record

std::string UserObj::getPlayerDataStr() const {
    std::string bytes;
    if (!mNoSaveData) MessageIo::write(*mUserData, bytes);
    return bytes;
}

void UserObj::setPlayerDataStr(const std::string& data) {
    pelko::UserData server;
    if (parseRecord(data, server)) mUserData->Swap(&server);
    completeLoginData();
    loadPlayerData();
    Singleton<GuideManager>::Get()->initGuideData();
    MessageManager& bus = *Singleton<MessageManager>::Get();
    bus.sendMessage(MSG_MONEY_CHANGE, "");
    bus.sendMessage(MSG_CHANGE_NAME, "1");
    setSaveDataOnLine(true);
}

unsigned UserObj::getCurSaveDataVersion() const {
    return mUserData->has_version() ? mUserData->version() : 1;
}

void UserObj::setCurSaveDataVersion(int version) {
    if (mUserData->has_version()) mUserData->set_version(static_cast<uint32_t>(version));
}

bool UserObj::syncSaveDataServer(const pelko::UserData& server) {
    if (!server.has_version()) return true;
    const unsigned version = getCurSaveDataVersion();
    if (version >= server.version()) {
        setCurSaveDataVersion(static_cast<int>(version + 1));
        return true;
    }
    const OneSave save(*this);
    if (server.gold() > mUserData->gold()) {
        setGoldCoin(static_cast<int>(server.gold()), false);
        setPvePower(static_cast<int>(server.power()));
        setPvpPower(static_cast<int>(server.energy()));
        setPvePowerLimit(static_cast<int>(server.re_power().limit()), false);
        setPvpPowerLimit(static_cast<int>(server.re_energy().limit()));
        syncProp(server);
        syncGuide(server);
    }
    if (server.maxopencheckpoint() > mUserData->maxopencheckpoint()) {
        setMaxOpenCheckPoint(static_cast<int>(server.maxopencheckpoint()));
        syncCheckPoint(server);
    }
    Singleton<GuideManager>::Get()->initGuideData();
    setCurSaveDataVersion(static_cast<int>(version + 1));
    loadPlayerData();
    savePlayerData();
    return true;
}

// The copies carry just these fields, each of them set.
bool UserObj::syncProp(const pelko::UserData& server) {
    mUserData->clear_propdata();
    for (const auto& theirs : server.propdata()) {
        pelko::PropSaveData& prop = *mUserData->add_propdata();
        prop.set_count(theirs.count());
        prop.set_id(theirs.id());
    }
    return true;
}

bool UserObj::syncCheckPoint(const pelko::UserData& server) {
    mCheckPointMap.clear();  // refers to the entries that go now
    mUserData->clear_checkpoint();
    for (const auto& theirs : server.checkpoint()) {
        pelko::CheckPtSaveData& level = *mUserData->add_checkpoint();
        level.set_id(theirs.id());
        level.set_pass(theirs.pass());
        level.set_stars(theirs.stars());
    }
    return true;
}

bool UserObj::syncGuide(const pelko::UserData& server) {
    mUserData->clear_guidedata();
    for (const auto& theirs : server.guidedata()) {
        pelko::GuideSaveData& guide = *mUserData->add_guidedata();
        guide.set_guideid(theirs.guideid());
        guide.set_pass(theirs.pass());
    }
    return true;
}
