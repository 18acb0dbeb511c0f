/*
 * Lets the hand act out a drag from one node to another, each movement leading to the next.
 * onDoGuide fades the hand in, brings it to the start and plays "down"; onHandMoved answers that
 * with dragToEnd, which travels and plays "up"; the report of "up" ends the row. While the hand
 * travels, update stretches the arrow from the start to it.
 */
#include "game/guide/DragGuideLayer.h"

#include "engine/stage/Actions.h"

namespace {

constexpr float wayPerSecond = 314;

}  // namespace

bool DragGuideLayer::init() {
    if (!BaseGuideLayer::init()) return false;
    mArrow = ArrowWidget::create();
    add(mArrow, frameOrder);
    return true;
}

void DragGuideLayer::update(float seconds) {
    BaseGuideLayer::update(seconds);
    if (mFollows) mArrow->stat2end(mDragStart, mAnimation->position(), false);
}

void DragGuideLayer::onDoGuide() {
    const GuideData& row = *currentRow();
    if (row.getGuideMode() != GUIDE_DRAG) return;
    mTarget = findTarget(row.getGuideNodeID());
    mEnd = findTarget(row.getDragNodeID());
    if (!mTarget || !mEnd) return;
    talk(row);
    if (!hasHand()) return;
    mAnimation->play("moveup");
    std::vector<engine::Ptr<engine::Action>> steps = {engine::fadeIn(0.5f)};
    // Only the first time is the hand put straight on the target; for later rows it glides there
    // from where it was, in one second.
    if (std::exchange(mHandPlaced, true)) {
        steps.push_back(engine::moveTo(1, placeOfTarget()));
    } else {
        mAnimation->setPosition(placeOfTarget());
    }
    steps.push_back(engine::call([this] { mAnimation->play("down"); }));
    mAnimation->run(engine::sequence(std::move(steps)));
}

void DragGuideLayer::onHandMoved(const std::string& movement) {
    if (movement == "down") {
        dragToEnd();
    } else if (movement == "up") {
        mFollows = false;
        mArrow->reset();
        mState = ACTION_OVER;
    }
}

// The time follows from the distance, so the hand keeps one speed: 628 units take 2 seconds.
void DragGuideLayer::dragToEnd() {
    mAnimation->play("movedown");
    mDragStart = mAnimation->position();
    mFollows = true;
    const engine::Vec2 end = mEnd->position() + currentRow()->getDragNodePos();
    mAnimation->run(engine::sequence({
        engine::moveTo(mDragStart.distance(end) / wayPerSecond, end),
        engine::wait(0.1f),
        engine::call([this] {
            mAnimation->play("up");
            mState = ACTION_PLAYING;
        }),
    }));
}

void DragGuideLayer::onActionOver() {
    if (!currentRow()->getIsShow()) mAnimation->run(engine::fadeOut(0.5f));
    BaseGuideLayer::onActionOver();
}
