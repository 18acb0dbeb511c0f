/*
 * Shows on the battle layer what happens in a battle: flights, props, explosions, rings, buff tips
 * and the creeps of the jungle. The effects for a single occasion remove themselves when their
 * movement or flight is over, while rings stay in mBuffEffects under a building key until they are
 * taken out. Buff tips gather in one shared tip: the first buff opens it and starts a countdown,
 * and updateBuffTips has to be called repeatedly to send it off. Jungle buildings come with
 * refreshJungle, and closeJungleBuild takes ring and bubble away again.
 */
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/draw/Label.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/ui/ActionTip.h"
#include "game/battle/BattleControl.h"
#include "game/battle/CreepsBuild.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/BuildView.h"

using engine::MovementEvent;
using engine::Skeleton;

// What the simulation and the props let be seen on the battle layer.

namespace {

// Building views stand at 10, so rings, shells and explosions lie below them, while returning
// soldiers and frost pass above. Tips are above all of these.
constexpr int ringOrder = 1, shellOrder = 2, flyingOrder = 110, tipOrder = 99999, buildOrder = 10;
constexpr float shellSeconds = 0.3f, shellHeight = 100, returnSeconds = 0.5f;
// An explosion asked for at (100, 200) is placed at (100, 190).
constexpr engine::Vec2 explosionOffset = {0, -10};
// A ring is drawn 0.65 wide but only 0.65 * 0.75 = 0.4875 high, which makes a circle look as if it
// lay on the ground.
constexpr float ringScale = 0.65f, ringFlatness = 0.75f;

constexpr const char* buffTipTimer = "BuffTipsTimer";
constexpr float buffTipSeconds = 0.5f;
constexpr int buffTipFontSize = 36;
// Types 1 to 6 lead to the texts 10001 to 10006. The next numbers, 10007 to 10012, belong to the
// buffs in getTips.
constexpr int textCreepsBeaten = 10000;  // the names of the creeps follow it, by type
constexpr int creepsTypes = 6;

constexpr int moraleTextTag = 1000;

// Works with the sender that the event hands in, so the callback stores no pointer to the skeleton
// it is attached to.
void removeAtEnd(Skeleton* skeleton) {
    skeleton->onMovement([](Skeleton* sender, MovementEvent event, const std::string&) {
        if (event == MovementEvent::complete) sender->removeFromParent();
    });
}

}  // namespace

BattleView::Figure BattleView::addEffect(const std::string& name, engine::Vec2 point,
                                         const std::string& movement, int order) {
    const Figure effect = Skeleton::create(name);
    effect->setPosition(point);
    effect->play(movement);
    add(effect, order);
    return effect;
}

// ---- flights

void BattleView::playBombShootAni(engine::Vec2 start, engine::Vec2 end, std::function<void()> landed) {
    const auto shell = engine::Sprite::create("bulletNor.png");
    shell->setPosition(start);
    // The landing is a step of the shell's own sequence. It therefore comes after the 0.3 seconds
    // of flight and before the shell is removed, and it does not come if the shell leaves the
    // layer earlier.
    shell->run(engine::sequence({engine::easeSineIn(engine::jumpTo(shellSeconds, end, shellHeight, 1)),
                                 engine::call(std::move(landed)), engine::removeSelf()}));
    add(shell, shellOrder);
}

void BattleView::playReturnSoliderParticle(engine::Vec2 start, engine::Vec2 end,
                                           std::function<void()> landed) {
    const auto soldiers = engine::Particles::create("solider_return.plist");
    soldiers->setPosition(start);
    // The particles clear themselves away, which is why the sequence below has no removing step as
    // the shell's has.
    soldiers->setRemovesItself(true);

    // The path bends to one side, to the other or not at all, by chance. From (0, 0) to (200, 0)
    // half is (100, 0), the bulges are 50 long, and the control point is (100, 50), (100, 0) or
    // (100, -50).
    const engine::Vec2 half = (end - start) / 2;
    const engine::Vec2 bulges[] = {half.turnedLeft() / 2, {}, half.turnedRight() / 2};
    const engine::Vec2 control = start + half + bulges[engine::Random::integer(0, 2)];
    soldiers->run(engine::sequence(
        {engine::curveTo(returnSeconds, control, control, end), engine::call(std::move(landed))}));
    add(soldiers, flyingOrder);
}

// ---- props and shells

void BattleView::playPropAni(ePropType type, engine::Vec2 point) {
    // These figures are kept and played again for each use, not created here. A prop whose figure
    // is null shows nothing, and only the one for EPROP_TYPE_Cook moves to the point.
    if (type == EPROP_TYPE_Freeze && mFrostArmature) {
        mFrostArmature->setVisible(true);
        mFrostArmature->play("play");
    } else if (type == EPROP_TYPE_AddTime && mTimebackArmature) {
        for (Skeleton* effect : {mTimebackEffectArmature.get(), mTimebackArmature.get()}) {
            effect->setVisible(true);
            effect->play("play");
        }
    } else if (type == EPROP_TYPE_Cook && mFeidieArm) {
        mFeidieArm->setVisible(true);
        mFeidieArm->setPosition(point);
        mFeidieArm->play("play");
    }
}

