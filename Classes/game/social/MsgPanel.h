#pragma once

#include "engine/stage/Node.h"

// The panel from which a player of a match says something.
// Not built yet: its phrases
class MsgPanel : public engine::Node {
public:
    static engine::Ptr<MsgPanel> create(int /*mode*/) { return engine::make<MsgPanel>(); }
};
