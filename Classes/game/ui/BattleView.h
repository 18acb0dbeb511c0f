#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/draw/Skeleton.h"
#include "engine/stage/Layer.h"
#include "game/battle/eBuffType.h"
#include "game/battle/eCampType.h"
#include "game/ui/ePropType.h"

class ActionTip;
class ArrowWidget;
class BaseBuild;
class BuildView;
class HpSlider;
namespace engine {
class LoadingBar;
class Text;
}  // namespace engine

// The layer that a battle is drawn on and played through. It always stands, also without pictures: rows march
// under it, and shells and returning soldiers land through its actions. Lies at the origin, unscaled, so that
// touches, map and world share their coordinates.
//
// The battle page puts it into its tree and lends it the force bar and the time text before each battle.
class BattleView : public engine::Layer {
public:
    BattleView();
    ~BattleView() override;

    // The course of a battle
    virtual bool load();           // the map, its camps and buildings exist
    void updateUI(float seconds);  // every frame
    void clean();

    // Soldiers are sent by dragging from one building to another. A touch also aims a chosen prop.
    void setEnbelTouch(bool enabled);
    bool onTouchBegan(const engine::Touch& touch) override;
    void onTouchMoved(const engine::Touch& touch) override;
    void onTouchEnded(const engine::Touch& touch) override;
    void onTouchCancelled(const engine::Touch& touch) override;
    void destroy();  // forgets what is being dragged

    // What the page lends
    void setSlider(HpSlider* slider);  // null: the old one stays
    void initSlider();
    void refreshSliderPercent();
    void setTimeFont(engine::Text* text);
    void setTimeSprite(engine::LoadingBar* bar);
    void setTimeTotal(float seconds) { mTimeTotal = seconds; }
    void setTimeLeft(float seconds);  // below 0: no limit, the text stays
    void setChatNode(engine::Node* node) { mChatNode = node; }

    // Buildings, by key
    engine::Node* createSoldierBubble(int buildKey);
    void doCampBuildUpgrade(int buildKey);
    void clearBuildView(int buildKey);
    void clearBuildRefView(int buildKey);
    void activeGuide();

    // Flights: the callback comes once, at the landing, unless the battle ends before.
    void playBombShootAni(engine::Vec2 start, engine::Vec2 end, std::function<void()> landed);
    void playReturnSoliderParticle(engine::Vec2 start, engine::Vec2 end, std::function<void()> landed);

    // Effects
    void playPropAni(ePropType type, engine::Vec2 point);
    void playFreezeAni(engine::Vec2 point, float seconds);
    void playBombExplosionAni(engine::Vec2 point);
    void playCookBottom(engine::Vec2 point);
    engine::Skeleton* getFeidieArm() const { return mFeidieArm; }
    void addBuildBuffEffect(int buildKey, const std::string& skeleton, uint8_t opacity);
    void removeBuildBuffEffect(int buildKey);

    // Buffs that the player's camp wins within half a second share a tip.
    void addBuffTips(eBuffType type, int insId);
    void initBuffTips(int insId);
    std::string getTips(eBuffType type) const;
    void updateBuffTips();

    // Buildings of the jungle
    virtual void refreshJungle(int jungleId, int, int);
    virtual void returnFromJungleBuild(int, int) {}
    virtual void closeJungleBuild(int sourceKey, int sourceCamp, int targetCamp, int jungleKey,
                                  int locationKey);

    void showMorale(eCampType camp, float value);  // for developers

private:
    using Figure = engine::Ptr<engine::Skeleton>;
    static constexpr int noBuild = -1, noFinger = -1;

    void addMap();
    void addDragMarks();
    void addBuildViews();
    void addPropEffects();
    void addMoraleTexts();
    void placeBuild(BaseBuild& build);

    void showTargetMark(const BaseBuild& target);
    void sendSoldiers(const BaseBuild& source, const BaseBuild& target);
    const BaseBuild* sourceOf(int finger) const;
    void endDrag(int finger, bool withSound);

    Figure addEffect(const std::string& name, engine::Vec2 point, const std::string& movement, int order);
    Figure addRing(const std::string& name, engine::Vec2 point);

    bool mTouchEnabled = false;
    // Kept as keys: the object behind one may be replaced during the drag.
    std::map<int, int> mSourceBuilds;  // by finger: the own building where it went down
    int mTargetBuild = noBuild;
    int mDragFinger = noFinger;  // the others wait
    engine::Ptr<ArrowWidget> mDragArrow;
    Figure mOwnTargetMark, mOtherTargetMark;

    std::map<int, engine::Ptr<BuildView>> mBuildViews;
    std::map<int, engine::Ptr<engine::Node>> mBubbleNodes;
    std::map<int, Figure> mBuffEffects;
    Figure mFrostArmature, mTimebackEffectArmature, mTimebackArmature, mFeidieArm;
    engine::Ptr<ActionTip> mBuffTip;
    int mBuffTipCount = 0;  // lines of the tip that is being filled
    bool mGuidePending = false;
    engine::Ptr<engine::Node> mPlayerMoraleNode, mEnemyMoraleNode;

    engine::Ptr<HpSlider> mForceBar;
    engine::Ptr<engine::Text> mTimeText;
    engine::Ptr<engine::LoadingBar> mTimeBar;
    float mTimeTotal = 0;
    engine::Ptr<engine::Node> mChatNode;  // handed over once, kept over all battles
};
