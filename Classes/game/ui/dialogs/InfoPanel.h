#pragma once

#include "game/basic/ui/ActionWindow.h"
#include "game/basic/ui/FriendSystem.h"

// The card of one player.
// Not built yet: the card
class InfoPanel : public ActionWindow {
public:
    bool init() override { return false; }  // on a card that stands: fills it with the player's own data
    void init(const FriendSystem::PlayerData& /*player*/, int /*type*/) {}  // 0: another player's
};
