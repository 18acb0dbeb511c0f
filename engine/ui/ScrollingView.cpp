/*
 * Shows a part of a larger container and moves that container by finger, glide or animation. Calls
 * that add, find or remove children are passed on to the container. Touches and code set motion,
 * and while it isn't none a timer calls step, which measures the finger's speed, glides or
 * animates. These movements go through scrollTo, which tells the listener, while jumpTo stops them
 * first and sets the position at once.
 */
#include "engine/ui/ScrollingView.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/draw/Painter.h"

namespace engine {

namespace {

constexpr const char* timer = "scrolling";
constexpr float dragThreshold = 10;  // a finger that moves less still taps
constexpr float highestSpeed = 3000, lowestSpeed = 20;
constexpr float braking = 4, brakingBeyondEnd = 20;  // per second
constexpr float returnTime = 0.25f;

}  // namespace

// Holds the children and is at least as large as the view. The size asked for is kept apart: with
// 200 asked, a view 300 high makes it 300, and a view shrunk to 150 brings it back to 200.
class ScrollingView::Container : public Node {
public:
    explicit Container(ScrollingView* view) : view(view) {}

    void setSize(Size size) override {
        if (!size.isFinite()) return;
        asked = size;
        fit(view->size().height);
    }

    // Keeps the distance between the upper edges of content and view, which had the given height.
    void fit(float heightBefore) {
        // A view 300 high with content 500 high at y -200 gives 0, the upper edges meet. If the
        // content grows to 800, y becomes -500 and they still do.
        const float above = position().y + this->size().height - heightBefore;
        const Size least = view->size();
        Node::setSize({std::max(asked.width, least.width), std::max(asked.height, least.height)});
        // limited reads the content's size, so the new one has to be set before.
        setPosition(view->limited({position().x, least.height + above - this->size().height}));
    }

private:
    ScrollingView* view;
    Size asked;
};

ScrollingView::ScrollingView() : content(make<Container>(this)), front(Node::create()) {
    // Node's own addChild, because the one of this class would put the container into itself.
    Node::addChild(content, 0, 0);
    Node::addChild(front, INT_MAX, 0);
    const auto watcher = make<TouchListener>();
    watcher->began = [this](const Touch& touch) { return touchBegan(touch); };
    watcher->moved = [this](const Touch& touch) { touchMoved(touch); };
    watcher->ended = watcher->cancelled = [this](const Touch& touch) { touchEnded(touch); };
    Touches::get().listen(front, watcher);
    listen();
}

ScrollingView::~ScrollingView() {
    // The watcher's functions hold a bare pointer to this view, so they mustn't outlast it.
    Touches::get().removeListeners(front);
}

// ---- the container

Node* ScrollingView::container() const {
    return content.get();
}

// The position at which the right and upper edges of content and view meet; at 0 the left and
// lower edges do. A view 300 high with content 500 high gives y -200.
Vec2 ScrollingView::furthest() const {
    const Size whole = content->size();
    return {size().width - whole.width, size().height - whole.height};
}

Vec2 ScrollingView::limited(Vec2 position) const {
    const Vec2 least = furthest();
    // std::clamp needs its lower bound not to be above the upper one, hence the min with 0.
    return {std::clamp(position.x, std::min(least.x, 0.0f), 0.0f),
            std::clamp(position.y, std::min(least.y, 0.0f), 0.0f)};
}

void ScrollingView::setSize(Size size) {
    if (!size.isFinite()) return;
    // Read before the size changes, as fit works out the old distance between the upper edges from
    // it.
    const float heightBefore = this->size().height;
    Widget::setSize(size);
    content->fit(heightBefore);
}

void ScrollingView::addChild(const Ptr<Node>& child, int order, int tag) {
    content->addChild(child, order, tag);
}
Node* ScrollingView::findTag(int tag) const {
    return content->findTag(tag);
}
Node* ScrollingView::findName(std::string_view name) const {
    return content->findName(name);
}
int ScrollingView::childCount() const {
    return content->childCount();
}
std::vector<Ptr<Node>> ScrollingView::childrenInOrder() const {
    return content->childrenInOrder();
}
void ScrollingView::remove(Node* child, bool cleanUp) {
    content->remove(child, cleanUp);
}
void ScrollingView::removeTag(int tag, bool cleanUp) {
    // Goes through the virtual remove, so that a derived class can react there, as a list does by
    // laying out again.
    remove(findTag(tag), cleanUp);
}
void ScrollingView::removeName(std::string_view name, bool cleanUp) {
    remove(findName(name), cleanUp);
}
void ScrollingView::removeAll(bool cleanUp) {
    content->removeAll(cleanUp);
}

Ptr<Widget> ScrollingView::copyScrolling(const Ptr<ScrollingView>& copy) const {
    copy->bounces = bounces;
    // The order matters: the container's size depends on the view's, and setting either can move
    // the content, so the position comes last.
    copy->setSize(size());
    copy->content->setSize(content->size());
    copy->content->setPosition(content->position());
    return copy;
}

// ---- by code

void ScrollingView::jumpTo(Vec2 position) {
    stopScrolling();
    content->setPosition(position);
    contentMoved();
}

void ScrollingView::jumpToTop() {
    jumpToPercentVertical(0);
}
void ScrollingView::jumpToBottom() {
    jumpToPercentVertical(100);
}

void ScrollingView::jumpToPercentVertical(float percent) {
    if (!std::isfinite(percent)) return;
    // Counted from the top, where y is furthest: with -200 there, 25 percent gives -150. Across it
    // is the other way round, 0 percent is x 0.
    const float left = 1 - std::clamp(percent, 0.0f, 100.0f) / 100;
    jumpTo({content->position().x, furthest().y * left});
}

void ScrollingView::scrollToPercentHorizontal(float percent, float seconds) {
    if (!std::isfinite(percent)) return;
    const float part = std::clamp(percent, 0.0f, 100.0f) / 100;
    animateTo({furthest().x * part, content->position().y}, seconds);
}

void ScrollingView::stopScrolling() {
    start(Motion::none);
}

// ---- by finger

bool ScrollingView::shows(Vec2 world) const {
    return Rect{{}, size()}.contains(fromWorld(world));
}

// Content that moves stands still from here on and goes on when no finger is left. Of several that rest here,
// the first one that moves scrolls.
bool ScrollingView::touchBegan(const Touch& touch) {
    if (motion == Motion::finger || !isTouchable() || !hits(touch.position)) return false;
    cancelPress();
    fingers.push_back(touch.id);
    speed = travelled = {};
    // With the speed at zero this glide waits in step until the fingers are gone. Then it stops,
    // or returns if the content lies beyond an end.
    if (motion == Motion::animation) motion = Motion::glide;
    return true;
}

void ScrollingView::touchMoved(const Touch& touch) {
    if (std::ranges::find(fingers, touch.id) == fingers.end()) return;
    // The listener called by scrollTo may let go of the view, and its members are still used
    // afterwards.
    const Ptr<ScrollingView> alive = this;
    const Vec2 room = furthest();
    // An axis along which the content doesn't exceed the view doesn't count, neither for the
    // threshold nor for the movement.
    const Vec2 free = {room.x < 0 ? 1.0f : 0.0f, room.y < 0 ? 1.0f : 0.0f};
    const auto way = [&](Vec2 since) {
        const Vec2 all = fromWorld(touch.position) - fromWorld(since);
        return Vec2{all.x * free.x, all.y * free.y};
    };
    if (motion != Motion::finger) {
        if (way(touch.start).length() < dragThreshold) return;
        takeTouch(touch.id);
    }

    // Measured from the previous touch, not the start, so the content doesn't leap by the
    // threshold when scrolling begins.
    const Vec2 step = way(touch.previous), before = content->position();
    const Vec2 end = limited(before + step);
    if (end == before + step || !bounces) {
        scrollTo(end);
    } else {  // beyond the end the content follows half as far
        // Decided for x and y apart. From y -2 a step of 8 would pass the end at 0, so the content
        // goes to 2 instead of 6.
        scrollTo({end.x == before.x + step.x ? end.x : before.x + step.x / 2,
                  end.y == before.y + step.y ? end.y : before.y + step.y / 2});
    }
    travelled += content->position() - before;
}

// From here on the finger scrolls this view and nothing else.
void ScrollingView::takeTouch(int finger) {
    start(Motion::finger);
    fingers = {finger};
    for (Node* node = parent(); node; node = node->parent()) {
        // Views around this one forget the finger, else they would begin to scroll with it too.
        if (auto* outer = dynamic_cast<ScrollingView*>(node)) std::erase(outer->fingers, finger);
    }
    Touches::get().cancel(content);
    cancelPress();
}

void ScrollingView::touchEnded(const Touch& touch) {
    if (std::erase(fingers, touch.id) == 0) return;
    // Set without start, as the timer is already running.
    if (motion == Motion::finger) motion = Motion::glide;
}

void ScrollingView::onLeave() {
    Widget::onLeave();
    fingers.clear();
    settle();
}

void ScrollingView::cleanUp() {
    Widget::cleanUp();  // ends what moves the content
    // If motion stayed set after the timer had ended, start would take it for running and not
    // schedule it again.
    settle();
}

void ScrollingView::settle() {
    if (motion != Motion::none) jumpTo(limited(content->position()));
}

// ---- in time

void ScrollingView::start(Motion next) {
    // Keeps the timer running exactly while motion isn't none: it is scheduled on leaving none and
    // ended on the way back.
    if (next == Motion::none) {
        unschedule(timer);
    } else if (motion == Motion::none) {
        schedule(timer, 0, [this](float seconds) { step(seconds); });
    }
    motion = next;
}

void ScrollingView::step(float seconds) {
    if (seconds <= 0) return;
    // Also after the finger has left, if its last movement hasn't been counted yet. A finger that
    // rests while scrolling is measured as well, which halves the speed with each step, so that a
    // late release doesn't fling the content.
    if (motion == Motion::finger || travelled != Vec2()) measureSpeed(seconds);
    if (motion == Motion::animation) return animate(seconds);
    if (motion == Motion::glide && fingers.empty()) glide(seconds);
}

void ScrollingView::measureSpeed(float seconds) {
    // The mean of old and new evens out single jumps: from 0, a steady 500 per second gives 250,
    // then 375.
    speed = (speed + travelled / seconds) / 2;
    travelled = {};
    if (speed.length() > highestSpeed) speed = speed.normalised() * highestSpeed;
}

void ScrollingView::glide(float seconds) {
    const Vec2 next = content->position() + speed * seconds, end = limited(next);
    const bool isBeyond = end != next;
    // The exponent makes braking independent of the step length: within the ends, a quarter of a
    // second leaves about 37 percent of the speed.
    speed *= std::exp(-(isBeyond ? brakingBeyondEnd : braking) * seconds);
    const bool isSlow = speed.length() < lowestSpeed;
    if (isBeyond && bounces && isSlow) return animateTo(end, returnTime);
    // Stops before scrollTo, so that a movement started by the listener isn't ended here.
    if (isSlow) start(Motion::none);
    scrollTo(bounces ? next : end);
}

void ScrollingView::animateTo(Vec2 goal, float seconds) {
    from = content->position();
    this->goal = goal;
    elapsed = 0;
    duration = seconds;
    start(Motion::animation);
}

void ScrollingView::animate(float seconds) {
    elapsed += seconds;
    // A duration of 0 ends here at the first step, so the division below is done only with a
    // positive duration.
    if (elapsed >= duration) {
        start(Motion::none);
        return scrollTo(goal);
    }
    const float left = 1 - elapsed / duration;
    // Fast at first, then slowing down: after half the time an eighth of the way is left.
    scrollTo(goal + (from - goal) * (left * left * left));
}

void ScrollingView::scrollTo(Vec2 position) {
    if (position == content->position()) return;
    content->setPosition(position);
    contentMoved();
    if (!scrolled) return;
    // A copy, so that the function being run stays alive even if it replaces the listener or lets
    // go of the view.
    const ScrollListener held = scrolled;
    held(this, ScrollEvent::scrolling);
}

// ---- drawing

void ScrollingView::visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) {
    if (!isVisible()) return;
    // The clip is an upright rectangle around the view, so a turned view shows some content beyond
    // its edges.
    const Rect area = toParent().then(parentToWorld).bounds({{}, size()});
    if (!painter.isVisible(area)) return;
    painter.pushClip(area);
    Widget::visit(painter, parentToWorld, parentOpacity);
    painter.popClip();
}

}  // namespace engine
