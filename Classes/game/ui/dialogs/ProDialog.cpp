/*
 * Fills a window with the name, owned count, description, hint and icon of the chosen prop. init()
 * only loads the layout and wires the back button, while initPage() runs at each showing and asks
 * PropsControl anew, so a choice made in between is picked up.
 */
#include "game/ui/dialogs/ProDialog.h"

#include "engine/draw/Sprite.h"
#include "engine/ui/Find.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

bool ProDialog::init() {
    engine::Node* const root = loadUI("ui/ProDialog.csb");
    if (!root) return false;
    if (auto* back = engine::find<engine::Widget>(root, "btn_back")) {
        back->onClick([this](engine::Widget* sender) { backCallBack(sender); });
    }
    return true;
}

// Without a prop it keeps what it showed before.
void ProDialog::initPage() {
    const int id = Singleton<PropsControl>::Get()->getCurPropId();
    const PropInfo* const prop = Singleton<TableManager>::Get()->getPropInfoById(id);
    if (!prop) return;
    setText("Text_Name", prop->propName);
    setText("Text_num", "+" + std::to_string(Singleton<UserObj>::Get()->getProp(id)));
    setText("Text_3", prop->propDesc);
    setText("Text_2", prop->useHint);
    if (auto* holder = engine::find<engine::Node>(getUIRoot(), "node_icon")) {
        // The holder still has the icon of the last showing. Without this the pictures would pile
        // up on each other.
        holder->removeAll();
        const auto icon = engine::Sprite::create(prop->icon);
        icon->setScale(0.5f);
        holder->add(icon);
    }
}

void ProDialog::setText(const char* label, const std::string& text) {
    if (auto* widget = engine::find<engine::Text>(getUIRoot(), label)) widget->setText(text);
}
