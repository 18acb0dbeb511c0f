#pragma once

#include <deque>
#include <vector>

#include "engine/ui/Text.h"

// Slides in at the top of the screen, names achievements that were just reached one after the other, and
// goes.
class AchieveTip : public engine::Node {
public:
    static engine::Ptr<AchieveTip> create() { return engine::make<AchieveTip>(); }
    bool init() override;

    void updateUI(const std::vector<int>& achievementIds);
    void updateUI();  // the next one
    void onGotoClickCallBack();

private:
    std::deque<int> mQueue;
    engine::Text *mDesc = nullptr, *mTitle = nullptr, *mPoints = nullptr;
    engine::Node* mPointsIcon = nullptr;
};
