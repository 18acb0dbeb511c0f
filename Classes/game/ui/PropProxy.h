#pragma once

#include "game/net/BaseProxy.h"

// Tells the server which props are used and asks it for purchases. The answers go to PropsControl.
class PropProxy : public BaseProxy {
public:
    PropProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendUsePropRqst(int itemId, int count);
    void sendBuyPropRqst(int itemId, int price, int count);
};
