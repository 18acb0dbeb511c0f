#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/stage/Node.h"
#include "engine/stage/Touches.h"

namespace engine {

// A node that can be touched within its rectangle. Listeners: one of each kind, side by side; a new one
// replaces the old. All phases of a touch go to the widget where it began. "click" comes last, after a
// release inside.
class Widget : public Node {
public:
    using ClickListener = std::function<void(Widget* sender)>;
    using TouchPhaseListener = std::function<void(Widget* sender, TouchPhase phase)>;

    static Ptr<Widget> create();
    Widget();
    ~Widget() override;

    void onClick(ClickListener listener);
    void onTouch(TouchPhaseListener listener);

    // Until a layout or the code sets it: on for buttons, check boxes and all that scrolls or takes text, off
    // for the rest until it gets a listener. Off: the touch passes to what lies below; the look does not
    // change.
    bool isTouchable() const;
    void setTouchable(bool touchable);
    bool isSwallowing() const { return swallows; }
    void setSwallowing(bool swallowing) { swallows = swallowing; }
    bool isBright() const { return bright; }
    virtual void setBright(bool bright);  // not bright: the disabled picture, else the normal one in grey
    bool isHighlighted() const { return highlighted; }
    virtual void setHighlighted(bool highlighted);  // the pressed picture
    bool isPressed() const { return under; }        // a finger that began here is on it
    virtual bool hits(Vec2 world) const;  // inside its rectangle, as far as no scrolling view cuts it off

    // For half a second after a tap, a touch near it may be the second half of a double tap. Nobody has read
    // what the first half has brought there: only widgets that were tapped then take it.
    static bool mayBeSecondHalf(Vec2 place);
    void onLeave() override;

    // What a layout says about the widget, readable and settable in code as well.
    const std::string& callbackName() const { return callback; }
    void setCallbackName(std::string name) { callback = std::move(name); }
    const std::string& callbackType() const { return callbackKind; }  // "Click", "Touch" or other
    void setCallbackType(std::string type) { callbackKind = std::move(type); }
    const std::string& property() const { return note; }  // free text
    void setProperty(std::string text) { note = std::move(text); }

    void setSize(Size size) override;  // from then on it doesn't follow the widget's picture
    Ptr<Widget> clone() const;         // look, children, name and tag; no listeners, callback name or type

protected:
    virtual Ptr<Widget> cloneSelf() const;  // the same kind with the same look, without children
    virtual std::vector<Ptr<Node>> childrenToClone() const { return childrenInOrder(); }
    virtual bool isTouchableByNature() const { return false; }
    virtual void touched(TouchPhase, const Touch&) {}  // the widget's own part, before the listeners

    void fitTo(Size picture);  // unless it was given a size of its own

    void listen();       // what is touchable by nature says so in its constructor
    void cancelPress();  // the finger stays down, but is no longer meant for this widget

private:
    static constexpr int noFinger = -1 << 30;
    bool began(const Touch& touch);
    void follow(TouchPhase phase, const Touch& touch);
    bool tell(TouchPhase phase, const Touch& touch);

    ClickListener clicked;
    TouchPhaseListener touchedBy;
    Ptr<TouchListener> listener;
    std::string callback, callbackKind, note;
    Touch press;                 // as last seen
    int finger = noFinger;       // one at a time
    bool under = false;          // the finger is inside
    signed char touchable = -1;  // -1: by nature
    bool swallows = true, bright = true, highlighted = false, hasOwnSize = false;
};

}  // namespace engine
