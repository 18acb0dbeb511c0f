/*
 * Places the signs and bars that stand above a building: the alarm, the target mark, the exchange
 * bar, the upgrade ring and the pointer of a prop. Their places, except for the pointer's, come
 * from getSignPoint, which depends on a bone of the look. The target mark has the lowest claim to
 * the room: whoever shows or removes a ring, bar or pointer first changes its own state and then
 * calls checkOccupyTag, which reads that state. The exchange bar is made once and then shown or
 * hidden, while ring and pointer exist only as long as they are needed.
 */
#include "engine/draw/FrameAnimation.h"
#include "engine/draw/ProgressDisplay.h"
#include "engine/draw/Skeleton.h"
#include "engine/stage/Actions.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BuildView.h"

using engine::Skeleton;
using engine::Sprite;

namespace {

constexpr int signOrder = 1000;
constexpr engine::Vec2 attackSignOffset = {70, 15}, targetOffset = {0, 20}, turretTargetOffset = {0, 80},
                       turretBarOffset = {0, 30}, turretRingOffset = {0, 50};
constexpr float attackSignDelay = 0.45f, attackSignFadeIn = 0.3f, attackSignFadeOut = 0.6f;
constexpr int attackSignFlashes = 3;
constexpr engine::Vec2 bottomMiddle = {0.5f, 0};
// The pointer of building 7 gets the tag 1007.
constexpr int aimPointerTag = 1000;  // plus the building's key

}  // namespace

// The mark of the look and the offset from it both grow with the look. Some looks have none.
std::optional<engine::Vec2> BuildView::getSignPoint(engine::Vec2 onHouse, engine::Vec2 onTurret) const {
    if (!mSignBone) return std::nullopt;
    const engine::Vec2 offset = mBuildType == EBUILD_TYPE_Turret ? onTurret : onHouse;
    // With the bone at (0, 100), a turret offset of (0, 50) and a scale of 0.8, the sign stands at
    // (0, 120). A set mSignBone requires that mBgArmature is set, too.
    return (mSignBone->origin() + offset) * mBgArmature->scale();
}

void BuildView::callSOS(bool show) {
    if (battle().getIsPvp()) return;
    if (!show) {
        mSosSprite->setOpacity(0);
        // This also drops the call at the end of the sequence that would bring the bubble back, so
        // the bubble is shown here.
        mSosSprite->stopActions();
        showBubble(true);
        mSosShown = false;
        return;
    }
    // The flag is set even if the building belongs to someone else, and it outlasts the flashes.
    // So one alarm is given until callSOS(false) resets it.
    if (std::exchange(mSosShown, true) || getCampType() != battle().getOwnCamp()) return;
    const std::optional<engine::Vec2> place = getSignPoint(attackSignOffset, attackSignOffset);
    if (place && mBubbleNode) {
        showBubble(false);
        mSosSprite->setPosition(mEnterPosition + *place);
    }
    const auto flash =
        engine::sequence({engine::fadeIn(attackSignFadeIn), engine::fadeOut(attackSignFadeOut)});
    // The sign takes 0.45 seconds of waiting and three flashes of 0.9, so the bubble is back after
    // 3.15 seconds.
    mSosSprite->run(engine::sequence({engine::wait(attackSignDelay), engine::repeat(flash, attackSignFlashes),
                                      engine::call([this] { showBubble(true); })}));
}

// Above a building there is room for one sign: whatever else stands there calls this as it comes and goes.
void BuildView::checkOccupyTag() {
    const BaseBuild* build = findBuild();
    const BuildIns* row = build ? tables().getBuildIns(build->getBuildInfo().insId) : nullptr;
    const std::optional<engine::Vec2> place = getSignPoint(targetOffset, turretTargetOffset);
    const bool isTarget = row && (row->modeTarget || row->guardTarget);
    // Ring and pointer count as present while their pointers are set, the exchange bar while it is
    // visible, since its parts are never taken down here.
    const bool isTaken = mUpgradeProgress || mExchangeBg->isVisible() || mAimPointer;
    mTargetSprite->setVisible(isTarget && place && !isTaken);
    if (place) mTargetSprite->setPosition(*place);
}

// ---- exchange for another kind

void BuildView::addExchangeBar() {
    mExchangeBg = Sprite::create("jindutiao.png");
    mExchangeAnim = Sprite::create("jindutiao0001.png");
    mExchangeProgress = engine::ProgressDisplay::create(Sprite::create("jindutiao.png"));
    mExchangeProgress->setRate({1, 0});
    mExchangeProgress->setFixedPoint({1, 0});
    // Starts full, because setExchangeProgress is given what is left.
    mExchangeProgress->setPercent(100);
    for (engine::Node* part :
         std::initializer_list<engine::Node*>{mExchangeBg, mExchangeAnim, mExchangeProgress}) {
        part->setVisible(false);
        mBuildBgNode->add(part, signOrder);
    }
}

