/*
 * Shows the version text and turns the names of its two buttons into closing the window or opening
 * the channel's other games; only a layout that fails to load stops init, while a missing version
 * label is passed over.
 */
#include "game/ui/dialogs/About.h"

#include "engine/ui/Find.h"
#include "engine/ui/Text.h"
#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"

bool About::init() {
    engine::Node* const root = loadUI("ui/About.csb");
    if (!root) return false;
    root->setPosition(25, -35);
    if (auto* version = engine::find<engine::Text>(root, "Text_Version")) version->setText("1.1.9");
    onLocateClickCallback(root);
    return true;
}

void About::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onFailClose") setShow(false);
    if (name == "onMore") Singleton<ChannelApi>::Get()->callMoreGame();
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onFailClose" ? EFFECT_BACK : EFFECT_CLICK,
                                                    false);
}
