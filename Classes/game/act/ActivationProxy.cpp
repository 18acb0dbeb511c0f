/*
 * Sends a gift code and handles the reply. An accepted code brings a gift id, which goes to
 * UserObj first and then to the award dialog. A refusal goes out as MSG_ACTIVATION_TIP, so this
 * code needs no pointer to a window.
 */
#include "game/act/ActivationProxy.h"

#include "engine/core/Log.h"
#include "game/basic/postMessage.h"
#include "game/net/sendRequest.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/user/UserObj.h"

ActivationProxy::ActivationProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void ActivationProxy::sendGiftCodeRqst(const std::string& code) {
    // When askOnce refuses, the code is dropped, not queued.
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_USEGIFTCODE)) return;
    sendRequest(pelko::CMD_USEGIFTCODE, &pelko::C2ServerMsg::mutable_usegiftcode_req,
                [&](auto& request) { request.set_giftcode(code); });
}

void ActivationProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    if (reply.has_error_msg()) return engine::log("[trace]ActivationProxy::DoRsp error!");
    if (!reply.has_usegiftcode_resp()) return;
    const int result = static_cast<int>(reply.usegiftcode_resp().ret());
    // Any result but 0 ends here, before a gift is read.
    if (result != 0) return postMessage(MSG_ACTIVATION_TIP, result);
    const int gift = static_cast<int>(reply.usegiftcode_resp().reward());
    // The dialog opens only if receveGift returns true.
    if (Singleton<UserObj>::Get()->receveGift(gift)) GiftAwardDialog::showDialogByGiftId(gift);
}

bool ActivationProxy::fault(const pelko::CSErrorMsg& error) {
    constexpr uint32_t errorTraced = 10001;
    if (error.errcode() == errorTraced) engine::log("[trace]ActivationProxy::fault !");
    return true;
}
