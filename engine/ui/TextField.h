#pragma once

#include <functional>

#include "engine/draw/Label.h"
#include "engine/ui/TypedText.h"
#include "engine/ui/Widget.h"

namespace engine {

// A line that a tap opens for typing. Shows a hint while it is empty, and the end of what doesn't fit.
class TextField : public Widget, public TypedText {
public:
    using Listener = std::function<void(TextField* sender, TextEvent event)>;

    static Ptr<TextField> create();
    TextField();
    void onText(Listener listener) { told = std::move(listener); }
    void setText(const std::string& text) override;
    void setHint(const std::string& text);
    void setFont(const std::string& font);
    void setFontSize(float size);
    void setTextColour(Colour colour);

    void onLeave() override;
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

protected:
    Ptr<Widget> cloneSelf() const override;
    bool isTouchableByNature() const override { return true; }
    void touched(TouchPhase phase, const Touch& touch) override;
    void textEvent(TextEvent event) override;

private:
    void refresh();
    Ptr<Label> label;  // not a child: it is drawn as a part of the widget
    std::string hint;
    Listener told;
};

}  // namespace engine
