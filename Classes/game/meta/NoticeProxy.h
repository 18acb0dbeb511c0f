#pragma once

#include "game/net/BaseProxy.h"

// Hears the announcements that the server sends to all players.
class NoticeProxy : public BaseProxy {
public:
    NoticeProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;
};
