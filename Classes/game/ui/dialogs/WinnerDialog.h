#pragma once

#include "engine/ui/Widgets.h"
#include "game/basic/ui/ActionWindow.h"

// The matches won in a row, and the diamonds for them.
class WinnerDialog : public ActionWindow {
public:
    static engine::Ptr<WinnerDialog> create() { return engine::make<WinnerDialog>(); }
    bool init() override;
    void onShow() override;
    void onClose() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

    void updateUI(bool claimedNow);
    void callBack(engine::Widget* sender);  // the player claims the diamonds

private:
    int extraDiamonds = 0;  // that one more win would add
    engine::Text *streakText = nullptr, *claimedText = nullptr, *rewardText = nullptr, *nextText = nullptr;
    engine::Node* state = nullptr;  // why there is nothing to claim
    engine::Sprite *stateSign = nullptr, *crown = nullptr, *title = nullptr;
    engine::Widget* claimButton = nullptr;
};
