/*
 * Turns the buttons of the prompt into actions: onExit leads to the lobby with the back sound, any
 * other name just clicks, and either way the dialog is hidden.
 */
#include "game/pvp/FailPromptDialog.h"

#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/pvp/PVPPrompt.h"

bool FailPromptDialog::init() {
    engine::Node* const root = loadUI("ui/FailPrompt.csb");
    if (!root) return false;
    onLocateClickCallback(root);
    return true;
}

// The match hears of it when the battle is torn down.
void FailPromptDialog::onMenuItemAction(std::string name, engine::Widget*) {
    const bool isExit = name == "onExit";
    if (isExit) PVPPrompt::backToLobby();
    Singleton<SoundManager>::Get()->playMusicEffect(isExit ? EFFECT_BACK : EFFECT_CLICK, false);
    setShow(false);
}