void BuildView::showExchangeProgress(bool show) {
    const auto place = getSignPoint({}, turretBarOffset);
    if (!place) return;
    for (engine::Node* part :
         std::initializer_list<engine::Node*>{mExchangeBg, mExchangeAnim, mExchangeProgress}) {
        // Placed anew each time, as the scale or the kind of the look may have changed since.
        part->setPosition(*place);
        part->setVisible(show);
    }
    mExchangeArmature->setVisible(show);

    // Stopped in both cases, so that showing the bar twice doesn't run two animations at once.
    mExchangeAnim->stopActions();
    if (show) {
        mExchangeAnim->run(engine::repeat(engine::animate(engine::FrameAnimations::get().find("jindutiao"))));
    } else {
        // The name must be the one the countdown was started under, such as "change_12" for
        // building 12.
        countdowns().removeTimeCalcultor("change_" + std::to_string(mBuildID));
    }
    checkOccupyTag();
}

void BuildView::setExchangeProgress(int percentLeft) {
    mExchangeProgress->setPercent(static_cast<float>(percentLeft));
}

// ---- upgrade

void BuildView::updateUpgradePrg(eCampType camp, float percentLeft) {
    if (battle().getIsPvp() && camp != battle().getOwnCamp()) return;
    // Unlike the exchange bar, the ring fills up: 30 percent left shows as 70.
    if (percentLeft > 0 && mUpgradeProgress) return mUpgradeProgress->setPercent(100 - percentLeft);
    const auto place = getSignPoint({}, turretRingOffset);

    if (percentLeft > 0) {
        if (!place) return;
        // The first call only puts up the ring; the following ones set how full it is.
        mUpgradeBg = Sprite::create("build_update1.png");
        mUpgradeBg->setBlend(engine::Blend::additive);
        mUpgradeProgress = engine::ProgressDisplay::create(Sprite::create("build_update2.png"),
                                                           engine::ProgressDisplay::Kind::radial);
        for (engine::Node* part : std::initializer_list<engine::Node*>{mUpgradeBg, mUpgradeProgress}) {
            part->setAnchor(bottomMiddle);
            part->setPosition(*place);
            mBuildBgNode->add(part);
        }
        return checkOccupyTag();
    }

    // Zero without a ring means that nothing was shown, so there is no closing flash either.
    if (!mUpgradeProgress) return;
    removeUpgradeBar();
    if (!place) return;
    const Figure flash = Skeleton::create("fla_shengjizhong_jindudone");
    flash->setPosition(*place);
    flash->setAnchor(bottomMiddle);
    flash->onMovement([](Skeleton* sender, engine::MovementEvent, const std::string&) {
        sender->removeFromParent();  // its start finds it outside still
    });
    // Has to come before add: the callback removes the flash on any event, and the start must not
    // find it on the stage. From then on the parent keeps it until its next event.
    flash->play("play");
    mBuildBgNode->add(flash);
}

void BuildView::removeUpgradeBar() {
    if (!mUpgradeProgress) return;
    mUpgradeBg->removeFromParent();
    mUpgradeProgress->removeFromParent();
    // Cleared before checkOccupyTag, which would otherwise still take the place for occupied.
    mUpgradeBg = nullptr;
    mUpgradeProgress = nullptr;
    checkOccupyTag();
}

// ---- a prop is aimed

void BuildView::addPropAimEffect() {
    const BaseBuild* build = findBuild();
    if (!build || !parent()) return;
    // Aiming at the same building again replaces its pointer, so there is at most one.
    RemovePropAimEffect();
    const Figure pointer = Skeleton::create("fla_DaoJuzhizhen");
    // The pointer is a sibling of this view, not a child, so it takes the building's own position.
    // A look 120 high puts it 60 above that.
    pointer->setPosition(build->getPosition() + engine::Vec2{0, getBuildSize().height / 2});
    pointer->play("play");
    parent()->add(pointer, order(), mBuildID + aimPointerTag);
    mAimPointer = pointer;
    checkOccupyTag();
}

// May be called without a pointer; then it only checks the target mark again.
void BuildView::RemovePropAimEffect() {
    if (mAimPointer) mAimPointer->removeFromParent();
    mAimPointer = nullptr;
    checkOccupyTag();
}
