/*
 * Plays the movements of a building's look and of the effects around it, and decides what follows
 * when one ends. playAni turns an order into a movement, and the skeletons that are listened to
 * report back to animationCallback, which hides, removes or continues them. For the look itself,
 * lookMovementOver plays the next link of a chain, sets the tomb, or goes back to standing and
 * asks the building for its mood. Effects hang either on the building's own node, where they move
 * with it, or on the battle layer, where they are placed once.
 */
#include <random>

#include "engine/draw/ProgressDisplay.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprite.h"
#include "game/app/shortcuts.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"
#include "game/ui/BuildView.h"

using engine::MovementEvent;
using engine::Skeleton;

namespace {

constexpr int groundOrder = 1, hurtOrder = 110;
constexpr int once = 0, looped = 1;
constexpr float drawnRange = 150;  // of the ring's picture
constexpr const char *stand = "stand", *blink = "blink", *turretStand = "paotai";
constexpr engine::Vec2 tombAnchor = {0.5f, 0.2f};

// One round of standing in three ends in a blink. Not drawn from the battle's numbers: how a battle goes must
// not hang on how long its figures' movements are.
bool drawBlink() {
    // One row of numbers serves all views. It begins from the default seed, so each run of the
    // program draws the same row.
    static std::minstd_rand numbers;
    return numbers() % 3 == 0;
}

// Takes null, since the upgrade effects it is used for don't exist before the first upgrade. They
// are kept for the next one.
void hideAndStop(Skeleton* skeleton) {
    if (!skeleton) return;
    skeleton->setVisible(false);
    skeleton->stopMovement();
}

}  // namespace

// ---- making effects

BuildView::Figure BuildView::addEffect(const std::string& name, int order, engine::Blend blend) {
    // Comes back hidden and without a movement: the caller has to show and play it.
    const Figure effect = Skeleton::create(name);
    effect->setBlend(blend);
    effect->setVisible(false);
    mBuildBgNode->add(effect, order);
    return effect;
}

BuildView::Figure BuildView::addGroundEffect(const std::string& name, int order) {
    BattleView* layer = battle().getBattleView();
    const Figure effect = Skeleton::create(name);
    // The node's position counts in the space of its parent, so it goes through the parent to the
    // world and from there into the layer. It is worked out once; the effect doesn't follow if the
    // building moves later.
    effect->setPosition(layer->fromWorld(mBuildBgNode->parent()->toWorld(mBuildBgNode->position())));
    layer->add(effect, order);
    return effect;
}

void BuildView::listenTo(Skeleton* skeleton) {
    // The callback holds a plain this, so a skeleton on the battle layer must not report any more
    // once the view is gone.
    skeleton->onMovement([this](Skeleton* sender, MovementEvent event, const std::string& movement) {
        animationCallback(sender, event, movement);
    });
}

// The upgrade effects are layered around this: with a look at order 5, one lies at 6 in front of
// it and the others at 4 behind it.
int BuildView::getLookOrder() const {
    return mBgArmature ? mBgArmature->order() : 0;
}

// ---- by kind

void BuildView::playIfKnown(Skeleton* skeleton, const std::string& movement, int blend, int loop) {
    // An unknown movement is skipped, and whatever plays at that moment goes on.
    if (skeleton && skeleton->hasMovement(movement)) skeleton->play(movement, blend, loop);
}

void BuildView::playAni(eBuildAni ani) {
    // Without a look nothing is played, not even the effects that have skeletons of their own.
    if (!mBgArmature) return;
    switch (ani) {
        case EBUILD_ANI_Stand:
            return playStand();
        case EBUILD_ANI_BeHurt:
            return playHurt();
        case EBUILD_ANI_RightSkillStart:
            return playIfKnown(mBgArmature, "rc_skill_start", -1, once);
        case EBUILD_ANI_RightSkillIng:
            return playIfKnown(mBgArmature, "rc_skill_ing", -1, once);
        case EBUILD_ANI_RightSkillEnd:
            return playIfKnown(mBgArmature, "rc_skill_end", -1, once);
        case EBUILD_ANI_LeftSkillStart:
            return playIfKnown(mBgArmature, "lc_skill_start", -1, once);
        case EBUILD_ANI_LeftSkillIng:
            return playIfKnown(mBgArmature, "lc_skill_ing", -1, once);
        case EBUILD_ANI_LeftSkillEnd:
            return playIfKnown(mBgArmature, "lc_skill_end", -1, once);
        case EBUILD_ANI_Shoot:
            return playIfKnown(mBgArmature, "paotai_shoot", -1, once);
        case EBUILD_ANI_RangeStart:
            return playIfKnown(mRangeArmature, "start");
        case EBUILD_ANI_RangeStand:
            return playIfKnown(mRangeArmature, stand);
        case EBUILD_ANI_AddPeople:
            // Shown for one movement only; animationCallback hides it again at its end.
            playIfKnown(mAddPeopleArmature, "play");
            return mAddPeopleArmature->setVisible(true);
        case EBUILD_ANI_ExchangeStart:
            playIfKnown(mExchangeArmature, stand);
            return showExchangeProgress(true);
        case EBUILD_ANI_ExchangeEnd:
            playIfKnown(mExchangeArmature, "end");
            return showExchangeProgress(false);
        case EBUILD_ANI_Loss:
            return playMood("fail_kua");
        case EBUILD_ANI_HeavyLoss:
            return playMood("fail_kub");
    }
}

