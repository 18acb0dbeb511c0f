/*
 * Shows one building and keeps it in step with the simulation. init loads the layout and hangs the
 * lasting parts into it; after that updateUI looks the building up by key and redraws what its
 * dirty flags name. The skeleton comes only with refreshCamp, so the methods that dress it do
 * nothing while it is null. The soldier bubble is handed in from outside and lies beside the view,
 * not in it, so its place and visibility are set separately. A double tap posts an upgrade
 * request.
 */
#include "game/ui/BuildView.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/draw/Label.h"
#include "engine/draw/ProgressDisplay.h"
#include "engine/draw/Skeleton.h"
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Widget.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"

// Refresh, look and soldier bubble of a building. Its animations are in BuildViewAnimations.cpp, its signs
// and bars in BuildViewSigns.cpp.

namespace {

constexpr int viewOrder = 10, effectOrder = 10, signOrder = 1000;
constexpr int attackSignOrder = 1005, attackSignAboveBubble = 100, attackSignTag = 655123;
constexpr int bubbleOrder = 10, bubbleFillOrder = 20, bubblePictureOrder = 12, bubbleTextOrder = 30;
constexpr engine::Vec2 bubbleMiddle = {2, 2};
constexpr float digitScale = 0.85f;
constexpr engine::Size digitCell = {14, 20};
constexpr float turretBubbleRise = 50;
constexpr float doubleTapSeconds = 0.25f;
constexpr const char* secondTap = "secondTap";
constexpr float almostFull = 0.999f;
constexpr int lastLevel = 5;

bool isOwn(const BaseBuild& build) {
    return build.getCamp() == battle().getOwnCamp();
}

int levelOf(const BaseBuild& build) {
    return static_cast<int>(build.getLevel());
}

}  // namespace

// ---- life

engine::Ptr<BuildView> BuildView::createView(eCampType camp, int buildKey, eBulidType type) {
    auto view = engine::make<BuildView>();
    // Null if the layout cannot be loaded or lacks one of the nodes that init insists on.
    return view->init(camp, buildKey, type) ? view : nullptr;
}

BuildView::BuildView() = default;

// What it has put on the battle layer goes with it.
BuildView::~BuildView() {
    for (engine::Node* node :
         {static_cast<engine::Node*>(mSosSprite), static_cast<engine::Node*>(mBeHurtArmature),
          static_cast<engine::Node*>(mRangeArmature), static_cast<engine::Node*>(mBottomArmature),
          static_cast<engine::Node*>(mAimPointer)}) {
        if (node) node->removeFromParent();
    }
}

// The camp is not used here: flag, colours and skeleton follow from the building itself at the
// first camp refresh.
bool BuildView::init(eCampType, int buildKey, eBulidType type) {
    const engine::Ptr<engine::Node> root = engine::loadLayout("Build.csb");
    if (!root) return false;
    mBuildID = buildKey;
    mBuildType = type;
    mBuildBgNode = root->findName("mBuildBgNode");
    mPeopleNode = root->findName("mPeopleNode");
    mArrow = root->findName("mArrow");
    mTouch = engine::find<engine::Widget>(root, "mTouch");
    if (!mBuildBgNode || !mPeopleNode || !mArrow) return false;
    // The place as the layout has it. adjustNode always starts from this value, so repeated
    // scaling does not add up.
    mPeoplePlace = mPeopleNode->position();
    if (engine::Node* number = mPeopleNode->findName("mPeopleNumLabel")) number->setVisible(false);
    if (mTouch) {
        mTouch->onClick([this](engine::Widget* sender) { onClick(sender); });
        // The touch has to reach the battle layer as well, where a drag from this same building
        // begins.
        mTouch->setSwallowing(false);
    }
    add(root);
    setOrder(viewOrder);

    mArrowArmature = engine::Skeleton::create("fla_shenjiJT");
    mArrowArmature->play("play");
    mArrow->add(mArrowArmature);

    mTargetSprite = engine::Sprite::create("queen.png");
    mTargetSprite->setVisible(false);
    mBuildBgNode->add(mTargetSprite, signOrder);
    mSosSprite = engine::Sprite::create("Battle_sos.png");
    // The battle view must exist by now, as the sign is placed on it and not in this view.
    battle().getBattleView()->add(mSosSprite, attackSignOrder, attackSignTag);

    mAddPeopleArmature = addEffect("fla_jiabingli_ADDITIVE", effectOrder, engine::Blend::additive);
    listenTo(mAddPeopleArmature);
    mExchangeArmature = addEffect("fla_gaijian", effectOrder);
    addExchangeBar();
    return true;
}

