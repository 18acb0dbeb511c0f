/*
 * Shows what is typed in a line of its own while the keyboard is open, and reports to the listener
 * when it closes. textEvent() brings the line in, setText() keeps it up to date, and
 * keyboardGone() takes it out again.
 */
#include "engine/ui/EditBox.h"

#include <climits>

#include "engine/stage/Stage.h"
#include "engine/ui/Skin.h"

namespace engine {

class EditBox::Line : public Node {
public:
    Line() : label(Label::create("", "", 26)) {
        setSize({designSize.width, 48});
        label->setAnchor({0, 0.5f});
        // Anchored at its left middle: 24 from the edge and halfway up the 48 of the strip.
        label->setPosition(24, size().height / 2);
        add(label);
    }

    void show(const std::string& text) { label->setText(text + "|"); }

    void draw(Painter& painter, const Transform& toWorld, float opacity) override {
        drawPlain(painter, {{}, size()}, toWorld, faded({0, 0, 0, 200}, opacity));
    }

private:
    Ptr<Label> label;
};

Ptr<EditBox> EditBox::create() {
    return make<EditBox>();
}

EditBox::~EditBox() {
    closeKeyboard();
}

void EditBox::setText(const std::string& text) {
    TypedText::setText(text);
    if (line) line->show(this->text());
}

void EditBox::textEvent(TextEvent event) {
    if (event == TextEvent::opened) showLine();
    if (event != TextEvent::closed || !returned) return;
    // The listener may let go of the box or set another listener, so both are held until the call
    // is over.
    const Ptr<EditBox> alive = this;
    const ReturnListener held = returned;
    held(this);
}

// Above every scene, since the box itself is hidden.
void EditBox::showLine() {
    Node* overlay = Stage::get().overlay();
    Node* above = overlay ? overlay : Stage::get().scene();
    // Without overlay and scene there is no line, and the typing goes on unseen.
    if (!above) return;
    line = make<Line>();
    line->show(text());
    above->add(line, INT_MAX);
}

void EditBox::keyboardGone() {
    // line is emptied before the node goes, so setText() no longer reaches it.
    if (const Ptr<Line> gone = std::exchange(line, nullptr)) gone->removeFromParent();
}

void EditBox::onLeave() {
    closeKeyboard();
    Widget::onLeave();
}

Ptr<Widget> EditBox::cloneSelf() const {
    // The copy gets limit and text here, but not the return listener.
    const auto copy = EditBox::create();
    copy->setLimit(limit());
    copy->setText(text());
    return copy;
}

}  // namespace engine
