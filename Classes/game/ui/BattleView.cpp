/*
 * Fills the battle layer with the map, the buildings' views, the prop effects and the morale
 * texts, and keeps it up to date. load() builds it all, updateUI() drives buildings, clock and
 * guide each frame, and clean() empties the layer so that load() can run again. Slider, clock text
 * and time bar are lent by the page through setters; the slider has to be there before load(),
 * which sets it up and takes its order into account for the bubbles. Views and bubbles are kept by
 * the key of their building.
 */
#include "game/ui/BattleView.h"

#include <cstdio>

#include "engine/core/Log.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Stage.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Text.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/ui/ActionTip.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/battle/MapHandler.h"
#include "game/guide/GuideManager.h"
#include "game/ui/ArrowWidget.h"
#include "game/ui/BuildView.h"
#include "game/ui/HpSlider.h"

// How the layer is filled and kept up to date. Touches are in BattleViewTouch.cpp, effects in
// BattleViewEffects.cpp.

namespace {

constexpr int backgroundOrder = 0, mapOrder = 5, glowOrder = 1000, buildOrder = 10, bubbleOrder = 9999;
constexpr int dragOrder = 10, arrowTag = 15;
constexpr int frostOrder = 10001, propOrder = 120;
constexpr int moraleOrder = 99999, moraleTextTag = 1000;
constexpr engine::Vec2 middle = {0.5f, 0.5f};

// Needs a current map, so one has to be chosen before load().
const GameInfo& currentMap() {
    return *Singleton<GamePrecedure>::Get()->getCurMapInfo();
}

engine::Vec2 windowMiddle() {
    const engine::Size window = engine::Stage::get().windowSize();
    return {window.width / 2, window.height / 2};
}

}  // namespace

BattleView::BattleView() {
    setTouchable(true);
}

BattleView::~BattleView() = default;

// ---- filling

bool BattleView::load() {
    // Has to come before addBuildViews(), which skips each key that is still in the map.
    mBuildViews.clear();
    addMap();
    addDragMarks();
    addBuildViews();
    // Just a note for updateUI(), which starts the guide once the battle reports isBorning().
    mGuidePending = true;
    addPropEffects();
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
    addMoraleTexts();
    initSlider();
    mBuffTipCount = 0;
    mBuffTip = nullptr;
    return true;
}

void BattleView::addMap() {
    add(Singleton<MapHandler>::Get()->getTitleMap(), mapOrder, mapOrder);
    const std::string& background = currentMap().backgroundFile;
    const auto picture = engine::Sprite::create(background);
    picture->setAnchor({0, 0});
    add(picture, backgroundOrder, 0);
    // The glow goes with these two pictures. Any other background leaves here, so whatever all
    // maps need belongs above this line.
    if (background != "Battle_Map_1.jpg" && background != "Battle_Map_2.jpg") return;
    addEffect("fla_beijingtx_ADDITIVE", windowMiddle(), "play2", glowOrder)
        ->setBlend(engine::Blend::additive);
}

// They lie beside the layer, above all that is on it.
void BattleView::addDragMarks() {
    // The marks hang on the parent, so the layer must have been added to it before load(). Without
    // one there are no marks, and clean() allows for that.
    if (!parent()) return;
    mOwnTargetMark = engine::Skeleton::create("fla_youxidingwei");
    mOtherTargetMark = engine::Skeleton::create("fla_youxidingweiB");
    for (engine::Skeleton* mark : {mOwnTargetMark.get(), mOtherTargetMark.get()}) {
        mark->setVisible(false);
        parent()->add(mark, dragOrder);
    }
    mDragArrow = ArrowWidget::create();
    parent()->add(mDragArrow, dragOrder, arrowTag);
}

void BattleView::addBuildViews() {
    for (const auto& [type, camp] : battle().getCampList()) {
        for (const auto& [key, build] : camp->getBuildList()) {
            const bool isActive = build->getBuildInfo().active != 0;
            // The last condition keeps a building whose key turns up twice from being placed
            // twice.
            if (build->getBuildView() && isActive && !mBuildViews.contains(key)) placeBuild(*build);
        }
    }
}

