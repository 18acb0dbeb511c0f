#include "game/guide/GuideProxy.h"

#include "game/app/Singleton.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"

GuideProxy::GuideProxy() {
    Singleton<NetManager>::Get()->RegCmdListener(pelko::CMD_XINSHOURECODE, this, false);
}

void GuideProxy::sendFinishGuideID(int nodeId) {
    NetPack pack;
    Singleton<NetManager>::Get()->GenRqstMsgHead(pack.getMsgHead(), pelko::CMD_XINSHOURECODE);
    pack.getC2SMsg().mutable_xinshourecode_req()->set_id(static_cast<uint32_t>(nodeId));
    Singleton<NetManager>::Get()->SendPkg(pack, false, false);
}
