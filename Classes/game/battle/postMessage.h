#pragma once

#include <string>

#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"

// Posts a notice of the battle with these numbers as its payload, in the order in which its class reads them.
template <class... Fields>
void postMessage(eMessageType id, const Fields&... fields) {
    std::string payload;
    ((payload += std::to_string(fields) + ' '), ...);
    if (!payload.empty()) payload.pop_back();
    Singleton<MessageManager>::Get()->sendMessage(id, payload);
}
