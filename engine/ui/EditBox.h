#pragma once

#include <functional>

#include "engine/draw/Label.h"
#include "engine/ui/TypedText.h"
#include "engine/ui/Widget.h"

namespace engine {

// A text without a place on the screen: the code opens its keyboard, and Return reports to its listener.
// Meanwhile what is typed stands in a line at the lower edge of the window.
class EditBox : public Widget, public TypedText {
public:
    using ReturnListener = std::function<void(EditBox* sender)>;

    static Ptr<EditBox> create();
    ~EditBox() override;
    void onReturn(ReturnListener listener) { returned = std::move(listener); }
    void setText(const std::string& text) override;
    void onLeave() override;

protected:
    Ptr<Widget> cloneSelf() const override;
    void textEvent(TextEvent event) override;
    void keyboardGone() override;

private:
    class Line;
    void showLine();

    Ptr<Line> line;  // while the keyboard is open
    ReturnListener returned;
};

}  // namespace engine