void BuildView::playStand() {
    const BaseBuild* build = findBuild();
    if (!build) return;
    // Turret and institute start their own movement at once, whatever is showing. The others go
    // through playMood, so a stand that is already playing isn't begun again.
    if (build->getBuildType() == EBUILD_TYPE_Turret) {
        playIfKnown(mBgArmature, turretStand, -1, looped);
    } else if (build->getBuildType() == EBUILD_TYPE_Institute) {
        playIfKnown(mBgArmature, "yanjiusuo", -1, looped);
    } else {
        playMood(stand, looped);
    }
}

// A mood waits until a blow or a throw is over, and isn't begun anew while it shows.
void BuildView::playMood(const std::string& movement, int loop) {
    const std::string& present = mBgArmature->movement();
    // A mood that comes too early is dropped, not stored: while "rc_skill_ing" plays, "fail_kua"
    // does nothing. It gets another chance when the throw is over, as lookMovementOver then calls
    // showMood. A movement that has stopped no longer blocks, even if its name is still the
    // present one.
    const bool isBusy =
        present == movement || present == "behurt_1" || present.find("_skill_") != std::string::npos;
    if (!isBusy || !mBgArmature->isPlaying()) playIfKnown(mBgArmature, movement, 0, loop);
}

// The first hurt only prepares the effect; it shows from the second on. Whoever has just taken the building
// gives it a new look in the next frame.
void BuildView::playHurt() {
    const BaseBuild* build = findBuild();
    if (!build) return;
    if (build->getBuildType() != EBUILD_TYPE_Turret && !build->getIsDirty(EBUILD_DIRTY_Camp)) {
        // The number of the kind is part of the name: kind 1 plays "behurt_1". A look without such
        // a movement just stays as it is.
        playIfKnown(mBgArmature, "behurt_" + std::to_string(build->getBuildType()), -1, once);
    }
    if (mBeHurtArmature) {
        mBeHurtArmature->setVisible(true);
        mBeHurtArmature->play("play", -1, once);
        return;
    }
    mBeHurtArmature = addGroundEffect("fla_beidatexiao", hurtOrder);
    mBeHurtArmature->setVisible(false);
    // This doesn't go through listenTo, as it needs nothing from the view: the effect that reports
    // is the one to hide.
    mBeHurtArmature->onMovement([](Skeleton* effect, MovementEvent event, const std::string&) {
        if (event == MovementEvent::complete) effect->setVisible(false);
    });
}

// ---- what follows on a movement

void BuildView::animationCallback(Skeleton* skeleton, MovementEvent event, const std::string& movement) {
    // Only a looping stand can lead to a blink. The blink plays once, so it ends with complete,
    // and lookMovementOver then finds no link for it and starts the stand again.
    if (event == MovementEvent::loopComplete) {
        if (skeleton == mBgArmature && movement == stand && drawBlink()) {
            playIfKnown(mBgArmature, blink, -1, once);
        }
        return;
    }
    if (event != MovementEvent::complete) return;
    // Senders are told apart by comparing them with the members. A ring or glow that has been
    // replaced matches none of them, so a late report from it changes nothing.
    if (skeleton == mBgArmature) {
        lookMovementOver(movement);
    } else if (skeleton == mAddPeopleArmature) {
        mAddPeopleArmature->setVisible(false);
    } else if (skeleton == mRangeArmature) {
        playAni(EBUILD_ANI_RangeStand);
    } else if (skeleton == mBottomArmature && movement == "start") {
        mBottomArmature->play(stand);
    } else if (skeleton == mBottomArmature && movement == "end") {
        // The glow is taken away here and not when the building is lost, so that its "end" can be
        // seen.
        mBottomArmature->removeFromParent();
        mBottomArmature = nullptr;
    }
}

