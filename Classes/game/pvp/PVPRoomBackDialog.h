#pragma once

#include "game/pvp/PVPPrompt.h"

// The server knows of no match while the battle still runs here: it stands still until the player leaves.
class PVPRoomBackDialog : public PVPPrompt {
public:
    static engine::Ptr<PVPRoomBackDialog> create() { return engine::make<PVPRoomBackDialog>(); }
    bool init() override { return load("ui/PVPRoomBackDialog.csb"); }
    void onShow() override;
    using PVPPrompt::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
};
