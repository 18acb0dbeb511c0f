/*
 * Runs the rows of one tutorial step and supplies the talk bubble, hand and fog for them. init
 * loads the bubble and listens for touches; initGuideInfo then takes the rows, may pause the
 * battle and adds the layer to the scene. update waits, calls onDoGuide for a row that is due and,
 * once the state is ACTION_OVER, moves on to the next, starting again after the last. Leaving the
 * scene releases the battle and removes the layer.
 */
#include "game/guide/BaseGuideLayer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/app/splitStr.h"
#include "game/basic/postMessage.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"

namespace {

constexpr int layerTag = 321654;  // and its order: over the page and whatever floats there

// "3#4"; of anything else nothing.
bool readPair(const std::string& text, int& first, int& second) {
    // On failure the outputs keep their values: readOffset then yields zero, and readHole keeps
    // its last size. A part that is no number counts as 0.
    const std::vector<std::string> parts = splitStr(text, "#");
    if (parts.size() != 2) return false;
    first = std::atoi(parts[0].c_str());
    second = std::atoi(parts[1].c_str());
    return true;
}

engine::Vec2 readOffset(const std::string& text) {
    int x = 0, y = 0;
    readPair(text, x, y);
    return {static_cast<float>(x), static_cast<float>(y)};
}

}  // namespace

// A null node gives false, and so does a null ancestor, because the climb then ends at null.
bool isBelow(const engine::Node* node, const engine::Node* ancestor) {
    while (node && node != ancestor) node = node->parent();
    return node != nullptr;
}

// ---- life

bool BaseGuideLayer::init() {
    if (!Layer::init()) return false;
    setTag(layerTag);
    setAnchor({0.5f, 0.5f});
    listen();
    const auto talk = engine::loadLayout("ui/GuideTalkNode.csb");
    // Without the layout the step still runs and takes touches; talk then does nothing.
    if (!talk) return true;
    talk->setAnchor({0, 0});
    talk->setPosition(150, 100);
    talk->setVisible(false);
    add(talk, talkOrder);
    mTalk = talk;
    mSentence = findPart("GuideLabel");
    mBubble = findPart("uiAtlas_Battle_tip_1");
    mSpeaker = findPart("uiAtlas_Battle_npc_2");
    mHint = engine::find<engine::Text>(talk, "GuideTips");
    if (mHint) mHint->setVisible(false);
    return true;
}

BaseGuideLayer::Part BaseGuideLayer::findPart(const char* name) const {
    auto* const node = engine::find<engine::Node>(mTalk, name);
    return {node, node ? node->position() : engine::Vec2()};
}

void BaseGuideLayer::listen() {
    const auto listener = engine::make<engine::TouchListener>();
    // The callback is stored in the listener itself, so a counted pointer captured there would
    // keep it alive for good.
    engine::TouchListener* const own = listener;
    listener->began = [this, own](const engine::Touch& touch) {
        Singleton<GuideManager>::Get()->setGuideLock(false);
        own->swallow = checkTouchSwallow(touch.position);
        return own->swallow;
    };
    listener->ended = [this](const engine::Touch&) { onTapped(); };
    engine::Touches::get().listen(this, listener);
}

// The rows must not be empty: the first one is read here, and it alone decides on the pause and
// the animation for the whole step.
void BaseGuideLayer::initGuideInfo(std::vector<GuideData*> rows, engine::Node* scene, engine::Node* parent) {
    mRows = std::move(rows);
    mGuideParentNode = parent;
    mPauses = mRows.front()->getExtraParam5() != 0;
    createAnimation(*mRows.front());
    setPosition(scene->position());
    engine::Stage::get().scene()->add(this, layerTag);
    if (mPauses) Singleton<BattleControl>::Get()->doGamePause(true);
}

void BaseGuideLayer::onGuideCallback() {
    removeFromParent();
}

void BaseGuideLayer::onLeave() {
    Layer::onLeave();
    resumeBattle();
    removeFromParent();
}

void BaseGuideLayer::resumeBattle() {
    // The exchange makes a second call harmless and leaves the battle alone if this layer did not
    // pause it.
    if (std::exchange(mPauses, false)) Singleton<BattleControl>::Get()->doGamePause(false);
}

void BaseGuideLayer::reportDone() {
    constexpr int done = 1;
    postMessage(MSG_GUIDE_DATA, 0, 0, done, 1);
}

void BaseGuideLayer::doExtraAction() {
    const GuideData& row = *currentRow();
    if (row.getExtraParam2() > 0) postMessage(MSG_GUIDE_TIPS, row.getGuideID(), row.getExtraParam2());
}

// ---- row after row

