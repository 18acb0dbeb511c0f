/*
 * Keeps the player's profile as one protobuf record in memory and moves it to and from a file on
 * the device. The constructor fills in a default profile, initUserObj replaces it with what the
 * file holds, and loadPlayerData then builds the lookup maps. Setters change a map or the record,
 * and a change that is only in a map reaches the file through saveToFile, which ends in
 * savePlayerData. That last step holds back while no profile is loaded or a OneSave is open. The
 * level map differs from the other maps: it points into the record, so it must be rebuilt whenever
 * the record is replaced.
 */
#include "game/user/UserObj.h"

#include <google/protobuf/io/coded_stream.h>
#include <unistd.h>

#include <algorithm>

#include "SaveData.pb.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/app/HelperFunc.h"
#include "game/app/Singleton.h"
#include "game/basic/postMessage.h"
#include "game/guide/GuideManager.h"
#include "game/net/MessageIo.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/user/StoreFile.h"
#include "game/user/changeDiamonds.h"

using engine::log;
using google::protobuf::io::CodedInputStream;

namespace {

const std::string saveName = "userdata.db";
constexpr int startPower = 50;
constexpr int firstLevel = 1010;
constexpr int propSlots = 3;

uint64_t deviceTime() {
    return static_cast<uint64_t>(engine::Clock::seconds());
}

// Within what a stored count can hold.
int sumOf(int count, int amount) {
    // The sum is made in 64 bits, so it cannot overflow before it is clamped. A count of 5 with an
    // amount of -8 gives 0, not a huge unsigned number once stored.
    return static_cast<int>(std::clamp<int64_t>(int64_t{count} + amount, 0, INT32_MAX));
}

// Moves the stream behind one field without knowing what it means. The low three bits of the tag
// tell how it is written: tag 18 is field 2 with type 2, so a length follows and then that many
// bytes. Groups and undefined types answer false and count as damage.
bool skipField(CodedInputStream& in, uint32_t tag) {
    uint64_t number;
    int length;
    switch (tag & 7) {  // how the field is written
        case 0:
            return in.ReadVarint64(&number);
        case 1:
            return in.Skip(8);
        case 2:
            // Skip fails when fewer bytes are left than the length claims, which is how a record
            // that was cut off shows.
            return in.ReadVarintSizeAsInt(&length) && in.Skip(length);
        case 5:
            return in.Skip(4);
        default:
            return false;
    }
}

// How far a record can be read: to its end, or to the first field that is damaged.
size_t wholeLength(const std::string& bytes) {
    // Parsed into a throwaway message, so a failure leaves nothing behind. The partial variant
    // does not insist on required fields.
    if (pelko::UserData().ParsePartialFromString(bytes)) return bytes.size();
    CodedInputStream in(reinterpret_cast<const uint8_t*>(bytes.data()), static_cast<int>(bytes.size()));
    size_t whole = 0;
    while (const uint32_t tag = in.ReadTag()) {
        if (!skipField(in, tag)) break;
        const auto end = static_cast<size_t>(in.CurrentPosition());
        // Skipping proves only that the outer field is complete. Parsing its bytes alone also
        // finds damage inside a nested message. If fields end at 10 and 25 and the third one
        // fails, the answer is 25.
        if (!pelko::UserData().ParsePartialFromString(bytes.substr(whole, end - whole))) break;
        whole = end;
    }
    return whole;
}

// The first entry of a list whose key has that value; null when there is none.
template <class List, class Key>
auto findEntry(List& list, Key key, uint32_t value) {
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const auto& entry) { return (entry.*key)() == value; });
    // Points at the entry inside the list, not at a copy, so a caller with a mutable list can
    // change the entry through it.
    return found == list.end() ? nullptr : &*found;
}

// The same, for a list that gets a new entry then.
template <class List, class Entry>
Entry& entryOf(List* list, uint32_t (Entry::*key)() const, void (Entry::*setKey)(uint32_t), uint32_t value) {
    // Searching first keeps repeated saves from adding a second entry for the same key.
    if (Entry* found = findEntry(*list, key, value)) return *found;
    Entry* added = list->Add();
    (added->*setKey)(value);
    return *added;
}

}  // namespace

