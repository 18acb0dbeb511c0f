#pragma once

#include <optional>
#include <string>

#include "engine/draw/Painter.h"
#include "engine/stage/Node.h"
#include "game/battle/eBulidType.h"
#include "game/battle/eCampType.h"
#include "game/battle/eExpressType.h"
#include "game/ui/eBuildAni.h"

class BaseBuild;

namespace engine {
class Bone;
class DigitLabel;
class ProgressDisplay;
class Skeleton;
class Sprite;
class Widget;
enum class MovementEvent;
}  // namespace engine

// What is seen of a building: its look, level, soldiers and signs. Keeps the building's key only and looks it
// up whenever it needs it, since the object behind it may be replaced by one of another kind.
//
// Some of it lies on the battle layer, below or above all buildings: the sign of an attack, the range of a
// turret, the glow around the player's own. The soldier bubble belongs to that layer, too.
class BuildView : public engine::Node {
public:
    // Null without a layout: then there is nothing to see, and the battle goes on without views.
    static engine::Ptr<BuildView> createView(eCampType camp, int buildKey, eBulidType type);
    BuildView();
    ~BuildView() override;
    using Node::init;
    virtual bool init(eCampType camp, int buildKey, eBulidType type);
    void onEnter() override;

    virtual int getBuildID() const { return mBuildID; }
    virtual void setBuildID(int key) { mBuildID = key; }
    virtual bool getTouch() const { return mCanTouch; }  // a double tap may upgrade
    virtual void setTouch(bool touch) { mCanTouch = touch; }
    eCampType getCampType() const;
    engine::Size getBuildSize() const;  // of the look, unscaled; (0, 0) without one
    void setHide(bool show);            // false hides

    // Refresh: draws what the building marks as changed
    void updateUI();
    bool changeExpress(eExpressType look);  // false: nothing to see
    void adjustByLevel(eBulidType type, int level);
    void adjustNode(eBulidType type, engine::Size size, float scale);
    static float getScaleByLevel(eBulidType type, int level);
    void changeFlagByLevel(int level);
    void changeTowerLogo(const BaseBuild& build);
    void changeTurretBone(const BaseBuild& build);
    void showOrHideBone(engine::Skeleton* skeleton, const std::string& bone, bool show,
                        const std::string& picture);

    // The soldier bubble, lent by the battle layer
    void setBubbleNode(engine::Node* bubble);
    void removeBubble();
    void updatePeoplePercent(const BaseBuild& build);

    // Orders of the player
    void onClick(engine::Widget* sender);
    void onCaleTime(float);  // too late for the second tap
    void doBuildUpgrade();
    void doBuildChange(eBulidType type);

    // Animations
    void playAni(eBuildAni ani);
    void animationCallback(engine::Skeleton* skeleton, engine::MovementEvent event,
                           const std::string& movement);
    void drawAttackRange();
    void changeBottomEffect(const BaseBuild& build);
    void playLevelingArmature();
    void playLeveledArmature();
    void stopUpgradeAnimation();
    void playCreepsBornAni();
    void playCreepsDeadAni();
    void showCreepsTomb(bool show);

    // Signs and bars
    void callSOS(bool show);
    void checkOccupyTag();  // marks the buildings that the level is about
    void showExchangeProgress(bool show);
    void setExchangeProgress(int percentLeft);
    void updateUpgradePrg(eCampType camp, float percentLeft);  // 0: it is over
    void addPropAimEffect();
    void RemovePropAimEffect();

private:
    using Figure = engine::Ptr<engine::Skeleton>;

    BaseBuild* findBuild() const;
    void addExchangeBar();
    void refreshLevel(const BaseBuild& build);
    void refreshArrow(BaseBuild& build);
    void refreshCamp(BaseBuild& build);
    void refreshType(const BaseBuild& build);
    void playCampChange(BaseBuild& build);
    void changeBubblePicture(eCampType camp);
    void showBubble(bool show);

    Figure addEffect(const std::string& name, int order, engine::Blend blend = engine::Blend::normal);
    Figure addGroundEffect(const std::string& name, int order);  // on the battle layer, where the building is
    void listenTo(engine::Skeleton* skeleton);
    int getLookOrder() const;
    void playIfKnown(engine::Skeleton* skeleton, const std::string& movement, int blend = -1, int loop = -1);
    void playStand();
    void playMood(const std::string& movement, int loop = -1);
    void playHurt();
    void lookMovementOver(const std::string& movement);
    void removeUpgradeBar();
    std::optional<engine::Vec2> getSignPoint(engine::Vec2 onHouse, engine::Vec2 onTurret) const;

    int mBuildID = 0;
    eBulidType mBuildType = EBUILD_TYPE_None;
    bool mCanTouch = false;
    bool mTapPending = false;  // a first tap waits for its second
    bool mCampShown = false;   // the first owner is nothing that has changed
    bool mCreepsBorn = false;
    bool mSosShown = false;
    engine::Vec2 mEnterPosition;

    // Of the layout
    engine::Node *mBuildBgNode = nullptr, *mPeopleNode = nullptr, *mArrow = nullptr;
    engine::Widget* mTouch = nullptr;
    engine::Vec2 mPeoplePlace;  // as the layout has it

    Figure mBgArmature;  // the look; null for closed creeps
    engine::Bone* mSignBone = nullptr;
    Figure mArrowArmature, mChangeCampArmature, mLevelingArmature, mLevelingBackArmature, mLeveledArmature,
        mBeHurtArmature, mRangeArmature, mAddPeopleArmature, mExchangeArmature, mBottomArmature;
    engine::Ptr<engine::Sprite> mSosSprite, mTargetSprite, mTombSprite;
    engine::Ptr<engine::Node> mAimPointer;

    engine::Ptr<engine::Node> mBubbleNode;
    engine::Ptr<engine::ProgressDisplay> mPeopleProgress;
    engine::Ptr<engine::DigitLabel> mPeopleLabel;

    engine::Ptr<engine::Sprite> mExchangeBg, mExchangeAnim, mUpgradeBg;
    engine::Ptr<engine::ProgressDisplay> mExchangeProgress, mUpgradeProgress;
};
