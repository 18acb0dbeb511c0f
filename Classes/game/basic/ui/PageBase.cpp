/*
 * Loads a layout as the UI root of a page and leads its buttons to one place.
 * onLocateClickCallback() walks the tree and binds the widgets that have a callback name, and
 * their listeners pass that name and the sender on to the virtual onMenuItemAction().
 */
#include "game/basic/ui/PageBase.h"

#include "engine/core/Log.h"
#include "engine/ui/Layouts.h"

engine::Node* PageBase::loadUI(const std::string& layout) {
    const engine::Ptr<engine::Node> root = engine::loadLayout(layout);
    if (!root) return nullptr;
    root->setAnchor({0.5f, 0.5f});
    setUIRoot(root);
    // From here on the page holds the tree, so the raw pointers in mUIRoot and in the caller's
    // hands outlast the local one.
    add(root);
    return root;
}

void PageBase::onLocateClickCallback(engine::Node* node) {
    if (!node) return;
    for (const engine::Ptr<engine::Node>& child : node->childrenInOrder()) {
        auto* widget = dynamic_cast<engine::Widget*>(child.get());
        if (widget && !widget->callbackName().empty()) {
            if (widget->callbackType() == "Click") {
                widget->onClick([this](engine::Widget* sender) { _onMenuItemClicked(sender); });
            } else if (widget->callbackType() == "Touch") {
                widget->onTouch([this](engine::Widget* sender, engine::TouchPhase phase) {
                    _onMenuItemTouched(sender, phase);
                });
            }
        }
        // Goes on below a bound widget as well, since a button can have further buttons inside it.
        onLocateClickCallback(child.get());
    }
}

// The name is read now: the code may have given the button another one since it was bound.
void PageBase::_onMenuItemClicked(engine::Widget* sender) {
    onMenuItemAction(sender->callbackName(), sender);
}

void PageBase::_onMenuItemTouched(engine::Widget* sender, engine::TouchPhase phase) {
    onMenuItemAction(sender->callbackName(), sender, phase);
}

void PageBase::onKeyReleased(int key) {
    if (key == engine::backKey) engine::log("[trace]onKeyReleased keyCode KEY_BACK, save file end!");
}
