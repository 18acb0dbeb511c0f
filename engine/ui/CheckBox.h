/*
 * A widget with two states, flipped by touched() or set by setSelected(), and drawn from two skins
 * that can be exchanged at any time without changing the state.
 */
#pragma once

#include "engine/ui/Skin.h"
#include "engine/ui/Widget.h"

namespace engine {

// A box that a tap marks and clears. Its listeners already see the new state.
class CheckBox : public Widget {
public:
    static Ptr<CheckBox> create(const std::string& box = "", const std::string& mark = "");
    CheckBox();
    void setPictures(const std::string& box, const std::string& mark);
    void setBoxPicture(const std::string& name);
    // Unlike the box picture, the mark leaves the size of the widget alone.
    void setMarkPicture(const std::string& name) { mark.setPicture(name); }
    bool isSelected() const { return selected; }
    // Sets the state and nothing else; no listener is called from here.
    void setSelected(bool selected) { this->selected = selected; }
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;
    bool isTouchableByNature() const override { return true; }
    void touched(TouchPhase phase, const Touch& touch) override;

private:
    Skin box, mark;
    bool selected = false;
};

}  // namespace engine
