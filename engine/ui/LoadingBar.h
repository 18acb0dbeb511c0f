#pragma once

#include "engine/draw/ProgressDisplay.h"
#include "engine/ui/Widget.h"

namespace engine {

// Shows a picture from the left up to its percent.
class LoadingBar : public Widget {
public:
    static Ptr<LoadingBar> create(const std::string& picture = "");
    LoadingBar();
    void setPicture(const std::string& name);
    void setPercent(float percent) { bar->setPercent(percent); }  // held between 0 and 100
    float percent() const { return bar->percent(); }
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;

private:
    Ptr<ProgressDisplay> bar;  // not a child: it is drawn as a part of the widget
};

}  // namespace engine
