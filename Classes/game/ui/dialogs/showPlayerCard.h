#pragma once

#include "game/ui/dialogs/InfoPanel.h"

// The card of another player, from his record or from the server's answer about him.
template <class... Who>
void showPlayerCard(const Who&... who) {
    auto* const card = dynamic_cast<InfoPanel*>(Window::Create("InfoPanel.csb"));
    if (!card) return;
    card->init(who...);
    card->setShow(true);
}
