/*
 * Builds the actions that move, fade, call and combine. All of them share one contract: step()
 * answers -1 while the action runs, and the seconds it did not need once it is over. Timed turns
 * those seconds into a part from 0 to 1, which Change hands to a small plan struct and Eased first
 * bends through a pace function. Sequence, Together and Repeat pass the unused seconds on, so
 * chains lose no time at frame borders. Plans read the node's values in begin(), at each start, so
 * an action can run again from wherever the node then is.
 */
#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/stage/Actions.h"

namespace engine {

namespace {

constexpr float pi = 3.14159265f;

// ---- changes that take a time

class Timed : public Action {
public:
    // A negative, infinite or NaN length becomes 0; such an action shows its end in the first step
    // and is over.
    explicit Timed(float seconds) : duration(std::isfinite(seconds) ? std::max(seconds, 0.0f) : 0) {}

    void start(Node* node) override {
        Action::start(node);
        elapsed = 0;
    }

    // With a duration of 0.5, a step of 0.3 shows part 0.6 and answers -1; a second one brings
    // elapsed to 0.6, shows exactly 1 and answers the surplus 0.1. An end accepted within the
    // tolerance has a rest of 0, not a negative one, which would mean still running.
    float step(float seconds) override {
        constexpr double tolerance = 1e-5;  // frame times are rounded: no frame more because of that
        elapsed += seconds;
        if (elapsed + tolerance < duration) {
            show(static_cast<float>(elapsed / duration));
            return -1;
        }
        show(1);
        return static_cast<float>(std::max(elapsed - duration, 0.0));
    }

    virtual void show(float part) = 0;  // 0 at the start, 1 at the end; easing may lead outside

    const float duration;

private:
    double elapsed = 0;
};

// The plan says what changes: begin() looks at the node, show() sets it, reversed() is there where it can be.
template <class Plan>
class Change : public Timed {
public:
    Change(float seconds, Plan plan) : Timed(seconds), plan(plan) {}

    // The plan may carry values from an earlier begin(); the copy's own start() overwrites them.
    Ptr<Action> copy() const override { return make<Change>(duration, plan); }
    Ptr<Action> reverse() const override {
        // Plans without reversed(), such as MoveTo, whose end is fixed, give null.
        if constexpr (requires { plan.reversed(); }) return make<Change>(duration, plan.reversed());
        return nullptr;
    }
    void start(Node* node) override {
        Timed::start(node);
        plan.begin(*node);
    }
    void show(float part) override { plan.show(*target, part); }

private:
    Plan plan;
};

template <class Plan>
Ptr<Action> change(float seconds, Plan plan) {
    return make<Change<Plan>>(seconds, plan);
}

template <class Value>
Value between(Value from, Value to, float part) {
    return part == 1 ? to : from + (to - from) * part;  // the end is met exactly
}

struct Wait {
    void begin(Node&) {}
    void show(Node&, float) {}
    Wait reversed() const { return {}; }
};

// Several of them add up: each moves the node on from where the others have brought it.
struct MoveBy {
    Vec2 way, from = {}, last = {};

    void begin(Node& node) { from = last = node.position(); }
    void show(Node& node, float part) {
        // What others moved since the last show goes into the start point. With a way of 10 from
        // 0, part 0.5 sets 5; if another action brings the node to 8, from becomes 3 and part 0.6
        // sets 9.
        from += node.position() - last;
        last = from + way * part;
        node.setPosition(last);
    }
    MoveBy reversed() const { return {-way}; }
};

struct MoveTo {
    Vec2 end, from = {};

    void begin(Node& node) { from = node.position(); }
    void show(Node& node, float part) { node.setPosition(between(from, end, part)); }
};

struct CurveTo {
    Vec2 control1, control2, end, from = {};

    void begin(Node& node) { from = node.position(); }
    void show(Node& node, float part) {
        // The four weights of the cubic curve add up to 1; at part 1 the end alone is left.
        const float left = 1 - part;
        node.setPosition(from * (left * left * left) + control1 * (3 * left * left * part) +
                         control2 * (3 * left * part * part) + end * (part * part * part));
    }
};

struct JumpTo {
    Vec2 end;
    float height;
    int jumps;
    Vec2 from = {};

