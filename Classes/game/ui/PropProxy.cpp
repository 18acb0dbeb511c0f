#include "game/ui/PropProxy.h"

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "game/ui/PropsControl.h"

static NetManager& net() {
    return *Singleton<NetManager>::Get();
}

PropProxy::PropProxy() {
    net().RegCmdListener(pelko::CMD_USEITEM, this, false);
    net().RegCmdListener(pelko::CMD_BUYITEM, this, false);
}

void PropProxy::sendUsePropRqst(int itemId, int count) {
    NetPack pack;
    net().GenRqstMsgHead(pack.getMsgHead(), pelko::CMD_USEITEM);
    pelko::CSUseItemReq& request = *pack.getC2SMsg().mutable_useitem_req();
    request.set_itemid(static_cast<uint32_t>(itemId));
    request.set_count(static_cast<uint32_t>(count));
    net().SendPkg(pack, false, false);
}

void PropProxy::sendBuyPropRqst(int itemId, int price, int count) {
    NetPack pack;
    net().GenRqstMsgHead(pack.getMsgHead(), pelko::CMD_BUYITEM);
    pelko::CSBuyITtemReq& request = *pack.getC2SMsg().mutable_buyitem_req();
    request.set_itemid(static_cast<uint32_t>(itemId));
    request.set_price(static_cast<uint32_t>(price));
    request.set_count(static_cast<uint32_t>(count));
    net().SendPkg(pack, false, false);
}

void PropProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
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
