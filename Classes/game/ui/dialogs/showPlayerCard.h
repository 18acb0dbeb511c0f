#pragma once

#include "game/basic/ui/FriendSystem.h"
#include "game/ui/dialogs/InfoPanel.h"

// The card of another player.
inline void showPlayerCard(const FriendSystem::PlayerData& player) {
    constexpr int ofAnother = 0;
    auto* const card = dynamic_cast<InfoPanel*>(Window::Create("InfoPanel.csb"));
    if (!card) return;
    card->init(player, ofAnother);
    card->setShow(true);
}
