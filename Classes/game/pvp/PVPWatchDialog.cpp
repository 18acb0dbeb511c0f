#include "game/pvp/PVPWatchDialog.h"

#include "game/basic/postMessage.h"

void PVPWatchDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name != "onBack" && name != "onWatch") return;
    setShow(false);
    if (name == "onBack") {
        backToLobby();
    } else {
        postMessage(MSG_MENU_BTN);  // the battle page's pause button becomes the way out
    }
}
