#pragma once

#include "engine/draw/Label.h"
#include "engine/ui/Skin.h"
#include "engine/ui/Widget.h"

namespace engine {

// Normal, pressed and disabled picture, each may be empty. Grows a little while pressed.
class Button : public Widget {
public:
    static Ptr<Button> create(const std::string& normal = "", const std::string& pressed = "",
                              const std::string& disabled = "");
    Button();
    void setPictures(const std::string& normal, const std::string& pressed = "",
                     const std::string& disabled = "");
    void setNormalPicture(const std::string& name);  // empty shows nothing, an unknown one keeps the old
    void setPressedPicture(const std::string& name) { pressed.setPicture(name); }
    void setDisabledPicture(const std::string& name) { disabled.setPicture(name); }
    Size pictureSize() const { return normal.size(); }
    void setSlices(Rect middle) { this->middle = middle; }  // see Picture
    void setGrowsWhenPressed(bool grows) { growing = grows; }
    void setTitle(const std::string& text);
    Label* title() const { return label.get(); }  // null until there is one; stands in the middle
    void visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) override;
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;
    bool isTouchableByNature() const override { return true; }

private:
    Skin normal, pressed, disabled;
    Rect middle;
    Ptr<Label> label;
    bool growing = true;
};

}  // namespace engine