void BattleView::placeBuild(BaseBuild& build) {
    const auto key = static_cast<int>(build.getKeyID());
    BuildView* view = build.getBuildView();
    // The bubble is a node of the layer and not a child of the view, so its order is independent
    // of the building's. For that reason its visibility has to be set separately.
    engine::Node* bubble = createSoldierBubble(key);
    view->setBubbleNode(bubble);
    bubble->setVisible(build.isVisible());
    view->setPosition(build.boundingBox().origin);
    view->setAnchor(middle);
    add(view, buildOrder, build.getBuildInfo().insId);
    engine::log("[trace]BattleView::load build:%d pos:(%f,%f)", key, view->position().x, view->position().y);
    // From here on doCampBuildUpgrade() and clearBuildView() find the view by its key.
    mBuildViews[key] = view;
}

engine::Node* BattleView::createSoldierBubble(int buildKey) {
    const auto bubble = engine::Node::create();
    // Keeps the bubbles 9999 above the order of the force bar: a bar at 20 puts them at 10019.
    // Without a bar they stand at 9999.
    add(bubble, bubbleOrder + (mForceBar ? mForceBar->order() : 0));
    mBubbleNodes.try_emplace(buildKey, bubble);
    return bubble.get();
}

void BattleView::addPropEffects() {
    mFrostArmature = engine::Skeleton::create("fla_bing_quanping_ADDITIVE");
    mFrostArmature->setBlend(engine::Blend::additive);
    mTimebackEffectArmature = engine::Skeleton::create("fla_timeback_effect_ADDITIVE");
    mTimebackEffectArmature->setBlend(engine::Blend::additive);
    mTimebackArmature = engine::Skeleton::create("fla_timeback");
    mFeidieArm = engine::Skeleton::create("fla_huidie");

    // The end of this one animation hides both figures of the effect, so the additive one needs no
    // handler of its own.
    mTimebackArmature->onMovement([this](auto*, engine::MovementEvent event, const std::string&) {
        if (event != engine::MovementEvent::complete) return;
        mTimebackArmature->setVisible(false);
        mTimebackEffectArmature->setVisible(false);
    });
    mFeidieArm->onMovement([](engine::Skeleton* saucer, engine::MovementEvent event, const std::string&) {
        if (event == engine::MovementEvent::complete) saucer->setVisible(false);
    });
    // The moment of the call is set by the "atk" frame in the animation. An animation without that
    // frame would play and do nothing.
    mFeidieArm->onFrame([](engine::Bone*, const std::string& event, int, int) {
        if (event == "atk") battle().doCallCook();
    });

    // All four are made ahead and stay hidden until they are used.
    for (engine::Skeleton* effect :
         {mFrostArmature.get(), mTimebackEffectArmature.get(), mTimebackArmature.get(), mFeidieArm.get()}) {
        effect->setPosition(windowMiddle());
        effect->setVisible(false);
        add(effect, effect == mFrostArmature ? frostOrder : propOrder);
    }
}

void BattleView::addMoraleTexts() {
    const engine::Size window = engine::Stage::get().windowSize();
    // Gives back the holder and not the label, which is reached through the holder by
    // moraleTextTag. The height is a share of the window: 0.85 of 640 is 544.
    const auto makeText = [&](float height) {
        const auto holder = engine::Node::create();
        holder->setPosition(200, height * window.height);
        const auto text = engine::Label::create("", "arial", 16);
        text->setTextColour({255, 0, 0, 255});
        holder->add(text, 1, moraleTextTag);
        add(holder, moraleOrder);
        return holder;
    };
    mPlayerMoraleNode = makeText(0.85f);
    mEnemyMoraleNode = makeText(0.81f);
}

