#pragma once

#include "game/net/BaseProxy.h"

// The achievements as the server counts them.
class AchieveProxy : public BaseProxy {
public:
    AchieveProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendQueryAchievementStatus();
    void sendGetAchievementAward(int achievementId);  // the points of one that is reached
    void sendReceiveAchievementRewardReq(int level);  // the gift of a level
};
