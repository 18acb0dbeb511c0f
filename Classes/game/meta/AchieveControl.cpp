/*
 * Keeps the game's copy of the player's achievements and shows it. An answer to the query replaces
 * the copy, updateLocalData raises entries that the game itself sees as reached, and updateUI
 * sorts the table, posts whether something waits and refreshes an open panel. Granted claims
 * change the copy directly, without a new query. TipAchieveComplent announces what is reached but
 * untold and ends in the same update.
 */
#include "game/meta/AchieveControl.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/ePageType.h"
#include "game/login/LoginProxy.h"
#include "game/meta/AchievePanel.h"
#include "game/meta/AchieveTip.h"
#include "game/net/NetPack.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/user/UserObj.h"

namespace {

enum ServerStatus : uint32_t { CLAIMED = 0, CLAIMABLE = 1, NOT_COMPLETE = 2 };

// What the game can tell without the server: the third kind it can't.
bool isReached(const AchievementAward& award) {
    if (award.category == ACHIEVE_CheckPoint)
        return player().getCheckPointState(award.pointCheckPoint) == LEVEL_PASSED;
    return award.category == ACHIEVE_Star && player().getTotalStars() >= award.starTarget;
}

}  // namespace

// An empty answer stands here until the first real one, so the methods can read status from the
// start.
AchieveControl::AchieveControl() : status(std::make_unique<pelko::CSGetAchievementResp>()) {}
AchieveControl::~AchieveControl() = default;

// ---- the server's word

void AchieveControl::sendQueryAchievementStatus() {
    if (Singleton<LoginProxy>::Get()->checkLogin(false)) proxy.sendQueryAchievementStatus();
}

// The reply overwrites what was raised locally, so updateLocalData has to follow the copy.
void AchieveControl::doQueryAchievementStatus(const pelko::CSGetAchievementResp& reply) {
    *status = reply;
    player().setAchieveLv(getAchieveLv());
    updateLocalData();
}

int AchieveControl::getAchieveLv() const {
    return toCount(status->achievementlevel());
}

void AchieveControl::doReceiveAchievement(const pelko::CSReceiveAchievementResp& reply) {
    const bool granted = reply.ret() == 0;
    const int id = static_cast<int>(reply.achievementid());
    // The panel gets the achievement's id on success, otherwise the server's code; the flag tells
    // it which. getAchievePanel also creates the panel used directly below.
    getAchievePanel()->showAward(granted ? id : static_cast<int>(reply.ret()), granted);
    if (!granted) return;
    // setAchieveGeted takes no argument and reads the id from here, so this comes first.
    claimedId = id;
    if (!panel->removeTableViewCell(id)) setAchieveGeted();
}

void AchieveControl::doReceiveAward(const pelko::CSReceiveAchievementRewardResp& reply) {
    if (reply.ret() != 0) return getAchievePanel()->showAward(static_cast<int>(reply.ret()), false);
    const AchievePointAward* const level =
        tables().getAchievePointAwardById(static_cast<int>(reply.achievementlevel()));
    if (!level) return;
    // A reply for level 3 leaves 4 in the copy.
    status->set_achievementlevel(reply.achievementlevel() + 1);  // nobody asks for the same gift again
    player().receveGift(level->giftId);
    GiftAwardDialog::showDialogByGiftId(level->giftId);
}

// ---- the game's copy

// An answer of the server may have come since: it knows of the claim already.
void AchieveControl::setAchieveGeted() {
    const auto entry = std::ranges::find(*status->mutable_data(), static_cast<uint32_t>(claimedId),
                                         &pelko::CSGetAchievementInfo::id);
    const AchievementAward* const award = tables().getAchievementById(claimedId);
    // The points are added once: with 120 and an award of 10 the first call gives 130, and a
    // second finds the entry claimed and leaves 130.
    if (entry != status->mutable_data()->end() && entry->status() != CLAIMED) {
        entry->set_status(CLAIMED);
        entry->set_receiveplayercount(entry->receiveplayercount() + 1);
        if (award) {
            status->set_achievementpointcount(status->achievementpointcount() +
                                              static_cast<uint32_t>(award->point));
        }
    }
    updateUI();
}

void AchieveControl::updateLocalData() {
    for (pelko::CSGetAchievementInfo& entry : *status->mutable_data()) {
        const AchievementAward* const award = tables().getAchievementById(static_cast<int>(entry.id()));
        // The status only moves from not complete to claimable, so a claimed entry stays claimed.
        if (entry.status() == NOT_COMPLETE && award && isReached(*award)) entry.set_status(CLAIMABLE);
    }
    updateUI();
}

// Of the levels one at a time: the others are told after the next victories.
void AchieveControl::TipAchieveComplent() {
    std::vector<int> reached;
    for (const int category : {ACHIEVE_CheckPoint, ACHIEVE_Star}) {
        for (int place = 0; place < tables().getAchievementAwardCount(category); ++place) {
            const AchievementAward& award = *tables().getAchievementAwardByID(category, place);
            if (!isReached(award) || player().isAchieveTip(award.id)) continue;
            reached.push_back(award.id);
            // With the levels at places 0 to 2 passed and 0 already told, 1 is collected now and 2
            // waits for another call. Stars have no such stop.
            if (category == ACHIEVE_CheckPoint) break;
        }
    }
    engine::Node* const overlay = engine::Stage::get().overlay();
    // Without an overlay nothing is marked as told, so the same ones are collected again next
    // time.
    if (!reached.empty() && overlay) {
        engine::log("[trace] AchieveControl::TipAchieveComplent");
        for (const int id : reached) player().setAchieveTip(id);
        const auto tip = AchieveTip::create();
        if (tip) {
            overlay->add(tip);
            tip->updateUI(reached);
        }
    }
    updateLocalData();
}

void AchieveControl::sortAchieve() {
    std::map<int, AchievementAward::AchieveInfo> states;
    for (const pelko::CSGetAchievementInfo& entry : status->data()) {
        // Of entries with the same id the first counts, as in the search of setAchieveGeted.
        states.try_emplace(static_cast<int>(entry.id()),
                           AchievementAward::AchieveInfo{static_cast<int>(entry.status()),
                                                         toCount(entry.receiveplayercount()),
                                                         toCount(entry.completecount())});
    }
    if (!states.empty()) tables().sortAchievementAward(states);
}

// ---- the window

void AchieveControl::updateUI() {
    sortAchieve();
    // Counted after the sort, which hands the table the current states.
    const bool isWaiting = tables().getAchievementAwardCount(ACHIEVE_Claimable) > 0;
    postMessage(MSG_ACHIEVE_TIP, PAGE_ACHIEVE, isWaiting ? 1 : 0);
    if (panel && panel->isShow()) panel->updateUI(*status);
}

AchievePanel* AchieveControl::getAchievePanel() {
    if (!panel) panel = AchievePanel::create();
    return panel.get();
}

void AchieveControl::closeAchievePanel() {
    if (panel && panel->isShow()) panel->setShow(false);
}
