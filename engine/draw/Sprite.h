#pragma once

#include "engine/draw/Painter.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Node.h"

namespace engine {

// A node that shows a picture. A missing picture gives a sprite of size (0, 0) that draws nothing, never
// null. An empty picture name shows nothing; an unknown one keeps the picture shown before.
class Sprite : public Node {
public:
    static Ptr<Sprite> create(const std::string& picture = "");
    static Ptr<Sprite> create(SpriteFrame* frame);
    Sprite();

    void setPicture(const std::string& name);
    void setFrame(SpriteFrame* frame);  // takes the frame's size; null keeps the old one
    void setTexture(const Ptr<Texture>& texture);
    SpriteFrame* frame() const { return shown.get(); }
    void setFlippedX(bool flipped) { flip = flipped; }
    bool isFlippedX() const { return flip; }
    void setBlend(Blend blend) { blending = blend; }
    void setGrey(bool grey) { greyed = grey; }
    bool isGrey() const { return greyed; }

    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

private:
    Ptr<SpriteFrame> shown;
    Blend blending = Blend::normal;
    bool flip = false, greyed = false;
};

// Draws the node's own picture in grey from now on, or in colour again. Null, or nothing to grey: nothing
// happens.
void drawGrey(Node* node, bool grey = true);

}  // namespace engine