    void begin(Node& node) { from = node.position(); }
    void show(Node& node, float part) {
        // The fraction of the current jump; 4 * jump * (1 - jump) is 0 at both its ends and 1 in
        // its middle. With 2 jumps, part 0.25 gives 0.5 and so the full height, and part 1 gives
        // 0: the node lands on end.
        const float jump = part * jumps - std::floor(part * jumps);
        node.setPosition(between(from, end, part) + Vec2{0, height * 4 * jump * (1 - jump)});
    }
};

struct RotateBy {
    float degrees, from = 0;

    void begin(Node& node) {
        from = node.rotation();
        // Whole turns are dropped, so the picture stays the same: 36100 becomes 100.
        if (std::abs(from) > 36000) from = std::fmod(from, 360.0f);  // an endless spin keeps its precision
    }
    void show(Node& node, float part) { node.setRotation(from + degrees * part); }
    RotateBy reversed() const { return {-degrees}; }
};

struct TiltBy {
    float degrees, from = 0;

    void begin(Node& node) { from = node.tilt(); }
    void show(Node& node, float part) { node.setTilt(from + degrees * part); }
    TiltBy reversed() const { return {-degrees}; }
};

struct ScaleTo {
    Vec2 end, from = {};

    void begin(Node& node) { from = {node.scaleX(), node.scaleY()}; }
    void show(Node& node, float part) {
        const Vec2 scale = between(from, end, part);
        node.setScale(scale.x, scale.y);
    }
};

struct ScaleBy {
    float factor;
    bool divides = false;  // so that the reverse ends exactly at the start scale
    ScaleTo way = {};

    void begin(Node& node) {
        way.begin(node);
        // By factor 1.5, scale 2 grows to 3, and the reverse divides 3 by 1.5. Multiplying by a
        // rounded 1 / factor could miss the start.
        way.end = divides ? way.from / factor : way.from * factor;
    }
    void show(Node& node, float part) { way.show(node, part); }
    ScaleBy reversed() const { return {factor, !divides}; }
};

struct FadeTo {
    float end, from = 0;

    void begin(Node& node) { from = node.opacity(); }
    void show(Node& node, float part) {
        // Easing can lead past 1: from 0 to 255, a part of 1.1 gives 280.5, which does not fit in
        // uint8_t and has to be clamped before the cast.
        node.setOpacity(static_cast<uint8_t>(std::clamp(std::round(between(from, end, part)), 0.0f, 255.0f)));
    }
};

struct Blink {
    int times;
    bool wasVisible = true;

    void begin(Node& node) { wasVisible = node.isVisible(); }
    void show(Node& node, float part) {
        const float blink = part * times - std::floor(part * times);
        // Each blink is hidden in its first half and visible in its second: with 2 blinks, parts
        // from 0 to 0.25 hide the node. The end restores what begin() found, so a hidden node
        // stays hidden.
        node.setVisible(part == 1 ? wasVisible : blink >= 0.5f);
    }
};

// ---- easing: the same change at another pace

using Pace = float (*)(float part, float rate);

// Wraps one Timed and counts the time itself: the inner action is started, for its target and
// start values, but never stepped, only shown. The reverse keeps the pace, so a change that starts
// slowly also goes back slowly at first; it is null where the inner action has none.
class Eased : public Timed {
public:
    Eased(const Ptr<Timed>& inner, float seconds, Pace pace, float rate)
        : Timed(seconds), inner(inner), pace(pace), rate(rate) {}

    static Ptr<Action> create(const Ptr<Action>& action, Pace pace, float rate = 0);

    Ptr<Action> copy() const override { return create(inner->copy(), pace, rate); }
    Ptr<Action> reverse() const override { return create(inner->reverse(), pace, rate); }
    void start(Node* node) override {
        Timed::start(node);
        inner->start(node);
    }
    void show(float part) override { inner->show(pace(part, rate)); }

private:
    const Ptr<Timed> inner;
    const Pace pace;
    const float rate;
};

// ---- instant steps

class Instant : public Action {
public:
    explicit Instant(std::function<void(Node*)> function) : function(std::move(function)) {}

