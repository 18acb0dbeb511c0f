/*
 * Leads the player out of wherever he is, first to the hub and then into a level. hasBeenHome says
 * which half he is in and so which list of buttons RandomTouches gets.
 */
#include "host/WayHome.h"

#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/Window.h"
#include "game/battle/BattleControl.h"
#include "game/ui/SelectWorldPage.h"
#include "game/ui/dialogs/LevelRestart.h"

namespace {

// The best ones first. Boxes are agreed to: to leave a match, one has to.
const std::vector<std::string> home = {
    "onSure",   "onCancel", "onClose", "onFailClose",  "onBack",
    "btn_back", "onReturn", "onMenu",  "onResultBack", "onPause",
};
// The ways forward stand before those that close or go back, since the first name on show wins.
const std::vector<std::string> intoLevel = {
    "onGame",   "onEnter", "onLevel",     "onBaoZiFight", "onResume", "onSure",
    "onCancel", "onClose", "onFailClose", "onBack",       "btn_back", "onReturn",
};

bool isHome() {
    return Window::ALL_WINDOWS.empty() && dynamic_cast<const SelectWorldPage*>(GameScene::CurGameScene);
}

// Who lacks the power for it is offered some.
bool hasBegunLevel() {
    const bool isInLevel = Singleton<GamePrecedure>::Get()->getIncheckPoint();
    if (isInLevel) return Singleton<BattleControl>::Get()->isBorning();
    // The two open dialogs count as a level begun, because without the power it can't be entered.
    return Window::isOpen("LevelDialog.csb") && Window::isOpen("GenerlDialog.csb") && !hasPowerForLevel();
}

}  // namespace

bool WayHome::play(double seconds) {
    // Stays set when he leaves the hub, until a level has begun; then the next call starts over.
    hasBeenHome = hasBeenHome || isHome();
    const bool isFree = player.play(seconds, hasBeenHome ? intoLevel : home);
    if (!isFree || !hasBeenHome || !hasBegunLevel()) return false;
    hasBeenHome = false;
    return true;
}
