#pragma once

#include <string>

#include "game/basic/ui/Window.h"

// Power for levels is sold in portions that cost as many diamonds.
constexpr int powerPrice = 50;
constexpr int powerItem = 1002;  // as the server knows it

bool hasPowerForLevel();                          // the selected one
void buyPowerOffline(const std::string& reason);  // reason: the place in the code, one word

// What the dialogs before, in and after a battle share: the selected level begins, for its power. A player
// who lacks it is offered some for diamonds, and one who lacks these the shop.
class LevelRestart {
public:
    explicit LevelRestart(Window& dialog) : dialog(dialog) {}

    bool restartLevel();  // false: the dialog stays, and the offer is shown
    void onCallBackBuyPower(engine::Widget* sender);
    void onCallBackBuyDiamond(engine::Widget* sender);

protected:
    bool buyAndStart(const std::string& reason);  // false: the battle waits for the server's answer
    virtual void waitForDiamonds() {}             // the player is sent to the shop

private:
    void openBattle();

    Window& dialog;
};
