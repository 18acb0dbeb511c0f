/*
 * Runs the settings window. SoundManager holds the two on and off states: the dialog reads them
 * when shown, and a switch writes the opposite state, starts or stops the sound and then moves its
 * knob. The other buttons close the window, log out or open a further window.
 */
#include "game/ui/dialogs/SetDialog.h"

#include "engine/ui/Find.h"
#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/user/UserObj.h"

namespace {

constexpr int channelWithReviews = 23;

SoundManager& sounds() {
    return *Singleton<SoundManager>::Get();
}

void open(const char* key) {
    if (Window* const window = Window::Create(key)) window->setShow(true);
}

}  // namespace

bool SetDialog::init() {
    engine::Node* const root = loadUI("ui/SetDialog.csb");
    if (!root) return false;
    mEffects = {engine::find<engine::Button>(root, "Button_1_2"), root->findName("uiAtlas_Battle_voice_5")};
    mMusic = {engine::find<engine::Button>(root, "Button_1_2_0"), root->findName("uiAtlas_Login_music_6")};
    mNameLabel = engine::find<engine::Text>(root, "mNameLabel");
    mIdLabel = engine::find<engine::Text>(root, "mIdLabel");
    if (auto* review = engine::find<engine::Widget>(root, "Button_1_0_0_0")) {
        const bool possible = Singleton<ChannelApi>::Get()->getChannelId() == channelWithReviews;
        // On other channels the button stays in its place, but dimmed and deaf to taps.
        review->setBright(possible);
        review->setTouchable(possible);
    }
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void SetDialog::onShow() {
    const UserObj& user = *Singleton<UserObj>::Get();
    if (mNameLabel) mNameLabel->setText(user.getPlayerName());
    if (mIdLabel) mIdLabel->setText(std::to_string(user.getUin()));
    mEffects.show(sounds().getIsPlayMusicEffect());
    mMusic.show(sounds().getIsPlayMusicBg());
}

// Off is the highlighted look.
void SetDialog::Switch::show(bool on) const {
    if (!button) return;
    button->setHighlighted(!on);
    // The knob is placed relative to its button, so both need the same parent coordinates. A
    // button at x 200 has its knob at 280 when on and at 110 when off.
    if (knob) knob->setX(button->position().x + (on ? 80.f : -90.f));
}

void SetDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onFailClose") setShow(false);
    if (name == "onMusic") switchMusic();
    if (name == "onVoice") switchEffects();
    if (name == "onExit") Singleton<ChannelApi>::Get()->channelLogout();
    if (name == "onAbout") open("About.csb");
    if (name == "onActive") {
        setShow(false);
        open("ActivationDialog.csb");
    }
    // Played after the action, so a tap on the effects switch asks for its click under the new
    // setting.
    sounds().playMusicEffect(name == "onFailClose" ? EFFECT_BACK : EFFECT_CLICK, false);
}

void SetDialog::switchMusic() {
    const bool on = !sounds().getIsPlayMusicBg();
    sounds().setIsPlayMusicBg(on);
    if (on) {
        // Music switched on again is the world music, whatever was playing before.
        sounds().playMusicBg(MUSIC_WORLD, 0);
    } else {
        sounds().stopMusicBg();
    }
    mMusic.show(on);
}

void SetDialog::switchEffects() {
    const bool on = !sounds().getIsPlayMusicEffect();
    sounds().setIsPlayMusicEffect(on);
    // The setting is stored first; this then ends the effects that are still sounding.
    if (!on) sounds().stopAllMusicEffects();
    mEffects.show(on);
}
