/*
 * Opens one hole per row in the fog and shrinks it frame by frame down to its target. A hole is
 * numbered by its row's index, so those of earlier rows stay until index 0 clears them all. Every
 * touch is swallowed; the first one after the initial two seconds resumes the battle and reports
 * the step as done.
 */
#include "game/guide/FocusGuideLayer.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float widestHole = 965, closingPerFrame = 25, timeBeforeFirst = 0.5f;
constexpr float drawnShare = 0.8f;  // of a circle's radius

}  // namespace

bool FocusGuideLayer::init() {
    mWaitTime = timeBeforeFirst;
    return BaseGuideLayer::init();
}

void FocusGuideLayer::update(float seconds) {
    BaseGuideLayer::update(seconds);
    mUnseen -= seconds;
    if (mHint) mHint->setVisible(mUnseen <= 0);
    if (mFogRuns) updateFogLayer();
}

void FocusGuideLayer::onDoGuide() {
    if (mIndex == 0 && mFog) mFog->clearHoles();
    const GuideData& row = *currentRow();
    mTarget = row.getGuideMode() == GUIDE_FOCUS ? findTarget(row.getGuideNodeID()) : nullptr;
    if (!mTarget) return;
    talk(row);
    readHole(row);
    showFog(widestHole);
}

void FocusGuideLayer::updateFogLayer() {
    const int hole = static_cast<int>(mIndex);
    bool isClosed = false;
    if (currentRow()->getFocusType() == FOCUS_CIRCLE) {
        mFog->setHole(hole, circle(placeOfTarget(), mFogRadius * drawnShare));
        isClosed = mFogRadius <= static_cast<float>(mCircle);
    } else if (currentRow()->getFocusType() == FOCUS_RECTANGLE) {
        // The last step overshoots: from 965 in steps of 25 the radius goes from 15 to -10.
        // Without the floor at 0 the hole would end up smaller than its target.
        const float margin = std::max(mFogRadius, 0.0f);
        mFog->setHole(hole, rectangle(placeOfTarget(),
                                      {mRectangle.width + 2 * margin, mRectangle.height + 2 * margin}));
        isClosed = mFogRadius <= 0;
    }
    mFogRadius -= closingPerFrame;
    if (!isClosed) return;
    mState = ACTION_OVER;
    mFogRuns = false;
}

bool FocusGuideLayer::checkTouchSwallow(engine::Vec2) {
    // A hasty touch stops at the first test, so it doesn't use up the one that ends the step.
    if (mUnseen > 0 || std::exchange(mTouched, true)) return true;
    resumeBattle();
    doExtraAction();
    reportDone();
    return true;
}
