#pragma once

#include "game/basic/ui/ActionWindow.h"

// The game's version, and the way to the channel's other games.
class About : public ActionWindow {
public:
    static engine::Ptr<About> create() { return engine::make<About>(); }
    bool init() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
};
