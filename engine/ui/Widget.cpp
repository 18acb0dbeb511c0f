/*
 * Turns the touches of one finger into presses and clicks, and copies trees of nodes. A touch
 * enters through began, which claims the finger, and goes on through follow; both report through
 * tell, which notices when a listener has taken the widget away. All widgets share lastTap, so
 * that a quick double tap doesn't also press what appears under the finger after its first half.
 * For copies, cloneSelf makes the widget itself, clone adds what widgets have in common, and
 * copyTree leads down through the children.
 */
#include "engine/ui/Widget.h"

#include "engine/draw/Label.h"
#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Scheduler.h"
#include "engine/ui/ScrollingView.h"

namespace engine {

namespace {

Touch lastTap;  // number 0: it was long ago

void remember(const Touch& tap) {
    constexpr float moment = 0.5f;
    lastTap = tap;
    // After half a second the number is 0 again, which mayBeSecondHalf takes as no tap at all.
    Scheduler::get().onceAfterTouch(&lastTap, "", moment, [](float) { lastTap.number = 0; });
}

void copyPlace(const Node& from, Node& to) {
    to.setName(from.name());
    to.setTag(from.tag());
    to.setOrder(from.order());
    to.setPosition(from.position());
    to.setAnchor(from.anchor());
    to.setScale(from.scaleX(), from.scaleY());
    to.setRotation(from.rotation());
    to.setVisible(from.isVisible());
    to.setOpacity(from.opacity());
    to.setColour(from.colour());
}

Ptr<Node> copyPicture(const Node& node) {
    if (auto* sprite = dynamic_cast<const Sprite*>(&node)) {
        auto copy = Sprite::create(sprite->frame());
        copy->setFlippedX(sprite->isFlippedX());
        copy->setGrey(sprite->isGrey());
        copy->setSize(sprite->size());
        return copy;
    }
    if (auto* label = dynamic_cast<const Label*>(&node)) {
        auto copy = Label::create(label->text());
        copy->setStyle(label->style());
        copy->setArea(label->area());
        return copy;
    }
    // Any other kind of node becomes a plain one of the same size, which still carries the copied
    // children.
    auto copy = Node::create();
    copy->setSize(node.size());
    return copy;
}

Ptr<Node> copyTree(const Node& node) {
    // Tested first, because clone copies place and children by itself.
    if (auto* widget = dynamic_cast<const Widget*>(&node)) return widget->clone();
    if (auto* skeleton = dynamic_cast<const Skeleton*>(&node)) {
        auto copy = Skeleton::create(skeleton->figure());
        copyPlace(node, *copy);
        if (skeleton->isPlaying()) copy->play(skeleton->movement());
        return copy;
    }
    auto copy = copyPicture(node);
    copyPlace(node, *copy);
    for (const Ptr<Node>& child : node.childrenInOrder()) copy->add(copyTree(*child));
    return copy;
}

}  // namespace

Ptr<Widget> Widget::create() {
    return make<Widget>();
}

Widget::Widget() {
    setAnchor({0.5f, 0.5f});
}

Widget::~Widget() = default;

// ---- touches

void Widget::onClick(ClickListener listener) {
    clicked = std::move(listener);
    listen();
}

void Widget::onTouch(TouchPhaseListener listener) {
    touchedBy = std::move(listener);
    listen();
}

bool Widget::isTouchable() const {
    // Below 0 nobody has called setTouchable, and the widget is touchable when someone listens or
    // its type asks for it.
    if (touchable >= 0) return touchable > 0;
    return clicked || touchedBy || isTouchableByNature();
}

void Widget::setTouchable(bool touchable) {
    this->touchable = touchable;
    listen();
}

void Widget::listen() {
    // Switching touches off doesn't unregister the listener; began asks isTouchable again for each
    // touch.
    if (!isTouchable()) return;
    if (!listener) {
        listener = make<TouchListener>();
        listener->began = [this](const Touch& touch) { return began(touch); };
        listener->moved = [this](const Touch& touch) { follow(TouchPhase::moved, touch); };
        listener->ended = [this](const Touch& touch) { follow(TouchPhase::ended, touch); };
        listener->cancelled = [this](const Touch& touch) { follow(TouchPhase::cancelled, touch); };
    }
    Touches::get().listen(this, listener);
}

// A second finger does nothing, nor does the second half of a double tap on something else, but neither must
// reach what lies below.
bool Widget::began(const Touch& touch) {
    if (!isTouchable() || !hits(touch.position)) return false;
    // With lastTap.number 7, a widget whose own press has number 7 or more reacts again, so fast
    // tapping on one button counts. One with number 3 ignores a touch 30 away from that tap and
    // accepts one 50 away.
    const bool isMeant = press.number >= lastTap.number || !mayBeSecondHalf(touch.position);
    if (finger == noFinger && isMeant) {
        finger = touch.id;
        under = true;
        tell(TouchPhase::began, touch);
    }
    listener->swallow = swallows;  // the listeners may have changed it for this very touch
    return true;
}

void Widget::follow(TouchPhase phase, const Touch& touch) {
    if (touch.id != finger) return;
    // Keeps the widget alive until the end, even if a listener drops the last reference to it.
    const Ptr<Widget> alive = this;
    under = phase != TouchPhase::cancelled && hits(touch.position);
    if (phase == TouchPhase::moved) {
        tell(phase, touch);
        return;
    }
    const bool isRelease = std::exchange(under, false);
    // Free before anybody is told: a listener that causes cancelPress then finds no finger, and
    // the touch doesn't end twice.
    finger = noFinger;
    if (isRelease && (clicked || touchedBy)) remember(touch);  // else it brings nothing: he has missed
    const bool isStillThere = tell(isRelease ? TouchPhase::ended : TouchPhase::cancelled, touch);
    if (!isRelease || !isStillThere || !clicked) return;
    const ClickListener held = clicked;  // it may set another one
    held(this);
}

// False when a listener has taken the widget away: then it sends nothing more.
bool Widget::tell(TouchPhase phase, const Touch& touch) {
    const auto isThere = [=, this] { return phase == TouchPhase::cancelled || Touches::reach(this); };
    press = touch;
    // The widget's own reaction comes first, so the listener already sees its result, such as a
    // slider's new percentage.
    touched(phase, touch);
    if (touchedBy && isThere()) {
        const TouchPhaseListener held = touchedBy;
        held(this, phase);
    }
    if (isThere()) return true;
    finger = noFinger;
    under = false;
    return false;
}

bool Widget::mayBeSecondHalf(Vec2 place) {
    constexpr float near = 40;
    return lastTap.number != 0 && place.distance(lastTap.position) < near;
}

// It may come back with another meaning.
void Widget::onLeave() {
    Node::onLeave();
    // While a tap is remembered, 0 is below its number, so on return the widget is treated like
    // any other that wasn't tapped.
    press.number = 0;
}

void Widget::cancelPress() {
    // A copy, because tell writes to press while follow is still using its touch. Without a press,
    // follow returns at once.
    follow(TouchPhase::cancelled, Touch(press));
}

bool Widget::hits(Vec2 world) const {
    const Transform place = toWorld();
    // A scale of 0 leaves no inverse to bring the point into the widget's space.
    if (place.a * place.d == place.b * place.c) return false;  // squeezed to nothing
    if (!Rect{{}, size()}.contains(place.inverse().apply(world))) return false;
    // A part that is scrolled out of any view around the widget can't be hit.
    for (const Node* node = parent(); node; node = node->parent()) {
        const auto* view = dynamic_cast<const ScrollingView*>(node);
        if (view && !view->shows(world)) return false;
    }
    return true;
}

// ---- look

void Widget::setSize(Size size) {
    if (!size.isFinite()) return;
    hasOwnSize = true;
    Node::setSize(size);
}

void Widget::fitTo(Size picture) {
    // Pictures and texts set the size only until setSize has been called once.
    if (!hasOwnSize) Node::setSize(picture);
}

void Widget::setBright(bool bright) {
    this->bright = bright;
}
void Widget::setHighlighted(bool highlighted) {
    this->highlighted = highlighted;
}

// ---- copies

Ptr<Widget> Widget::clone() const {
    Ptr<Widget> copy = cloneSelf();
    copyPlace(*this, *copy);
    // Past the virtual setSize, which would mark the size as the widget's own, or set a fixed area
    // in a text.
    copy->Node::setSize(size());
    copy->hasOwnSize = hasOwnSize;
    copy->note = note;
    copy->touchable = touchable;
    copy->swallows = swallows;
    copy->setBright(bright);
    copy->setHighlighted(highlighted);
    // Only now is touchable copied, on which listen depends. The click and touch listeners
    // themselves aren't taken over.
    copy->listen();
    for (const Ptr<Node>& child : childrenToClone()) copy->add(copyTree(*child));
    return copy;
}

Ptr<Widget> Widget::cloneSelf() const {
    return Widget::create();
}

}  // namespace engine
