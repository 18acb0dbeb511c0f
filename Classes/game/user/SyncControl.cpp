/*
 * Holds four lists of events that the server has yet to confirm, and steers the exchange of the
 * save record. An add method appends to mRecord and saves it; a send method hands the whole list
 * to mProxy. When the answer comes in, SyncProxy calls the matching clear method, which drops the
 * confirmed entries, saves, and sends again if the list had been too long for one frame. The
 * download of the save record runs beside this, with a countdown that update watches. init has to
 * come before the add methods, since loading replaces what mRecord holds.
 */
#include "game/user/SyncControl.h"

#include <algorithm>
#include <map>

#include "ClientSvrMsg.pb.h"
#include "SaveData.pb.h"
#include "SyncData.pb.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/login/LoginProxy.h"
#include "game/net/MessageIo.h"
#include "game/net/NetManager.h"
#include "game/table/TableManager.h"
#include "game/user/StoreFile.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

using engine::log;
using google::protobuf::RepeatedPtrField;

namespace {

const std::string fileName = "sync_savedata.db";
const std::string downloadTimer = "sync_syncDataOT";
constexpr float downloadSeconds = 5;

uint32_t now() {
    return static_cast<uint32_t>(engine::Clock::seconds());
}

bool isLoggedIn() {
    return Singleton<LoginProxy>::Get()->checkLogin(false);
}

// An empty list must not ask for the login: to a player in the server's queue that shows a box.
template <class Request>
bool isDue(const Request& open) {
    return open.data_size() > 0 && isLoggedIn();
}

// Of several entries with one key, the first one stays.
template <class Entry, class Key>
void sortByKey(RepeatedPtrField<Entry>& list, Key key) {
    // The sort must be stable, since unique keeps the first of equal neighbours: orders B, A, B
    // become A, B, and the B that stays is the one that came first.
    std::stable_sort(list.begin(), list.end(),
                     [key](const Entry& a, const Entry& b) { return (a.*key)() < (b.*key)(); });
    const auto sameKey = [key](const Entry& a, const Entry& b) { return (a.*key)() == (b.*key)(); };
    list.erase(std::unique(list.begin(), list.end(), sameKey), list.end());
}

// For each key, the earliest entry that has it leaves. True: a frame didn't hold the whole list, so the rest
// has to go out now.
template <class Request, class Name, class Key>
bool removeConfirmed(Request& open, const std::vector<Name>& names, Key key) {
    // Measured before anything is erased: afterwards the shorter list may fit, and the entries
    // that were never sent would go unnoticed.
    const bool wasCut = !SyncProxy::fitsFrame(open);
    std::map<Name, int> left;
    // Counted, since a key may occur several times: if the server names 7 twice and the list holds
    // 7, 5, 7, 7, then 5 and the last 7 stay.
    for (const Name& name : names) ++left[name];
    auto& list = *open.mutable_data();
    // remove_if may copy its predicate. The counts are captured by reference, so that copies go on
    // counting in the same map.
    const auto gone = std::remove_if(list.begin(), list.end(), [&](const auto& entry) {
        const auto found = left.find((entry.*key)());
        return found != left.end() && found->second-- > 0;
    });
    const bool some = gone != list.end();
    list.erase(gone, list.end());
    // If nothing was removed, sending at once would only repeat the same batch, and an answer that
    // matches no entry could keep that going without end.
    return wasCut && some;
}

}  // namespace

SyncControl::SyncControl() : mRecord(std::make_unique<pelko::Sync_SyncInfoMsg>()) {}
// Defined here because the header only declares the type of mRecord, and unique_ptr needs the
// whole type to delete it.
SyncControl::~SyncControl() = default;

void SyncControl::init() {
    mUploaded = false;
    loadFromFile();
}

void SyncControl::update() {
    // The key is looked up first, as there is a countdown only while a download is awaited. The 1
    // posted below is what SyncPage takes for a timeout; removing the timer keeps it from being
    // told again in the next frame.
    if (!countdowns().hasKey(downloadTimer) || countdowns().getTimeLeft(downloadTimer) > 0) return;
    postMessage(MSG_RQST_RESULT, pelko::CMD_GETPLAYERDATA, 1);
    removeSyncTimer();
}

// ---- The store

