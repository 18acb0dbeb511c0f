#pragma once

#include <memory>

#include "engine/core/Object.h"
#include "game/meta/AchieveProxy.h"

class AchievePanel;
namespace pelko {
class CSGetAchievementResp;
class CSReceiveAchievementResp;
class CSReceiveAchievementRewardResp;
}  // namespace pelko

// The achievements. The server counts and remembers what is claimed; between its answers the game keeps a
// copy of its own, in which it marks what a victory has just reached.
//
// A claimed achievement gives points. So many points make a level, and each level has a gift.
class AchieveControl {
public:
    AchieveControl();
    ~AchieveControl();

    // Questions and claims
    AchieveProxy* getAchieveProxy() { return &proxy; }
    void sendQueryAchievementStatus();  // if logged in
    void sendGetAchievementAward(int achievementId) { proxy.sendGetAchievementAward(achievementId); }
    void sendReceiveAchievementRewardReq(int level) { proxy.sendReceiveAchievementRewardReq(level); }
    void doQueryAchievementStatus(const pelko::CSGetAchievementResp& reply);
    void doReceiveAchievement(const pelko::CSReceiveAchievementResp& reply);
    void doReceiveAward(const pelko::CSReceiveAchievementRewardResp& reply);

    // The copy
    void TipAchieveComplent();  // after a victory: tells which ones have just been reached
    void updateLocalData();
    void setAchieveGeted();  // the claim that the server has granted last
    int getAchieveLv() const;

    // The window, made at its first use
    AchievePanel* getAchievePanel();
    void closeAchievePanel();
    void updateUI();
    void setCanTouch(bool canTouch) { this->canTouch = canTouch; }  // false while a claimed row goes
    bool isCanTouch() const { return canTouch; }

    // A match is over: the next answer of the server tells what came of it.
    void setIsPvpFight(bool /*fought*/) {}

private:
    void sortAchieve();

    AchieveProxy proxy;
    std::unique_ptr<pelko::CSGetAchievementResp> status;
    engine::Ptr<AchievePanel> panel;
    int claimedId = 0;
    bool canTouch = true;
};
