/*
 * Carries prop requests to the server and hands the replies on. The constructor signs up with
 * NetManager as a listener, and DoRsp() passes a purchase or a use to the matching method of
 * PropsControl.
 */
#include "game/ui/PropProxy.h"

#include "engine/core/Log.h"
#include "game/net/sendRequest.h"
#include "game/ui/PropsControl.h"

using pelko::C2ServerMsg;

PropProxy::PropProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void PropProxy::sendUsePropRqst(int itemId, int count) {
    sendRequest(pelko::CMD_USEITEM, &C2ServerMsg::mutable_useitem_req, [=](auto& request) {
        request.set_itemid(static_cast<uint32_t>(itemId));
        request.set_count(static_cast<uint32_t>(count));
    });
}

void PropProxy::sendBuyPropRqst(int itemId, int price, int count) {
    // When askOnce() refuses, no purchase is sent. Using a prop has no such check, so each call
    // sends a request.
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_BUYITEM, itemId)) return;
    sendRequest(pelko::CMD_BUYITEM, &C2ServerMsg::mutable_buyitem_req, [=](auto& request) {
        request.set_itemid(static_cast<uint32_t>(itemId));
        request.set_price(static_cast<uint32_t>(price));
        request.set_count(static_cast<uint32_t>(count));
    });
}

void PropProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    // Checked first: a reply with an error is only logged, and PropsControl hears nothing of it.
    if (reply.has_error_msg()) {
        engine::log("[trace]PropProxy::DoRsp error!");
    } else if (reply.has_buyitem_resp()) {
        Singleton<PropsControl>::Get()->doBuyPropRsp(reply.buyitem_resp());
    } else if (reply.has_useitem_resp()) {
        Singleton<PropsControl>::Get()->doUsePropRsp(reply.useitem_resp());
    }
}

bool PropProxy::fault(const pelko::CSErrorMsg&) {
    engine::log("[trace]PropProxy::fault exist!");
    return true;
}