void SyncControl::loadFromFile() {
    std::string file = StoreFile::read(fileName);
    // Only a missing or empty store is replaced by the temporary file. While the old store has
    // bytes, it counts, and the next save overwrites the temporary one.
    if (file.empty() && StoreFile::recover(fileName)) file = StoreFile::read(fileName);
    std::string bytes;
    const bool isAllThere = StoreFile::unpack(file, bytes);
    const bool isWhole = mRecord->ParsePartialFromString(bytes);
    // On a first launch unpack reports false for the empty file, though nothing is damaged; hence
    // the look at file itself. An empty record parses well and leaves empty lists.
    if (!file.empty() && !(isAllThere && isWhole)) StoreFile::keepDamaged(fileName, file);
    if (!isWhole) mRecord->mutable_unknown_fields()->clear();

    // A damaged file may have left half an entry, which nobody could write again. The parser keeps a broken
    // piece among the unknown fields, and once that is saved, nothing behind it can be read.
    const auto repair = [isWhole](auto& request) {
        auto& list = *request.mutable_data();
        const auto isBroken = [](const auto& entry) { return !entry.IsInitialized(); };
        // Done for a whole file too, before the early return. Only the unknown fields of a record
        // that did parse are left as they are.
        list.erase(std::remove_if(list.begin(), list.end(), isBroken), list.end());
        if (isWhole) return;
        request.mutable_unknown_fields()->clear();
        for (auto& entry : list) entry.mutable_unknown_fields()->clear();
    };
    repair(*mRecord->mutable_diamondusemsg());
    repair(*mRecord->mutable_diamondgetmsg());
    repair(*mRecord->mutable_checkpointmsg());
    repair(*mRecord->mutable_usepropmsg());
    // Only these two lists have a key of their own for each event. The same level or prop may
    // rightly occur several times in the other two, so those keep all entries in their order.
    sortByKey(*mRecord->mutable_diamondusemsg()->mutable_data(), &pelko::ConsumeDiamondData::id);
    sortByKey(*mRecord->mutable_diamondgetmsg()->mutable_data(), &pelko::SycRechargeData::order);

    // The counter must not lie below an id still in use, even if its own field was lost: with a
    // counter of 4 and an open entry 9, the next id is 10.
    uint32_t lastId = mRecord->startid();
    for (const auto& entry : mRecord->diamondusemsg().data()) lastId = std::max(lastId, entry.id());
    for (const auto& entry : mRecord->diamondgetmsg().data()) lastId = std::max(lastId, entry.id());
    mRecord->set_startid(lastId);
}

void SyncControl::saveToFile() {
    std::string bytes;
    // When the record can't be turned into bytes, the file on the disk stays as it was.
    if (MessageIo::write(*mRecord, bytes)) StoreFile::write(fileName, StoreFile::pack(bytes));
}

// Raises the counter first, so startid is the last id given out, not the next free one. Payments
// and spendings share it. The new value reaches the disk with the caller's saveToFile.
uint32_t SyncControl::createKeyID() {
    mRecord->set_startid(mRecord->startid() + 1);
    return mRecord->startid();
}

void SyncControl::addSyncGetDiamondData(const std::string& orderId, int productId, int channelId) {
    const ShopInfo* product = tables().getShopInfoById(productId);
    auto& list = *mRecord->mutable_diamondgetmsg()->mutable_data();
    pelko::SycRechargeData& entry = *list.Add();
    entry.set_id(createKeyID());
    entry.set_productid(static_cast<uint32_t>(productId));
    entry.set_order(orderId);
    // An unknown product still leaves an entry, with 0 for price and diamonds: the order id is
    // what the server confirms it by.
    entry.set_money(product ? static_cast<uint32_t>(product->price) : 0);
    entry.set_diamond(product ? static_cast<uint32_t>(product->diamond) : 0);
    entry.set_rettime(static_cast<uint64_t>(engine::Clock::seconds()));
    entry.set_channelid(static_cast<uint64_t>(channelId));
    // The new entry stands last, so of two with one order id the older stays, with its own id and
    // time. The reference entry must not be used after this, as sorting moves the contents about.
    sortByKey(list, &pelko::SycRechargeData::order);  // a payment that is told twice counts once
    saveToFile();
}

void SyncControl::addSyncUseDiamondData(int itemId, int count, int price) {
    pelko::ConsumeDiamondData& entry = *mRecord->mutable_diamondusemsg()->add_data();
    // Ids rise, so appending keeps the list in the order of its ids without another sort.
    entry.set_id(createKeyID());
    entry.set_itemid(static_cast<uint32_t>(itemId));
    entry.set_count(static_cast<uint32_t>(count));
    entry.set_diamond(static_cast<uint32_t>(price));
    entry.set_time(now());
    entry.set_currency(static_cast<uint32_t>(player().getGoldCoin()));
    saveToFile();
}

void SyncControl::addSyncCheckPointData(int checkPointId, int stars, unsigned seconds) {
    pelko::PointData& entry = *mRecord->mutable_checkpointmsg()->add_data();
    entry.set_pointid(static_cast<uint32_t>(checkPointId));
    entry.set_star(static_cast<uint32_t>(stars));
    entry.set_battletime(seconds);
    entry.set_recordtime(now());
    // Saved before it is sent, so that the entry outlives a lost connection or the end of the
    // game.
    saveToFile();
    sendSyncCheckPointRqst();
}

void SyncControl::addSyncUsePropData(int propId, int count) {
    pelko::ItemData& entry = *mRecord->mutable_usepropmsg()->add_data();
    entry.set_itemid(static_cast<uint32_t>(propId));
    // A negative count wraps round in the unsigned field: -1 is stored as 4294967295.
    entry.set_count(static_cast<uint32_t>(count));
    saveToFile();
}

// ---- To the server, and what it has taken