// Stays where the formation stood.
void BattleView::playFreezeAni(engine::Vec2 point, float seconds) {
    const Figure frost = addEffect("fla_bingdong", point, "start", flyingOrder);
    // The frost goes from "start" to "stand" by itself, but to "end" only through the timed action
    // below. Completing "end" removes it.
    frost->onMovement([](Skeleton* sender, MovementEvent event, const std::string& movement) {
        if (event != MovementEvent::complete) return;
        if (movement == "start") sender->play("stand", 1);
        if (movement == "end") sender->removeFromParent();
    });
    // The wait counts from the creation and so includes the time that "start" takes. The action
    // passes in the node it runs on, which is this skeleton, so the cast holds and no pointer has
    // to be captured.
    frost->run(engine::sequence({engine::wait(seconds), engine::callWithNode([](engine::Node* node) {
                                     static_cast<Skeleton*>(node)->play("end", 0);
                                 })}));
}

void BattleView::playBombExplosionAni(engine::Vec2 point) {
    const Figure explosion = addEffect("fla_eqp041bz", point + explosionOffset, "born", shellOrder);
    removeAtEnd(explosion);
}

void BattleView::playCookBottom(engine::Vec2 point) {
    // Order 0 puts the mark even below the rings.
    const Figure mark = addEffect("fla_huidie_ADDITIVE", point, "play", 0);
    mark->setBlend(engine::Blend::additive);
    removeAtEnd(mark);
}

// ---- rings around buildings

BattleView::Figure BattleView::addRing(const std::string& name, engine::Vec2 point) {
    // Unlike the effects above, a ring gets no removeAtEnd. Whoever adds one has to keep the
    // handle to take it off later.
    const Figure ring = Skeleton::create(name);
    ring->setPosition(point);
    ring->setScale(ringScale, ringScale * ringFlatness);
    ring->play("play", -1, 1);
    add(ring, ringOrder);
    return ring;
}

void BattleView::addBuildBuffEffect(int buildKey, const std::string& skeleton, uint8_t opacity) {
    const BaseBuild* build = battle().getTargetBuild(buildKey);
    if (!build) {
        engine::log("[error]BattleView::addBuildBuffEffect : build is nullptr");
        return;
    }
    if (skeleton.empty()) {
        engine::log("[error]BattleView::addBuildBuffEffect : armature is nullptr");
        return;
    }
    // The position is read once, here. The ring does not follow the building afterwards.
    const Figure ring = addRing(skeleton, build->getPosition());
    ring->setOpacity(opacity);
    mBuffEffects.try_emplace(buildKey, ring);
}

void BattleView::removeBuildBuffEffect(int buildKey) {
    const auto ring = mBuffEffects.find(buildKey);
    if (ring == mBuffEffects.end()) {
        engine::log("[warn]BattleView::removeBuildBuffEffect : this build hasn't buff effect : %d", buildKey);
        return;
    }
    // The layer holds the ring too, so erasing the entry alone would leave it visible. It has to
    // leave the layer first, since the iterator is invalid after the erase.
    ring->second->removeFromParent();
    mBuffEffects.erase(ring);
}

// ---- buff tips

void BattleView::addBuffTips(eBuffType type, int insId) {
    // A count of 0 means that no tip is being filled. Buffs at 0, 0.2 and 0.4 seconds give one tip
    // with three buff texts, and only the insId of the first one counts. The increment must come
    // after initBuffTips, which sets the count to 0.
    if (mBuffTipCount == 0) {
        countdowns().createTimeCalcultor(buffTipTimer, buffTipSeconds);
        initBuffTips(insId);
    }
    ++mBuffTipCount;
    mBuffTip->addText(getTips(type));
}

void BattleView::initBuffTips(int insId) {
    mBuffTip = ActionTip::create("", nullptr);
    mBuffTip->setFontSize(buffTipFontSize);
    const engine::Size window = engine::Stage::get().windowSize();
    mBuffTip->setPosition(window.width / 2, window.height / 2);
    add(mBuffTip, tipOrder);
    mBuffTipCount = 0;

    // The cast also gives null when no building is found. Without creeps as the source the tip
    // simply has no headline.
    const auto* source = dynamic_cast<CreepsBuild*>(battle().getTargetBuildByIns(insId));
    const Creeps* creeps = source ? tables().getCreeps(source->getCurrentCreepsID()) : nullptr;
    if (!creeps || creeps->getType() < 1 || creeps->getType() > creepsTypes) return;
    // For type 3 the headline joins the texts 10000 and 10003.
    mBuffTip->addText(tables().getText(textCreepsBeaten) +
                      tables().getText(textCreepsBeaten + creeps->getType()));
}

