#pragma once

#include "game/net/BaseProxy.h"

enum eRankingGroupType : int;

// Asks the server for rankings. Lists go to RankingControl, the player's own place to his record.
class RankingProxy : public BaseProxy {
public:
    RankingProxy();
    void DoRsp(NetPack& pack) override;

    void sendListReq(eRankingGroupType group, int count);
    void sendRankInfoReg();  // the player's own place
};
