/*
 * Registers with the network manager when constructed, and sends one request for each finished
 * step, carrying its node id.
 */
#include "game/guide/GuideProxy.h"

#include "game/net/sendRequest.h"

GuideProxy::GuideProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void GuideProxy::sendFinishGuideID(int nodeId) {
    sendRequest(pelko::CMD_XINSHOURECODE, &pelko::C2ServerMsg::mutable_xinshourecode_req,
                [nodeId](auto& request) { request.set_id(static_cast<uint32_t>(nodeId)); });
}
