/*
 * Gives a panel its content from a layout file, a loaded panel or a copy of one. All three ways
 * end in setRootLayout(), which puts the content at the origin and takes on its size. Only
 * initLayoutWithUI() also makes the content a child and puts this panel where the content was.
 */
#include "game/basic/ui/BaseLayout.h"

#include "engine/core/Log.h"
#include "engine/ui/Layouts.h"

engine::Ptr<BaseLayout> BaseLayout::create() {
    return engine::make<BaseLayout>();
}

bool BaseLayout::init() {
    setTouchable(true);
    return Panel::init();
}

void BaseLayout::setRootLayout(const engine::Ptr<engine::Panel>& layout) {
    // The former root and size stay as they are. A file that fails to load, or whose root is no
    // panel, ends here too.
    if (!layout) {
        engine::reportFault("Not null");
        return;
    }
    rootLayout = layout;
    rootLayout->setVisible(true);
    rootLayout->setPosition(0, 0);
    setSize(rootLayout->size());
}

std::string BaseLayout::currentPath(const std::string& path) {
    const size_t ending = path.find(".json"), folder = path.find("ui/");
    if (path.find(".ExportJson") != std::string::npos || ending == std::string::npos ||
        folder == std::string::npos || folder + 3 > ending) {
        return path;
    }
    // "res/ui/shop/main.json" has folder 4 and ending 16, so 9 characters from 7 on give
    // "ui_v2/shop/main.ExportJson".
    const std::string current = "ui_v2/" + path.substr(folder + 3, ending - folder - 3) + ".ExportJson";
    engine::log("[trace]BaseLayout::initLayoutFromJsonFile,change path %s to %s", path.c_str(),
                current.c_str());
    return current;
}

void BaseLayout::initLayoutFromJsonFile(const std::string& path) {
    const std::string file = currentPath(path);
    const engine::Ptr<engine::Node> loaded = engine::loadLayout(file);
    const engine::Ptr<engine::Panel> layout = dynamic_cast<engine::Panel*>(loaded.get());
    if (layout) layout->setName(file);
    setRootLayout(layout);
}

void BaseLayout::initLayoutWithUI(const engine::Ptr<engine::Panel>& layout) {
    if (!layout) {
        setRootLayout(nullptr);
        return;
    }
    engine::Node* parent = layout->parent();
    // Read before setRootLayout() moves the layout to 0, 0.
    const engine::Vec2 place = layout->position(), anchor = layout->anchor();
    const int order = layout->order();
    layout->removeFromParent();
    setRootLayout(layout);
    add(layout);
    setPosition(place);
    setOrder(order);
    setAnchor(anchor);
    if (parent) parent->add(this);
}

void BaseLayout::initLayoutWithUICopy(engine::Panel* layout) {
    const engine::Ptr<engine::Widget> copy = layout ? layout->clone() : nullptr;
    setRootLayout(dynamic_cast<engine::Panel*>(copy.get()));
}
