/*
 * Draws a knob on a rail and moves it to where the finger is. Both a call from outside and a touch
 * go through setPercent, but only touched compares the value before and after and tells the
 * listener.
 */
#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

namespace engine {

Ptr<Slider> Slider::create(const std::string& rail, const std::string& knob) {
    const auto widget = make<Slider>();
    widget->setPictures(rail, knob);
    return widget;
}

Slider::Slider() {
    listen();
}

void Slider::setPictures(const std::string& rail, const std::string& knob) {
    setRailPicture(rail);
    setKnobPicture(knob);
}

void Slider::setRailPicture(const std::string& name) {
    rail.setPicture(name);
    fitTo(rail.size());
}

void Slider::setPercent(float percent) {
    // NaN would pass through the clamp, so what isn't finite leaves the old value.
    if (std::isfinite(percent)) part = std::clamp(percent, 0.0f, 100.0f);
}

void Slider::touched(TouchPhase phase, const Touch& touch) {
    if (phase == TouchPhase::cancelled || size().width <= 0) return;
    const float before = part;
    setPercent(fromWorld(touch.position).x / size().width * 100);
    if (part == before || !changed) return;
    // A copy, because the listener may set another one while it runs.
    const ChangeListener held = changed;
    held(this);
}

void Slider::draw(Painter& painter, const Transform& toWorld, float opacity) {
    const bool grey = !isBright();
    const Colour shade = faded(grey ? Colour() : colour(), opacity);
    rail.draw(painter, {}, size(), toWorld, shade, grey);
    const Size own = knob.size();
    // The knob's middle lies on the value: at 25 percent of a width of 200, a knob 20 wide starts
    // at 40.
    const Transform place = {
        1, 0, 0, 1, size().width * part / 100 - own.width / 2, (size().height - own.height) / 2};
    knob.draw(painter, {}, own, place.then(toWorld), shade, grey);
}

Ptr<Widget> Slider::cloneSelf() const {
    const auto copy = Slider::create();
    copy->rail = rail;
    copy->knob = knob;
    copy->part = part;
    return copy;
}

}  // namespace engine
