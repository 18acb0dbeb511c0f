/*
 * Builds a grid of head icons and applies the one that is tapped. A button carries its icon's id
 * as its tag, and onMenuItemAction passes that tag to choose. The choice is stored, sent to the
 * server and announced to the game at once, without waiting for an answer.
 */
#include "game/ui/dialogs/SetHeadDialog.h"

#include "engine/draw/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/Find.h"
#include "engine/ui/ListView.h"
#include "game/app/Singleton.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"
#include "game/user/SyncProxy.h"
#include "game/user/UserObj.h"

// The layout holds one row and one button; the others are copies of them.
bool SetHeadDialog::init() {
    constexpr int rows = 2, iconsInRow = 5;
    engine::Node* const root = loadUI("ui/SetHeadDialog.csb");
    if (!root) return false;
    auto* const list = engine::findBelow<engine::ListView>(root, "ListView_bg");
    // Owning pointers, because the row and the button are taken out of the layout below and must
    // live on as patterns for the copies.
    const engine::Ptr<engine::ListView> row = engine::findBelow<engine::ListView>(root, "ListView_1");
    const engine::Ptr<engine::Button> button = engine::findBelow<engine::Button>(root, "Button_1");
    if (!list || !row || !button) return false;
    row->removeFromParent(false);
    button->removeFromParent(false);

    for (int r = 0; r < rows; ++r) {
        const engine::Ptr<engine::Widget> line = row->clone();
        line->setTag(r);
        // Ids count from 1 across the rows: row 0 holds 1 to 5, row 1 holds 6 to 10.
        for (int id = r * iconsInRow + 1; id <= (r + 1) * iconsInRow; ++id) {
            const engine::Ptr<engine::Widget> choice = button->clone();
            // Set by hand, so that a tap on a copy arrives under the pattern's callback name
            // whatever clone carries over.
            choice->setCallbackType(button->callbackType());
            choice->setCallbackName(button->callbackName());
            choice->setTag(id);
            const auto icon = engine::Sprite::create(FriendSystem::GetPlayerIconNameFromId(id));
            icon->setPosition(choice->size().width / 2, choice->size().height / 2);
            choice->add(icon);
            line->add(engine::Ptr<engine::Node>(choice));
        }
        list->append(line);
    }
    // Comes after the loop, as the copies have to be below root by then.
    onLocateClickCallback(root);
    return true;
}

void SetHeadDialog::onMenuItemAction(std::string name, engine::Widget* sender) {
    if (name == "onBack") setShow(false);
    if (name == "onSelectHead") choose(sender->tag());
}

void SetHeadDialog::choose(int iconId) {
    Singleton<UserObj>::Get()->setPlayerIconID(iconId);
    Singleton<UserObj>::Get()->savePlayerData();
    showTextTip(Singleton<TableManager>::Get()->getText(8009));
    Singleton<SyncControl>::Get()->getSyncProxy()->sendChangePlayerIcon(iconId);
    postMessage(MSG_CHANGE_PLAYER_ICON, iconId);
    setShow(false);
}
