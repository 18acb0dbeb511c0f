#pragma once

#include "game/pvp/PVPPrompt.h"

// The player has lost everything in a match that goes on between others: back to the lobby, or stay and
// watch.
class PVPWatchDialog : public PVPPrompt {
public:
    static engine::Ptr<PVPWatchDialog> create() { return engine::make<PVPWatchDialog>(); }
    bool init() override { return load("ui/PVPWatchDialog.csb"); }
    using PVPPrompt::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
};
