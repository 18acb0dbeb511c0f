#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Widget.h"

namespace engine {

// A picture, also nine-sliced with a size of its own.
class Picture : public Widget {
public:
    static Ptr<Picture> create(const std::string& picture = "");
    Picture();
    void setPicture(const std::string& name);  // empty shows nothing, an unknown one keeps the old picture
    const std::string& pictureName() const { return name; }
    void setSlices(Rect middle);  // the part that stretches, from the picture's upper-left corner
    Sprite* sprite() const { return inner.get(); }  // for the grey drawing
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;

private:
    std::string name;
    Ptr<Sprite> inner;  // not a child: it is drawn as a part of the widget
    Rect middle;
};

}  // namespace engine
