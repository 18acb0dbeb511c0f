/*
 * Wraps the row of sign-in days in a pop-up window, adding the shared picture sheets before the
 * layout is loaded, and hides it when "onClose" is tapped.
 */
#include "game/act/ActLoginPanel.h"

#include "engine/ui/Find.h"
#include "game/act/ActPanel.h"

bool ActLoginPanel::init() {
    if (!ActionWindow::init()) return false;
    ActPanel::addSheets();
    engine::Node* const root = loadUI("ui/ActLoginPanel.csb");
    auto* const holder = engine::find<engine::Node>(root, "Node_2");
    mDays = ActLoginLayout::create();
    if (!holder || !mDays) return false;
    holder->add(mDays);
    root->setY(-70);
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void ActLoginPanel::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onClose") setShow(false);
}
