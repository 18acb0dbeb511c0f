#pragma once

#include <string>
#include <vector>

#include "engine/draw/DimmedScreen.h"
#include "engine/draw/Skeleton.h"
#include "engine/stage/Layer.h"
#include "engine/ui/Text.h"
#include "game/table/GuideDataTable.h"

enum eGuideMode : int { GUIDE_CLICK = 1, GUIDE_DRAG, GUIDE_FOCUS, GUIDE_DESCRIPTION };
enum eGuideFocus : int { FOCUS_CIRCLE = 1, FOCUS_RECTANGLE };

bool isBelow(const engine::Node* node, const engine::Node* ancestor);  // at any depth, or the same one

// A step of the tutorial, shown above everything: a cook explains in a bubble, a hand shows what to do, all
// but its target may be dimmed. The rows of a step follow each other, and then begin again, until the step is
// done.
//
// Only the tutorial moves it on: it must go on while the battle that it holds stands still.
//
// Targets are children of the node that the screen has reported. Their places count as places on the screen;
// dialogs keep nodes of their own there for that.
class BaseGuideLayer : public engine::Layer {
public:
    bool init() override;
    void initGuideInfo(std::vector<GuideData*> rows, engine::Node* scene, engine::Node* parent);
    void update(float seconds) override;
    virtual void onGuideCallback();  // the step is done

    void onLeave() override;  // with its scene, for good: the scene is kept

protected:
    enum eActionState { ACTION_DUE, ACTION_BUILDING, ACTION_PLAYING, ACTION_OVER };

    // One row
    virtual void onDoGuide() {}  // builds it
    virtual void onActionOver();
    const GuideData* currentRow() const;  // the last one behind the end
    engine::Node* findTarget(int tag) const { return mGuideParentNode->findTag(tag); }
    engine::Vec2 placeOfTarget() const;
    void talk(const GuideData& row);

    // The hand, or the mark over a target
    bool hasHand() const { return mAnimationKind == handKind; }
    virtual void onHandMoved(const std::string& /*movement*/) {}  // to its end

    // True: the touch ends here. Else what lies below gets it as well.
    virtual bool checkTouchSwallow(engine::Vec2 /*point*/) { return true; }
    virtual void onTapped() {}

    void doExtraAction();  // what the row asks of the battle's screens
    void resumeBattle();
    void reportDone();  // takes effect with the next delivery

    // Fog: everything is dimmed but for a hole around the target.
    void showFog(float radius);
    static std::vector<engine::Vec2> circle(engine::Vec2 centre, float radius);
    static std::vector<engine::Vec2> rectangle(engine::Vec2 centre, engine::Size size);
    void readHole(const GuideData& row);

    std::vector<GuideData*> mRows;
    size_t mIndex = 0;  // of the row that is shown
    eActionState mState = ACTION_DUE;
    float mWaitTime = 0;  // before the next row
    engine::Ptr<engine::Node> mGuideParentNode;
    engine::Ptr<engine::Node> mTarget;  // null: there is none for this row

    engine::Node* mTalk = nullptr;
    engine::Text* mHint = nullptr;
    engine::Ptr<engine::Skeleton> mAnimation;
    engine::Vec2 mAnimationOffset;
    engine::Ptr<engine::DimmedScreen> mFog;
    float mFogRadius = 0;
    bool mFogRuns = false;
    int mCircle = 65;
    engine::Size mRectangle = {100, 150};

    static constexpr int fogOrder = 10, frameOrder = 90, talkOrder = 100, handOrder = 110;

private:
    static constexpr int handKind = 1;

    struct Part {  // of the bubble
        engine::Node* node = nullptr;
        engine::Vec2 home;
    };
    Part findPart(const char* name) const;
    void listen();
    void createAnimation(const GuideData& row);

    Part mSentence, mBubble, mSpeaker;
    int mAnimationKind = handKind;
    bool mPauses = false;    // holds the battle while it is shown
    bool mMirrored = false;  // the speaker stands on the right
};