    Ptr<Action> copy() const override { return make<Instant>(function); }
    bool isInstant() const override { return true; }
    float step(float seconds) override {
        if (function) function(target);
        // Nothing was used up, so the next step of a sequence gets the whole time in the same
        // frame.
        return seconds;
    }

private:
    const std::function<void(Node*)> function;
};

// ---- actions made of others

using List = std::vector<Ptr<Action>>;

List copyAll(const List& list) {
    List copies;
    // Deep copies: each action holds its own target and progress, so two running owners must not
    // share one.
    for (const Ptr<Action>& action : list) copies.push_back(action->copy());
    return copies;
}

bool areInstant(const List& list) {
    return std::all_of(list.begin(), list.end(), [](const Ptr<Action>& each) { return each->isInstant(); });
}

// When a step removes the node, its remaining instant steps still run: a tip's line removes itself, then its
// parent, then calls back.
bool isCutOff(const Action& next) {
    // isStopped() speaks of the outermost action, the one that was given to Actions::run(); inner
    // steps are not in its list.
    return Actions::get().isStopped() && !next.isInstant();
}

class Sequence : public Action {
public:
    explicit Sequence(List steps) : steps(std::move(steps)) {}

    Ptr<Action> copy() const override { return make<Sequence>(copyAll(steps)); }
    bool isInstant() const override { return areInstant(steps); }
    void start(Node* node) override {
        Action::start(node);
        current = 0;
        // The others start when their turn comes, so that they read the node as their predecessor
        // left it.
        if (!steps.empty()) steps[0]->start(node);
    }
    // One call can go through several steps. With lengths of 0.5 and 0.3, a first call with 0.6
    // ends the first step, starts the second and gives it the remaining 0.1. An empty sequence
    // answers all of its time at once.
    float step(float seconds) override {
        while (current < steps.size()) {
            seconds = steps[current]->step(seconds);
            if (seconds < 0) return -1;
            if (++current == steps.size()) break;
            if (isCutOff(*steps[current])) return -1;
            steps[current]->start(target);
        }
        return seconds;
    }

private:
    const List steps;
    size_t current = 0;
};

class Together : public Action {
public:
    // The size comes from the member, as the parameter has been moved from by then; this needs
    // actions to be declared before over.
    explicit Together(List actions) : actions(std::move(actions)), over(this->actions.size()) {}

    Ptr<Action> copy() const override { return make<Together>(copyAll(actions)); }
    bool isInstant() const override { return areInstant(actions); }
    void start(Node* node) override {
        Action::start(node);
        std::fill(over.begin(), over.end(), false);
        for (const Ptr<Action>& action : actions) action->start(node);
    }
    float step(float seconds) override {
        float rest = seconds;
        bool isOver = true;
        for (size_t i = 0; i < actions.size(); ++i) {
            if (over[i]) continue;
            const float unused = isCutOff(*actions[i]) ? -1 : actions[i]->step(seconds);
            over[i] = unused >= 0;
            // The longest action leaves the smallest rest: lengths of 0.2 and 0.5 in one step of
            // 0.6 leave 0.4 and 0.1, so 0.1 is answered. Those that ended in earlier frames are
            // skipped and do not count.
            if (over[i]) rest = std::min(rest, unused);
            isOver = isOver && over[i];
        }
        return isOver ? rest : -1;
    }

private:
    const List actions;
    std::vector<bool> over;
};

class Repeat : public Action {
public:
    Repeat(const Ptr<Action>& action, int times) : action(action), times(times) {}

