#pragma once

#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/stage/Actions.h"

namespace engine {

// Pictures that follow each other on a sprite.
class FrameAnimation : public Object {
public:
    static Ptr<FrameAnimation> create(std::vector<Ptr<SpriteFrame>> frames = {}, float secondsPerFrame = 0.1f,
                                      int loops = 1);  // -1: endless
    void addFrame(const Ptr<SpriteFrame>& frame);      // null is left out
    const std::vector<Ptr<SpriteFrame>>& frames() const { return list; }
    float secondsPerFrame() const { return pace; }
    int loops() const { return rounds; }
    bool restoresFrame() const { return restores; }
    void setRestoresFrame(bool restores) { this->restores = restores; }  // the earlier one, at the end

private:
    std::vector<Ptr<SpriteFrame>> list;
    float pace = 0.1f;
    int rounds = 1;
    bool restores = false;
};

// Plays on a sprite; the first frame shows in the same call. Without frames, or null: over at once.
Ptr<Action> animate(const Ptr<FrameAnimation>& animation);

class FrameAnimations {
public:
    static FrameAnimations& get();
    void add(const std::string& name, const Ptr<FrameAnimation>& animation);  // replaces; running ones go on
    FrameAnimation* find(const std::string& name) const;
    void remove(const std::string& name);

private:
    FrameAnimations();
    struct State;
    State* state;
};

}  // namespace engine