void SyncControl::sendSyncGetDiamondRqst() {
    if (isDue(mRecord->diamondgetmsg())) mProxy.sendSyncGetDiamondRecRqst(mRecord->diamondgetmsg());
}

void SyncControl::sendSyncUseDiamondRqst() {
    if (isDue(mRecord->diamondusemsg())) mProxy.sendSyncUseDiamondRqst(mRecord->diamondusemsg());
}

void SyncControl::sendSyncCheckPointRqst() {
    if (isDue(mRecord->checkpointmsg())) mProxy.sendSyncCheckPointRqst(mRecord->checkpointmsg());
}

void SyncControl::sendSyncUsePropRqst() {
    if (isDue(mRecord->usepropmsg())) mProxy.sendSyncUsePropRqst(mRecord->usepropmsg());
}

void SyncControl::sendSyncDiamond() {
    sendSyncUseDiamondRqst();
    sendSyncGetDiamondRqst();
}

// While the server's record is on its way, the player's own numbers mean nothing to the server. Of several
// requests that wait for a connection only the first goes out, and the next login tells the numbers anyway.
void SyncControl::sendSyncPlayerInfoRqst() {
    if (!Singleton<NetManager>::Get()->IsConnect()) return;
    if (isLoggedIn() && !player().getAwaitsRecord()) mProxy.sendSyncPlayerInfoRqst();
}

void SyncControl::clearDiamondGetData(const std::vector<std::string>& orderIds) {
    const bool goesOn =
        removeConfirmed(*mRecord->mutable_diamondgetmsg(), orderIds, &pelko::SycRechargeData::order);
    // Saved before the rest is sent, so that a restart in between doesn't bring back what the
    // server has confirmed.
    saveToFile();
    if (goesOn) sendSyncGetDiamondRqst();
}

void SyncControl::clearDiamondUseData(const std::vector<int64_t>& ids) {
    const bool goesOn =
        removeConfirmed(*mRecord->mutable_diamondusemsg(), ids, &pelko::ConsumeDiamondData::id);
    saveToFile();
    if (goesOn) sendSyncUseDiamondRqst();
}

void SyncControl::clearSyncCheckPointRsp(const std::vector<int64_t>& checkPointIds) {
    // One mention of a level takes out one entry. A level won twice needs two mentions, or its
    // second entry goes out again.
    const bool goesOn =
        removeConfirmed(*mRecord->mutable_checkpointmsg(), checkPointIds, &pelko::PointData::pointid);
    saveToFile();
    if (goesOn) sendSyncCheckPointRqst();
}

void SyncControl::clearSyncUsePropRsp(const std::vector<int64_t>& propIds) {
    const bool goesOn = removeConfirmed(*mRecord->mutable_usepropmsg(), propIds, &pelko::ItemData::itemid);
    saveToFile();
    if (goesOn) sendSyncUsePropRqst();
}

void SyncControl::doGmCmdRsp(const pelko::CSGMCmdReq& command) {
    enum { GIVE_POWER = 1, GIVE_ENERGY, GIVE_DIAMONDS };
    const int value = static_cast<int>(command.value());
    // Other types are passed over without a word.
    switch (command.gmtype()) {
        case GIVE_POWER:
            return player().addPvePower(value, false);
        case GIVE_ENERGY:
            return player().addPvpPower(value, false);
        case GIVE_DIAMONDS:
            return changeDiamonds(value, "SyncControl::doGmCmdRsp");
    }
}

// ---- The server's copy of the save record

void SyncControl::sendSyncSaveDataRqst() {
    log("[trace]SyncControl::sendSyncSaveDataRqst");
    mProxy.sendSyncSaveDataRqst();
}

void SyncControl::resetSyncSaveData(const std::string& record) {
    log("[trace]SyncControl::resetSyncSaveData data is %s", record.empty() ? "NULL" : "OK");
    // Reached when the device has no save data of its own, so a record that isn't empty can be
    // adopted without a merge.
    if (record.empty()) {
        player().setSaveDataOnLine(true);  // the new player's record that this device has made
    } else {
        player().setPlayerDataStr(record);
    }
}

void SyncControl::compareSyncSaveData(const pelko::UserData& record) {
    if (player().syncSaveDataServer(record)) sendUpLoadSaveDataRqst();
}

void SyncControl::sendUpLoadSaveDataRqst() {
    // Open levels go out on each call; the mark below holds back only the save record, until init
    // clears it.
    sendSyncCheckPointRqst();
    if (mUploaded) return;
    mUploaded = true;
    const std::string record = player().getPlayerDataStr();
    if (record.empty()) return;
    mProxy.sendUploadSaveDataRqst(record);
    log("[trace]SyncControl::sendUpLoadSaveDataRqst");
}

void SyncControl::createSyncTimer() {
    // Asking again starts the full 5 seconds anew, whatever was left of the former wait.
    removeSyncTimer();
    countdowns().createTimeCalcultor(downloadTimer, downloadSeconds);
}

void SyncControl::removeSyncTimer() {
    countdowns().removeTimeCalcultor(downloadTimer);
}
