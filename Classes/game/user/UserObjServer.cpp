/*
 * Keeps the player's record in step with the server. It stores the server's time and addresses in
 * the record, dates the month card, the spending and the missions by that time, and merges the
 * server's copy into the local record. syncSaveDataServer chooses the way: a record marked as new
 * gives way to a copy with progress through setPlayerDataStr, which then brings the player's own
 * winnings back with keepOwn; another record takes over single parts. The numbers in newrecords
 * tell which beginnings have gone into a record already, so that nothing is added twice. While
 * mNoSaveData is set, getPlayerDataStr gives out nothing.
 */
#include <algorithm>
#include <random>

#include "SaveData.pb.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/guide/GuideManager.h"
#include "game/login/LoginProxy.h"
#include "game/meta/eDayMission.h"
#include "game/net/MessageIo.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/user/MailData.h"
#include "game/user/SpendingTotals.h"
#include "game/user/UserObj.h"

// What of the player's record goes by the server: its time, its addresses, and its own copy of the record.

using engine::log;

namespace {

const char* const serverTimer = "save_lastserver";
constexpr float serverTimeInterval = 180;
constexpr int operatorWithoutLimits = 999;
constexpr uint64_t secondsPerDay = 86400;
// Thirty days are 30 * 86400 = 2592000 seconds.
constexpr uint64_t monthCardSeconds = 30 * secondsPerDay;

std::string defaultLoginServer = "localhost:8083";

// The readers of a mission take its last entry that has a state; all else takes the first.
int lastOf(const pelko::MissionInfo& missions, int id, const char* name,
           uint32_t (pelko::MissionState::*value)() const) {
    // Stays 0 if no entry fits, so a mission that isn't there reads like one in state 0. Of two
    // entries for mission 5 with the states 1 and 2, the result is 2.
    int last = 0;
    for (const auto& mission : missions.missionstates()) {
        if (!mission.has_missionid() || mission.missionid() != static_cast<uint32_t>(id)) continue;
        if (!mission.has_state()) continue;
        last = static_cast<int>((mission.*value)());
        log("[trace ] mission.%s === %d", name, last);
    }
    return last;
}

// Whether anything has been won, bought or paid.
bool hasProgress(const pelko::UserData& record) {
    // A month card counts even after it has run out, since its mere presence is asked for; a prop
    // with a count of 0 doesn't count.
    const auto& props = record.propdata();
    return record.gold() > 0 || record.maxopencheckpoint() > 0 || record.has_monthcardendtime() ||
           record.shopbuyhisdata_size() > 0 ||
           std::any_of(props.begin(), props.end(), [](const auto& prop) { return prop.count() > 0; });
}

bool knows(const pelko::UserData& record, uint32_t number) {
    return std::ranges::find(record.newrecords(), number) != record.newrecords().end();
}

// With 30 here and 50 there, the result is 80 if it adds up and 50 otherwise.
int join(int theirs, int ours, bool addsUp) {
    return addsUp ? theirs + ours : std::max(theirs, ours);
}

}  // namespace

// ---- Servers and time

void UserObj::setDefaultLoginServer(const std::string& address) {
    defaultLoginServer = address;
}

// A server time of 0 means that none is known yet, and then the device's clock stands in. So the
// time may jump, also backwards, once the server has answered.
uint64_t UserObj::getNowTime() const {
    const uint64_t serverTime = Singleton<LoginProxy>::Get()->getServerTime();
    return serverTime != 0 ? serverTime : static_cast<uint64_t>(engine::Clock::seconds());
}

// The answer is true in any case. What matters is the effect: afterwards the login data are there
// with their required fields. The getters that call this may therefore change the record and can't
// be const.
bool UserObj::isInitLoginData() {
    if (!mUserData->has_logindata()) {
        mUserData->mutable_logindata();
        completeLoginData();
    }
    return true;
}

