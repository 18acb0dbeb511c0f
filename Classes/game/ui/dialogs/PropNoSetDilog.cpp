/*
 * Asks a question with two answers and carries out the one that is pressed. Presses reach
 * onMenuItemAction() by name: onEnter tries to start the level through startLevel(), onSetProp
 * goes to the level page. Both answers close the dialog.
 */
#include "game/ui/dialogs/PropNoSetDilog.h"

#include "engine/core/Log.h"
#include "engine/ui/Find.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/guide/GuideManager.h"
#include "game/ui/dialogs/LevelRestart.h"

namespace {

constexpr int textNotice = 400, textNoPower = 407, textTitle = 411, textQuestion = 412;

}  // namespace

bool PropNoSetDilog::init() {
    engine::Node* const root = loadUI("ui/PropNoSetDilog.csb");
    if (!root) return false;
    if (auto* title = engine::find<engine::Text>(root, "mHeadLabel")) title->setText(text(textTitle));
    if (auto* question = engine::find<engine::Text>(root, "Text_2")) question->setText(text(textQuestion));
    onLocateClickCallback(root);
    return true;
}

void PropNoSetDilog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onEnter") {
        Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_START, false);
        startLevel();
        setShow(false);
    } else if (name == "onSetProp") {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_LEVEL);
        Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_BACK, false);
        setShow(false);
    }
}

// The power check comes first, so a refusal leaves the guide registered and the page as it was.
// Only a message appears then, and onMenuItemAction() still closes this dialog after it. A start
// also hides GenerlDialog, once the game page has been asked for.
void PropNoSetDilog::startLevel() {
    if (!hasPowerForLevel()) return GenerlDialog::show(text(textNotice), text(textNoPower), true);
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
    engine::log("[GUIDE]### End to Send Battle message");
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_GAME);
    GenerlDialog::hide();
}
