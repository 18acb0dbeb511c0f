#pragma once

#include <climits>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

namespace engine {

class Action;
class Painter;
class TouchListener;

constexpr int forever = INT_MAX;

// A place on the stage: position, scale, rotation, fading, and children that move with it. Pictures, texts,
// layers and widgets are nodes. Setters ignore numbers that are not finite.
//
// Child operations are virtual, since pages send them on to a layer of theirs; the engine itself never goes
// through them, and Node::add() and its companions stay callable.
class Node : public Object {
public:
    static Ptr<Node> create();
    Node();
    ~Node() override;

    // Hooks. Overrides call the base version. Enter and leave may be called by hand, and twice.
    virtual void onEnter();  // the base marks the node as on stage, then lets its children enter
    virtual void onEnterFinished();
    virtual void onLeaveBegins();
    virtual void onLeave();
    virtual void cleanUp();  // ends the actions, updates and timers of the whole subtree
    bool isOnStage() const { return onStage; }
    bool isActive() const override { return onStage && !paused; }

    // Children. A child that has a parent is taken from it first, without clean-up. One's own ancestor:
    // refused.
    void add(const Ptr<Node>& child) {
        addChild(child, child ? child->order() : 0, child ? child->tag() : 0);
    }
    void add(const Ptr<Node>& child, int order) { addChild(child, order, child ? child->tag() : 0); }
    void add(const Ptr<Node>& child, int order, int tag) { addChild(child, order, tag); }
    virtual void addChild(const Ptr<Node>& child, int order, int tag);
    virtual Node* findTag(int tag) const;  // direct children; null when there is none
    virtual Node* findName(std::string_view name) const;
    virtual int childCount() const;
    virtual std::vector<Ptr<Node>> childrenInOrder() const;  // a copy, in drawing order
    virtual void remove(Node* child, bool cleanUp = true);   // without clean-up: actions and timers are kept
    virtual void removeTag(int tag, bool cleanUp = true);
    virtual void removeName(std::string_view name, bool cleanUp = true);
    virtual void removeAll(bool cleanUp = true);
    void removeFromParent(bool cleanUp = true);
    Node* findDeep(std::string_view name) const;  // anywhere below, nearest level first
    Node* parent() const { return above; }

    // Place. Rotation in degrees clockwise; the anchor is the point of the content rectangle (0 to 1) that
    // lies on the position, and the pivot.
    Vec2 position() const { return place; }
    void setPosition(Vec2 position) {
        if (position.isFinite()) place = position;
    }
    void setPosition(float x, float y) { setPosition(Vec2{x, y}); }
    void setX(float x) { setPosition(Vec2{x, place.y}); }
    void setY(float y) { setPosition(Vec2{place.x, y}); }
    float scaleX() const { return scaling.x; }
    float scaleY() const { return scaling.y; }
    float scale() const { return scaling.x; }
    virtual void setScale(float x, float y);
    void setScale(float both) { setScale(both, both); }
    void setScaleX(float x) { setScale(x, scaling.y); }
    float rotation() const { return degrees; }
    void setRotation(float degreesClockwise);
    float tilt() const { return tilted; }  // degrees about the horizontal axis: a vertical squeeze
    void setTilt(float degrees);
    Vec2 anchor() const { return anchoring; }
    virtual void setAnchor(Vec2 anchor);
    Size size() const { return content; }
    virtual void setSize(Size size);  // unscaled
    void setWidth(float width) { setSize({width, content.height}); }
    Rect boundingBox() const;  // in the parent's space

    // Higher is drawn later, negative behind the parent's own picture.
    int order() const { return drawOrder; }
    void setOrder(int order);
    int tag() const { return number; }
    void setTag(int tag) { number = tag; }
    const std::string& name() const { return title; }
    void setName(std::string name) { title = std::move(name); }
    void* userData() const { return data; }  // not owned
    void setUserData(void* userData) { data = userData; }

    bool isVisible() const { return visible; }  // its own flag; hides the subtree, stops nothing
    void setVisible(bool visible);
    uint8_t opacity() const { return fade; }  // multiplies down the tree
    virtual void setOpacity(uint8_t opacity);
    Colour colour() const { return tint; }  // its own only
    virtual void setColour(Colour colour);

    // Spaces. World is the design space of the window.
    Transform toParent() const;  // from its own content space into the parent's
    Transform toWorld() const;
    Vec2 toWorld(Vec2 own) const { return toWorld().apply(own); }
    Vec2 fromWorld(Vec2 world) const { return toWorld().inverse().apply(world); }
    Vec2 toWorldFromAnchor(Vec2 fromAnchor) const;
    Vec2 fromWorldToAnchor(Vec2 world) const;

    // Actions and time. What is started off stage waits and begins on entering.
    void run(const Ptr<Action>& action);
    void stopActions();
    int actionCount() const;
    void pause();  // its actions, updates and timers, not its children's; a flag
    void resume();
    void scheduleUpdate(int priority = 0);
    void unscheduleUpdate();
    void schedule(const std::string& key, float interval, std::function<void(float seconds)> callback,
                  int repeats = forever, float delay = 0);
    void scheduleOnce(const std::string& key, float delay, std::function<void(float seconds)> callback);
    // The same, counted from the next frame on: this one's time, which may be long, lies before the touch.
    void scheduleAfterTouch(const std::string& key, float delay, std::function<void(float seconds)> callback);
    void unschedule(const std::string& key);

    // Drawing. visit() draws the subtree, draw() the node's own picture in its content space. Opacity from 0
    // to 1; draw() gets it with the node's own and all above it multiplied in.
    virtual void visit(Painter& painter, const Transform& parentToWorld, float parentOpacity);
    virtual void draw(Painter& painter, const Transform& toWorld, float opacity);

protected:
    // The point of the content that lies on the position, and the one that scale and rotation turn about:
    // both the anchor's, but a layer always lies with its corner on the position. Call reshape() when an
    // override would answer something else than before.
    virtual Vec2 anchorOffset() const;
    virtual Vec2 pivot() const { return anchorOffset(); }
    void reshape() { reshaped = true; }

private:
    friend class Actions;
    friend class Touches;
    friend class Stage;
    void detach(Node* child, bool cleanUp);
    void released(Node* child, bool cleanUp);
    inline Transform ownTransform() const;
    void calculateShape() const;
    void sortChildren() const;
    bool isWithin(const Node* ancestor) const;
    bool drawsBefore(const Node& other) const {
        return drawOrder != other.drawOrder ? drawOrder < other.drawOrder : arrival < other.arrival;
    }

    // What drawing reads stands first.
    bool visible = true;
    bool onStage = false, enterIsFinished = false, paused = false;
    bool listensToTouches = false;
    bool actionsHeld = false;           // by Actions::pauseAll()
    mutable bool reshaped = false;      // all of the own transform but the position is to be calculated anew
    mutable bool orderChanged = false;  // the children are to be sorted
    uint8_t fade = 255;
    Colour tint;
    Vec2 place;
    mutable Transform shape;  // from the content to the position
    mutable std::vector<Ptr<Node>> children;
    Size content;

    Vec2 scaling = {1, 1}, anchoring;
    float degrees = 0, tilted = 0;
    int drawOrder = 0;
    unsigned arrival = 0;  // equal orders are drawn in the order of adding
    int number = -1;
    Action* lastAction = nullptr;  // that was started and still runs
    Node* above = nullptr;
    std::string title;
    void* data = nullptr;
};

}  // namespace engine