// What lacks a required field can't be saved.
void UserObj::completeLoginData() {
    // Doesn't create login data, and fills in just the fields that are absent: values that are
    // there stay.
    if (!mUserData->has_logindata()) return;
    pelko::LoginData& login = *mUserData->mutable_logindata();
    if (!login.has_lastservertime()) login.set_lastservertime(0);
    if (!login.has_gameservername()) login.set_gameservername("gamed0");
    if (!login.has_loginserverdir()) login.set_loginserverdir(defaultLoginServer);
}

uint64_t UserObj::getLastServerTime() {
    isInitLoginData();
    return mUserData->logindata().lastservertime();
}

void UserObj::setGameServerId(const std::string& name) {
    isInitLoginData();
    mUserData->mutable_logindata()->set_gameservername(name);
    // The countdown marks that updateLastServerTime has work to do. While it runs, a further call
    // changes the name alone. A new one sets serverTimeUnsaved, so the first known time is stored
    // at once and not after a whole interval.
    if (countdowns().hasKey(serverTimer)) return;
    serverTimeUnsaved = true;
    countdowns().createTimeCalcultor(serverTimer, serverTimeInterval);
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
        // Writing back what the getter returns changes no value, but it marks the field as
        // present; an absent one gets its default that way.
        login.set_gameservername(login.gameservername());
        login.set_lastservertime(login.lastservertime());
        login.set_loginserverdir(login.loginserverdir());
    }
    login.set_gameserverdir(address);
}

// Reads without creating anything: if the login data are absent, this is the default of the field,
// and the record stays as it was.
std::string UserObj::getGameServerDir() const {
    return mUserData->logindata().gameserverdir();
}

void UserObj::updateLastServerTime() {
    if (!countdowns().hasKey(serverTimer)) return;
    LoginProxy& login = *Singleton<LoginProxy>::Get();
    const uint64_t serverTime = login.getServerTime();
    const auto store = [&] {
        isInitLoginData();
        mUserData->mutable_logindata()->set_lastservertime(serverTime);
        savePlayerData();
    };
    // Without a login the time is stored once more and the countdown goes, so later calls return
    // at the top until setGameServerId makes a new one.
    if (!login.checkLogin(false)) {
        countdowns().removeTimeCalcultor(serverTimer);
        store();
        return;
    }
    // Happens once for each new countdown, as soon as the server's time is known. The removal of
    // old mail waits for that too.
    if (serverTimeUnsaved && serverTime != 0) {
        serverTimeUnsaved = false;
        store();
        Singleton<MailData>::Get()->removeOldMail();
    }
    // Started again after the store, so the next one follows a full interval later.
    if (countdowns().getTimeLeft(serverTimer) <= 0) {
        store();
        countdowns().resetTimeCalcultor(serverTimer);
    }
}

// ---- Month card, spending limits, daily missions

bool UserObj::isCanGetMonthCard() const {
    // The second in which the card ends still belongs to it.
    return mUserData->has_monthcardendtime() && getNowTime() <= mUserData->monthcardendtime();
}

// Until the server has told its time, the device's clock counts, which may be behind.
void UserObj::buyMonthCard() {
    // A running card is prolonged from its end: with ten days left, the new end is forty days
    // away. The last stored server time keeps a device clock that is behind from starting the card
    // too early.
    const uint64_t start = std::max({getNowTime(), getLastServerTime(), mUserData->monthcardendtime()});
    mUserData->set_monthcardendtime(start + monthCardSeconds);
    log("[trace] UserObj::buyMonthCard save to file ");
    postMessage(MSG_DAY_MISSION, MISSION_MONTH_CARD);
    savePlayerData();
}

// Whole days, rounded down: 100000 seconds left give 1, and 80000 give 0 although the card is
// still valid. Asking isCanGetMonthCard first keeps the unsigned difference from wrapping around
// when the card has ended.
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

// The amount mustn't be negative: the cast would turn -1 into 4294967295.
void UserObj::addCostMoney(int amount) {
    isInitCostData();
    SpendingTotals::add(*mUserData->mutable_mcostdata(), getNowTime(), static_cast<uint32_t>(amount));
}

