/*
 * Shows the player's points, level and gift above four lists of achievements, and closes up a list
 * when one of its rows is claimed. Opening draws what is known and asks the server; the answer
 * comes in through updateUI, which redraws the numbers and the current list. A claim runs from
 * removeTableViewCell through the moving rows to scheduleLoad, and ends with the next updateUI.
 * Between those steps mClaim holds the table, and the touch flag in AchieveControl keeps the
 * player from starting something else.
 */
#include "game/meta/AchievePanel.h"

#include <algorithm>
#include <utility>

#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/showDot.h"
#include "game/meta/AchieveControl.h"
#include "game/net/NetPack.h"
#include "game/net/toCount.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"

namespace {

constexpr int layerTag = 10, newRowTag = 1001;
constexpr int textGranted = 601;
constexpr float closingTime = 0.5f;

AchieveControl& achievements() {
    return *Singleton<AchieveControl>::Get();
}

}  // namespace

bool AchievePanel::init() {
    engine::Node* const root = loadUI("ui/AchieveNode.csb");
    auto* const tabs = engine::find<engine::Node>(root, "Panel_achieve_type");
    if (!tabs) return false;
    for (int tab = 0; tab < tabCount; ++tab) {
        mTabs[tab] = engine::find<engine::Widget>(tabs, "achieve_type_" + std::to_string(tab));
        if (!mTabs[tab]) return false;
    }
    mContent = engine::find<engine::Node>(root, "Panel_content");
    mPoints = engine::find<engine::Text>(root, "Text_2_1");
    mPointsIcon = engine::find<engine::Node>(root, "Achieve_dj_1");
    mLevel = engine::find<engine::Text>(root, "Text_1");
    mNeeded = engine::find<engine::Text>(root, "Text_2_0_0");
    mBar = engine::find<engine::LoadingBar>(root, "LoadingBar_2");
    mAward = engine::find<engine::Widget>(root, "Button_26");
    if (!mContent || !mPoints || !mPointsIcon || !mLevel || !mNeeded || !mBar || !mAward) return false;

    root->setY(root->position().y - 20);
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    // This also makes the first list, so mLayers[mTab] is set from here on; updateUI and
    // removeTableViewCell use it unchecked.
    onSelectLayout(mTab);
    return true;
}

// Level results that still wait go out first, so that the server counts them before it answers.
void AchievePanel::setShow(bool show) {
    // A call that changes nothing must not send the requests again.
    if (show == isShow()) return;
    ActionWindow::setShow(show);
    Singleton<SyncControl>::Get()->sendSyncCheckPointRqst();
    if (!show) return;
    achievements().updateUI();  // with what is known, until the server answers
    achievements().sendQueryAchievementStatus();
    onSelectLayout(tables().isAchieveMentAwardComplent(ACHIEVE_Claimable) ? 0 : 1);
}

// A row that is still going is gone now: nobody will see the rest of it.
void AchievePanel::onClose() {
    ActionWindow::onClose();
    // The table in mClaim marks an open claim. Clearing it here also keeps a later scheduleLoad
    // from removing a cell.
    if (std::exchange(mClaim.table, nullptr)) achievements().setAchieveGeted();
}

void AchievePanel::onMenuItemAction(std::string name, engine::Widget* sender) {
    const bool isBack = name == "onBack";
    Singleton<SoundManager>::Get()->playMusicEffect(isBack ? EFFECT_BACK : EFFECT_CLICK, false);
    if (isBack) return setShow(false);
    // Going back is handled above, so it works even while a claimed row goes; tabs and the gift
    // must wait.
    if (!achievements().isCanTouch()) return;
    if (name == "onListBtn") {
        // The sender's place in mTabs is the number of its tab; a widget that isn't among them
        // selects nothing.
        const auto tab = std::ranges::find(mTabs, sender);
        if (tab != mTabs.end()) onSelectLayout(static_cast<int>(tab - mTabs.begin()));
    } else if (name == "onAward") {
        achievements().sendReceiveAchievementRewardReq(achievements().getAchieveLv());
    }
}

// ---- tabs

void AchievePanel::onSelectLayout(int tab) {
    // The old tab is drawn first: if the same one is chosen again, it ends up selected.
    drawTab(mTab, false);
    drawTab(tab, true);
    mTab = tab;
    // A list is made when its tab is first chosen and then kept in mLayers, so removeAll only
    // takes it off the window.
    if (!mLayers[tab]) mLayers[tab] = AchieveLayout::create(tab);
    mContent->removeAll();
    mContent->add(mLayers[tab], 1, layerTag);
    mLayers[tab]->updateInfo();
    updateRedTip();
}

void AchievePanel::drawTab(int tab, bool selected) {
    engine::Widget* const button = mTabs[tab];
    // The width must be set before the title is placed, as the title is centred by it.
    button->setWidth(selected ? 149 : 106);
    engine::Node* const title = button->findName("Title");
    if (!title) return;
    title->setScale(selected ? 1.2f : 1);
    title->setX(button->size().width / 2);
}

void AchievePanel::updateRedTip() {
    for (int tab = 0; tab < tabCount; ++tab) {
        engine::Widget* const button = mTabs[tab];
        const bool isWaiting = tables().isAchieveMentAwardComplent(AchieveLayout::categoryOf(tab));
        // The dot sits at a quarter of the button's width, 37.25 of 149 or 26.5 of 106, so this
        // must run after drawTab has changed the widths.
        showDot(*button, isWaiting, {button->size().width * 0.25f, button->size().height - 20});
    }
}

