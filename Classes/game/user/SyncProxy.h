#pragma once

#include <string>

#include "game/net/BaseProxy.h"

namespace google::protobuf {
class MessageLite;
}
namespace pelko {
class CSGetPlayerDataResp;
class CSSycConsumeDiamondDataReq;
class CSSycItemReq;
class CSSycPlayerInfoResp;
class CSSycPointReq;
class CSSycRechargeReq;
}  // namespace pelko

// Carries the player's data between the record on the device and the server. What SyncControl keeps for the
// server goes out in batches, and the server's answers tell what it has taken.
class SyncProxy : public BaseProxy {
public:
    SyncProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendSyncPlayerInfoRqst();  // diamonds and energy; the answer brings the server's
    void sendChangeName(const std::string& name);
    void sendChangePlayerIcon(int icon);
    void sendSyncSaveDataRqst();  // asks for the server's copy of the save record
    void sendUploadSaveDataRqst(const std::string& record);

    // Each sends the list as far as one frame holds it.
    void sendSyncUsePropRqst(const pelko::CSSycItemReq& open);
    void sendSyncCheckPointRqst(const pelko::CSSycPointReq& open);
    void sendSyncGetDiamondRecRqst(const pelko::CSSycRechargeReq& open);
    void sendSyncUseDiamondRqst(const pelko::CSSycConsumeDiamondDataReq& open);
    static bool fitsFrame(const google::protobuf::MessageLite& open);

private:
    void doSyncPlayerInfoRsp(const pelko::CSSycPlayerInfoResp& reply);
    void takeOverStock(const pelko::CSSycPlayerInfoResp& reply);  // diamonds and energy
    void doSyncSavaDataRsp(const pelko::CSGetPlayerDataResp& reply);
    void goOnWithoutRecord();

    // The player info that the server was told last. Its answers name no request, but keep their order.
    struct {
        int diamonds = 0, energy = 0;
        int unanswered = 0;
        int connection = 0;
    } mTold;
};
