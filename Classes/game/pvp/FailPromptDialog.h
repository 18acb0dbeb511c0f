#pragma once

#include "game/basic/ui/ActionWindow.h"

// The race for points is lost in a match: give up, or stay.
class FailPromptDialog : public ActionWindow {
public:
    static engine::Ptr<FailPromptDialog> create() { return engine::make<FailPromptDialog>(); }
    bool init() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
};
