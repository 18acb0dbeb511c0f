/*
 * Draws an arrow between two points by stretching a single skeleton and turning it. initUI() hangs
 * the node for the steps and the tip on two of its bones; stat2end() then scales, fills, places
 * and turns the whole, and reset() hides it again. Steps are made when there is first room for
 * them and later just shown or hidden.
 */
#include "game/ui/ArrowWidget.h"

#include <cmath>

namespace {

constexpr float shortestWay = 80;
constexpr float shareBeforeTarget = 0.05f;
constexpr float stepLength = 34;

}  // namespace

engine::Ptr<ArrowWidget> ArrowWidget::create() {
    const auto arrow = engine::make<ArrowWidget>();
    return arrow->initUI() ? arrow : nullptr;
}

bool ArrowWidget::initUI() {
    mArrowArmature = engine::Skeleton::create("fla_Battle_arrow_tou");
    add(mArrowArmature);
    mWay = engine::Node::create();
    mTip = engine::Sprite::create("battle/arrow_head.png");
    mTip->setAnchor({1, 0.5f});
    if (engine::Bone* bone = mArrowArmature->bone("way")) bone->add(mWay);
    if (engine::Bone* bone = mArrowArmature->bone("tip")) bone->add(mTip);
    reset();
    return true;
}

void ArrowWidget::stat2end(engine::Vec2 start, engine::Vec2 end, bool onTarget) {
    const engine::Vec2 way = end - start;
    const auto length = static_cast<float>(std::hypot(static_cast<double>(way.x), way.y));
    // Put as a negation so that a NaN length is turned away too. The arrow then stays as it was.
    if (!(length >= shortestWay)) return;

    mArrowArmature->setVisible(true);
    const float fullLength = mArrowArmature->size().width;
    // On a target the arrow covers 95 percent of the way: 400 of way and a figure 200 wide give 2
    // * 0.95 = 1.9.
    if (fullLength > 0) setScaleX(length / fullLength * (onTarget ? 1 - shareBeforeTarget : 1));
    fillWay(fullLength * scaleX());
    setPosition(start);
    // With x as the first argument the angle counts from the y axis; taking 90 off makes it count
    // from the x axis, along which the figure points. A way of (1, 0) gives 90 - 90 = 0.
    setRotation(static_cast<float>(std::atan2(way.x, way.y) * 180 / 3.1415926 - 90));
    if (!mArrowArmature->isPlaying()) mArrowArmature->playIndex(0);
}

// Tip and steps take the stretch back. The steps follow the tip out of the building, so that none comes or
// goes under the finger.
void ArrowWidget::fillWay(float length) {
    for (engine::Node* part : {mWay.get(), mTip.get()}) part->setScaleX(1 / scaleX());
    // Whole steps only: a length of 300 and a tip of 60 leave 240 / 34, so 7 steps. A negative
    // result hides them all.
    const auto room = static_cast<int>((length - mTip->size().width) / stepLength);
    while (static_cast<int>(mSteps.size()) < room) addStep();
    for (int i = 0; i < static_cast<int>(mSteps.size()); ++i) mSteps[i]->setVisible(i < room);
}

void ArrowWidget::addStep() {
    const auto step = engine::Sprite::create("battle/arrow_step.png");
    step->setAnchor({1, 0.5f});
    // The place follows from the number of steps made so far, so earlier ones need not move.
    step->setX(-mTip->size().width - stepLength * static_cast<float>(mSteps.size()));
    mWay->add(step);
    mSteps.push_back(step);
}

void ArrowWidget::reset() {
    mArrowArmature->setPosition({});
    mArrowArmature->stopMovement();
    mArrowArmature->setVisible(false);
}
