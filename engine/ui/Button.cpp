/*
 * A widget that shows one of three skins with an optional title on it. The normal picture gives
 * the size, the state inherited from Widget chooses the skin in draw(), and visit() adds the
 * growth around the whole drawing, so the title grows along.
 */
#include "engine/ui/Button.h"

namespace engine {

Ptr<Button> Button::create(const std::string& normal, const std::string& pressed,
                           const std::string& disabled) {
    const auto button = make<Button>();
    button->setPictures(normal, pressed, disabled);
    return button;
}

Button::Button() {
    listen();
}

void Button::setPictures(const std::string& normal, const std::string& pressed, const std::string& disabled) {
    setNormalPicture(normal);
    setPressedPicture(pressed);
    setDisabledPicture(disabled);
}

void Button::setNormalPicture(const std::string& name) {
    normal.setPicture(name);
    fitTo(normal.size());
}

void Button::setTitle(const std::string& text) {
    // The label is made with the first title and then kept, with its style, even when the text
    // becomes empty.
    if (!label) label = Label::create();
    label->setText(text);
}

void Button::visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) {
    if (!growing || !isPressed()) return Widget::visit(painter, parentToWorld, parentOpacity);
    constexpr float growth = 1.06f;
    const Vec2 centre = toParent().apply({size().width / 2, size().height / 2});
    // Scales around the centre in the parent's space: a centre at x 100 goes to 106, and the shift
    // of -6 brings it back.
    const Transform grown = {growth, 0, 0, growth, centre.x * (1 - growth), centre.y * (1 - growth)};
    Widget::visit(painter, grown.then(parentToWorld), parentOpacity);
}

void Button::draw(Painter& painter, const Transform& toWorld, float opacity) {
    const Colour shade = faded(colour(), opacity);
    if (!isBright()) {
        // Without a disabled picture the normal one is drawn grey and without the button's own
        // colour.
        const Skin& shown = disabled ? disabled : normal;
        shown.draw(painter, middle, size(), toWorld, disabled ? shade : faded({}, opacity), !disabled);
    } else {
        // Without a pressed picture the normal one stays. A highlighted button changes its picture
        // but does not grow.
        const Skin& shown = pressed && (isPressed() || isHighlighted()) ? pressed : normal;
        shown.draw(painter, middle, size(), toWorld, shade);
    }
    if (!label) return;
    // Placed anew at each drawing, so it follows every change of size.
    label->setPosition(size().width / 2, size().height / 2);
    label->visit(painter, toWorld, opacity);
}

Ptr<Widget> Button::cloneSelf() const {
    const auto copy = Button::create();
    copy->normal = normal;
    copy->pressed = pressed;
    copy->disabled = disabled;
    copy->middle = middle;
    copy->growing = growing;
    if (label) {
        // Has to come before the style, since it makes the label that takes it.
        copy->setTitle(label->text());
        copy->label->setStyle(label->style());
    }
    return copy;
}

}  // namespace engine