// Just asks whether the amount would pass a limit; addCostMoney does the booking. Without a row of
// limits, nothing is too much.
bool UserObj::isCostMax(int amount) {
    if (Singleton<ChannelApi>::Get()->getOperatorId() == operatorWithoutLimits) return false;
    isInitCostData();
    const PayLimit* limit = Singleton<TableManager>::Get()->getPayLimit();
    return limit && SpendingTotals::passes(
                        mUserData->mcostdata(), getNowTime(), static_cast<uint32_t>(amount),
                        static_cast<uint32_t>(limit->dayLimit), static_cast<uint32_t>(limit->monthLimit));
}

// Returns the first entry with this id, or null if there is none or no mission data at all. The
// entry belongs to the record, so the pointer mustn't outlive a change that clears or replaces the
// mission data.
pelko::MissionState* UserObj::getMissionStateObjById(int id) {
    if (!mUserData->has_missiondata()) return nullptr;
    auto& missions = *mUserData->mutable_missiondata()->mutable_missionstates();
    log("[trace mission]   local mission count: %d ", missions.size());
    for (auto& mission : missions) {
        if (mission.has_missionid() && mission.missionid() == static_cast<uint32_t>(id)) return &mission;
    }
    return nullptr;
}

pelko::MissionState* UserObj::missionToChange(int id) {
    if (!mUserData->has_missiondata()) return nullptr;
    if (pelko::MissionState* known = getMissionStateObjById(id)) return known;
    pelko::MissionState* mission = mUserData->mutable_missiondata()->add_missionstates();
    mission->set_missionid(static_cast<uint32_t>(id));
    // The state has to be set even though it is 0: lastOf passes over entries that have none, and
    // the value would not be found either.
    mission->set_state(0);
    mission->set_value(0);
    return mission;
}

// False means that the record has no mission data; a mission that is merely unknown is added. The
// change isn't saved here.
bool UserObj::updateMissionInfo(int id, int state) {
    pelko::MissionState* mission = missionToChange(id);
    if (mission) mission->set_state(static_cast<uint32_t>(state));
    return mission != nullptr;
}

bool UserObj::updateMissinValue(int id, int value) {
    pelko::MissionState* mission = missionToChange(id);
    if (mission) mission->set_value(static_cast<uint32_t>(value));
    return mission != nullptr;
}

int UserObj::getMissionStateById(int id) const {
    return lastOf(mUserData->missiondata(), id, "state", &pelko::MissionState::state);
}
int UserObj::getMissionValueById(int id) const {
    return lastOf(mUserData->missiondata(), id, "value", &pelko::MissionState::value);
}

