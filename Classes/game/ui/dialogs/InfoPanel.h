#pragma once

#include "game/basic/ui/ActionWindow.h"

// The card of one player.
// Not built yet: the card
class InfoPanel : public ActionWindow {
public:
    bool init() override { return false; }  // on a card that stands: fills it with the player's own data
};
