#pragma once

#include "game/net/BaseProxy.h"

namespace pelko {
class CSGetPowerEnergyActivityResp;
class CSReceivePowerEnergyResp;
}  // namespace pelko

// Asks the server for the hours of the free snack, and takes it.
class PowerGiftProxy : public BaseProxy {
public:
    PowerGiftProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendGetPowerActivityDataRqst();
    void sendReceivePowerEnergyRqst(int type);

private:
    void doActivityData(const pelko::CSGetPowerEnergyActivityResp& reply);
    void doReceive(const pelko::CSReceivePowerEnergyResp& reply);
};
