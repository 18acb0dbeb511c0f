#pragma once

#include "engine/stage/Node.h"

namespace pelko {
class CSPersonalRoomBroadcastResp;
}

// The players' chat.
// Not built yet: the chat, and its button on the pages
class ChattingControl {
public:
    engine::Node* getChattingButton(bool /*compact*/) { return nullptr; }  // one for all pages
    void sendChallengeMsg(const pelko::CSPersonalRoomBroadcastResp&) {}    // somebody calls all into his room
};