void BaseGuideLayer::update(float seconds) {
    if (mWaitTime > 0) {
        mWaitTime -= seconds;
        // The call that uses up the wait builds nothing yet: 0.5 seconds at 0.2 a call end with
        // the third, and the row follows with the fourth.
        return;
    }
    if (mState == ACTION_DUE) {
        // Set before onDoGuide, so that a state chosen there is kept; ACTION_OVER is then handled
        // in this same call.
        mState = ACTION_BUILDING;
        if (mIndex >= mRows.size()) mIndex = 0;
        onDoGuide();
    }
    if (mState == ACTION_OVER) onActionOver();
}

void BaseGuideLayer::onActionOver() {
    // Read before the index moves, as the wait belongs to the row just shown.
    mWaitTime = currentRow()->getWaitTime();
    ++mIndex;
    mState = ACTION_DUE;
}

const GuideData* BaseGuideLayer::currentRow() const {
    // During the wait after the last row the index equals the size, 3 for three rows, and row 2 is
    // returned; update sets it back to 0.
    return mRows[std::min(mIndex, mRows.size() - 1)];
}

engine::Vec2 BaseGuideLayer::placeOfTarget() const {
    return mTarget->position() + currentRow()->getGuideNodePos();
}

// ---- speaker and hand

void BaseGuideLayer::talk(const GuideData& row) {
    enum { onTheRight = 1, nobody = 2 };
    if (!mTalk) return;
    // The shift by 470 happens once, however many rows ask for the right side, and it stays for
    // later rows.
    if (row.getExtraParam3() == onTheRight && !std::exchange(mMirrored, true)) {
        mSpeaker.home.x += 470;
        for (const Part& part : {mSpeaker, mBubble}) {
            if (part.node) part.node->setScaleX(-1);
        }
    }
    const engine::Vec2 offset = readOffset(row.getExtraParam4());
    for (const Part& part : {mSpeaker, mBubble, mSentence}) {
        // Counted from the home place, so that offsets of successive rows do not add up.
        if (part.node) part.node->setPosition(part.home + offset);
    }
    if (row.getExtraParam3() == nobody) {
        for (const Part& part : {mSpeaker, mBubble}) {
            if (part.node) part.node->setVisible(false);
        }
    }
    if (auto* text = dynamic_cast<engine::Text*>(mSentence.node)) {
        text->setText(Singleton<TableManager>::Get()->getText(row.getGuideTextID()));
    }
    mTalk->setVisible(true);
}

void BaseGuideLayer::createAnimation(const GuideData& row) {
    // Must be set before hasHand is asked below.
    mAnimationKind = row.getExtraParam7();
    mAnimationOffset = readOffset(row.getExtraParam8());
    mAnimation = engine::Skeleton::create(hasHand() ? "fla_yingdao" : "fla_tishi");
    mAnimation->setRotation(hasHand() ? 0 : row.getExtraParam9());
    mAnimation->setOpacity(0);
    mAnimation->onMovement(
        [this](engine::Skeleton*, engine::MovementEvent event, const std::string& movement) {
            if (event == engine::MovementEvent::complete && hasHand()) onHandMoved(movement);
        });
    add(mAnimation, handOrder);
}

// ---- fog

void BaseGuideLayer::showFog(float radius) {
    if (!mFog) {
        mFog = engine::DimmedScreen::create();
        add(mFog, fogOrder);
    }
    mFog->setVisible(true);
    mFogRadius = radius;
    mFogRuns = true;
}

void BaseGuideLayer::readHole(const GuideData& row) {
    int width = 0, height = 0;
    if (row.getFocusType() == FOCUS_CIRCLE) mCircle = std::atoi(row.getExtraParam1().c_str());
    if (row.getFocusType() == FOCUS_RECTANGLE && readPair(row.getExtraParam1(), width, height)) {
        mRectangle = {static_cast<float>(width), static_cast<float>(height)};
    }
}

std::vector<engine::Vec2> BaseGuideLayer::circle(engine::Vec2 centre, float radius) {
    constexpr int corners = 80;
    std::vector<engine::Vec2> points;
    for (int i = 0; i < corners; ++i) {
        // Steps of 4.5 degrees: i = 20 gives 90 degrees, the point at centre + (0, radius). The
        // first point is not repeated at the end.
        const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / corners;
        points.push_back(centre + engine::Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
    return points;
}

std::vector<engine::Vec2> BaseGuideLayer::rectangle(engine::Vec2 centre, engine::Size size) {
    const float x = size.width / 2, y = size.height / 2;
    // The corners follow the outline: a size of 100 by 150 around (0, 0) gives (-50, 75), (50,
    // 75), (50, -75), (-50, -75).
    return {centre + engine::Vec2{-x, y}, centre + engine::Vec2{x, y}, centre + engine::Vec2{x, -y},
            centre + engine::Vec2{-x, -y}};
}
