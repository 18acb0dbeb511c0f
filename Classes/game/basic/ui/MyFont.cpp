/*
 * Keeps two text widgets of one layout in step, a text and its shade. setText() and setScale()
 * change both or, if either is missing, neither, while each colour setter works on one widget
 * alone.
 */
#include "game/basic/ui/MyFont.h"

#include "engine/core/Log.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"

engine::Ptr<MyFont> MyFont::create() {
    return engine::make<MyFont>();
}

engine::Ptr<MyFont> MyFont::create(const std::string& text) {
    auto font = create();
    if (font) font->setText(text);
    return font;
}

bool MyFont::init() {
    const auto root = engine::loadLayout("MyFont.csb");
    if (!root) {
        engine::log("[error]MyFont::init,MyFont.csb can't be loaded");
        return false;
    }
    root->setAnchor({0.5f, 0.5f});
    shade = engine::find<engine::Text>(root, "mShade");
    font = engine::find<engine::Text>(root, "mFont");
    // Until setText() is called, getText() gives the wording that the layout came with.
    if (font) text = font->text();
    add(root);
    return true;
}

void MyFont::setText(const std::string& value) {
    // The stored text stays as it was, too, so getText() doesn't report a text that no widget
    // took.
    if (!shade || !font) return;
    shade->setText(value);
    font->setText(value);
    text = value;
}

void MyFont::setScale(float x, float y) {
    if (!shade || !font) return;
    shade->setScale(x, y);
    font->setScale(x, y);
}

void MyFont::setShadeColor(engine::Colour colour) {
    if (shade) shade->setTextColour(colour);
}

void MyFont::setTextColor(engine::Colour colour) {
    if (font) font->setTextColour(colour);
}
