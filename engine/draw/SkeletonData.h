#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Painter.h"

namespace engine {

// What a skeletal animation is made of, as its file describes it (Resources/formats/skeletons.md). Parsed
// once and shared by all skeletons of that name.

enum class Ease : uint8_t { linear, in, out, inout, back, step };

constexpr int noPicture = -2;  // the movement doesn't say which

// One value of a bone over the frames of a movement.
struct Curve {
    enum Kind : uint8_t { x, y, scaleX, scaleY, rotation, opacity, red, green, blue, picture, kinds };
    struct Key {
        float frame, value;
        Ease ease;  // of the way that leads to this key
    };

    Kind kind;
    std::vector<Key> keys;  // by frame, never empty

    float at(float frame) const;
};

struct Track {
    int bone = -1;  // -1: the whole figure
    std::vector<Curve> curves;
};

struct FrameEvent {
    int frame = 0;
    std::string name;
    int bone = 0;
};

struct Movement {
    std::string name;
    float frames = 0;  // at least 1
    bool loop = false;
    std::vector<Track> tracks;
    std::vector<FrameEvent> events;  // by frame

    const Track* track(int bone) const;  // null when it leaves the bone alone
};

struct BoneData {
    std::string name;
    int carrier = -1;  // the bone that carries this one; always an earlier one
    Vec2 position, scale = {1, 1}, anchor = {0.5f, 0.5f};
    float rotation = 0, opacity = 255;
    Colour colour;
    int order = 1;
    Blend blend = Blend::normal;
    std::vector<std::string> pictures;
    std::string skeleton, movement;  // a skeleton as a further picture, and what it plays from the start
};

struct SkeletonData {
    std::string name;
    bool hasSize = false;  // else the rectangle around the pictures counts
    Size size;
    Vec2 origin;  // from the lower-left corner
    float rate = 24;
    Blend blend = Blend::normal;
    std::vector<BoneData> bones;
    std::vector<Movement> movements;

    int boneIndex(const std::string& name) const;  // -1: none
    const Movement* movement(const std::string& name) const;
};

using SkeletonSet = std::vector<std::shared_ptr<const SkeletonData>>;

SkeletonSet readSkeletons(const std::string& file);  // empty when missing or damaged, with one log line

}  // namespace engine
