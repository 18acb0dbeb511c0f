/*
 * Declares the list row that DayTaskDialog puts into a table cell once and then refills through
 * updateCell whenever that cell comes back for another mission.
 */
#pragma once

#include <string>

#include "engine/ui/Widget.h"

struct DayMission;

// A row of the missions.
class DayTaskCell : public engine::Node {
public:
    static engine::Ptr<DayTaskCell> create() { return engine::make<DayTaskCell>(); }
    bool init() override;

    // Also runs on reused rows, so whatever the previous mission left has to be overwritten.
    void updateCell(const DayMission& mission);
    void onCellClick(engine::Widget* sender);

private:
    void showRewards(const DayMission& mission);
    void showReward(int place, const std::string& count, const std::string& picture);
    void showButtons(const DayMission& mission);

    engine::Node* mRoot = nullptr;
    engine::Widget *mGet = nullptr, *mGo = nullptr;
    engine::Vec2 mFirstPlace;  // of the first reward, when there are several
    int mMissionId = 0;
};