// ---- what the server says

void AchievePanel::updateUI(const pelko::CSGetAchievementResp& status) {
    updateContent(status);
    mLayers[mTab]->updateInfo();
    // This comes after the reload. The row that removeTableViewCell put into the container itself
    // has its own tag and is taken out here, or it would lie over the new cells. Clearing the
    // table then tells scheduleLoad that there is no cell left to remove.
    if (mClaim.table) {
        engine::TableView& table = *mClaim.table;
        table.container()->removeTag(newRowTag);
        const bool isFull = table.offset().y < 0;  // few rows stay at the top
        // The offset kept at the claim can be above 0 when the list was near its end: -50 plus a
        // row of 130 gives 80, which is held at 0.
        if (isFull) table.setOffset({0, std::min(mClaim.offset, 0.0f)});
        mClaim.table = nullptr;
    }
    achievements().setCanTouch(true);
    updateRedTip();
}

void AchievePanel::updateContent(const pelko::CSGetAchievementResp& status) {
    const int points = toCount(status.achievementpointcount());
    const int level = toCount(status.achievementlevel());
    mPoints->setText(std::to_string(points));
    mPointsIcon->setX(mPoints->position().x + (mPoints->size().width + mPointsIcon->size().width) / 2 + 5);
    mLevel->setText("Lv." + std::to_string(level));

    // Past the last level the table has no reward. The one before is then shown as reached or not,
    // but is never offered.
    const AchievePointAward* reward = tables().getAchievePointAwardById(level);
    const bool isLeft = reward;
    if (!isLeft) reward = tables().getAchievePointAwardById(level - 1);  // the last one is given
    if (!reward) return;
    const bool isReached = points >= reward->needPoint;
    const bool isOffered = isLeft && isReached;
    mAward->setTouchable(isOffered);
    mAward->setBright(isOffered);
    // With 30 points of 50 the bar stands at 60 and the text says 30/50; with 70 it is 100 and
    // 50/50. The division is done only below needPoint, so a needPoint of 0 doesn't get there with
    // 0 points or more.
    mBar->setPercent(isReached ? 100
                               : 100 * static_cast<float>(points) / static_cast<float>(reward->needPoint));
    mNeeded->setText(std::to_string(std::min(points, reward->needPoint)) + "/" +
                     std::to_string(reward->needPoint));
}

void AchievePanel::showAward(int id, bool granted) {
    std::string text = tables().getText(granted ? textGranted : id);
    if (granted) {
        const AchievementAward* const award = tables().getAchievementById(id);
        if (!award) return;
        text = formatText(text, award->point);
    }
    if (!text.empty()) showTextTip(text);
}

// ---- a claimed row goes

bool AchievePanel::removeTableViewCell(int achievementId) {
    AchieveLayout& layer = *mLayers[mTab];
    engine::TableView* const table = layer.getTable();
    const int index = layer.indexOf(achievementId), count = layer.cellCount(table);
    // The table may have no cell for a row that is in the list, so both the index and the cell are
    // checked.
    engine::TableCell* const cell = isShow() && index >= 0 ? table->cell(index) : nullptr;
    if (!cell) return false;

    // In the claimable tab the kept offset is raised by one row, -500 to -370, for a list that
    // gets a row shorter. The other tabs keep theirs.
    mClaim = {table, index, table->offset().y + (mTab == 0 ? AchieveLayout::rowHeight : 0)};
    float freePlace = cell->position().y;
    cell->removeFromParent();
    if (index + 1 == count) {  // nothing below it has to move
        // The last row leaves no gap, so the server is asked at once, and its answer redraws the
        // list and ends the claim.
        achievements().getAchieveProxy()->sendQueryAchievementStatus();
        return false;
    }
    achievements().setCanTouch(false);
    // Rows below move up by one height. The first without a cell is built just under the one
    // before it, so that it slides in with them, and the loop ends there. If row 3 goes and the
    // table holds cells up to 5, then 4 and 5 move, 6 is built, and 7 is left alone.
    for (int next = index + 1; next < count; ++next) {
        engine::Ptr<engine::TableCell> below = table->cell(next);
        const bool isNew = !below;
        if (isNew) {
            below = layer.createCell(next);
            below->setPosition(0, freePlace - AchieveLayout::rowHeight);
            table->container()->add(below, 1, newRowTag);
        }
        // Read before the move starts, this is where the next row would have to follow.
        freePlace = below->position().y;
        below->run(engine::moveBy(closingTime, {0, AchieveLayout::rowHeight}));
        if (isNew) break;
    }
    // The extra 0.1 seconds let the moves end before the cell is removed.
    scheduleOnce("scheduleLoad", closingTime + 0.1f, [this](float) { scheduleLoad(); });
    return true;
}

// An answer of the server may have drawn the list anew meanwhile.
void AchievePanel::scheduleLoad() {
    if (mClaim.table) mClaim.table->removeCell(mClaim.index);
    // mClaim.table stays set, because updateUI still needs it to take out the added row and
    // restore the offset.
    achievements().setAchieveGeted();
}
