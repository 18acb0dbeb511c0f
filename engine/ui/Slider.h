#pragma once

#include <functional>

#include "engine/ui/Skin.h"
#include "engine/ui/Widget.h"

namespace engine {

// A knob on a rail, from 0 percent on the left to 100 on the right.
class Slider : public Widget {
public:
    using ChangeListener = std::function<void(Slider* sender)>;

    static Ptr<Slider> create(const std::string& rail = "", const std::string& knob = "");
    Slider();
    void setPictures(const std::string& rail, const std::string& knob);
    void setRailPicture(const std::string& name);
    void setKnobPicture(const std::string& name) { knob.setPicture(name); }
    float percent() const { return part; }
    void setPercent(float percent);  // held between 0 and 100; tells nobody
    void onChange(ChangeListener listener) { changed = std::move(listener); }  // by the finger
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;
    bool isTouchableByNature() const override { return true; }
    void touched(TouchPhase phase, const Touch& touch) override;

private:
    Skin rail, knob;
    float part = 0;
    ChangeListener changed;
};

}  // namespace engine
