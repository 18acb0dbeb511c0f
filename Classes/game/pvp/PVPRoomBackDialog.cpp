/*
 * Hands itself to GamePrecedure's hold before the usual showing, and answers onBack alone: lobby
 * first, then hidden.
 */
#include "game/pvp/PVPRoomBackDialog.h"

#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"

void PVPRoomBackDialog::onShow() {
    Singleton<GamePrecedure>::Get()->hold(this);
    PVPPrompt::onShow();
}

void PVPRoomBackDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name != "onBack") return;
    backToLobby();
    setShow(false);
}
