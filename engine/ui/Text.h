#pragma once

#include "engine/draw/Label.h"
#include "engine/ui/Widget.h"

namespace engine {

// Text, also of a fixed area that wraps.
class Text : public Widget {
public:
    static Ptr<Text> create(const std::string& text = "", const std::string& font = "", float fontSize = 20);
    Text();
    void setText(const std::string& text);
    const std::string& text() const { return label->text(); }
    void setFont(const std::string& font);
    const std::string& font() const { return label->style().font; }
    void setFontSize(float size);
    float fontSize() const { return label->style().fontSize; }
    void setTextColour(Colour colour);  // with alpha
    Colour textColour() const { return label->style().colour; }
    void setShadow(Colour colour, Vec2 offset = {1, -1});
    void setArea(Size area);  // (0, 0): the size follows the text; a height of 0 grows with the lines
    Size area() const { return label->area(); }
    void setSize(Size size) override { setArea(size); }
    void setAlignment(Align horizontal, Align vertical = Align::start);
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;

private:
    void refresh();
    Ptr<Label> label;  // not a child: it is drawn as a part of the widget
    Align horizontal = Align::start, vertical = Align::start;
};

}  // namespace engine
