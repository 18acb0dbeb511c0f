#pragma once

#include <functional>
#include <vector>

#include "engine/ui/Widget.h"

namespace engine {

enum class ScrollEvent { scrolling = 4 };

// What the list, scroll and table views share: a window onto a container that moves under the finger, in
// whichever direction it is larger than the view. Child operations act on the container. The view sees the
// touches of the widgets inside it, swallowed or not, and a drag that scrolls cancels their press.
class ScrollingView : public Widget {
public:
    using ScrollListener = std::function<void(Widget* sender, ScrollEvent event)>;

    ScrollingView();
    ~ScrollingView() override;

    // Its position and size can be read and set: x is 0 at the start and falls towards the right end, y is 0
    // at the bottom and below that further up. It is never smaller than the view, and a change of its size
    // keeps its upper edge in place. Setting the position tells nobody and isn't held within the ends.
    Node* container() const;
    Vec2 furthest() const;  // its position at the right end and at the top

    void setBouncing(bool bouncing) { bounces = bouncing; }                     // over the ends, and back
    void onScroll(ScrollListener listener) { scrolled = std::move(listener); }  // by finger or animation

    void jumpToTop();
    void jumpToBottom();
    void jumpToPercentVertical(float percent);                            // 0 top, 100 bottom
    void scrollToPercentHorizontal(float percent, float seconds = 0.5f);  // 0 start, 100 end; eased
    void stopScrolling();

    bool shows(Vec2 world) const;  // inside the visible area

    void setSize(Size size) override;
    void addChild(const Ptr<Node>& child, int order, int tag) override;
    Node* findTag(int tag) const override;
    Node* findName(std::string_view name) const override;
    int childCount() const override;
    std::vector<Ptr<Node>> childrenInOrder() const override;
    void remove(Node* child, bool cleanUp = true) override;
    void removeTag(int tag, bool cleanUp = true) override;
    void removeName(std::string_view name, bool cleanUp = true) override;
    void removeAll(bool cleanUp = true) override;
    void onLeave() override;
    void cleanUp() override;
    void visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) override;

protected:
    bool isTouchableByNature() const override { return true; }
    virtual void contentMoved() {}  // by finger, by an animation or by one of the jumps
    void jumpTo(Vec2 position);     // without an event
    Ptr<Widget> copyScrolling(const Ptr<ScrollingView>& copy) const;

private:
    class Container;
    enum class Motion { none, finger, glide, animation };

    bool touchBegan(const Touch& touch);
    void touchMoved(const Touch& touch);
    void touchEnded(const Touch& touch);
    void takeTouch(int finger);
    void start(Motion next);
    void settle();
    void step(float seconds);
    void measureSpeed(float seconds);
    void glide(float seconds);
    void animate(float seconds);
    void animateTo(Vec2 goal, float seconds);
    void scrollTo(Vec2 position);
    Vec2 limited(Vec2 position) const;

    Ptr<Container> content;
    Ptr<Node> front;  // lies above the widgets, so that it sees their touches first
    ScrollListener scrolled;
    bool bounces = true;

    Motion motion = Motion::none;
    std::vector<int> fingers;  // that are down: the one that scrolls, or those that haven't moved far enough
    Vec2 speed, travelled;     // travelled: since the last frame
    Vec2 from, goal;           // of the animation
    float elapsed = 0, duration = 0;
};

}  // namespace engine
