#pragma once

#include "game/net/BaseProxy.h"

namespace pelko {
class CSStreakWinGetResp;
class CSStreakWinValueResp;
}  // namespace pelko

// Asks the server for the winning streak and for its reward. The answers go to WinnerControl and its dialog.
class WinnerProxy : public BaseProxy {
public:
    WinnerProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendWinnerValueRqst();
    void sendGetRqst(int winnerCount);

private:
    void takeValue(const pelko::CSStreakWinValueResp& reply);
    void takeReward(const pelko::CSStreakWinGetResp& reply);
};
