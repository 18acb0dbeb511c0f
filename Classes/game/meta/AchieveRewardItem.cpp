/*
 * Shows one achievement as a row and acts on a tap on its button. updateInfo works out the
 * progress, derives from it one of three states and draws the row; the state then decides whether
 * a tap claims the achievement or leads to where it can be reached. A tap comes in two parts: the
 * button notes in mTouchEnded that a touch ended on it, and the list then calls onTouch, which
 * uses up that note. Rows are refilled for other achievements, so the id, the state and the goal
 * belong to the last updateInfo.
 */
#include "game/meta/AchieveRewardItem.h"

#include <algorithm>
#include <utility>

#include "engine/ui/Button.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/login/LoginProxy.h"
#include "game/meta/AchieveControl.h"
#include "game/pvp/PVPPrompt.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

constexpr int levelsWon = 1;            // what an award counts; else matches
constexpr int lobby = 0, levelMap = 2;  // where its button leads; 1 is the level map, too
constexpr int textClaim = 602, textClaimed = 603, textGo = 604, textPlayers = 609;

// How far the player is, and where he gets further. The server's word on a row decides only what is claimed.
struct Goal {
    int progress, target, goTo;
};

// A level counts as 0 or 1 of 1 and leads to itself. Stars are compared with the player's total.
// The rest take the count stored in the award.
Goal goalOf(const AchievementAward& award) {
    switch (award.category) {
        case ACHIEVE_CheckPoint:
            return {player().getCheckPointState(award.pointCheckPoint) == LEVEL_PASSED ? 1 : 0, 1,
                    award.pointCheckPoint};
        case ACHIEVE_Star:
            return {player().getTotalStars(), award.starTarget, award.starGoto};
        default:
            return {award.completeCount, award.addUpTarget, award.addUpKind == levelsWon ? levelMap : lobby};
    }
}

}  // namespace

bool AchieveRewardItem::init() {
    const auto root = engine::loadLayout("ui/AchieveItem.csb");
    if (!root) return false;
    add(root);
    mTitle = engine::find<engine::Text>(root, "Text_1_0");
    mDesc = engine::find<engine::Text>(root, "Text_1");
    mProgress = engine::find<engine::Text>(root, "Text_15");
    mPlayers = engine::find<engine::Text>(root, "Text_1_0_0");
    mBar = engine::find<engine::LoadingBar>(root, "LoadingBar_1");
    mButton = engine::find<engine::Widget>(root, "Button_7");
    mLabel = engine::find<engine::Text>(mButton, "Text_30_0");
    mPoints = engine::find<engine::Text>(mButton, "Text_30_0_0");
    mPointsIcon = engine::find<engine::Widget>(mButton, "Button_3");
    if (!mTitle || !mDesc || !mProgress || !mPlayers || !mBar || !mLabel || !mPoints || !mPointsIcon)
        return false;
    mPointsIcon->setTouchable(false);
    // The touch must go on to the list as well, since it is the list that calls onTouch.
    mButton->setSwallowing(false);
    mButton->onTouch([this](engine::Widget*, engine::TouchPhase phase) {
        mTouchEnded = phase == engine::TouchPhase::ended;
    });
    return true;
}

void AchieveRewardItem::updateInfo(const AchievementAward& award, bool claimableTab) {
    Goal goal = goalOf(award);
    // A row in this tab counts as reached whatever the player's own numbers say, so its progress
    // is set to the target. The 0 leads nowhere, as such a row is never IN_PROGRESS.
    if (claimableTab) goal = {goal.target, goal.target, 0};
    const bool isReached = goal.progress >= goal.target;
    mAchieveId = award.id;
    mGoto = goal.goTo;
    // Progress comes first: below the target a row is IN_PROGRESS even if showState is 1.
    mStatus = !isReached ? IN_PROGRESS : award.showState == 1 ? CLAIMED : CLAIMABLE;

    mTitle->setText(award.title);
    mDesc->setText(award.desc);
    // Progress beyond the target is cut, so 12 of 10 reads 10/10, while 3 of 10 reads 3/10 with
    // the bar at 30.
    mProgress->setText(std::to_string(std::min(goal.progress, goal.target)) + "/" +
                       std::to_string(goal.target));
    mBar->setPercent(isReached ? 100
                               : 100 * static_cast<float>(goal.progress) / static_cast<float>(goal.target));
    const int players = award.receiveCount + award.baseReceive;
    if (players >= 0) {
        mPlayers->setText(formatText(text(textPlayers), players));
    }
    mPoints->setText(std::to_string(award.point));
    mPointsIcon->setX(mPoints->position().x + (mPoints->size().width + mPointsIcon->size().width) / 2 + 5);
    showStatus();
}

void AchieveRewardItem::showStatus() {
    // The entries stand in the order of RewardItemStatus, which is the index below; a new state
    // needs its entry at the same place.
    const struct {
        int text;
        const char* picture;  // empty: as it was
    } looks[] = {{textGo, "ui/general/general_bottom-blue-small.png"},
                 {textClaimed, ""},
                 {textClaim, "ui/general/general_bottom-gre.png"}};
    const auto& look = looks[mStatus];
    mLabel->setText(text(look.text));
    auto* const button = dynamic_cast<engine::Button*>(mButton);
    if (button && *look.picture) button->setNormalPicture(look.picture);
    for (engine::Widget* part : {mButton, mPointsIcon}) part->setBright(mStatus != CLAIMED);
    // A claimed row can't be tapped, which keeps onTouch from claiming it again.
    mButton->setTouchable(mStatus != CLAIMED);
}

void AchieveRewardItem::onTouch() {
    AchieveControl& achievements = *Singleton<AchieveControl>::Get();
    if (!achievements.isCanTouch()) return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    // Taking the note back makes one touch count once. A tap beside the button gets this far, with
    // its sound, and ends here.
    if (!std::exchange(mTouchEnded, false)) return;
    if (mStatus != IN_PROGRESS) {
        if (Singleton<LoginProxy>::Get()->checkLogin(true)) achievements.sendGetAchievementAward(mAchieveId);
        return;
    }
    visitGoal();
    achievements.closeAchievePanel();
}

// The level map goes no further than to the last level of the main line that the player may play.
void AchieveRewardItem::visitGoal() const {
    PageFunction& pages = *Singleton<PageFunction>::Get();
    if (mGoto == lobby) return PVPPrompt::backToLobby();
    pages.gotoFunction(PAGE_SELECT_LEVEL);
    // Goals 1 and 2 mean the map itself; only a higher one is the number of a level to go to.
    if (mGoto <= levelMap) return;
    // Looks for the first level in the table whose number divides by 10, lies beyond the highest
    // open one and is itself open. If 120 is the highest and 130 is open, a goal of 200 leads to
    // 130 and a goal of 80 to 80.
    int furthest = player().getMaxOpenCheckPoint();
    for (const auto& [key, level] : tables().getCheckPoint()) {
        if (level->id % 10 != 0 || level->id <= furthest ||
            player().getCheckPointState(level->id) != LEVEL_OPEN)
            continue;
        furthest = level->id;
        break;
    }
    postMessage(MSG_ACHIEVE_GOTO, std::min(mGoto, furthest));
}
