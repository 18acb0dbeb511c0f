#pragma once

#include <cstdint>
#include <string>

#include "game/net/BaseProxy.h"

// Sends what the player says, and asks who another player is. ChattingControl, which owns it, gets what is
// said; the answer about a player opens his card.
class ChattingProxy : public BaseProxy {
public:
    ChattingProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendChattingRpst(int channel, const std::string& content, int id);  // id: of a match's phrase
    void sendQueryPlayerInfoRpsr(int64_t uin);
};
