#pragma once

#include "engine/stage/Layer.h"
#include "engine/ui/Widget.h"

// The panel from which a player of a match says something: a button for each kind of phrase.
class MsgPanel : public engine::Layer {
public:
    static engine::Ptr<MsgPanel> create(int /*mode*/) { return engine::make<MsgPanel>(); }
    bool init() override;
    void onMenuClicked(engine::Widget* sender, int kind);  // says any phrase of the kind
};
