#pragma once

#include "game/app/Singleton.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"

// Sends one message of the client's envelope, which `fill` completes:
//   sendRequest(pelko::CMD_CHANGENAME, &C2ServerMsg::mutable_changename_req,
//               [&](auto& request) { request.set_name(name); });
template <class Request, class Fill>
void sendRequest(int command, Request* (pelko::C2ServerMsg::*inEnvelope)(), const Fill& fill,
                 bool wait = false) {  // wait: behind the spinner
    NetManager& net = *Singleton<NetManager>::Get();
    NetPack pack;
    net.GenRqstMsgHead(pack.getMsgHead(), command);
    fill(*(pack.getC2SMsg().*inEnvelope)());
    net.SendPkg(pack, false, wait);
}
