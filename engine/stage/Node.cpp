/*
 * Keeps a tree in which a parent holds its children by Ptr and a child points back plainly.
 * Children come in through addChild() and leave through released(), which run the stage hooks. As
 * a hook may change the tree, the steps around it compare arrival numbers to see whether a node is
 * still in its place. Changes of shape or order only mark a cached result as stale; it is made
 * anew when next needed. visit() walks the tree in drawing order and hands transformation and
 * opacity down.
 */
#include "engine/stage/Node.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Scheduler.h"
#include "engine/stage/Touches.h"

namespace engine {

namespace {

constexpr double radiansPerDegree = 3.14159265358979323846 / 180;

// Shared by the whole tree. Each addition takes the next number, so a node whose number has
// changed was added again meanwhile, be it to the same parent.
unsigned arrivals = 0;

// Thousands of soldiers are more than the processor's cache holds: the next node is fetched while this one is
// drawn.
void fetch(const Node* node) {
    constexpr int cacheLine = 64;
    const char* const memory = reinterpret_cast<const char*>(node);
    __builtin_prefetch(memory);
    __builtin_prefetch(memory + cacheLine);
}

// Hooks may change the list of children. Each child that is still in the place that it had gets the call.
template <class Children, class Call>
void forEachCopied(const Children& children, Call call) {
    // The copied Ptrs keep the children alive until the walk is over, even if a call removes them.
    const Children copy = children;
    for (const auto& child : copy) call(child.get());
}

}  // namespace

Ptr<Node> Node::create() {
    return make<Node>();
}

Node::Node() = default;

Node::~Node() {
    Actions::get().stopAll(this);
    Touches::get().removeListeners(this);
    // Only members and stack objects die while they have a parent.
    if (above) std::erase_if(above->children, [this](const Ptr<Node>& each) { return each.get() == this; });
    // Taken out of the member first, so that no leave hook can change the list being walked. There
    // is no clean-up: a child that someone else holds keeps its timers.
    const std::vector<Ptr<Node>> orphans = std::move(children);
    children.clear();
    for (const Ptr<Node>& child : orphans) {
        child->above = nullptr;  // its hooks must not meet a parent that is half gone
        released(child, false);
    }
}

// ---- on and off the stage

void Node::onEnter() {
    onStage = true;
    // A child that a hook adds meanwhile has entered by that. One that takes this node away, or elsewhere,
    // ends the walk.
    const unsigned before = arrivals, place = arrival;
    forEachCopied(children, [=, this](Node* child) {
        const bool isHere = onStage && arrival == place;
        // A hook may take out a child of the copy and add it again. If before is 7, that child now
        // has 8 or more and is skipped, as addChild() has let it enter already.
        if (!isHere || child->above != this || child->arrival > before) return;
        child->onEnter();
        // By hand, and the child came in between.
        if (enterIsFinished && child->onStage && !child->enterIsFinished) child->onEnterFinished();
    });
}

void Node::onEnterFinished() {
    // Set before the walk, so that a child added by a hook gets both enter calls from addChild().
    enterIsFinished = true;
    const unsigned before = arrivals, place = arrival;
    forEachCopied(children, [=, this](Node* child) {
        const bool isHere = enterIsFinished && arrival == place;
        if (isHere && child->above == this && child->arrival <= before) child->onEnterFinished();
    });
}

void Node::onLeaveBegins() {
    enterIsFinished = false;
    forEachCopied(children, [this](Node* child) {
        if (child->above == this) child->onLeaveBegins();
    });
}

void Node::onLeave() {
    // Cleared before the walk: a child that a hook adds from here on does not enter.
    onStage = false;
    forEachCopied(children, [this](Node* child) {
        if (child->above == this) child->onLeave();
    });
}

void Node::cleanUp() {
    Actions::get().stopAll(this);
    Scheduler::get().cancelAll(this);
    forEachCopied(children, [this](Node* child) {
        if (child->above == this) child->cleanUp();
    });
}

// ---- children

void Node::addChild(const Ptr<Node>& child, int order, int tag) {
    if (!child) return log("[warn]%s \"%s\": no child to add", describe().c_str(), title.c_str());
    // True for the node itself as well. A ring of parents would make the walks up and down the
    // tree endless.
    if (isWithin(child)) {
        return log("[warn]%s \"%s\" cannot be added below itself", child->describe().c_str(),
                   child->title.c_str());
    }
    const Ptr<Node> held = child;  // the caller's Ptr may be the one in the old parent
    const unsigned oldPlace = held->arrival;
    if (held->above) held->above->detach(held, false);
    if (held->arrival != oldPlace) return;  // its leave hook has found it another place

    held->drawOrder = order;
    held->number = tag;
    const unsigned place = held->arrival = ++arrivals;
    held->above = this;
    // Appending keeps the list sorted unless the new order is lower than the last one's: after 0
    // and 5, another 5 fits, since it arrived later, but a 3 needs a sort.
    if (!children.empty() && order < children.back()->drawOrder) orderChanged = true;
    children.push_back(held);

    if (!onStage) return;
    held->onEnter();
    // The enter hook may have taken the child away or added it anew; the second call is then not
    // this one's to make.
    if (enterIsFinished && held->onStage && held->arrival == place) held->onEnterFinished();
}

bool Node::isWithin(const Node* ancestor) const {
    for (const Node* node = this; node; node = node->above) {
        if (node == ancestor) return true;
    }
    return false;
}

void Node::detach(Node* child, bool cleanUp) {
    const auto found = std::find_if(children.begin(), children.end(),
                                    [child](const Ptr<Node>& each) { return each.get() == child; });
    // Null, or a node that is not a direct child, is not found and nothing happens; the callers
    // rely on that.
    if (found == children.end()) return;
    // Keeps the child alive through its hooks once the list has let go of it.
    const Ptr<Node> held = std::move(*found);
    children.erase(found);
    released(held, cleanUp);
}

// The child is out of the list already, so that its hooks may remove it again without harm; it still knows
// its parent while they run. The last two may also give it a new place.
void Node::released(Node* child, bool cleanUp) {
    const unsigned place = child->arrival;
    if (child->onStage || child->enterIsFinished) child->onLeaveBegins();
    if (child->onStage) child->onLeave();
    // If the child came as 5 and its leave hook added it to another node as 9, it belongs there
    // now: neither the clean-up nor the clearing of its parent may touch it.
    if (cleanUp && child->arrival == place) child->cleanUp();
    if (child->arrival == place) child->above = nullptr;
    Touches::get().cancel(child);
}

void Node::remove(Node* child, bool cleanUp) {
    if (child) detach(child, cleanUp);
}

void Node::removeTag(int tag, bool cleanUp) {
    // The base search is named, since an override may look in another node, whose children
    // detach() would not find here.
    detach(Node::findTag(tag), cleanUp);
}
void Node::removeName(std::string_view name, bool cleanUp) {
    detach(Node::findName(name), cleanUp);
}

void Node::removeAll(bool cleanUp) {
    forEachCopied(children, [this, cleanUp](Node* child) { detach(child, cleanUp); });
}

void Node::removeFromParent(bool cleanUp) {
    if (above) above->detach(this, cleanUp);
}

Node* Node::findTag(int tag) const {
    // Sorted first, so that of several children with the same tag the one drawn first is found.
    // Nodes start with tag -1, so asking for that finds an untagged one.
    sortChildren();
    for (const Ptr<Node>& child : children) {
        if (child->number == tag) return child;
    }
    return nullptr;
}

Node* Node::findName(std::string_view name) const {
    sortChildren();
    for (const Ptr<Node>& child : children) {
        if (child->title == name) return child;
    }
    return nullptr;
}

Node* Node::findDeep(std::string_view name) const {
    std::vector<const Node*> level = {this}, below;
    // One turn per depth: level is searched while below gathers the next one. The search has just
    // sorted each node's children, so they are gathered in drawing order. The starting node's own
    // name is not compared.
    for (; !level.empty(); level.swap(below), below.clear()) {
        for (const Node* node : level) {
            if (Node* found = node->Node::findName(name)) return found;
            below.insert(below.end(), node->children.begin(), node->children.end());
        }
    }
    return nullptr;
}

int Node::childCount() const {
    return static_cast<int>(children.size());
}

std::vector<Ptr<Node>> Node::childrenInOrder() const {
    sortChildren();
    return children;
}

void Node::sortChildren() const {
    if (!orderChanged) return;
    orderChanged = false;
    const auto drawnBefore = [](const Ptr<Node>& a, const Ptr<Node>& b) { return a->drawsBefore(*b); };
    // A new order number often leaves the sequence as it was. std::sort may swap equals, but
    // arrival numbers leave no two children equal.
    if (!std::is_sorted(children.begin(), children.end(), drawnBefore)) {
        std::sort(children.begin(), children.end(), drawnBefore);
    }
}

void Node::setOrder(int order) {
    if (order == drawOrder) return;
    // The arrival number stays: of two children with order 0, the first one set to 1 and back to 0
    // is drawn first again.
    drawOrder = order;
    if (above) above->orderChanged = true;
}

// ---- place and look

void Node::setScale(float x, float y) {
    // One bad number rejects both; it would otherwise spread through the transformations of the
    // whole subtree.
    if (!std::isfinite(x) || !std::isfinite(y)) return;
    scaling = {x, y};
    reshape();
}

void Node::setRotation(float degreesClockwise) {
    if (!std::isfinite(degreesClockwise)) return;
    degrees = degreesClockwise;
    reshape();
}

void Node::setTilt(float degrees) {
    if (!std::isfinite(degrees)) return;
    tilted = degrees;
    reshape();
}

void Node::setAnchor(Vec2 anchor) {
    if (!anchor.isFinite()) return;
    anchoring = anchor;
    reshape();
}

void Node::setSize(Size size) {
    if (!size.isFinite()) return;
    content = size;
    reshape();
}

void Node::setVisible(bool visible) {
    this->visible = visible;
}
void Node::setOpacity(uint8_t opacity) {
    fade = opacity;
}
void Node::setColour(Colour colour) {
    tint = colour;
}

Rect Node::boundingBox() const {
    return toParent().bounds({{}, content});
}
Vec2 Node::anchorOffset() const {
    return {anchoring.x * content.width, anchoring.y * content.height};
}

// ---- spaces

// The position changes all the time, the rest of the transformation rarely.
inline Transform Node::ownTransform() const {
    if (reshaped) calculateShape();
    Transform result = shape;
    result.tx += place.x;
    result.ty += place.y;
    return result;
}

void Node::calculateShape() const {
    reshaped = false;
    // The matrix turns counter-clockwise, hence the minus. At 90 degrees the cosine is 0 and the
    // sine -1, so the content's x axis (1, 0) comes to point to (0, -1), downwards.
    const double angle = -degrees * radiansPerDegree;
    const float cosine = degrees == 0 ? 1 : static_cast<float>(std::cos(angle));
    const float sine = degrees == 0 ? 0 : static_cast<float>(std::sin(angle));
    // A tilt of 60 degrees halves the height, as its cosine is 0.5.
    const float squeeze = tilted == 0 ? 1 : static_cast<float>(std::cos(tilted * radiansPerDegree));
    const float height = scaling.y * squeeze;
    shape = {cosine * scaling.x, sine * scaling.x, -sine * height, cosine * height, 0, 0};
    const Vec2 centre = pivot();
    // Moves the pivot to centre - anchorOffset(), whatever the scale and rotation; tx and ty must
    // still be 0 here. For a plain node that is 0, the position itself. A layer of 800 by 600
    // anchored in its middle turns about (400, 300) from its position.
    const Vec2 shift = centre - anchorOffset() - shape.apply(centre);
    shape.tx = shift.x;
    shape.ty = shift.y;
}

Transform Node::toParent() const {
    return ownTransform();
}

Transform Node::toWorld() const {
    Transform result = ownTransform();
    for (const Node* node = above; node; node = node->above) result = result.then(node->ownTransform());
    return result;
}

Vec2 Node::toWorldFromAnchor(Vec2 fromAnchor) const {
    return toWorld(fromAnchor + anchorOffset());
}
Vec2 Node::fromWorldToAnchor(Vec2 world) const {
    return fromWorld(world) - anchorOffset();
}

// ---- actions and time

void Node::run(const Ptr<Action>& action) {
    Actions::get().run(this, action);
}
void Node::stopActions() {
    Actions::get().stopAll(this);
}
int Node::actionCount() const {
    return Actions::get().count(this);
}
void Node::pause() {
    // Nobody is told: Scheduler asks isActive() in each step, and a waiting timer gains no time.
    paused = true;
}

void Node::resume() {
    paused = false;
    Actions::get().resume(this);
}

void Node::scheduleUpdate(int priority) {
    Scheduler::get().everyFrame(this, priority);
}
void Node::unscheduleUpdate() {
    Scheduler::get().stopEveryFrame(this);
}

void Node::schedule(const std::string& key, float interval, std::function<void(float)> callback, int repeats,
                    float delay) {
    Scheduler::get().every(this, key, interval, std::move(callback), repeats, delay);
}

void Node::scheduleOnce(const std::string& key, float delay, std::function<void(float)> callback) {
    schedule(key, delay, std::move(callback), 0);
}

void Node::scheduleAfterTouch(const std::string& key, float delay, std::function<void(float)> callback) {
    Scheduler::get().onceAfterTouch(this, key, delay, std::move(callback));
}

void Node::unschedule(const std::string& key) {
    Scheduler::get().cancel(this, key);
}

// ---- drawing

void Node::visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) {
    if (!visible || fade == 0) return;
    const Transform world = ownTransform().then(parentToWorld);
    // A fade of 51 below an opacity of 0.5 gives 0.5 * 51 / 255 = 0.1.
    const float opacity = fade == 255 ? parentOpacity : parentOpacity * fade / 255;
    if (children.empty()) return draw(painter, world, opacity);

    sortChildren();
    size_t next = 0;
    // With orders -2, 0 and 3, the first child is drawn, then the node's own picture over it, then
    // the other two.
    while (next < children.size() && children[next]->drawOrder < 0) {
        children[next++]->visit(painter, world, opacity);
    }
    draw(painter, world, opacity);
    while (next < children.size()) {
        if (next + 1 < children.size()) fetch(children[next + 1].get());
        children[next++]->visit(painter, world, opacity);
    }
}

void Node::draw(Painter&, const Transform&, float) {}

}  // namespace engine
