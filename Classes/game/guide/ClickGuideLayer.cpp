#include "game/guide/ClickGuideLayer.h"

#include <algorithm>

#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "game/basic/ui/Window.h"

namespace {

constexpr float widestHole = 1366, smallestMargin = 45, closingPerFrame = 45;
constexpr float drawnShare = 0.8f;  // of a circle's radius
constexpr float frameLine = 8;      // lies over the edge of the hole

// There is a hole, and once it has closed in on the target, the hand taps.
bool closesIn(const GuideData& row) {
    return row.getEnableFocus() &&
           (row.getFocusType() == FOCUS_CIRCLE || row.getFocusType() == FOCUS_RECTANGLE);
}

}  // namespace

bool ClickGuideLayer::init() {
    if (!BaseGuideLayer::init()) return false;
    mFrame = engine::Picture::create("fanquan.png");
    mFrame->setSlices({{20, 20}, {20, 20}});
    mRing = engine::Picture::create("yuanquan.png");
    for (const auto& border : {mFrame, mRing}) {
        border->setVisible(false);
        add(border, frameOrder);
    }
    return true;
}

// A box that opens meanwhile must be answered first: the step would lie over it. A row without its target
// would only be in the way, and a step whose dialog was closed comes again with it.
void ClickGuideLayer::update(float seconds) {
    BaseGuideLayer::update(seconds);
    if (mFogRuns) updateFogLayer();
    if (mTarget && !isBelow(mTarget, engine::Stage::get().scene())) return removeFromParent();
    setVisible(mTarget && !isCovered());
}

bool ClickGuideLayer::isCovered() const {
    return std::ranges::any_of(Window::ALL_WINDOWS,
                               [this](const Window* window) { return !isBelow(mTarget, window); });
}

void ClickGuideLayer::onGuideCallback() {
    doExtraAction();
    BaseGuideLayer::onGuideCallback();
}

// ---- a row

void ClickGuideLayer::onDoGuide() {
    const GuideData& row = *currentRow();
    mTarget = row.getGuideMode() == GUIDE_CLICK ? findTarget(row.getGuideNodeID()) : nullptr;
    if (mTarget) createClickLayer(row);
}

void ClickGuideLayer::createClickLayer(const GuideData& row) {
    talk(row);
    readHole(row);
    mFrame->setVisible(false);
    mRing->setVisible(false);
    if (hasHand()) {
        mAnimation->setAnchor({0, 1});
        mAnimation->setPosition(placeOfTarget() + engine::Vec2{30, 50});
    } else {
        mAnimation->setPosition(placeOfTarget() + mAnimationOffset);
    }
    if (!hasHand() || !closesIn(row)) mReady = true;  // no hand will tap
    mAnimation->setVisible(row.getIsShowHand());
    mAnimation->run(engine::fadeIn(0.5f));
    showFog(widestHole);
}

void ClickGuideLayer::updateFogLayer() {
    const GuideData& row = *currentRow();
    if (!closesIn(row)) return;  // dimmed as a whole
    if (!drawHole(row)) {
        mFogRadius -= closingPerFrame;
    } else if (mState == ACTION_BUILDING) {
        mState = ACTION_PLAYING;
        hasHand() ? mAnimation->play("moveup") : mAnimation->play("play", -1, 1);
    }
}

bool ClickGuideLayer::drawHole(const GuideData& row) {
    const engine::Vec2 centre = placeOfTarget();
    if (row.getFocusType() == FOCUS_CIRCLE) {
        const float radius = mFogRadius * drawnShare;
        mFog->setHole(0, circle(centre, radius - frameLine / 2));
        mRing->setVisible(true);
        mRing->setPosition(centre);
        mRing->setScale(2 * radius / mRing->size().width, 2 * radius / mRing->size().height);
        return mFogRadius <= static_cast<float>(mCircle) + smallestMargin;
    }
    const engine::Size size = {mRectangle.width + 2 * mFogRadius, mRectangle.height + 2 * mFogRadius};
    mFog->setHole(0, rectangle(centre, {size.width - frameLine, size.height - frameLine}));
    mFrame->setVisible(true);
    mFrame->setPosition(centre);
    mFrame->setSize(size);
    return mFogRadius <= smallestMargin;
}

// To the target, a double tap, and up again: then the next row comes.
void ClickGuideLayer::onHandMoved(const std::string& movement) {
    if (movement == "moveup") {
        mAnimation->run(
            engine::sequence({engine::wait(0.3f), engine::call([this] { mAnimation->play("Double"); })}));
    } else if (movement == "Double") {
        mAnimation->play("up");
    } else if (movement == "up") {
        mReady = true;
        mState = ACTION_OVER;
        mFogRuns = false;
    }
}

void ClickGuideLayer::onActionOver() {
    if (!currentRow()->getIsShow()) mAnimation->run(engine::fadeOut(0.5f));
    BaseGuideLayer::onActionOver();
}

bool ClickGuideLayer::checkTouchSwallow(engine::Vec2 point) {
    const GuideData& row = *currentRow();
    if (!mTarget || !row.getIsForce()) return false;
    if (row.getExtraParam10() != 0 && !mReady) return true;
    engine::Size area = {200, 100};
    if (row.getFocusType() == FOCUS_CIRCLE) area = engine::Size{1, 1} * static_cast<float>(mCircle);
    if (row.getFocusType() == FOCUS_RECTANGLE) area = mRectangle;
    const engine::Vec2 corner = placeOfTarget() - engine::Vec2{area.width, area.height} / 2;
    return !engine::Rect{corner, area}.contains(point);
}
