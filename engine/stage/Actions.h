#pragma once

#include <functional>
#include <vector>

#include "engine/stage/Node.h"

namespace engine {

// A change that takes its time: started on a node, stepped every frame until it is over. One object runs on
// one node; copy() gives another that runs on its own.
class Action : public Object {
public:
    virtual Ptr<Action> copy() const = 0;
    virtual Ptr<Action> reverse() const;  // null where there is none

    virtual void start(Node* node) { target = node; }  // inside run(); again for each round of a repeat()
    virtual float step(float seconds) = 0;  // answers the unused rest of the time once it is over, else -1
    virtual bool isInstant() const { return false; }  // still runs when the step before it removed the node
    Node* node() const { return target; }

protected:
    Node* target = nullptr;  // lives as long as the action runs; held during each step

private:
    friend class Actions;
    Action *before = nullptr, *after = nullptr;  // started next to it on the same node
    size_t place = 0;                            // among all that run
    bool justStarted = false;
    bool held = false;  // by Actions::pauseAll()
};

// Makers of actions. Times in seconds; a step's surplus time goes into the next step of its sequence.
Ptr<Action> sequence(std::vector<Ptr<Action>> steps);
Ptr<Action> together(std::vector<Ptr<Action>> actions);  // ends with the longest
Ptr<Action> repeat(const Ptr<Action>& action, int times = forever);
Ptr<Action> wait(float seconds);

Ptr<Action> moveBy(float seconds, Vec2 way);
Ptr<Action> moveTo(float seconds, Vec2 end);
Ptr<Action> curveTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end);  // cubic, in the parent's space
Ptr<Action> jumpTo(float seconds, Vec2 end, float height, int jumps);
Ptr<Action> rotateBy(float seconds, float degreesClockwise);
Ptr<Action> tiltBy(float seconds, float degrees);  // about the horizontal axis: a vertical squeeze
Ptr<Action> scaleTo(float seconds, float scale);
Ptr<Action> scaleTo(float seconds, float x, float y);
Ptr<Action> scaleBy(float seconds, float factor);  // its reverse ends at the start scale
Ptr<Action> fadeIn(float seconds);
Ptr<Action> fadeOut(float seconds);
Ptr<Action> fadeTo(float seconds, uint8_t opacity);
Ptr<Action> blink(float seconds, int times);

Ptr<Action> easeIn(const Ptr<Action>& action, float rate = 2);
Ptr<Action> easeSineIn(const Ptr<Action>& action);
Ptr<Action> easeElasticInOut(const Ptr<Action>& action);

// Instant steps: no frame is lost by them.
Ptr<Action> call(std::function<void()> function);
Ptr<Action> callWithNode(std::function<void(Node*)> function);
Ptr<Action> removeSelf();
Ptr<Action> setScaleStep(float scale);
Ptr<Action> showStep();
Ptr<Action> hideStep();

// All running actions. They wait while their node is off stage or paused, and end silently with it.
class Actions {
public:
    static Actions& get();

    // Counts from this moment; started inside an update or timer, from the end of that frame.
    void run(Node* node, const Ptr<Action>& action);
    void stopAll(Node* node);  // silently
    int count(const Node* node) const;

    // Stops actions only: timers, updates, skeletons and whatever starts later go on. Answers the nodes it
    // stopped; nodes that were stopped already are not among them.
    std::vector<Ptr<Node>> pauseAll(const Node* tree = nullptr);  // null: wherever they run
    void resume(const std::vector<Ptr<Node>>& nodes);
    void resume(Node* node);

    void step(float seconds);
    bool isStopped() const;  // whether the action that is being stepped has been stopped meanwhile

private:
    Actions();
    struct State;
    State* state;
};

}  // namespace engine
