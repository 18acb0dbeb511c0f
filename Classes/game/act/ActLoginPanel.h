#pragma once

#include "game/act/ActLoginLayout.h"
#include "game/basic/ui/ActionWindow.h"

// The sign-in days in a window of their own. It belongs to ActControl.
class ActLoginPanel : public ActionWindow {
public:
    static engine::Ptr<ActLoginPanel> create() { return engine::make<ActLoginPanel>(); }
    bool init() override;
    void onShow() override { updateInfo(); }
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void updateInfo() { mDays->updateInfo(); }

private:
    engine::Ptr<ActLoginLayout> mDays;
};