// Messages and fingers may still arrive after this. All that is thrown away here is forgotten as well, also
// what lies beside the layer: the page is kept for the next battle.
void BattleView::clean() {
    removeAll();
    // These lie beside the layer, where removeAll() does not reach them. They are null if load()
    // found no parent.
    for (engine::Node* mark :
         std::initializer_list<engine::Node*>{mDragArrow, mOwnTargetMark, mOtherTargetMark}) {
        if (mark) mark->removeFromParent();
    }
    mDragArrow = nullptr;
    mOwnTargetMark = mOtherTargetMark = nullptr;
    mFrostArmature = mTimebackEffectArmature = mTimebackArmature = mFeidieArm = nullptr;
    mPlayerMoraleNode = mEnemyMoraleNode = nullptr;
    mBuffTip = nullptr;
    mBuffTipCount = 0;
    // The page has to lend the bar again before the next load().
    mForceBar = nullptr;
    mBuildViews.clear();
    mBubbleNodes.clear();
    mBuffEffects.clear();
    mTouchEnabled = false;
    destroy();
}

// ---- every frame

// Goes by the battle's buildings, not by the views: without pictures they still need their time.
void BattleView::updateUI(float seconds) {
    setTimeLeft(Singleton<BalanceControl>::Get()->getTimeLeft());
    for (const auto& [key, build] : battle().getBuildList()) {
        // Time runs on for hidden buildings too; only their display is left out.
        build->updateTime(seconds);
        if (build->isVisible()) build->updateUI();
    }
    if (mGuidePending && battle().isBorning()) {
        // Cleared before the look at the kind of battle, so the question is settled once, also for
        // a pvp battle, which gets no guide.
        mGuidePending = false;
        if (!battle().getIsPvp()) activeGuide();
    }
    updateBuffTips();
}

void BattleView::setTimeLeft(float seconds) {
    // The negation turns away NaN as well as negative times; the clock then keeps its last text.
    if (!(seconds >= 0) || !mTimeText) return;
    // Fractions are cut off: 125.9 becomes 125 and shows as "02:05". From 100 minutes on the first
    // part simply grows, so 6000 shows as "100:00".
    const int whole = static_cast<int>(seconds);
    char text[32];
    std::snprintf(text, sizeof text, "%02d:%02d", whole / 60, whole % 60);
    // Called every frame, while the digits change once a second; the comparison saves setting the
    // same text again.
    if (mTimeText->text() != text) mTimeText->setText(text);
}

void BattleView::activeGuide() {
    Singleton<GuideManager>::Get()->registGuideMessage(currentMap().mapDataId, 0, SITUATION_BATTLE, this,
                                                       this);
}

// ---- what the page lends

void BattleView::setSlider(HpSlider* slider) {
    // Null does not take the bar away; clean() does that.
    if (slider) mForceBar = slider;
}

void BattleView::initSlider() {
    if (mForceBar) mForceBar->initSlider();
}

void BattleView::refreshSliderPercent() {
    if (mForceBar) mForceBar->refreshSliderPercent();
}

void BattleView::setTimeFont(engine::Text* text) {
    // May be null, in which case setTimeLeft() does nothing.
    mTimeText = text;
}

void BattleView::setTimeSprite(engine::LoadingBar* bar) {
    mTimeBar = bar;
}

// ---- single buildings

void BattleView::doCampBuildUpgrade(int buildKey) {
    const auto view = mBuildViews.find(buildKey);
    // Leaves the method, so the log line below is reached only for a key without a view.
    if (view != mBuildViews.end()) return view->second->doBuildUpgrade();
    engine::log("[error] BattleView::doCampBuildUpgrade find build:%d error!", buildKey);
}

void BattleView::clearBuildView(int buildKey) {
    const auto view = mBuildViews.find(buildKey);
    if (view == mBuildViews.end()) return;
    // Has to come before the erase, which makes the iterator invalid. The building itself still
    // points to the view until clearBuildRefView() is called.
    view->second->removeFromParent();
    mBuildViews.erase(view);
}

// The other half of clearBuildView(): makes the building forget its view but leaves the layer and
// mBuildViews alone. It searches the battle's own list, so it also works for a building that was
// not placed. Afterwards addBuildViews() passes over the building.
void BattleView::clearBuildRefView(int buildKey) {
    const auto build = battle().getBuildList().find(buildKey);
    if (build != battle().getBuildList().end()) build->second->setBuildView(nullptr);
}