void BuildView::onEnter() {
    Node::onEnter();
    if (mSosShown) return;  // a pause has ended
    // The sign waits unseen. As it is no child of the view it needs a copy of the position, so the
    // view must be placed before it is added.
    mSosSprite->setOpacity(0);
    mEnterPosition = position();
    mSosSprite->setPosition(mEnterPosition);
    // With a bubble at order 10 the sign moves to 110. Without a bubble it keeps the order from
    // init.
    if (mBubbleNode) mSosSprite->setOrder(mBubbleNode->order() + attackSignAboveBubble);
}

BaseBuild* BuildView::findBuild() const {
    return battle().getTargetBuild(mBuildID);
}

eCampType BuildView::getCampType() const {
    const BaseBuild* build = findBuild();
    return build ? build->getCamp() : ECAMP_TYPE_None;
}

engine::Size BuildView::getBuildSize() const {
    // Without a skeleton the size is zero, and adjustNode then puts the arrow right on the
    // background node.
    return mBgArmature ? mBgArmature->size() : engine::Size{};
}

// True shows and false hides, whatever the name suggests. The bubble needs its own call because
// hiding the view does not reach it.
void BuildView::setHide(bool show) {
    setVisible(show);
    showBubble(show);
}

void BuildView::showBubble(bool show) {
    if (mBubbleNode) mBubbleNode->setVisible(show);
}

// ---- refresh

void BuildView::updateUI() {
    BaseBuild* build = findBuild();
    if (!build) {
        engine::log("[error] BuildView::updateUI get target build:%d failed.", mBuildID);
        return;
    }
    // Comes first because the refresh methods below decide by mBuildType what to draw.
    mBuildType = build->getBuildType();
    if (mSosShown && !build->checkCurBeAttack()) callSOS(false);
    // In the first pass there may be no skeleton yet. refreshCamp further down creates it and then
    // sets scale and flag itself.
    if (build->getIsDirty(EBUILD_DIRTY_Level) && mBgArmature) refreshLevel(*build);
    if (build->getIsDirty(EBUILD_DIRTY_Ani)) playAni(build->getCurentAni());
    refreshArrow(*build);
    // The label exists only between setBubbleNode and removeBubble.
    if (build->getIsDirty(EBUILD_DIRTY_People) && mPeopleLabel) {
        mPeopleLabel->setText(std::to_string(build->getOwnPeople()));
    }
    if (build->getIsDirty(EBUILD_DIRTY_Camp)) refreshCamp(*build);
    if (build->getIsDirty(EBUILD_DIRTY_Type)) refreshType(*build);
    updatePeoplePercent(*build);
    checkOccupyTag();
}

void BuildView::refreshLevel(const BaseBuild& build) {
    adjustByLevel(mBuildType, levelOf(build));
    changeFlagByLevel(levelOf(build));
    changeTowerLogo(build);
    drawAttackRange();
    if (isOwn(build)) Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_DRAG_BEGIN, false);
    changeTurretBone(build);
}

// Stands still while it is hidden: most buildings never show theirs.
void BuildView::refreshArrow(BaseBuild& build) {
    const bool offered = Singleton<GamePrecedure>::Get()->getCurMapInfo()->canUpgrade && isOwn(build) &&
                         build.checkCanUpgrade();
    mArrow->setVisible(offered);
    // Wanted and running state are compared so that the animation is resumed or paused only when
    // the offer changes, not at each update.
    if (offered == mArrowArmature->isPlaying()) return;
    offered ? mArrowArmature->resumeMovement() : mArrowArmature->pauseMovement();
}

