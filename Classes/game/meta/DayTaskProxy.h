#pragma once

#include "game/net/BaseProxy.h"

// The missions of the day as the server keeps them.
class DayTaskProxy : public BaseProxy {
public:
    DayTaskProxy();
    void DoRsp(NetPack& pack) override;

    void sendMissionListReq();                // which rewards were taken today, and which day it is
    void sendMissionComplete(int missionId);  // claims the reward
};