// Members are built in the order of their declaration, so the record exists before the two pools
// are handed a reference to it.
UserObj::UserObj()
    : mUserData(std::make_unique<pelko::UserData>()),
      power(*this, *mUserData, EnergyPool::Kind::pve),
      energy(*this, *mUserData, EnergyPool::Kind::pvp) {
    initPlayerData();
}

// Defined here because the header only declares pelko::UserData, and the unique_ptr needs the
// complete type to delete it.
UserObj::~UserObj() = default;

// ---- The file

void UserObj::initPlayerData() {
    // Read once, so that the save time and both recovery times of the new profile agree.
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
    // One level has to be open from the start, as others open only through results on earlier
    // ones.
    pelko::CheckPtSaveData* level = record.add_checkpoint();
    level->set_id(firstLevel);
    level->set_pass(LEVEL_OPEN);
    level->set_stars(0);
    // These lists begin with an empty entry, and the missions with an empty record.
    record.add_guidedata();
    record.add_propdata();
    record.add_lostpointdata();
    record.mutable_missiondata();
    beginNew();
    // Its pointers stood for entries that Clear has removed. The level added above is found by
    // getCheckPointState only after loadPlayerData has run.
    mCheckPointMap.clear();
    mPropMap.clear();
    mLostPointMap.clear();
}

void UserObj::initUserObj() {
    // The temporary file is tried only when the main one yields nothing readable. If that fails
    // too, the default profile from the constructor stays and mNoSaveData remains true.
    if (!loadDataFromFile(saveName) && access(StoreFile::temporaryPath(saveName).c_str(), F_OK) == 0) {
        if (StoreFile::recover(saveName)) {
            loadDataFromFile(saveName);
        } else {
            log("[error]UserObj::initUserObj rename result is %d", -1);
        }
    }
    markIfNew();
    // Has to follow the last load, since replaceRecord leaves the level map empty and the other
    // maps with their old content. resetPower and the guide then work on the final record.
    loadPlayerData();
    resetPower();
    Singleton<GuideManager>::Get()->initGuideData();
}

// What can be read of a damaged file goes on as a new record, since the server may have a whole one. It can
// break off between two fields as well: every save has a version.
bool UserObj::loadDataFromFile(const std::string& name) {
    const std::string bytes = StoreFile::read(name);
    const size_t length = replaceRecord(bytes);
    mNoSaveData = length == 0;
    // Of 300 bytes with damage after 240, the first 240 are now the record, while all 300 go to
    // keepDamaged. Empty content leaves the default record with its version 1, so nothing is done
    // here.
    if (length < bytes.size() || mUserData->version() == 0) {
        StoreFile::keepDamaged(name, bytes);
        mUserData->set_version(1);
        mUserData->set_isnew(true);
        mUserData->clear_newrecords();
    }
    return length > 0;
}

size_t UserObj::replaceRecord(const std::string& bytes) {
    // Of a damaged record the whole fields in front of the damage count. The parser would keep the broken one
    // too, and once that is saved, nothing behind it can be read again.
    pelko::UserData read;
    const size_t length = wholeLength(bytes);
    // Leaves before the swap, so the old record is untouched when nothing can be read.
    if (length == 0 || !read.ParsePartialFromArray(bytes.data(), static_cast<int>(length))) return 0;
    // Exchanges the contents and not the object, so references to the record, like the one given
    // to the pools, stay valid.
    mUserData->Swap(&read);
    mCheckPointMap.clear();  // referred to the old entries
    completeLoginData();
    return length;
}

void UserObj::loadPlayerData() {
    mPropMap.clear();
    for (const auto& prop : mUserData->propdata()) {
        // Leaves out props with count 0, also the empty entry that a new profile starts with;
        // getProp answers 0 for them anyway. If an id occurs twice, emplace keeps the first, the
        // same one that entryOf finds when saving.
        if (prop.count() != 0) mPropMap.emplace(prop.id(), toCount(prop.count()));
    }
    mPropItemMap.clear();
    for (const auto& slot : mUserData->propitmedata()) {
        if (slot.pos() >= 1 && slot.pos() <= propSlots) mPropItemMap.emplace(slot.pos(), slot.id());
    }
    mCheckPointMap.clear();
    // Stores the addresses of the record's entries, so changes to a level need no copying back in
    // saveToFile.
    for (auto& level : *mUserData->mutable_checkpoint()) mCheckPointMap.emplace(level.id(), &level);
    mLostPointMap.clear();
    for (const auto& step : mUserData->lostpointdata()) mLostPointMap.emplace(step.id(), step.pass());
    mAchieveTipMap.clear();
    for (const uint32_t tip : mUserData->achievedata().tipid()) mAchieveTipMap.emplace(tip, 1);
}

