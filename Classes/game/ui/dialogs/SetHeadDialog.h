/*
 * Declares a window whose grid is built once in init and whose tapped button hands its icon's id
 * to choose.
 */
#pragma once

#include "game/basic/ui/ActionWindow.h"

// Ten head icons to choose from.
class SetHeadDialog : public ActionWindow {
public:
    static engine::Ptr<SetHeadDialog> create() { return engine::make<SetHeadDialog>(); }
    bool init() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    void choose(int iconId);
};
