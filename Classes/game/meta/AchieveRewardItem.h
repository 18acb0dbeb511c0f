#pragma once

#include "engine/ui/LoadingBar.h"
#include "engine/ui/Text.h"

struct AchievementAward;

// A row of the achievements, with a button that claims it or leads to where it is reached.
class AchieveRewardItem : public engine::Node {
public:
    static engine::Ptr<AchieveRewardItem> create() { return engine::make<AchieveRewardItem>(); }
    bool init() override;

    void updateInfo(const AchievementAward& award, bool claimableTab);
    void onTouch();  // the list tells of a tap on the row: it counts when the button was what was tapped

private:
    enum RewardItemStatus { IN_PROGRESS, CLAIMED, CLAIMABLE };
    void showStatus();
    void visitGoal() const;

    int mAchieveId = 0;
    RewardItemStatus mStatus = IN_PROGRESS;
    int mGoto = 0;  // a level, 1 or 2 the level map, 0 the matches
    bool mTouchEnded = false;
    engine::Text *mTitle = nullptr, *mDesc = nullptr, *mProgress = nullptr, *mPlayers = nullptr;
    engine::Text *mLabel = nullptr, *mPoints = nullptr;
    engine::LoadingBar* mBar = nullptr;
    engine::Widget *mButton = nullptr, *mPointsIcon = nullptr;
};