void BuildView::refreshCamp(BaseBuild& build) {
    const eCampType camp = build.getCamp();
    playCampChange(build);
    RemovePropAimEffect();
    changeBottomEffect(build);
    // A new skeleton has neither flag nor scale, so both are set again. They are skipped if none
    // could be made.
    if (changeExpress(build.getExpress())) {
        changeFlagByLevel(levelOf(build));
        adjustByLevel(mBuildType, levelOf(build));
    }
    // Only a building that is own at its first camp refresh gets the light. One conquered later
    // does not.
    if (!mCampShown && isOwn(build)) {
        const Figure light = engine::Skeleton::create("fla_dingweiguang");
        add(light, mBuildBgNode->order() - 1);
        light->play("play");
    }
    mCampShown = true;

    // Creeps are born once, and stand only after that.
    const bool isBorn = camp == ECAMP_TYPE_Creeps && !std::exchange(mCreepsBorn, true);
    // True just at the first refresh as creeps, since the exchange is reached only for that camp
    // and leaves the flag set.
    if (isBorn) playCreepsBornAni();
    // Standing would cut off the birth that has just begun, so it is left out while that one
    // plays.
    if (!isBorn || !mBgArmature || !mBgArmature->isPlaying()) playAni(EBUILD_ANI_Stand);

    if (mBuildType == EBUILD_TYPE_Turret) drawAttackRange();
    changeTowerLogo(build);
    changeBubblePicture(camp);
    showExchangeProgress(false);
    changeTurretBone(build);
}

void BuildView::playCampChange(BaseBuild& build) {
    // The first camp is no conquest: the effect is only made ready, and the sound is left out.
    if (!mChangeCampArmature) {
        mChangeCampArmature = addEffect("fla_zhuanhuanTX", 0);
        return;
    }
    mChangeCampArmature->setVisible(true);
    mChangeCampArmature->play("PLAY");
    build.stopFightSound();
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_BUILD_CHANGED, false);
}

void BuildView::refreshType(const BaseBuild& build) {
    // The comparison depends on the order of the enum: what lies between barracks and institute is
    // included.
    if (mBuildType >= EBUILD_TYPE_Barracks && mBuildType <= EBUILD_TYPE_Institute) playAni(EBUILD_ANI_Stand);
    adjustByLevel(mBuildType, levelOf(build));
    if (mBuildType == EBUILD_TYPE_Barracks) changeFlagByLevel(levelOf(build));
    if (mBuildType == EBUILD_TYPE_Turret) {
        drawAttackRange();
        changeTowerLogo(build);
        changeTurretBone(build);
    } else if (mBuildType != EBUILD_TYPE_Creeps && mRangeArmature) {
        // The range lies on the battle layer and would stay there when a turret is turned into
        // something else. Creeps keep theirs.
        mRangeArmature->removeFromParent();
        mRangeArmature = nullptr;
    }
    changeBottomEffect(build);
}

// ---- look and level

bool BuildView::changeExpress(eExpressType look) {
    // The old skeleton goes in any case, and the bone pointer with it, as that bone belongs to it.
    // After a false result the building has no skeleton, and the dressing methods do nothing.
    if (mBgArmature) mBgArmature->removeFromParent();
    mBgArmature = nullptr;
    mSignBone = nullptr;
    if (look == EEXPRESS_TYPE_Closed) return false;

    const std::string name = tables().getAnimationNameByExpress(look);
    if (name.empty()) {
        engine::log("[error]BuildView::changeExpress, Create mBgArmature failed!, express Index = %d", look);
        return false;
    }
    mBgArmature = engine::Skeleton::create(name);
    mSignBone = mBgArmature->bone("DW");
    listenTo(mBgArmature);
    mBuildBgNode->add(mBgArmature);
    return true;
}

float BuildView::getScaleByLevel(eBulidType type, int level) {
    constexpr float byLevel[lastLevel] = {0.6f, 0.7f, 0.8f, 0.8f, 0.8f};
    switch (type) {
        case EBUILD_TYPE_Barracks:
        case EBUILD_TYPE_Creeps:
            // Level 0 counts as 1 and level 7 as 5, so the index stays within the table. Level 2
            // gives 0.7.
            return byLevel[std::clamp(level, 1, lastLevel) - 1];
        case EBUILD_TYPE_Turret:
            return 0.6f;
        case EBUILD_TYPE_Institute:
            return 0.8f;
        default:
            return 1;
    }
}

