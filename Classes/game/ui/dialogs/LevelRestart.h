#pragma once

#include "game/basic/ui/Window.h"

// What the dialogs of a battle share: the same level once more, for its power again. A player who lacks it is
// offered some for diamonds, and one who lacks these the shop.
class LevelRestart {
public:
    explicit LevelRestart(Window& dialog) : dialog(dialog) {}

    bool restartLevel();  // false: the dialog stays, and the offer is shown
    void onCallBackBuyPower(engine::Widget* sender);
    void onCallBackBuyDiamond(engine::Widget* sender);

private:
    void openBattle();

    Window& dialog;
};
