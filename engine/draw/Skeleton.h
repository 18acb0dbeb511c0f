#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Painter.h"
#include "engine/stage/Node.h"

namespace engine {

class Skeleton;
struct SkeletonData;

// Descriptions of skeletal animations (".xml", the format is described in Resources/README.md). One file may
// hold several. Registrations are counted, living skeletons go on after the last one is taken back.
class Skeletons {
public:
    static Skeletons& get();
    void add(const std::string& xml);  // again: harmless; missing: one log line
    void add(const std::string& picture, const std::string& plist, const std::string& xml);
    void addLater(const std::string& xml,
                  std::function<void(float progress)> callback);  // on the render thread
    void remove(const std::string& xml);

private:
    friend class Skeleton;
    Skeletons();
    struct State;
    State* state;
};

// A bone carries pictures, of which it shows one, or another skeleton.
class Bone : public Node {
public:
    // A node with a parent is taken from it: it moves under the bone and follows it, stays clickable and
    // keeps its own children. Replaces the old picture of that number and is shown at once.
    void setPicture(const Ptr<Node>& node, int number);
    void showPicture(int number);  // -1: none
    Node* picture() const;         // the one shown; null when there is none
    Skeleton* skeleton() const;    // the skeleton that this bone holds; null when it holds none
    Vec2 origin() const;           // in the skeleton's unscaled space, valid at once

private:
    friend class Skeleton;
    std::vector<Ptr<Node>> pictures;
    int shown = -1;
};

enum class MovementEvent { start, complete, loopComplete };  // 0, 1, 2

// A drawn figure that plays named movements. An unknown name gives an empty one of 100 x 100, never null,
// whose movements end in the next frame. The skeleton's own origin lies on its position until an anchor is
// set. Hidden ones go on playing, the last frame of a movement stays on show.
class Skeleton : public Node {
public:
    using MovementListener = std::function<void(Skeleton*, MovementEvent, const std::string& movement)>;
    using FrameListener =
        std::function<void(Bone*, const std::string& event, int originFrame, int currentFrame)>;

    static Ptr<Skeleton> create(const std::string& name);
    ~Skeleton() override;

    // blend: frames, 0 and 1 switch at once. loop: -1 the movement's own, 0 once, 1 for ever. "start" comes
    // inside the call, "complete" never does.
    void play(const std::string& movement, int blend = -1, int loop = -1);
    void playIndex(int index, int blend = -1, int loop = -1);
    bool hasMovement(const std::string& movement) const;
    int movementCount() const;
    const std::string& movement() const;  // kept after its end
    bool isPlaying() const;               // not after a stop or the end
    void stopMovement();                  // no event
    void pauseMovement();
    void resumeMovement();
    void showFrame(int frame);  // goes there and stays
    int frame() const;

    void onMovement(MovementListener listener);  // one listener; may be set at any time, also inside itself
    void onFrame(FrameListener listener);  // once each time the movement passes the frame, jumped over or not

    Bone* bone(const std::string& name) const;
    void setBlend(Blend blend);

    void setAnchor(Vec2 anchor) override;
    void visit(Painter& painter, const Transform& parentToWorld, float parentOpacity) override;

protected:
    Vec2 anchorOffset() const override;

private:
    Skeleton();
    friend class Bone;
    struct State;
    std::unique_ptr<State> state;
};

}  // namespace engine