std::string BattleView::getTips(eBuffType type) const {
    static const std::map<eBuffType, int> texts = {
        {EBUFF_TYPE_MoveSpeed, 10012},  {EBUFF_TYPE_AttackSpeed, 10010},  {EBUFF_TYPE_Defence, 10008},
        {EBUFF_TYPE_FillPeople, 10009}, {EBUFF_TYPE_ProduceSpeed, 10011}, {EBUFF_TYPE_Attack, 10007}};
    const auto text = texts.find(type);
    // A type missing from the table yields an empty string, which addBuffTips still passes to the
    // tip.
    return text == texts.end() ? "" : tables().getText(text->second);
}

void BattleView::updateBuffTips() {
    // Meant for polling: it does nothing until a tip has been filled and its half second is over.
    if (mBuffTipCount <= 0 || !mBuffTip || countdowns().getTimeLeft(buffTipTimer) != 0) return;
    countdowns().createTimeCalcultor(buffTipTimer, buffTipSeconds);
    // The tip rises 50 in 0.3 seconds, rests for one second, then rises 30 more while it fades,
    // 1.5 seconds in all.
    mBuffTip->setAction(
        engine::sequence({engine::moveBy(0.3f, {0, 50}), engine::wait(1),
                          engine::together({engine::moveBy(0.2f, {0, 30}), engine::fadeOut(0.2f)})}));
    mBuffTip->run();
    // From here on the next buff opens a new tip and adds nothing to the one that is leaving.
    mBuffTipCount = 0;
}

// ---- jungle

void BattleView::refreshJungle(int jungleId, int, int) {
    const auto camp = battle().getCampList().find(ECAMP_TYPE_Creeps);
    BaseBuild* build = camp == battle().getCampList().end() ? nullptr : camp->second->getBuild(jungleId);
    const engine::Ptr<BuildView> view = build ? build->getBuildView() : nullptr;
    if (!view) return;
    build->setVisible(true);
    // The place must be set before the next steps: setBubbleNode adds it to the bubble's position,
    // and BuildView::onEnter copies it for the attack sign.
    view->setPosition(build->getPosition());
    view->setBubbleNode(createSoldierBubble(jungleId));
    view->setAnchor({0.5f, 0.5f});
    add(view, buildOrder);
    view->setVisible(true);
    mBuildViews[jungleId] = view;

    if (const JungleData* jungle = tables().getJungleDataByID(jungleId)) {
        // The ring shares the map with the buff rings, under the jungle's key, so that
        // closeJungleBuild can take it out by key.
        mBuffEffects[jungleId] = addRing(jungle->getAnimationName(), view->position());
    }
    // In a match against other players no guide message is registered, so the level is not asked
    // for either.
    if (battle().getIsPvp()) return;
    const int level = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    Singleton<GuideManager>::Get()->registGuideMessage(level, 0, SITUATION_CREEPS, this, this);
}

void BattleView::closeJungleBuild(int sourceKey, int, int, int, int locationKey) {
    engine::log("##########              Close Jungle Build!!!");
    BaseBuild* build = battle().getTargetBuild(sourceKey);
    // Both flags are cleared below, so a second call for the same building ends here.
    if (!build || build->getCamp() == ECAMP_TYPE_Creeps || !build->isVisible() || !build->isEnable()) return;
    build->setVisible(false);
    build->setEnable(false);

    // The extracted handle keeps the ring alive until it has left the layer. An unknown key gives
    // an empty handle, and nothing happens.
    if (const auto ring = mBuffEffects.extract(locationKey)) ring.mapped()->removeFromParent();
    if (const auto view = mBuildViews.find(locationKey); view != mBuildViews.end()) {
        // The view has to forget the bubble before its node goes, or its next update would still
        // write to label and progress. The view itself stays in the map.
        view->second->removeBubble();
    }
    if (const auto bubble = mBubbleNodes.extract(locationKey)) bubble.mapped()->removeFromParent();
}

// ---- for developers

void BattleView::showMorale(eCampType camp, float value) {
    if (!mPlayerMoraleNode || !mEnemyMoraleNode) return;
    const bool isPlayer = camp == ECAMP_TYPE_Player;
    if (!isPlayer && camp != ECAMP_TYPE_Computer1) return;
    engine::Node* holder = isPlayer ? mPlayerMoraleNode : mEnemyMoraleNode;
    const char* format = isPlayer ? "Player's morale value is : %.2f" : "Enemy's morale value is : %.2f";
    // Relies on the holder having a label under this tag. A value of 0.5 is shown as 0.50.
    static_cast<engine::Label*>(holder->findTag(moraleTextTag))->setText(formatText(format, value));
}
