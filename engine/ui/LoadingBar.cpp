/*
 * Draws a ProgressDisplay as the widget's own content. A new picture gives the widget its size,
 * and since the bar is no child, draw hands it the size and colour each time.
 */
#include "engine/ui/LoadingBar.h"

namespace engine {

Ptr<LoadingBar> LoadingBar::create(const std::string& picture) {
    const auto widget = make<LoadingBar>();
    widget->setPicture(picture);
    return widget;
}

LoadingBar::LoadingBar() : bar(ProgressDisplay::create(Sprite::create())) {
    bar->setRate({1, 0});
    bar->setFixedPoint({0, 0});
    bar->setPercent(100);
}

void LoadingBar::setPicture(const std::string& name) {
    bar->picture()->setPicture(name);
    fitTo(bar->picture()->size());
}

void LoadingBar::draw(Painter& painter, const Transform& toWorld, float opacity) {
    bar->setSize(size());
    bar->setColour(colour());
    bar->draw(painter, toWorld, opacity);
}

Ptr<Widget> LoadingBar::cloneSelf() const {
    const auto copy = LoadingBar::create();
    // Takes over the frame itself, as no picture name is kept here.
    copy->bar->picture()->setFrame(bar->picture()->frame());
    copy->setPercent(percent());
    return copy;
}

}  // namespace engine
