/*
 * Merges the table's day missions with the states in the player's record and credits their
 * rewards. Rows are copied into mMissions at construction; after that, game messages complete
 * missions, while the server's replies, passed on by DayTaskProxy, reset the day, mark missions as
 * taken or pay them out. A state lives twice, as flags in mMissions and as a number in the record,
 * and both have to change together. The order of mMissions is what the dialog shows, so sorting
 * comes before its refresh.
 */
#include "game/meta/DayTaskControl.h"

#include <algorithm>

#include "game/act/PowerGiftControl.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/meta/DayTaskDialog.h"
#include "game/meta/eDayMission.h"
#include "game/net/NetPack.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/table/eItem.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

namespace {

// These numbers are kept in the player's record, so reordering them would change what existing
// records say.
enum StoredState { STATE_OPEN, STATE_COMPLETE, STATE_TAKEN };

PageFunction& navigator() {
    return *Singleton<PageFunction>::Get();
}

}  // namespace

// Reads the tables and the player's record, so both have to be loaded before the singleton is
// first asked for.
DayTaskControl::DayTaskControl() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_DAY_MISSION, this);
    loadMissionResData();
}

// ---- the list

void DayTaskControl::loadMissionResData() {
    for (const auto& [id, row] : tables().getDayTaskList()) mMissions.emplace_back(*row);
    updateMissionState();
    sortMission();
}

// Taken implies complete: state 2 sets both flags, state 1 only isComplete, and state 0 clears
// both. missionComplete relies on this to leave taken missions alone.
void DayTaskControl::updateMissionState() {
    for (DayMission& mission : mMissions) {
        const int state = player().getMissionStateById(mission.id);
        mission.isComplete = state == STATE_COMPLETE || state == STATE_TAKEN;
        mission.isGet = state == STATE_TAKEN;
    }
    mWinCount = player().getMissionValueById(MISSION_STREAK);
}

// The pointer leads into mMissions and holds only until the next sortMission, which moves missions
// between slots; afterwards the same address may hold another mission.
DayMission* DayTaskControl::getMissionById(int id) {
    const auto mission = std::ranges::find(mMissions, id, &DayMission::id);
    return mission == mMissions.end() ? nullptr : &*mission;
}

// What can be claimed, then what is still to do, then what is over.
void DayTaskControl::sortMission() {
    // Equal ranks keep the order they had before the call, so rows don't jump about needlessly: A,
    // B, C, D with ranks 1, 0, 2, 0 become B, D, A, C.
    std::ranges::stable_sort(mMissions, {}, [](const DayMission& mission) {
        return mission.isClaimable() ? 0 : mission.isGet ? 2 : 1;
    });
}

void DayTaskControl::checkShowTip() {
    const bool isWaiting = std::ranges::any_of(mMissions, &DayMission::isClaimable);
    // The 0 is sent too, so that the hub hears when nothing waits any longer.
    postMessage(MSG_ACHIEVE_TIP, PAGE_DAY_TASK, isWaiting ? 1 : 0);
}

// ---- doing them

void DayTaskControl::onReceiveMassage(GameMessage* message) {
    if (const auto* done = dynamic_cast<MessageDayMission*>(message)) missionComplete(done->getMissionId());
}

void DayTaskControl::missionComplete(int id) {
    DayMission* const mission = getMissionById(id);
    // Messages may repeat. Stopping here also keeps a taken mission from falling back to
    // STATE_COMPLETE, which would offer its reward again.
    if (!mission || mission->isComplete) return;
    mission->isComplete = true;
    player().updateMissionInfo(id, STATE_COMPLETE);
    player().saveToFile();
    sortMission();
    checkShowTip();
}

void DayTaskControl::setWinCount(int count) {
    // With a winning number of 3, a fourth win in a row is dropped and the count stays 3. A lost
    // streak comes in as a lower count and passes.
    if (count == mWinCount || count > getWinningNum()) return;
    mWinCount = count;
    player().updateMissinValue(MISSION_STREAK, count);
    // Once the mission is no longer open the count decides nothing here, so no save is made for
    // it.
    if (player().getMissionStateById(MISSION_STREAK) == STATE_OPEN) player().saveToFile();
}

void DayTaskControl::goMission(int id) {
    const std::pair<int, ePageType> pages[] = {
        {MISSION_MONTH_CARD, PAGE_SHOP},  {MISSION_LEVEL, PAGE_SELECT_LEVEL},
        {MISSION_RANDOM_MATCH, PAGE_PVP}, {MISSION_ROOM_MATCH, PAGE_PVP},
        {MISSION_WIN, PAGE_PVP},          {MISSION_STREAK, PAGE_PVP}};
    const auto way = std::ranges::find(pages, id, &std::pair<int, ePageType>::first);
    // MISSION_SNACK has no page and therefore leaves way at the end of the array. It has to return
    // before way is dereferenced below. Ids with no destination leave the dialog open.
    if (way == std::end(pages) && id != MISSION_SNACK) return;
    hideDialog();
    if (id == MISSION_SNACK) return Singleton<PowerGiftControl>::Get()->open();
    navigator().gotoFunction(way->second);
}