void BuildView::lookMovementOver(const std::string& movement) {
    struct Chain {
        const char *movement, *next;
        int loop;
    };
    // After a throw, "rc_skill_start" leads to "rc_skill_ing" and that to "rc_skill_end", which
    // has no row and so falls through to standing. The links play once because a looping one would
    // report loopComplete and the chain would stop there. The next link is played without asking
    // whether the look knows it, so a look with the first must have the rest.
    constexpr Chain chains[] = {{"rc_skill_start", "rc_skill_ing", once},
                                {"rc_skill_ing", "rc_skill_end", once},
                                {"lc_skill_start", "lc_skill_ing", once},
                                {"lc_skill_ing", "lc_skill_end", once},
                                {"paotai_shoot", turretStand, -1}};
    for (const Chain& chain : chains) {
        if (movement == chain.movement) return mBgArmature->play(chain.next, -1, chain.loop);
    }
    // Must return before the stand, or the dead creeps would get up again.
    if (movement == "dead") return showCreepsTomb(true);
    // The stand comes first, so that a mood can replace it: playMood doesn't count "stand" as
    // busy.
    playAni(EBUILD_ANI_Stand);
    if (BaseBuild* build = findBuild()) build->showMood();
}

// ---- on the ground

void BuildView::drawAttackRange() {
    const BaseBuild* build = findBuild();
    if (!build || build->getBuildType() != EBUILD_TYPE_Turret) return;
    // The ring is made anew on each call, since its picture depends on the owner and its size on
    // the building's present row.
    if (mRangeArmature) mRangeArmature->removeFromParent();
    const bool isOwn = build->getCamp() == battle().getOwnCamp();
    mRangeArmature = addGroundEffect(isOwn ? "fla_range_lv" : "fla_range_hong", groundOrder);
    const BuildAttr* const row = tables().getBuildAttr(build->getAttrID());
    // The picture is drawn for a range of 150, so a range of 300 gives scale 2 and one of 75 gives
    // 0.5. Without a row the ring keeps the size of its picture.
    if (row) mRangeArmature->setScale(static_cast<float>(row->attackRange) / drawnRange);
    listenTo(mRangeArmature);
    playAni(EBUILD_ANI_RangeStart);
}

void BuildView::changeBottomEffect(const BaseBuild& build) {
    if (build.getCamp() != battle().getOwnCamp()) {
        // The member stays set while "end" plays; animationCallback clears it.
        if (mBottomArmature) mBottomArmature->play("end");
        return;
    }
    // An old glow may still be there, perhaps in the middle of its "end" when the building is won
    // back quickly. There is never more than one.
    if (mBottomArmature) mBottomArmature->removeFromParent();
    mBottomArmature = addGroundEffect("fla_battle_jifangguanghuan", groundOrder);
    listenTo(mBottomArmature);
    mBottomArmature->play("start");
}

// ---- upgrade

void BuildView::playLevelingArmature() {
    const int order = getLookOrder();
    if (!mLevelingArmature) {
        mLevelingArmature = addEffect("fla_shengjizhong_ADDITIVE", order + 1, engine::Blend::additive);
    }
    if (!mLevelingBackArmature) {
        mLevelingBackArmature = addEffect("fla_shengjizhong2_ADDITIVE", order - 1, engine::Blend::additive);
    }
    // Both start together on every call, also when they were only hidden since the last upgrade.
    for (Skeleton* effect : {mLevelingArmature.get(), mLevelingBackArmature.get()}) {
        effect->setVisible(true);
        effect->play("play", -1, looped);
    }
}

void BuildView::playLeveledArmature() {
    if (!mLeveledArmature) {
        mLeveledArmature =
            addEffect("fla_shengjizhong_done_ADDITIVE", getLookOrder() - 1, engine::Blend::additive);
    }
    mLeveledArmature->setVisible(true);
    mLeveledArmature->play("play");
    hideAndStop(mLevelingArmature);
    hideAndStop(mLevelingBackArmature);
}

// Ends an upgrade without the effect of success, which playLeveledArmature would show.
void BuildView::stopUpgradeAnimation() {
    removeUpgradeBar();
    hideAndStop(mLevelingArmature);
    hideAndStop(mLevelingBackArmature);
}

// ---- creeps

void BuildView::playCreepsBornAni() {
    playIfKnown(mBgArmature, "born");
}

// The tomb follows from the end of this movement, by way of lookMovementOver.
void BuildView::playCreepsDeadAni() {
    playIfKnown(mBgArmature, "dead");
}

void BuildView::showCreepsTomb(bool show) {
    // Look and bubble give way to the tomb and return with its removal. Calling this twice with
    // the same value adds no second tomb.
    if (mBgArmature) mBgArmature->setVisible(!show);
    showBubble(!show);
    if (show && !mTombSprite) {
        mTombSprite = engine::Sprite::create("mubei.png");
        mTombSprite->setAnchor(tombAnchor);
        add(mTombSprite, getLookOrder());
    } else if (!show && mTombSprite) {
        mTombSprite->removeFromParent();
        mTombSprite = nullptr;
    }
}
