#pragma once

#include "game/basic/ui/ActionWindow.h"

// The pack for newcomers: a gift that is sold once. The server sells it; the hub offers it as long as it
// does.
class ActNewerPacksDialog : public ActionWindow {
public:
    static engine::Ptr<ActNewerPacksDialog> create() { return engine::make<ActNewerPacksDialog>(); }
    bool init() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

    void onCallBack(engine::Widget* sender);  // the player has agreed to the price

private:
    void initUI();
    void onBuy();

    engine::SkeletonFile mFigures{"fla_XinShoulibao"};
    std::vector<engine::Node*> mSlots;
    int mPackId = 0;  // the one being bought
};
