/*
 * Turns touches into orders to march. A finger that goes down on an own building is noted with
 * that building's key, the first one to leave its building becomes the dragging finger, and
 * lifting it over another building posts the order. Keys are looked up again at each touch event,
 * so a building that has been replaced or has changed camp meanwhile is seen as it is now.
 */
#include <utility>

#include "engine/core/Log.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/ui/ArrowWidget.h"
#include "game/ui/BattleView.h"
#include "game/ui/BuildView.h"
#include "game/ui/PropsControl.h"

// Dragging soldiers from one building to another.

namespace {

// Gives null for a key that no longer has a building, so callers have to test the result.
BaseBuild* findBuild(int key) {
    const BuildList& builds = battle().getBuildList();
    const auto build = builds.find(key);
    return build == builds.end() ? nullptr : build->second;
}

bool isOwn(const BaseBuild& build) {
    return build.getCamp() == battle().getOwnCamp();
}

}  // namespace

void BattleView::setEnbelTouch(bool enabled) {
    mTouchEnabled = enabled;
    for (const auto& [key, view] : mBuildViews) view->setTouch(enabled);
}

bool BattleView::onTouchBegan(const engine::Touch& touch) {
    PropsControl& props = *Singleton<PropsControl>::Get();
    // A prop being aimed takes precedence, even while mTouchEnabled is false, and such a touch
    // starts no drag.
    if (props.isPropIng()) {
        if (!engine::Widget::mayBeSecondHalf(touch.position)) props.doProp(touch.position, false);
    } else if (mTouchEnabled) {
        const BaseBuild* build = battle().getTargetBuildTouch(touch.position);
        if (build && isOwn(*build)) mSourceBuilds[touch.id] = static_cast<int>(build->getKeyID());
    }
    return mTouchEnabled;
}

const BaseBuild* BattleView::sourceOf(int finger) const {
    const auto source = mSourceBuilds.find(finger);
    return source == mSourceBuilds.end() ? nullptr : findBuild(source->second);
}

// The first finger that leaves its building drags, until it is done or has lost the building.
void BattleView::onTouchMoved(const engine::Touch& touch) {
    const BaseBuild *source = sourceOf(touch.id), *target = battle().getTargetBuildTouch(touch.position);
    if (!source) return;
    // If fingers 0 and 1 are down on A and B and 0 leaves A first, 1 is turned away here until 0
    // is lifted or A is no longer own. Leaving for open ground counts too, as target is then null.
    if (touch.id != mDragFinger) {
        const BaseBuild* dragged = sourceOf(mDragFinger);
        if (target == source || (dragged && isOwn(*dragged))) return;
        mDragFinger = touch.id;
    }
    // Stored before the arrow is checked, so that dragging also works without pictures. It may be
    // the source itself, which onTouchEnded sorts out.
    mTargetBuild = target ? static_cast<int>(target->getKeyID()) : noBuild;
    if (!mDragArrow) return;
    mOwnTargetMark->setVisible(false);
    mOtherTargetMark->setVisible(false);
    if (target && target != source) showTargetMark(*target);
    // The arrow snaps to the middle of a building and otherwise follows the finger.
    mDragArrow->stat2end(source->getPosition(), target ? target->getPosition() : touch.position,
                         target != nullptr);
}

void BattleView::showTargetMark(const BaseBuild& target) {
    const Figure& mark = isOwn(target) ? mOwnTargetMark : mOtherTargetMark;
    // A building 80 high carries its mark 40 above its position. Without a view the mark sits on
    // the position itself.
    const float height = target.getBuildView() ? target.getBuildView()->getBuildSize().height : 0;
    mark->setPosition(target.getPosition() + engine::Vec2{0, height / 2});
    mark->setVisible(true);
    mark->playIndex(0);
}

void BattleView::onTouchEnded(const engine::Touch& touch) {
    if (mChatNode) mChatNode->setVisible(false);
    const BaseBuild *source = sourceOf(mDragFinger), *target = findBuild(mTargetBuild);
    if (touch.id == mDragFinger && source && target && source != target) sendSoldiers(*source, *target);
    endDrag(touch.id, true);
}

void BattleView::onTouchCancelled(const engine::Touch& touch) {
    endDrag(touch.id, false);
}

// The source may have fallen while the finger was on its way.
void BattleView::sendSoldiers(const BaseBuild& source, const BaseBuild& target) {
    if (!isOwn(source)) {
        engine::log("camp != sgBattleControl()->getOwnCamp() camp = %d", source.getCamp());
        return;
    }
    constexpr int asPercentage = 0;
    // Five numbers separated by blanks, such as "3 7 12 0 50": from building 3 to building 7, as
    // formation 12, with 50 as the output percentage.
    const std::string order = formatText("%d %d %d %d %d", source.getKeyID(), target.getKeyID(),
                                         FormationV2::NewId(), asPercentage, battle().getOutputPercent());
    postMessage(MSG_MOVE, order);
    if (!battle().getIsPvp()) Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
    engine::log("[trace]BattleView::onTouchEnded move event params:%s.", order.c_str());
}

void BattleView::endDrag(int finger, bool withSound) {
    mSourceBuilds.erase(finger);
    // Lifting a waiting finger must not disturb the drag of another. mTargetBuild keeps its old
    // key, but onTouchMoved sets it again in the same call that chooses the next dragging finger.
    if (finger != mDragFinger) return;
    mDragFinger = noFinger;
    if (mDragArrow) mDragArrow->reset();
    for (engine::Skeleton* mark : {mOwnTargetMark.get(), mOtherTargetMark.get()}) {
        if (!mark) continue;
        mark->setVisible(false);
        if (!mark->isPlaying()) continue;
        mark->stopMovement();
        // Only a mark that is still playing brings the sound. Cancelled touches pass false and end
        // silently.
        if (std::exchange(withSound, false)) {  // once for both
            Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_DRAG_END, false);
        }
    }
}

// Clears the state only. Arrow and marks stay as they are, unlike in endDrag.
void BattleView::destroy() {
    mSourceBuilds.clear();
    mTargetBuild = noBuild;
    mDragFinger = noFinger;
}