void UserObj::saveToFile() {
    using namespace pelko;
    // A prop that is used up stays in the map with 0, and that 0 overwrites the old count here. If
    // it were erased from the map instead, the old count would return with the next load.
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
    // Tips are bare numbers without an entry to update, so the list is rebuilt from the map.
    mUserData->clear_achievedata();
    for (const auto& [tip, shown] : mAchieveTipMap) mUserData->mutable_achievedata()->add_tipid(tip);
    savePlayerData();
}

void UserObj::savePlayerData() {
    // Set before the check below, so that a save held back by a OneSave is remembered for its end.
    saveWanted = true;
    if (mNoSaveData || openSaves > 0) return;  // the default profile must not take the place of the real one
    std::string bytes;
    // The file is touched only if the record could be serialized. When either step fails, the flag
    // stays true and isSaved answers false.
    saveWanted = !MessageIo::write(*mUserData, bytes) || !StoreFile::write(saveName, bytes);
}

UserObj::OneSave::~OneSave() {
    // Only the outermost OneSave writes, and only if a save was asked for in the meantime.
    if (--user.openSaves == 0 && user.saveWanted) user.savePlayerData();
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
    // An open id shorter than seven characters is returned whole; an empty one gives an empty
    // name.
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
    // Whatever the two pools save while recovering becomes one write, and both recover up to the
    // same moment.
    const OneSave save(*this);
    const uint64_t now = deviceTime();
    power.recoverSince(now);
    energy.recoverSince(now);
}

// ---- Levels

int UserObj::getCheckPointState(int id) const {
    const auto level = mCheckPointMap.find(id);
    // A level without an entry counts as LEVEL_LOCKED, which is 0.
    return level == mCheckPointMap.end() ? 0 : static_cast<int>(level->second->pass());
}

int UserObj::getCheckPointStar(int id) const {
    const auto level = mCheckPointMap.find(id);
    return level == mCheckPointMap.end() ? 0 : static_cast<int>(level->second->stars());
}

void UserObj::updateCheckPoint(int id, int state, int stars) {
    const auto [place, added] = mCheckPointMap.try_emplace(id, nullptr);
    // The null placed above is replaced at once, so the map holds no null pointers. Protobuf
    // allocates the messages of a list separately, so the pointers already in the map survive its
    // growth.
    if (added) place->second = mUserData->add_checkpoint();
    pelko::CheckPtSaveData& level = *place->second;
    level.set_id(static_cast<uint32_t>(id));
    // A level passed with 3 stars stays so when it is called again with LEVEL_OPEN and 0. Neither
    // argument may be negative: as unsigned, -1 would exceed every real value.
    level.set_pass(std::max(level.pass(), static_cast<uint32_t>(state)));
    level.set_stars(std::max(level.stars(), static_cast<uint32_t>(stars)));
}

void UserObj::openLevelsAfter(int id) {
    // The total counts the stars in the map now, so the result that opens the levels must be
    // entered first. Levels that are already passed keep their state and stars.
    for (const int next : Singleton<TableManager>::Get()->getNextCheckPoints(id, getTotalStars())) {
        updateCheckPoint(next, LEVEL_OPEN, 0);
    }
}

void UserObj::setCheckPointStar(int id, int stars) {
    // Makes sure of an entry first, since the operator[] below would create a null pointer for an
    // unknown id. Unlike updateCheckPoint, this can also lower the stars.
    if (!mCheckPointMap.contains(id)) updateCheckPoint(id, LEVEL_PASSED, stars);
    mCheckPointMap[id]->set_stars(static_cast<uint32_t>(stars));
}

