/*
 * Plays a list of pictures on a sprite and keeps animations by name. An Animate action shares its
 * FrameAnimation with its copies but has its own progress: start notes the sprite's earlier frame
 * and shows the first one, and step turns the time passed into an index. While it runs, step
 * answers -1; at the end it answers the seconds it did not need.
 */
#include "engine/draw/FrameAnimation.h"

#include <cmath>
#include <unordered_map>

namespace engine {

Ptr<FrameAnimation> FrameAnimation::create(std::vector<Ptr<SpriteFrame>> frames, float secondsPerFrame,
                                           int loops) {
    auto animation = make<FrameAnimation>();
    for (const auto& frame : frames) animation->addFrame(frame);
    animation->pace = secondsPerFrame;
    animation->rounds = loops;
    return animation;
}

void FrameAnimation::addFrame(const Ptr<SpriteFrame>& frame) {
    if (frame) list.push_back(frame);
}

namespace {

class Animate : public Action {
public:
    explicit Animate(const Ptr<FrameAnimation>& animation) : animation(animation) {}

    Ptr<Action> copy() const override { return make<Animate>(animation); }

    void start(Node* node) override {
        Action::start(node);
        sprite = dynamic_cast<Sprite*>(node);
        earlier = sprite ? sprite->frame() : nullptr;
        time = 0;
        round = 0;
        // No index equals -1, so a restarted action sets its first frame again.
        shown = -1;
        if (hasLength()) show(0);
    }

    float step(float seconds) override {
        if (!hasLength()) return seconds;
        const int count = static_cast<int>(animation->frames().size());
        const float length = count * animation->secondsPerFrame();
        time += seconds;
        if (time >= length) {
            // One long step may span several rounds. Four frames of 0.25 seconds make a round of
            // 1; with two loops, a first step of 3.5 gives 3 rounds and 0.5 over, so 0.5 + (3 - 2)
            // * 1 = 1.5 seconds are left.
            const float more = std::floor(time / length);
            time = std::max(0.0f, time - more * length);
            if (animation->loops() >= 0) round += more;
            if (animation->loops() >= 0 && round >= animation->loops()) {
                const float rest = time + (round - animation->loops()) * length;
                finish(count - 1);
                return std::min(rest, seconds);
            }
        }
        // The division may round up to count just before the end of a round, hence the limit.
        show(std::min(count - 1, static_cast<int>(time / animation->secondsPerFrame())));
        return -1;
    }

private:
    bool hasLength() const {
        // Tested at each step, too. A node that is no sprite leaves sprite null, and the action is
        // over at once.
        return sprite && animation && !animation->frames().empty() && animation->loops() != 0 &&
               animation->secondsPerFrame() > 0;
    }

    void show(int index) {
        if (index == shown) return;
        shown = index;
        sprite->setFrame(animation->frames()[index]);
    }

    void finish(int last) {
        show(last);
        if (animation->restoresFrame()) sprite->setFrame(earlier);
        earlier = nullptr;
    }

    const Ptr<FrameAnimation> animation;
    Sprite* sprite = nullptr;
    Ptr<SpriteFrame> earlier;
    float time = 0;   // in the running round
    float round = 0;  // rounds played
    int shown = -1;
};

}  // namespace

Ptr<Action> animate(const Ptr<FrameAnimation>& animation) {
    return make<Animate>(animation);
}

struct FrameAnimations::State {
    std::unordered_map<std::string, Ptr<FrameAnimation>> byName;
};

FrameAnimations::FrameAnimations() : state(new State) {}

FrameAnimations& FrameAnimations::get() {
    static auto* animations = new FrameAnimations;
    return *animations;
}

void FrameAnimations::add(const std::string& name, const Ptr<FrameAnimation>& animation) {
    state->byName[name] = animation;
}

// The pointer is borrowed: after remove, or add under the same name, it is good only if someone
// else still holds the animation.
FrameAnimation* FrameAnimations::find(const std::string& name) const {
    const auto found = state->byName.find(name);
    return found == state->byName.end() ? nullptr : found->second.get();
}

void FrameAnimations::remove(const std::string& name) {
    state->byName.erase(name);
}

}  // namespace engine