void UserObj::setMissionUpdateTime(int time) {
    // Creates the mission data if they are absent. From then on updateMissionInfo and
    // updateMissinValue have something to write to.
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

bool UserObj::isNew() const {
    return mUserData->isnew();
}

// Takes the mark of a new record away whichever way ready goes, so isNew has to be asked before
// this call.
void UserObj::setSaveDataOnLine(bool ready) {
    mNoSaveData = !ready;
    mUserData->clear_isnew();
}

void UserObj::beginNew() {
    mUserData->set_isnew(true);
    // The number of this beginning has to stand first, because keepOwn looks for entry 0 in the
    // server's copy.
    mUserData->clear_newrecords();
    mUserData->add_newrecords(std::random_device{}());  // two phones may start in the same second
}

// One without anything won is as good as new. Older builds left no mark: who has never been at a server knows
// neither its address nor its time, and still has the id that was drawn for him.
void UserObj::markIfNew() {
    // Without progress there is nothing to lose, so such a record gets a fresh number each time.
    if (!hasProgress(*mUserData)) {
        beginNew();
    } else if (!isNew() && mUserData->newrecords_size() == 0 && getGameServerDir().empty() &&
               mUserData->logindata().lastservertime() == 0) {
        beginNew();
        // Takes the place of the random number that beginNew has just added.
        mUserData->set_newrecords(0, static_cast<uint32_t>(getUin()));
    }
}

void UserObj::addNewRecords(const pelko::UserData& other) {
    for (const uint32_t number : other.newrecords()) {
        if (!knows(*mUserData, number)) mUserData->add_newrecords(number);
    }
}

void UserObj::setPlayerDataStr(const std::string& data) {
    // A full copy, made before the record is replaced: afterwards the player's own values can be
    // had from here alone.
    pelko::UserData own = *mUserData;
    if (replaceRecord(data) == 0) return setSaveDataOnLine(true);
    // The addresses that have just led to the server, not those that were good when it got its copy; and what
    // this device's files may hold still.
    if (own.has_logindata()) *mUserData->mutable_logindata() = own.logindata();
    *mUserData->mutable_creditedmails() = own.creditedmails();
    mUserData->set_creditedpayments(own.creditedpayments());
    loadPlayerData();
    setSaveDataOnLine(true);
    // With a higher version than the copy, other phones take over what is new.
    const bool hasOwn = hasProgress(own);
    // A copy of version 7 becomes 8 if the player had progress of his own and stays 7 if not. One
    // without a version becomes at least 1.
    mUserData->set_version(std::max(mUserData->version() + hasOwn, 1u));
    {
        const OneSave save(*this);
        syncGuide(own);
        if (hasOwn) keepOwn(own);
        resetPower();
    }
    Singleton<GuideManager>::Get()->initGuideData();
    postMessage(MSG_MONEY_CHANGE);
    postMessage(MSG_CHANGE_NAME, 1);
}

unsigned UserObj::getCurSaveDataVersion() const {
    return mUserData->has_version() ? static_cast<unsigned>(toCount(mUserData->version())) : 1;
}

// A record without a version stays without one, and getCurSaveDataVersion goes on answering 1 for
// it.
void UserObj::setCurSaveDataVersion(int version) {
    if (mUserData->has_version()) mUserData->set_version(static_cast<uint32_t>(version));
}

bool UserObj::syncSaveDataServer(const pelko::UserData& server) {
    const OneSave save(*this);
    savePlayerData();  // the server gets it next, and a start after a crash has to know that
    // Has to come before setSaveDataOnLine, which clears the mark. The partial form of serializing
    // also takes a copy that lacks required fields.
    if (isNew() && hasProgress(server)) {
        setPlayerDataStr(server.SerializePartialAsString());
        return true;
    }
    setSaveDataOnLine(true);
    addNewRecords(server);
    if (!server.has_version()) return true;
    // Both sides may hold the same purchases here, so the higher count stays and nothing is added
    // up.
    syncPurchases(server, false);
    const unsigned version = getCurSaveDataVersion();
    // The local record is at least as recent and keeps its values. With 9 here and 7 at the
    // server, it goes on as 10.
    if (version >= server.version()) {
        setCurSaveDataVersion(static_cast<int>(version + 1));
        return true;
    }
    // Gold decides for the whole group: with more of it at the server, energy, props and finished
    // guides come along. Otherwise the local ones stay. Levels are decided on their own below.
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
    return true;
}

// The copies carry just these fields, each of them set.
bool UserObj::syncProp(const pelko::UserData& server) {
    // Replaces the list and doesn't merge it: a prop that the server's copy lacks is gone
    // afterwards.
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

// The server's copy has taken the place of the player's own record. If that was new, what was won on it comes
// on top. Of a damaged one the copy has the most, so the higher values stay; of an old backup it has all but
// levels that were won since.
void UserObj::keepOwn(pelko::UserData& own) {
    // Levels come before the early return below, because those won since an old backup have to
    // survive even if the rest is in the copy already.
    setMaxOpenCheckPoint(std::max(getMaxOpenCheckPoint(), static_cast<int>(own.maxopencheckpoint())));
    for (const auto& level : own.checkpoint()) {
        updateCheckPoint(static_cast<int>(level.id()), static_cast<int>(level.pass()),
                         static_cast<int>(level.stars()));
    }
    const bool addsUp = own.newrecords_size() > 0;
    // If the copy knows the number of this beginning, its winnings are in there. With own number
    // 7, a copy that lists 3 and 7 ends the merge here; one that lists 3 alone gets everything
    // added and then lists both. The question has to come before addNewRecords, after which the
    // number would be known in any case.
    if (addsUp && knows(*mUserData, own.newrecords(0))) return;
    addNewRecords(own);
    syncPurchases(own, addsUp);
    setPvpFlag(join(getPvpFlag(), toCount(own.pvpflag()), addsUp));
    setGoldCoin(join(getGoldCoin(), toCount(own.gold()), addsUp), true);
    for (const auto& prop : own.propdata()) {
        const int id = static_cast<int>(prop.id());
        if (prop.count() > 0) setProp(id, join(getProp(id), toCount(prop.count()), addsUp), true);
    }
    for (const auto& gift : own.awarddata()) {
        const int level = static_cast<int>(gift.id());
        if (gift.receive() != 1) continue;
        // Asked before setReceiveAward, or each gift would seem to have been taken twice. When
        // counts add up, the contents of a gift taken on both sides are in the sums twice, and one
        // share goes back. Where the higher count stays, there is nothing to return.
        if (addsUp && getReceiveAward(level)) returnGift(level);
        setReceiveAward(level);
    }
    const auto keepEnergy = [addsUp](EnergyPool& pool, const EnergyPool& ours) {
        pool.setLimit(std::max(pool.limit(), ours.limit()), false);
        // Only what lies above the limit is carried over, not what a pool up to its limit holds.
        // With own energy 130 of 100, 30 are extra: a pool at 120 gets 150 if it adds up. A pool
        // at 90 would get 120, but the own 130 is the least that remains.
        const int bought = ours.value() - ours.limit();  // or a gift
        if (bought > 0) pool.set(std::max(join(pool.value(), bought, addsUp), ours.value()));
    };
    keepEnergy(power, {*this, own, EnergyPool::Kind::pve});
    keepEnergy(energy, {*this, own, EnergyPool::Kind::pvp});
}

// One that was taken on two phones.
void UserObj::returnGift(int level) {
    const TableManager& tables = *Singleton<TableManager>::Get();
    const CheckPoint* const row = tables.getCheckPointByID(level);
    const GiftAward* const gift = row ? tables.getGiftAward(static_cast<int>(row->giftId)) : nullptr;
    // Without a row for the level or its gift, nothing is taken back.
    if (!gift) return;
    addGoldCoin(-gift->diamond);
    for (const auto& [prop, count] : gift->items) addProp(prop, -count);
}

void UserObj::syncPurchases(const pelko::UserData& other, bool addsUp) {
    // Adds the days that are left of the card that ends first. On day 100, cards until day 110 and
    // 120 give one until 130 if it adds up, and until 120 otherwise. A card that has run out adds
    // nothing.
    const auto [first, last] = std::minmax({mUserData->monthcardendtime(), other.monthcardendtime()});
    const uint64_t now = getNowTime(), daysOfBoth = addsUp && first > now ? first - now : 0;
    // If neither side has a card, the field stays absent, because hasProgress takes its mere
    // presence for progress.
    if (last > 0) mUserData->set_monthcardendtime(last + daysOfBoth);
    for (const auto& bought : other.shopbuyhisdata()) {
        const int id = static_cast<int>(bought.id());
        setBuyHisData(id, join(getBuyHisCountByID(id), toCount(bought.count()), addsUp));
    }
}

// What has been learned on one phone isn't explained again.
bool UserObj::syncGuide(const pelko::UserData& other) {
    // Finished guides are only ever added: one that is open on the other side doesn't reopen it
    // here.
    for (const auto& guide : other.guidedata()) {
        if (guide.pass() != 0) setGuideFinish(static_cast<int>(guide.guideid()));
    }
    return true;
}
