/*
 * Shows a label as a widget and keeps the widget's size equal to the label's. Changes that can
 * alter the measure go to the label first and then through refresh.
 */
#include "engine/ui/Text.h"

namespace engine {

Ptr<Text> Text::create(const std::string& text, const std::string& font, float fontSize) {
    const auto widget = make<Text>();
    TextStyle style;
    style.font = font;
    style.fontSize = fontSize;
    widget->label->setStyle(style);
    widget->setText(text);
    return widget;
}

Text::Text() : label(Label::create()) {}

void Text::setText(const std::string& text) {
    if (text == label->text()) return;  // counters set the same text in every frame
    label->setText(text);
    refresh();
}

void Text::setFont(const std::string& font) {
    label->setFont(font);
    refresh();
}

void Text::setFontSize(float size) {
    label->setFontSize(size);
    refresh();
}

void Text::setTextColour(Colour colour) {
    label->setTextColour(colour);
}
void Text::setShadow(Colour colour, Vec2 offset) {
    label->setShadow(colour, offset);
}

void Text::setArea(Size area) {
    label->setArea(area);
    refresh();
}

void Text::setAlignment(Align horizontal, Align vertical) {
    // Kept here as well, because cloneSelf reads them from the widget.
    this->horizontal = horizontal;
    this->vertical = vertical;
    label->setAlignment(horizontal, vertical);
}

void Text::refresh() {
    // This gets through because setSize of a text ends in setArea and so doesn't give the widget a
    // size of its own.
    fitTo(label->size());
}

void Text::draw(Painter& painter, const Transform& toWorld, float opacity) {
    // The label is no child, so the widget's colour has to be passed on before each drawing.
    label->setColour(colour());
    label->draw(painter, toWorld, opacity);
}

Ptr<Widget> Text::cloneSelf() const {
    const auto copy = Text::create();
    // Straight to the label without a refresh, since Widget::clone sets the size afterwards.
    copy->label->setStyle(label->style());
    copy->label->setArea(label->area());
    copy->setAlignment(horizontal, vertical);
    copy->label->setText(label->text());
    return copy;
}

}  // namespace engine