// ---- the server's word

void DayTaskControl::syncMissionFromServer(const pelko::CSMissionListResp& reply) {
    const int day = static_cast<int>(reply.missionday());
    // A reply without a day would read as day 0 and wipe the record, hence the check for the
    // field. The reset has to come first: with yesterday's month card at STATE_TAKEN, it writes 0,
    // updateMissionState clears the flags, and only then can missionComplete set the mission to 1
    // again.
    if (reply.has_missionday() && day != player().getMissionUpdateTime()) resetMissionRecord(day);
    updateMissionState();  // the record may be another one than before
    // At each list: the day's first one may come before the server's time is known, by which the card runs.
    if (player().isCanGetMonthCard()) missionComplete(MISSION_MONTH_CARD);
    // Comes after the month card, so that one already claimed today ends as taken and not as
    // claimable.
    for (const pelko::CSMission& mission : reply.missions()) {
        if (mission.completed()) markTaken(static_cast<int>(mission.missionid()));
    }
    sortMission();
    checkShowTip();
    if (mDialog) mDialog->updateMissions();
}

void DayTaskControl::resetMissionRecord(int day) {
    for (const DayMission& mission : mMissions) player().updateMissionInfo(mission.id, STATE_OPEN);
    player().updateMissinValue(MISSION_STREAK, 0);
    player().setMissionUpdateTime(day);
}

// The record is written even if the table has no such mission.
void DayTaskControl::markTaken(int id) {
    if (DayMission* const mission = getMissionById(id)) mission->isComplete = mission->isGet = true;
    player().updateMissionInfo(id, STATE_TAKEN);
}

void DayTaskControl::updateMission(const pelko::CSMission& claimed) {
    const UserObj::OneSave save(player());
    const int id = static_cast<int>(claimed.missionid());
    // An id that the table lacks skips the marking only; the amounts come from the reply itself
    // and are credited all the same.
    if (getMissionById(id)) {
        markTaken(id);
        checkShowTip();
    }
    Award award;
    if (claimed.has_power()) addPower(toCount(claimed.power()), award);
    if (claimed.has_energy()) addEnergy(toCount(claimed.energy()), award);
    if (claimed.has_diamond()) {
        addDiamonds(toCount(claimed.diamond()), "DayTaskControl::updateMission", award);
    }
    for (const pelko::CSItem& item : claimed.items()) {
        addProp(static_cast<int>(item.itemid()), toCount(item.count()), award);
    }
    GiftAwardDialog::showDialogByAward(award);
    finish();
}

void DayTaskControl::backpayMission(int id, int value) {
    const UserObj::OneSave save(player());
    const DayMission* const mission = getMissionById(id);
    if (mission) {
        markTaken(id);
        checkShowTip();
    }
    // A value other than 0 marks the mission as taken without paying. The rewards are read through
    // mission before finish is called, because finish sorts and the pointer would then lead to
    // some other mission.
    if (mission && value == 0) {
        Award award;
        if (mission->pvePower > 0) addPower(mission->pvePower, award);
        if (mission->pvpPower > 0) addEnergy(mission->pvpPower, award);
        if (mission->diamond > 0) addDiamonds(mission->diamond, "DayTaskControl::backpayMission", award);
        for (const auto& [prop, count] : readRewards(mission->rewards)) addProp(prop, count, award);
        GiftAwardDialog::showDialogByAward(award);
    }
    finish();
}

// Sorting precedes the refresh because the dialog fetches its rows by index.
void DayTaskControl::finish() {
    player().saveToFile();
    sortMission();
    if (mDialog) mDialog->updateMissions();
}

void DayTaskControl::hideDialog() {
    if (mDialog) mDialog->setShow(false);
}

// ---- rewards

void DayTaskControl::enter(int item, int count, Award& award) {
    // A zero amount gets no entry, so the reward dialog isn't handed an empty reward.
    if (count != 0) award.try_emplace(item, count);
}

void DayTaskControl::addPower(int amount, Award& award) {
    player().addPvePower(amount, false);
    enter(ITEM_POWER, amount, award);
}

void DayTaskControl::addEnergy(int amount, Award& award) {
    player().addPvpPower(amount, false);
    enter(ITEM_ENERGY, amount, award);
}

void DayTaskControl::addDiamonds(int amount, const char* reason, Award& award) {
    changeDiamonds(amount, reason);
    enter(ITEM_DIAMONDS, amount, award);
}

void DayTaskControl::addProp(int id, int count, Award& award) {
    player().addProp(id, count);
    enter(id, count, award);
}
