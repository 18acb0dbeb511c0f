#pragma once

#include <deque>
#include <vector>

#include "game/basic/MessageHandler.h"
#include "game/guide/BaseGuideLayer.h"
#include "game/guide/GuideProxy.h"
#include "game/guide/eGuideSituation.h"

constexpr int levelOfPropGuide = 1070;  // explains props

// A situation that a screen has reported, and the step that fits it.
struct GuideAchiveCondition {
    int gateId = 0, levelId = 0;
    eGuideSituation guideLocation = SITUATION_BATTLE;
    engine::Ptr<engine::Node> parentNode;  // whose children the step points at, by their tags
    engine::Ptr<engine::Node> sceneNode;   // where the step's layer is placed
    int guideId = 0;
};

// The tutorial. Screens report situations, and a step of the guide table that fits one is shown over them,
// one at a time. It ends when the screen reports that the player did what it asks for. What is done is kept
// in the player's record and told to the server.
class GuideManager : public MessageHandler {
public:
    GuideManager();

    void initGuideData();  // takes the steps from their table and marks those that the player has done
    void clearGuideData() {}
    void update(float seconds);
    void onReceiveMassage(GameMessage* message) override;

    // gate: level id
    void registGuideMessage(int gate, int level, eGuideSituation location, engine::Node* parent,
                            engine::Node* scene);
    void unRegistGuideMessage(bool force) { setCurGuideFinish(force); }  // the player did it

    bool getIsRunning() const { return mLayer != nullptr; }  // a step is shown
    bool asksForDrag() const;                                // by the one that is shown
    bool getGuideLock() const { return mGuideLock; }  // buttons wait until the player has touched the step
    void setGuideLock(bool lock) { mGuideLock = lock; }
    bool checkGuideFinish(int guideId) const;  // unknown steps count as done
    bool knowsProps() const;  // they were explained to the player, or he has won that level without them
    int getCurGuideID() const { return mCurGuideID; }  // kept after its end
    void setCurGuideID(int guideId) { mCurGuideID = guideId; }

private:
    const GuideData* searchGuideData(const GuideAchiveCondition& condition) const;
    bool isShowable(const GuideAchiveCondition& condition, int guideId) const;
    void doGuide(const GuideAchiveCondition& condition, int guideId);
    void setCurGuideFinish(bool force);
    void dropGuide();  // undone: it comes again with its situation
    void removeLayer();
    void saveGuideData() const;

    std::vector<GuideData*> mGuides;             // the table's rows, in its order
    std::deque<GuideAchiveCondition> mTriggers;  // the first one belongs to the step that is shown
    engine::Ptr<BaseGuideLayer> mLayer;
    int mCurGuideID = 0;
    bool mRunning = false;  // a step has begun, and is neither done nor dropped
    bool mGuideLock = false;
    GuideProxy mProxy;
};