void BuildView::adjustByLevel(eBulidType type, int level) {
    if (mBgArmature) mBgArmature->setScale(getScaleByLevel(type, level));
    adjustNode(type, getBuildSize(), mBgArmature ? mBgArmature->scale() : 1);
}

void BuildView::adjustNode(eBulidType type, engine::Size size, float scale) {
    const float rise = type == EBUILD_TYPE_Turret ? turretBubbleRise : 0;
    // The rise is scaled too. With a layout place of (0, 40) a turret at scale 0.6 gets (0, 90) *
    // 0.6 = (0, 54).
    mPeopleNode->setPosition((mPeoplePlace + engine::Vec2{0, rise}) * scale);
    // The bubble is no child of this view, so the view's own position has to be added.
    if (mBubbleNode) mBubbleNode->setPosition(mPeopleNode->position() + position());
    // A size of 200 by 160 at scale 0.8 moves the arrow by (40, 32) from the background node, a
    // quarter of the scaled size.
    mArrow->setPosition(mBuildBgNode->position() + engine::Vec2{size.width, size.height} * (scale / 4));
}

void BuildView::changeFlagByLevel(int level) {
    if (mBuildType != EBUILD_TYPE_Barracks || !mBgArmature) return;
    engine::Bone* pole = nullptr;
    // The skeletons name the flag pole differently. The first name that is found wins, and a
    // skeleton without a pole gets no flag.
    for (const char* name : {"guge_qizi", "qizi", "zongzi_guge_qizi"}) {
        if (!pole) pole = mBgArmature->bone(name);
    }
    if (!pole) return;
    // The name ends in the level's digit three times, so level 3 gives "_333". Clamping to 1 to 5
    // keeps it a single digit.
    const std::string digits(3, static_cast<char>('0' + std::clamp(level, 1, lastLevel)));
    const Figure flag = engine::Skeleton::create(tables().getFlagNameByCamp(getCampType()) + '_' + digits);
    flag->play("play", -1, 1);
    pole->setPicture(flag, 0);
}

void BuildView::changeTowerLogo(const BaseBuild& build) {
    if (mBuildType != EBUILD_TYPE_Turret || !mBgArmature) return;
    engine::Bone* badge = mBgArmature->bone("guge_paotaidengji");
    if (!badge) return;
    // Levels beyond 5 wear the badge of level 5.
    const int level = std::clamp(levelOf(build), 1, lastLevel);
    badge->setPicture(engine::Sprite::create("fla_paotaidengji_" + std::to_string(level) + ".png"), 0);
}

// Each part of a turret belongs to one level and wears the camp's colours.
void BuildView::changeTurretBone(const BaseBuild& build) {
    struct Part {
        const char* bone;
        int level;
    };
    constexpr Part parts[] = {{"guge_paotailv3", 3},   {"guge_paotailv4_1", 4}, {"guge_paotailv4_2", 4},
                              {"guge_paotailv5_5", 5}, {"guge_paotailv5_6", 5}, {"guge_paotailv5_3", 5},
                              {"guge_paotailv5_4", 5}};
    if (mBuildType != EBUILD_TYPE_Turret || !mBgArmature) return;
    const std::string picture = "build/camp_" + std::to_string(build.getCamp()) + ".png";
    for (const Part& part : parts) {
        // The level must match exactly: at level 4 the part of level 3 is hidden again, and at
        // levels 1 and 2 none of these parts is shown.
        showOrHideBone(mBgArmature, part.bone, part.level == levelOf(build), picture);
    }
}

void BuildView::showOrHideBone(engine::Skeleton* skeleton, const std::string& name, bool show,
                               const std::string& picture) {
    engine::Bone* bone = skeleton->bone(name);
    if (!bone) return;
    // The picture is set before the visibility, so that a new one is made visible too. Hiding
    // leaves the old picture on the bone.
    if (show) bone->setPicture(engine::Sprite::create(picture), 0);
    if (bone->picture()) bone->picture()->setVisible(show);
}

// ---- soldier bubble

