#include "game/net/NetManager.h"

#include "game/app/Singleton.h"
#include "game/net/Session.h"

// Not built yet: requests and answers
bool NetManager::IsConnect() const {
    return Singleton<Session>::Get()->getConnOk();
}
