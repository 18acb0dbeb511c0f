#pragma once

#include <string>

#include "engine/draw/Painter.h"
#include "engine/draw/SpriteFrame.h"

namespace engine {

// Which part of a picture stretches, from its upper-left corner; corners and edges keep their size. A
// middle without a size stretches the whole picture.
void drawSliced(Painter& painter, const SpriteFrame& frame, const Rect& middle, Size size,
                const Transform& toWorld, Colour colour, bool grey = false);

// A plain rectangle.
void drawPlain(Painter& painter, const Rect& area, const Transform& toWorld, Colour colour);

// A picture that a widget draws as a part of itself.
class Skin {
public:
    void setPicture(const std::string& name);  // empty shows nothing, an unknown one keeps the old picture
    const std::string& pictureName() const { return name; }
    Size size() const { return frame ? frame->originalSize() : Size(); }
    explicit operator bool() const { return frame; }
    void draw(Painter& painter, const Rect& middle, Size size, const Transform& toWorld, Colour colour,
              bool grey = false) const;

private:
    std::string name;
    Ptr<SpriteFrame> frame;
};

}  // namespace engine
