/*
 * Draws a sprite's frame at the widget's size, sliced as middle says. The inner sprite holds the
 * frame and the grey flag, while size, colour and brightness come from the widget.
 */
#include "engine/ui/Picture.h"

#include "engine/ui/Skin.h"

namespace engine {

Ptr<Picture> Picture::create(const std::string& picture) {
    const auto widget = make<Picture>();
    widget->setPicture(picture);
    return widget;
}

Picture::Picture() : inner(Sprite::create()) {}

void Picture::setPicture(const std::string& name) {
    const Ptr<SpriteFrame> before = inner->frame();
    inner->setPicture(name);
    // If the frame is still the same, the old name stays, so that it goes on matching what is
    // shown.
    if (name.empty() || inner->frame() != before.get()) this->name = name;
    fitTo(inner->size());
}

void Picture::setSlices(Rect middle) {
    this->middle = middle;
}

void Picture::draw(Painter& painter, const Transform& toWorld, float opacity) {
    if (!inner->frame()) return;
    // Grey drawing leaves out the widget's colour but keeps the opacity.
    const bool grey = inner->isGrey() || !isBright();
    drawSliced(painter, *inner->frame(), middle, size(), toWorld, faded(grey ? Colour() : colour(), opacity),
               grey);
}

Ptr<Widget> Picture::cloneSelf() const {
    const auto copy = Picture::create();
    copy->inner->setFrame(inner->frame());
    copy->inner->setGrey(inner->isGrey());
    copy->name = name;
    copy->middle = middle;
    return copy;
}

}  // namespace engine
