#include "game/net/NetManager.h"

#include "game/app/Singleton.h"
#include "game/net/NetPack.h"
#include "game/net/Session.h"

// Not built yet: requests and answers
bool NetManager::IsConnect() const {
    return Singleton<Session>::Get()->getConnOk();
}

void NetManager::GenRqstMsgHead(MsgHead& head, int command) {
    head.command = command;
}

void NetManager::SendPkg(NetPack&, bool, bool) {}

int NetManager::RegCmdListener(int, BaseProxy* proxy, bool) {
    return proxy ? 0 : -1;
}
