/*
 * Switches music and effects, and resumes, ends or restarts the running level. The two settings
 * live in SoundManager: onShow() applies them anew and paints the buttons from them, and each
 * switch changes the setting, the playback and the button together. A restart goes through the
 * shared restartLevel(), which may stop to ask for power.
 */
#include "game/ui/dialogs/PauseDialog.h"

#include "engine/ui/Find.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"

namespace {

SoundManager& sounds() {
    return *Singleton<SoundManager>::Get();
}

int currentLevel() {
    return Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
}

// Each level has a track of its own, under the level's id.
void playLevelTrack() {
    sounds().playMusicBg(static_cast<eMusicType>(currentLevel()), 0);
}

// Highlighted: off.
void showSwitch(engine::Widget* button, bool on) {
    if (button) button->setHighlighted(!on);
}

}  // namespace

bool PauseDialog::init() {
    engine::Node* const root = loadUI("ui/PauseDialog.csb");
    if (!root) return false;
    onLocateClickCallback(root);
    return true;
}

void PauseDialog::onShow() {
    postMessage(MSG_LITTLE_TIPS, 1);
    const bool music = sounds().getIsPlayMusicBg(), effects = sounds().getIsPlayMusicEffect();
    showSwitch(engine::find<engine::Widget>(getUIRoot(), "Button_1"), music);
    showSwitch(engine::find<engine::Widget>(getUIRoot(), "Button_2"), effects);
    if (music) {
        playLevelTrack();
    } else {
        sounds().stopMusicBg();
    }
    if (!effects) sounds().stopAllMusicEffects();
}

void PauseDialog::onClose() {
    postMessage(MSG_LITTLE_TIPS, 0);
}

void PauseDialog::onMenuItemAction(std::string name, engine::Widget* sender) {
    if (name == "onStopMusic_Bg") switchMusic(sender);
    if (name == "onStopMusic_Effect") switchEffects(sender);
    if (name == "onResume") setShow(false);
    if (name == "onMenu") giveUp();
    // When power is asked for first, the dialog stays and the click sound is left out.
    if (name == "onRegame" && !startAgain()) return;
    // Played last, so a click on the effects switch already meets the new setting.
    sounds().playMusicEffect(name == "onClose" ? EFFECT_BACK : EFFECT_CLICK, false);
}

void PauseDialog::switchMusic(engine::Widget* button) {
    const bool on = !sounds().getIsPlayMusicBg();
    sounds().setIsPlayMusicBg(on);
    if (on) {
        playLevelTrack();
    } else {
        sounds().stopMusicBg();
    }
    showSwitch(button, on);
}

void PauseDialog::switchEffects(engine::Widget* button) {
    const bool on = !sounds().getIsPlayMusicEffect();
    sounds().setIsPlayMusicEffect(on);
    if (!on) sounds().stopAllMusicEffects();
    showSwitch(button, on);
}

void PauseDialog::giveUp() {
    // The level is ended before the dialog closes, because closing lets the battle go on.
    Singleton<BalanceControl>::Get()->doCheckPtEnd(false, true);
    // Both ends count: 1000 and 2999 lead to the level selection, 3000 only closes the dialog.
    if (currentLevel() >= 1000 && currentLevel() <= 2999) {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_LEVEL);
    }
    setShow(false);
}

bool PauseDialog::startAgain() {
    // Outside PvP the level needs its power, and restartLevel() closes the dialog itself on
    // success. In PvP the dialog just closes, and true lets the click sound.
    if (!Singleton<BattleControl>::Get()->getIsPvp()) return restartLevel();
    setShow(false);
    return true;
}
