#pragma once

#include <string>

#include "engine/stage/Layer.h"
#include "engine/ui/Widget.h"

// Base of every page and dialog. It shows one tree from a layout file, its UI root, and gets every button of
// it in onMenuItemAction, by the callback name that the layout gives the button.
//
// A subclass loads its layout in init(): loadUI(), find the widgets, and onLocateClickCallback() with the
// root at the end.
class PageBase : public engine::Layer {
public:
    // Leaves the size at (0, 0): a centred dialog has its origin in the middle of the screen, and its layout
    // counts from there.
    bool init() override { return true; }

    // Loads the layout and makes it the UI root, in the middle of the page. Null: it can't be read.
    engine::Node* loadUI(const std::string& layout);
    virtual void onLocateClickCallback(engine::Node* node);  // binds all buttons below; again: as they were
    virtual void onShow() {}
    virtual void onClose() {}
    virtual void onMenuItemAction(std::string /*name*/, engine::Widget* /*sender*/) {}  // "Click" buttons
    virtual void onMenuItemAction(std::string /*name*/, engine::Widget* /*sender*/, engine::TouchPhase) {}
    virtual engine::Node* getUIRoot() const { return mUIRoot; }
    virtual void setUIRoot(engine::Node* root) { mUIRoot = root; }  // not held: it is a child of the page

    void onKeyReleased(int key) override;

private:
    void _onMenuItemClicked(engine::Widget* sender);
    void _onMenuItemTouched(engine::Widget* sender, engine::TouchPhase phase);

    engine::Node* mUIRoot = nullptr;
};