int UserObj::getTotalStars() const {
    uint32_t total = 0;
    for (const auto& [id, level] : mCheckPointMap) total += level->stars();
    return static_cast<int>(total);
}

int UserObj::getTotalStars(eWorldType world) const {
    uint32_t total = 0;
    for (const auto& [id, level] : mCheckPointMap) {
        // Level 1010 belongs to world 1, because the integer division drops the last three digits.
        if (id / 1000 == world) total += level->stars();
    }
    return static_cast<int>(total);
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
    // Taken before the entry is looked up, so the log can tell a changed entry (1) from an added
    // one (2).
    const int known = mUserData->awarddata_size();
    entryOf(mUserData->mutable_awarddata(), &pelko::AwardSaveData::id, &pelko::AwardSaveData::set_id,
            static_cast<uint32_t>(id))
        .set_receive(1);
    log("[trace]UserObj::setReceiveAward%d save to file", mUserData->awarddata_size() == known ? 1 : 2);
    // Awards live in the record itself, so no map has to be written back first.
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
    // Has to be the full save, since the step was changed only in the map.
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
    return toCount(mUserData->gold());
}

void UserObj::setGoldCoin(int count, bool save) {
    mUserData->set_gold(static_cast<uint32_t>(count));
    if (!save) return;
    saveToFile();
    log("[trace]UserObj::setGoldCoin num is %d save to file", count);
}

void UserObj::addGoldCoin(int amount) {
    // Spending passes a negative amount: 30 diamonds with -50 become 0.
    setGoldCoin(sumOf(getGoldCoin(), amount), true);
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
    setProp(id, sumOf(getProp(id), amount), true);
}

void UserObj::buyProp(int id, int count, int price) {
    // Both calls below ask for a save of their own. Held together, the prop and its payment reach
    // the file in the same write.
    const OneSave save(*this);
    addProp(id, count);
    addGoldCoin(-price);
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
        // The slot is emptied with 0 and not erased, so that the next full save overwrites the old
        // prop in the record. This method does not save by itself.
        if (prop == id) prop = 0;
    }
}

bool UserObj::receveGift(int giftId) {
    const GiftAward* gift = Singleton<TableManager>::Get()->getGiftAward(giftId);
    // An unknown gift is refused before anything is changed.
    if (!gift) return false;
    const OneSave save(*this);
    if (gift->diamond > 0) {
        addGoldCoin(gift->diamond);
        tellDiamondChange(gift->diamond, "UserObj::receveGift");
    }
    if (gift->pvePower > 0) {
        addPvePower(gift->pvePower, false);
        postMessage(MSG_POWER_CHANGED);
    }
    if (gift->pvpPower > 0) {
        addPvpPower(gift->pvpPower, false);
        postMessage(MSG_ENERGY_CHANGE);
    }
    for (const auto& [prop, count] : gift->items) addProp(prop, count);
    log("[trace]UserObj::receveGift save to file");
    // Only notes the wish to save, as the OneSave above is still open; the file is written when
    // that ends on return. The props are in the record by then, because each addProp has copied
    // the maps back.
    savePlayerData();
    return true;
}

int UserObj::getBuyHisCountByID(int id) const {
    const auto* bought =
        findEntry(mUserData->shopbuyhisdata(), &pelko::ShopBuyHisData::id, static_cast<uint32_t>(id));
    return bought ? toCount(bought->count()) : 0;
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
    return toCount(mUserData->pvpflag());
}
void UserObj::setPvpFlag(int value) {
    mUserData->set_pvpflag(static_cast<uint32_t>(value));
}

std::vector<int> UserObj::getCreditedMails() const {
    return {mUserData->creditedmails().begin(), mUserData->creditedmails().end()};
}

void UserObj::addCreditedMail(int id) {
    // Adds the id without looking for an equal one and without saving.
    mUserData->add_creditedmails(static_cast<uint32_t>(id));
}
void UserObj::clearCreditedMails() {
    mUserData->clear_creditedmails();
}

std::string UserObj::getCreditedPayments() const {
    return mUserData->creditedpayments();
}
void UserObj::setCreditedPayments(const std::string& payments) {
    // Replaces the whole content rather than appending to it, and reaches the file with the next
    // save.
    mUserData->set_creditedpayments(payments);
}
