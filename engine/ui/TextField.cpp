/*
 * Joins a typed text with a label that shows it. Whatever changes the text or the hint ends in
 * refresh, which picks the one to show; a finished tap opens the keyboard, and its events come
 * back through textEvent, which refreshes before it tells the listener.
 */
#include "engine/ui/TextField.h"

#include <algorithm>

#include "engine/ui/Skin.h"

namespace engine {

Ptr<TextField> TextField::create() {
    return make<TextField>();
}

TextField::TextField() : label(Label::create()) {
    label->setAnchor({0, 0.5f});
    fitTo({240, 40});
    listen();
}

void TextField::setText(const std::string& text) {
    TypedText::setText(text);
    refresh();
}

void TextField::setHint(const std::string& text) {
    hint = text;
    refresh();
}

void TextField::setFont(const std::string& font) {
    label->setFont(font);
}
void TextField::setFontSize(float size) {
    label->setFontSize(size);
}
void TextField::setTextColour(Colour colour) {
    label->setTextColour(colour);
}

void TextField::refresh() {
    label->setOpacity(text().empty() ? 128 : 255);
    label->setText(text().empty() ? hint : text());
}

void TextField::touched(TouchPhase phase, const Touch&) {
    if (phase == TouchPhase::ended) openKeyboard();
}

void TextField::textEvent(TextEvent event) {
    refresh();
    if (!told) return;
    // The listener may take the field away or set another listener, so both are held until the
    // call returns.
    const Ptr<TextField> alive = this;
    const Listener held = told;
    held(this, event);
}

void TextField::onLeave() {
    // Otherwise typing would go on into a field that is no longer on the stage.
    closeKeyboard();
    Widget::onLeave();
}

void TextField::draw(Painter& painter, const Transform& toWorld, float opacity) {
    constexpr float cursorWidth = 2;
    const Size letters = label->size();
    // In a width of 240, letters 300 wide start at -62 and end at 238, which leaves 2 for the
    // cursor.
    const float left = std::min(0.0f, size().width - cursorWidth - letters.width);
    painter.pushClip(toWorld.bounds({{}, size()}));
    label->setPosition(left, size().height / 2);
    label->visit(painter, toWorld, opacity);
    if (hasKeyboard()) {
        // While the text is empty the letters are those of the hint, so the cursor stands at the
        // start.
        const float end = text().empty() ? 0 : left + letters.width, height = label->style().fontSize;
        drawPlain(painter, {{end, (size().height - height) / 2}, {cursorWidth, height}}, toWorld,
                  faded(label->style().colour, opacity));
    }
    painter.popClip();
}

Ptr<Widget> TextField::cloneSelf() const {
    const auto copy = TextField::create();
    copy->label->setStyle(label->style());
    copy->hint = hint;
    copy->setLimit(limit());
    // Last, because it refreshes the label from the text and the hint.
    copy->setText(text());
    return copy;
}

}  // namespace engine
