/*
 * Draws a box and, while selected, a mark over it; a touch that ends flips the state. The box
 * picture alone decides the size of the widget, and the mark is scaled to match.
 */
#include "engine/ui/CheckBox.h"

namespace engine {

Ptr<CheckBox> CheckBox::create(const std::string& box, const std::string& mark) {
    const auto widget = make<CheckBox>();
    widget->setPictures(box, mark);
    return widget;
}

CheckBox::CheckBox() {
    listen();
}

void CheckBox::setPictures(const std::string& box, const std::string& mark) {
    setBoxPicture(box);
    setMarkPicture(mark);
}

void CheckBox::setBoxPicture(const std::string& name) {
    box.setPicture(name);
    fitTo(box.size());
}

void CheckBox::touched(TouchPhase phase, const Touch&) {
    // A cancelled touch leaves the state as it was.
    if (phase == TouchPhase::ended) selected = !selected;
}

void CheckBox::draw(Painter& painter, const Transform& toWorld, float opacity) {
    const bool grey = !isBright();
    // When not bright, the widget's own colour is left out and both pictures are drawn grey.
    const Colour shade = faded(grey ? Colour() : colour(), opacity);
    box.draw(painter, {}, size(), toWorld, shade, grey);
    if (!selected) return;
    // The mark keeps its own size, in the middle of the box, and grows with it.
    const float scale = box.size().width > 0 ? size().width / box.size().width : 1;
    // A box picture 40 wide shown at 60 gives scale 1.5: a mark of 20 by 20 is drawn as 30 by 30,
    // 15 from the left. Only the width counts for the scale, and an empty box leaves it at 1.
    const Size drawn = mark.size() * scale;
    const Transform place = {
        1, 0, 0, 1, (size().width - drawn.width) / 2, (size().height - drawn.height) / 2};
    mark.draw(painter, {}, drawn, place.then(toWorld), shade, grey);
}

Ptr<Widget> CheckBox::cloneSelf() const {
    const auto copy = CheckBox::create();
    copy->box = box;
    copy->mark = mark;
    copy->selected = selected;
    return copy;
}

}  // namespace engine
