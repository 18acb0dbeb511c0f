/*
 * Shows a queue of achievements one after the other in a single tip that slides in, waits and
 * slides out. The updateUI with a list fills the queue; the one without takes the next from it
 * and, at the end of its actions, calls itself until the queue is empty and the tip removes
 * itself.
 */
#include "game/meta/AchieveTip.h"

#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/PageFunction.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/AchievePanel.h"
#include "game/table/TableManager.h"

bool AchieveTip::init() {
    const auto root = engine::loadLayout("ui/AchieveTip.csb");
    if (!root) return false;
    add(root);
    mDesc = engine::find<engine::Text>(root, "Text_1");
    mTitle = engine::find<engine::Text>(root, "Text_1_0");
    mPoints = engine::find<engine::Text>(root, "Text_30_0_0");
    mPointsIcon = engine::find<engine::Node>(root, "Image_3");
    auto* const button = engine::find<engine::Widget>(root, "Button_2");
    if (button) button->onClick([this](engine::Widget*) { onGotoClickCallBack(); });
    return mDesc && mTitle && mPoints && mPointsIcon;
}

void AchieveTip::updateUI(const std::vector<int>& achievementIds) {
    // A new list replaces what still waits.
    mQueue.assign(achievementIds.begin(), achievementIds.end());
    updateUI();
}

void AchieveTip::updateUI() {
    if (mQueue.empty()) return;
    const AchievementAward* const award = Singleton<TableManager>::Get()->getAchievementById(mQueue.front());
    mQueue.pop_front();
    if (award) {
        mDesc->setText(award->desc);
        mTitle->setText(award->title);
        mPoints->setText(std::to_string(award->point));
        mPointsIcon->setX(mPoints->position().x + mPoints->size().width + mPointsIcon->size().width / 2 + 10);
    }

    // Read after pop_front, so it tells whether another follows.
    const bool isLast = mQueue.empty();
    const engine::Size window = engine::Stage::get().windowSize();
    // The moves are relative, so old actions must stop and the start position be set again, or the
    // tip would drift.
    stopActions();
    setPosition(window.width, window.height);
    setOpacity(0);
    // Each tip takes 0.4 seconds in and 0.4 out, with 1 second between, or 3 for the last: three
    // of them last 1.8 + 1.8 + 3.8 = 7.4 seconds.
    run(engine::sequence({
        engine::together({engine::moveBy(0.4f, {0, -100}), engine::fadeIn(0.2f)}),
        engine::wait(isLast ? 3 : 1),
        engine::together({engine::moveBy(0.4f, {0, 100}), engine::fadeOut(0.2f)}),
        isLast ? engine::removeSelf() : engine::call([this] { updateUI(); }),
    }));
}

void AchieveTip::onGotoClickCallBack() {
    AchievePanel* const panel = Singleton<AchieveControl>::Get()->getAchievePanel();
    if (!panel || panel->isShow()) return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_ACHIEVE);
    // The panel picks a tab itself when it is shown, so this choice has to come after.
    panel->onSelectLayout(0);
}