void BuildView::setBubbleNode(engine::Node* bubble) {
    if (!bubble) return;
    mBubbleNode = bubble;
    // Uses the view's position of this moment, so the view has to be placed before it gets its
    // bubble.
    bubble->setPosition(mPeopleNode->position() + position());
    bubble->add(engine::Sprite::create("build/Battle_zengzhang_bg.png"), bubbleOrder);
    // Still without a picture: changeBubblePicture brings it once the camp is known.
    mPeopleProgress = engine::ProgressDisplay::create(nullptr);
    bubble->add(mPeopleProgress, bubbleFillOrder);
    mPeopleLabel = engine::DigitLabel::create("0123456789/", "qipaoshuzi.png", digitCell, '0');
    mPeopleLabel->setPosition(bubbleMiddle);
    mPeopleLabel->setScale(digitScale);
    bubble->add(mPeopleLabel, bubbleTextOrder);
}

// Only lets go of the parts. The node stays where it is until its owner removes it, and updates
// skip the bubble from now on.
void BuildView::removeBubble() {
    mBubbleNode = nullptr;
    mPeopleProgress = nullptr;
    mPeopleLabel = nullptr;
}

// It fills in the colour of the camp's houses.
void BuildView::changeBubblePicture(eCampType camp) {
    constexpr const char* numbers[] = {"04", "01", "03", "02", "03", "05", "06", "07"};
    // The camp is the index into the numbers, counted from ECAMP_TYPE_Player. A camp added between
    // the two limits needs an entry at the same place.
    if (!mPeopleProgress || camp < ECAMP_TYPE_Player || camp > ECAMP_TYPE_Pvp4) return;
    const std::string number = numbers[camp - ECAMP_TYPE_Player];
    mPeopleProgress->setPicture(engine::Sprite::create("ui/battle/Battle_zengzhang_bg" + number + ".png"));
    mPeopleProgress->setOrder(bubblePictureOrder);
    mPeopleProgress->setPosition(bubbleMiddle);
    // Rate and fixed point together make the picture fill only upwards, from its lower edge.
    mPeopleProgress->setRate({0, 1});
    mPeopleProgress->setFixedPoint({0, 0});
}

// In a match nobody sees how many soldiers the others have.
void BuildView::updatePeoplePercent(const BaseBuild& build) {
    const bool isNeutral = build.getCamp() == ECAMP_TYPE_Neutral;
    // Neutral buildings are exempt and go on to the code below, where their bubble stays empty.
    if (battle().getIsPvp() && !isOwn(build) && !isNeutral) return showBubble(false);

    const BuildAttr* row = tables().getBuildAttr(build.getAttrID());
    if (!row || !mBubbleNode || !mPeopleProgress || !mPeopleLabel) return;
    const auto people = static_cast<float>(build.getOwnPeople());
    const auto most = static_cast<float>(row->maxProduct);
    // Avoids dividing by zero: with a maximum of 0, any soldiers count as full and none as empty.
    const float share = most > 0 ? people / most : people > 0 ? 1.0f : 0.0f;
    mBubbleNode->setVisible(!mTombSprite);
    // 30 of 60 soldiers give 50 percent, while exactly 60 of 60 give 99.9 instead of 100.
    mPeopleProgress->setPercent(isNeutral ? 0 : 100 * (share == 1 ? almostFull : share));
}

// ---- orders of the player

void BuildView::onClick(engine::Widget*) {
    // The exchange returns the old state and flips it: the first tap finds false and starts the
    // wait, a second within 0.25 seconds finds true and asks for the upgrade.
    if (std::exchange(mTapPending, !mTapPending)) {
        // Otherwise the old timer would still fire. With taps at 0, 0.1 and 0.2 seconds it would
        // end the wait of the third one at 0.25, after only 0.05 seconds.
        unschedule(secondTap);
        if (mCanTouch && getCampType() == battle().getOwnCamp()) doBuildUpgrade();
        return;
    }
    scheduleAfterTouch(secondTap, doubleTapSeconds, [this](float seconds) { onCaleTime(seconds); });
}

void BuildView::onCaleTime(float) {
    mTapPending = false;
}

void BuildView::doBuildUpgrade() {
    // Only a request. The view changes when updateUI finds the level flag of the building set.
    if (findBuild()) postMessage(MSG_UPGRADE, mBuildID);
}

void BuildView::doBuildChange(eBulidType type) {
    // mBuildType is left alone here, since updateUI takes it from the building each time.
    postMessage(MSG_BUILD_CHANGE, mBuildID, type);
}
