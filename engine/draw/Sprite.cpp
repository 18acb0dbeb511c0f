/*
 * Shows one sprite frame as a node: the setters that bring a picture end in setFrame, which holds
 * the frame and takes over its size, and draw hands frame and node size to the painter. Without a
 * frame nothing is drawn.
 */
#include "engine/draw/Sprite.h"

#include <algorithm>

namespace engine {

Ptr<Sprite> Sprite::create(const std::string& picture) {
    auto sprite = make<Sprite>();
    if (sprite) sprite->setPicture(picture);
    return sprite;
}

Ptr<Sprite> Sprite::create(SpriteFrame* frame) {
    auto sprite = make<Sprite>();
    if (sprite) sprite->setFrame(frame);
    return sprite;
}

Sprite::Sprite() {
    setAnchor({0.5f, 0.5f});
}

void Sprite::setPicture(const std::string& name) {
    if (!name.empty()) {
        const Ptr<SpriteFrame> frame = SpriteFrames::get().picture(name);
        setFrame(frame);
    } else if (shown) {
        shown = nullptr;
        setSize({});
    }
}

void Sprite::setFrame(SpriteFrame* frame) {
    if (!frame) return;
    if (frame != shown.get()) shown = frame;
    // Done for the same frame too, which brings back its size if the node's has changed.
    setSize(frame->originalSize());
}

void Sprite::setTexture(const Ptr<Texture>& texture) {
    const Ptr<SpriteFrame> frame = SpriteFrame::create(texture);
    setFrame(frame);
}

void Sprite::draw(Painter& painter, const Transform& toWorld, float opacity) {
    if (!shown) return;
    Colour shade = colour();
    if (greyed) {  // the node's own colour and opacity don't count then
        shade = {};
        // Divides the node's own share out again: own opacity 51 and 0.1 coming in give 0.5. An
        // own opacity of 0 can't be divided by and gives 1.
        opacity = this->opacity() > 0 ? std::min(1.0f, opacity * 255 / this->opacity()) : 1;
    }
    painter.picture(*shown, size(), toWorld, faded(shade, opacity), blending, flip, greyed);
}

void drawGrey(Node* node, bool grey) {
    if (auto* sprite = dynamic_cast<Sprite*>(node)) sprite->setGrey(grey);
}

}  // namespace engine
