#pragma once

#include "engine/stage/Node.h"

// The players' chat.
// Not built yet: the chat, and its button on the pages
class ChattingControl {
public:
    engine::Node* getChattingButton(bool /*compact*/) { return nullptr; }  // one for all pages
};