    Ptr<Action> copy() const override { return make<Repeat>(action->copy(), times); }
    void start(Node* node) override {
        Action::start(node);
        done = 0;
        action->start(node);
    }
    // With a length of 0.2, a step of 0.5 finishes two rounds and gives the third the last 0.1. An
    // endless repeat leaves done at 0, and with times at 0 the action is started but not stepped.
    float step(float seconds) override {
        while (done < times) {
            const float rest = action->step(seconds);
            if (rest < 0) return -1;
            if (times != forever && ++done == times) return rest;
            if (Actions::get().isStopped()) return -1;
            action->start(target);
            // Without this return, an endless repeat of instant steps would never leave the loop.
            if (rest >= seconds) return -1;  // has no length: one round a frame
            seconds = rest;
        }
        return seconds;
    }

private:
    const Ptr<Action> action;
    const int times;
    int done = 0;
};

}  // namespace

Ptr<Action> sequence(std::vector<Ptr<Action>> steps) {
    // Null entries are dropped, so the result of a reverse() that does not exist may be passed in.
    std::erase(steps, nullptr);
    return make<Sequence>(std::move(steps));
}

Ptr<Action> together(std::vector<Ptr<Action>> actions) {
    std::erase(actions, nullptr);
    return make<Together>(std::move(actions));
}

Ptr<Action> repeat(const Ptr<Action>& action, int times) {
    // Null becomes an empty sequence, so Repeat can use its action unchecked.
    return make<Repeat>(action ? action : sequence({}), times);
}

Ptr<Action> wait(float seconds) {
    return change(seconds, Wait{});
}
Ptr<Action> moveBy(float seconds, Vec2 way) {
    return change(seconds, MoveBy{way});
}
Ptr<Action> moveTo(float seconds, Vec2 end) {
    return change(seconds, MoveTo{end});
}
Ptr<Action> curveTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
    return change(seconds, CurveTo{control1, control2, end});
}
Ptr<Action> jumpTo(float seconds, Vec2 end, float height, int jumps) {
    return change(seconds, JumpTo{end, height, jumps});
}
Ptr<Action> rotateBy(float seconds, float degreesClockwise) {
    return change(seconds, RotateBy{degreesClockwise});
}
Ptr<Action> tiltBy(float seconds, float degrees) {
    return change(seconds, TiltBy{degrees});
}
Ptr<Action> scaleTo(float seconds, float scale) {
    return scaleTo(seconds, scale, scale);
}
Ptr<Action> scaleTo(float seconds, float x, float y) {
    return change(seconds, ScaleTo{{x, y}});
}
Ptr<Action> scaleBy(float seconds, float factor) {
    return change(seconds, ScaleBy{factor});
}
Ptr<Action> fadeIn(float seconds) {
    // Begins at the node's present opacity, not at 0: a node at 100 goes from 100 to 255.
    return fadeTo(seconds, 255);
}
Ptr<Action> fadeOut(float seconds) {
    return fadeTo(seconds, 0);
}
Ptr<Action> fadeTo(float seconds, uint8_t opacity) {
    return change(seconds, FadeTo{float(opacity)});
}
Ptr<Action> blink(float seconds, int times) {
    return change(seconds, Blink{times});
}

Ptr<Action> Eased::create(const Ptr<Action>& action, Pace pace, float rate) {
    // The cast gives null for null and for sequences, repeats and instant steps. These come back
    // as they were, and only a real action is reported.
    const Ptr<Timed> timed = dynamic_cast<Timed*>(action.get());
    if (timed) return make<Eased>(timed, timed->duration, pace, rate);
    if (action) reportFault("only a single change can be eased: it runs at an even pace");
    return action;
}

Ptr<Action> easeIn(const Ptr<Action>& action, float rate) {
    return Eased::create(
        action, [](float part, float rate) { return std::pow(part, rate); }, rate);
}

Ptr<Action> easeSineIn(const Ptr<Action>& action) {
    return Eased::create(action, [](float part, float) { return 1 - std::cos(part * pi / 2); });
}

// Swings in front of the start, crosses the middle fast and swings out at the end.
Ptr<Action> easeElasticInOut(const Ptr<Action>& action) {
    return Eased::create(action, [](float part, float) {
        constexpr float period = 0.45f;
        // The formula only comes close to 0 and 1 at the ends, so they are answered directly.
        if (part <= 0 || part >= 1) return part;
        const float time = 2 * part - 1;
        const float swing = std::sin((time - period / 4) * 2 * pi / period);
        // Both halves meet at 0.5: at time 0 the swing is -1, which gives 0.5 on either side. The
        // power of two fades the swing towards both ends; at part 0.6125 the swing is 1 and the
        // result about 1.105, past the end.
        return time < 0 ? -0.5f * std::exp2(10 * time) * swing : 0.5f * std::exp2(-10 * time) * swing + 1;
    });
}

Ptr<Action> callWithNode(std::function<void(Node*)> function) {
    return make<Instant>(std::move(function));
}

Ptr<Action> call(std::function<void()> function) {
    return callWithNode([function = std::move(function)](Node*) {
        // The wrapper itself is never empty, so Instant's own check would not catch an empty
        // function.
        if (function) function();
    });
}

Ptr<Action> removeSelf() {
    return callWithNode([](Node* node) { node->removeFromParent(); });
}

Ptr<Action> setScaleStep(float scale) {
    return callWithNode([scale](Node* node) { node->setScale(scale); });
}

Ptr<Action> showStep() {
    return callWithNode([](Node* node) { node->setVisible(true); });
}

Ptr<Action> hideStep() {
    return callWithNode([](Node* node) { node->setVisible(false); });
}

}  // namespace engine
