#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Painter.h"
#include "engine/stage/Node.h"

namespace engine {

class Skeleton;
struct Movement;
struct SkeletonData;
struct Track;

// Descriptions of skeletal animations (".xml", format: Resources/formats/skeletons.md). One file may hold
// several. Registrations are counted, living skeletons go on after the last one is taken back.
class Skeletons {
public:
    static Skeletons& get();
    void add(const std::string& xml);  // again: harmless; missing: one log line
    void add(const std::string& picture, const std::string& plist, const std::string& xml);
    void addLater(const std::string& xml, std::function<void(float progress)> callback);  // in the next frame
    void remove(const std::string& xml);

private:
    friend class Skeleton;
    Skeletons();
    struct State;
    State* state;
};

// Registers NAME.xml with its sheet NAME.plist for as long as its owner lives.
class SkeletonFile {
public:
    explicit SkeletonFile(const std::string& name);
    SkeletonFile(const SkeletonFile&) = delete;
    ~SkeletonFile();

private:
    const std::string xml;
};

// A bone carries pictures, of which it shows one, or another skeleton.
class Bone : public Node {
public:
    ~Bone() override;

    // A node with a parent is taken from it: it moves under the bone and follows it, stays clickable and
    // keeps its own children. Replaces the old picture of that number and is shown at once.
    void setPicture(const Ptr<Node>& node, int number);
    void showPicture(int number);  // -1: none
    Node* picture() const;         // the one shown; null when there is none
    Skeleton* skeleton() const;    // the skeleton that this bone holds; null when it holds none
    Vec2 origin() const;           // from the skeleton's own origin, unscaled; valid at once

    void setColour(Colour colour) override;  // also of the picture that it shows
    void cleanUp() override;                 // also of the pictures that it doesn't show

private:
    friend class Skeleton;
    void takeOff();
    void setBlend(Blend blend);

    std::vector<Ptr<Node>> pictures;  // the one shown is held by the tree alone, so that it may be taken away
    Node* worn = nullptr;
    int shown = -1;
    Blend blending = Blend::normal;
    bool keyed = false;  // the picture was chosen by a movement, not by the code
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
    const std::string& figure() const;  // the name it was created by, whatever the node is called now

    // loop: -1 the movement's own, 0 once, 1 for ever. Poses always switch at once, whatever the blend time.
    // "start" comes inside the call, "complete" never does.
    void play(const std::string& movement, int blend = -1, int loop = -1);
    void playIndex(int index, int blend = -1, int loop = -1);
    bool hasMovement(const std::string& movement) const;
    int movementCount() const;
    const std::string& movement() const;  // kept after its end
    bool isPlaying() const;               // not after a stop or the end, nor while it stands still
    void stopMovement();                  // no event
    void pauseMovement();
    void resumeMovement();
    void showFrame(int frame);  // goes there and stays
    int frame() const;

    void onMovement(MovementListener listener);  // one listener; may be set at any time, also inside itself
    void onFrame(FrameListener listener);  // once each time the movement passes the frame, jumped over or not

    Bone* bone(const std::string& name) const;  // null when there is none
    void setBlend(Blend blend);                 // of all its pictures, those that come later included

private:
    explicit Skeleton(std::shared_ptr<const SkeletonData> data);
    friend class Skeletons;
    void build();
    Rect areaOfPictures() const;
    void start(const Movement* movement, const std::string& name, int loop);
    void enlist();
    void step(float seconds);
    void advance(float seconds);
    void endUnknown();
    void showPresentFrame();
    void pose(int bone, const Track* track);

    struct State;
    std::unique_ptr<State> state;
};

}  // namespace engine
