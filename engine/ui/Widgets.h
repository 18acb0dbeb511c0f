#pragma once

#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Widget.h"

namespace engine {

// A plain holder with a size. An empty one hosts all dialogs.
class Panel : public Widget {
public:
    static Ptr<Panel> create();
    Panel();

protected:
    Ptr<Widget> cloneSelf() const override;
};

// A picture, also nine-sliced with a size of its own.
class Picture : public Widget {
public:
    static Ptr<Picture> create(const std::string& picture = "");
    void setPicture(const std::string& name);  // empty shows nothing, an unknown one keeps the old picture
    const std::string& pictureName() const { return name; }
    void setSlices(Rect middle);  // the part that stretches, from the picture's upper-left corner
    Sprite* sprite() const { return inner.get(); }
    void setSize(Size size) override;
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;

private:
    std::string name;
    Ptr<Sprite> inner;
    Rect middle;
};

// Normal, pressed and disabled picture, each may be empty. Grows a little while pressed.
class Button : public Widget {
public:
    static Ptr<Button> create(const std::string& normal = "", const std::string& pressed = "",
                              const std::string& disabled = "");
    Button();
    void setPictures(const std::string& normal, const std::string& pressed = "",
                     const std::string& disabled = "");
    void setGrowsWhenPressed(bool grows) { growing = grows; }
    void setTitle(const std::string& text);
    Label* title() const { return label.get(); }
    void setBright(bool bright) override;
    void setHighlighted(bool highlighted) override;
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;
    bool isTouchableByNature() const override { return true; }

private:
    Ptr<SpriteFrame> normal, pressed, disabled;
    Ptr<Label> label;
    bool growing = true;
};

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
    void setArea(Size area);  // (0, 0): the size follows the text
    Size area() const { return label->area(); }
    void setAlignment(Align horizontal, Align vertical = Align::start);
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;

private:
    void refresh();
    Ptr<Label> label;
};

// Shows a picture from the left up to its percent.
class LoadingBar : public Widget {
public:
    static Ptr<LoadingBar> create(const std::string& picture = "");
    void setPicture(const std::string& name);
    void setPercent(float percent);  // held between 0 and 100
    float percent() const { return part; }
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;

private:
    Ptr<SpriteFrame> frame;
    float part = 100;
};

class CheckBox : public Widget {
public:
    static Ptr<CheckBox> create(const std::string& box = "", const std::string& mark = "");
    void setPictures(const std::string& box, const std::string& mark);
    bool isSelected() const { return selected; }
    void setSelected(bool selected) { this->selected = selected; }
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;
    bool isTouchableByNature() const override { return true; }
    void touched(TouchPhase phase, const Touch& touch) override;

private:
    Ptr<SpriteFrame> box, mark;
    bool selected = false;
};

}  // namespace engine
