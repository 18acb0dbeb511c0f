/*
 * Builds jointed figures from descriptions in XML files and plays their movements. Skeletons keeps
 * the descriptions by file and by name, and steps the playing figures after the stage's actions.
 * Skeleton::create() looks a description up and builds a tree of bones from it; start() sets a
 * movement going, and step() leads through advance() to pose(), which places bones by their
 * curves. Listeners run in the middle of this and may start, stop or release the skeleton, so the
 * code around them counts changes and holds a reference.
 */
#include "engine/draw/Skeleton.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/SkeletonData.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/StepList.h"
#include "engine/stage/Stage.h"

namespace engine {

// Descriptions

struct Skeletons::State {
    struct File {
        // How many calls of add() have not yet been matched by remove().
        int registrations = 0;
        SkeletonSet set;
    };
    std::map<std::string, File> files;
    std::map<std::string, SkeletonSet> names;  // two files may know the same name: the last one counts
    StepList<Skeleton> playing;
    // Starts at 1, so that a startedIn of 0 means no step.
    int frame = 1;                            // counts the steps
    std::vector<const SkeletonData*> making;  // skeletons within skeletons, outermost first

    std::shared_ptr<const SkeletonData> find(const std::string& name) const {
        const auto found = names.find(name);
        return found == names.end() ? nullptr : found->second.back();
    }
};

Skeletons& Skeletons::get() {
    static Skeletons& instance = *new Skeletons;  // never destroyed: cached skeletons die later
    return instance;
}

Skeletons::Skeletons() : state(new State) {
    Stage::get().afterActions([this](float seconds) {
        // Counted before the skeletons move, so that enlist() called by a listener notes the
        // number of the step under way.
        ++state->frame;
        state->playing.forEach([seconds](Skeleton& skeleton) { skeleton.step(seconds); });
    });
}

void Skeletons::add(const std::string& xml) {
    const auto known = state->files.find(xml);
    if (known != state->files.end()) {
        // The file is not read again; a second add() just means that a second remove() is needed.
        ++known->second.registrations;
        return;
    }
    SkeletonSet set = readSkeletons(xml);
    // A file without skeletons is not noted, so the next add() reads it again and remove() finds
    // nothing.
    if (set.empty()) return;
    for (const auto& data : set) state->names[data->name].push_back(data);
    state->files[xml] = {1, std::move(set)};
}

void Skeletons::add(const std::string&, const std::string& plist, const std::string& xml) {
    if (Files::exists(plist)) SpriteFrames::get().addSheet(plist);  // it names its pictures itself
    add(xml);
}

void Skeletons::addLater(const std::string& xml, std::function<void(float)> callback) {
    Stage::get().later([this, xml, callback = std::move(callback)] {
        // The callback comes after the file is read, so it can already create the skeletons.
        add(xml);
        if (callback) callback(1);
    });
}

void Skeletons::remove(const std::string& xml) {
    const auto known = state->files.find(xml);
    // With two registrations the first call leaves 1 and changes nothing more; the second leaves 0
    // and goes on.
    if (known == state->files.end() || --known->second.registrations > 0) return;
    for (const auto& data : known->second.set) {
        const auto name = state->names.find(data->name);
        // Only this file's description goes. If another file knows the same name, its description
        // counts again. Skeletons already built share ownership of their data and go on.
        std::erase(name->second, data);
        if (name->second.empty()) state->names.erase(name);
    }
    state->files.erase(known);
}

SkeletonFile::SkeletonFile(const std::string& name) : xml(name + ".xml") {
    // The registration lasts as long as this object. The destructor gives back the XML file, not
    // the sheet of pictures.
    Skeletons::get().add(name + ".png", name + ".plist", xml);
}

SkeletonFile::~SkeletonFile() {
    Skeletons::get().remove(xml);
}

// Bones

static void applyBlend(Node* picture, Blend blend) {
    // Null and other kinds of node pass through both casts without effect.
    if (auto* sprite = dynamic_cast<Sprite*>(picture)) sprite->setBlend(blend);
    if (auto* skeleton = dynamic_cast<Skeleton*>(picture)) skeleton->setBlend(blend);
}

// A picture that is not shown hangs in no tree that would clean it up, unless somebody has put it elsewhere.
static void cleanUpHidden(Node* picture) {
    if (picture && !picture->parent()) picture->cleanUp();
}

Bone::~Bone() {
    // The picture being worn isn't among these: its slot is empty while it hangs in the bone as a
    // child.
    for (const Ptr<Node>& hidden : pictures) cleanUpHidden(hidden.get());
}

void Bone::cleanUp() {
    Node::cleanUp();
    for (const Ptr<Node>& hidden : pictures) cleanUpHidden(hidden.get());
}

void Bone::setPicture(const Ptr<Node>& node, int number) {
    if (number < 0) return;
    // Carrying one of its own carriers would close the tree into a ring, so the way up to the root
    // is searched first, the bone included.
    for (const Node* carrier = this; carrier; carrier = carrier->parent()) {
        if (carrier != node.get()) continue;
        log("[warn]Bone %s cannot carry a node that it hangs in", name().c_str());
        return;
    }

    const Ptr<Node> guest = node;  // the argument may be one of our own
    // Puts the worn picture back into its slot, so that the loop below finds the guest even if the
    // bone is wearing it now.
    takeOff();
    for (Ptr<Node>& other : pictures)
        if (other.get() == guest.get()) other = nullptr;
    if (pictures.size() <= static_cast<size_t>(number)) pictures.resize(number + 1);
    // A guest that was in this very slot has been cleared from it above, so old is null then and
    // the guest isn't cleaned up by mistake.
    const Ptr<Node> old = std::exchange(pictures[number], guest);
    cleanUpHidden(old.get());
    showPicture(number);
}

void Bone::showPicture(int number) {
    // A choice made here counts as the code's own; pose() marks it as the movement's afterwards.
    keyed = false;
    // If somebody has taken the worn picture away, picture() is null and the number alone is not
    // enough to stop here.
    if (number == shown && (number < 0 || picture())) return;
    takeOff();
    // A negative number, one past the end or an empty slot leaves the bone bare.
    if (number < 0 || static_cast<size_t>(number) >= pictures.size() || !pictures[number]) return;
    // Moving empties the slot: a picture is held either in its slot or by the tree, and takeOff()
    // brings it back.
    const Ptr<Node> next = std::move(pictures[number]);
    add(next);
    worn = next.get();
    shown = number;

    // It takes on the bone's look where that is more than the plain one.
    if (colour() != Colour()) next->setColour(colour());
    if (blending != Blend::normal) applyBlend(worn, blending);
}

// Keeps the picture for later, unless somebody has taken it away.
void Bone::takeOff() {
    // The pointer held here keeps the picture alive between leaving the tree and returning to its
    // slot.
    if (const Ptr<Node> old = picture()) {
        remove(old.get(), false);
        pictures[shown] = old;
    }
    worn = nullptr;
    shown = -1;
}

Node* Bone::picture() const {
    if (!worn) return nullptr;
    // The worn node may have been removed and destroyed by others. So its address is only compared
    // with the children's, and it is not touched unless it is found there.
    for (const Ptr<Node>& child : childrenInOrder())
        if (child.get() == worn) return worn;
    return nullptr;
}

Skeleton* Bone::skeleton() const {
    // The worn skeleton comes first, then the first one among the hidden pictures.
    if (auto* worn = dynamic_cast<Skeleton*>(picture())) return worn;
    for (const Ptr<Node>& hidden : pictures)
        if (auto* skeleton = dynamic_cast<Skeleton*>(hidden.get())) return skeleton;
    return nullptr;
}

// What moves the figure as a whole doesn't count, like the skeleton's own scale: signs stay where they
// belong while a building rises from the ground.
Vec2 Bone::origin() const {
    Vec2 point = position();
    // The way up ends at the first carrier that is no bone, the figure. The result is therefore in
    // the figure's coordinates, without its position, scale or rotation.
    for (const Node* carrier = parent(); dynamic_cast<const Bone*>(carrier); carrier = carrier->parent())
        point = carrier->toParent().apply(point);
    return point;
}

void Bone::setColour(Colour colour) {
    Node::setColour(colour);
    // Hidden pictures get the colour later, in showPicture().
    if (Node* node = picture()) node->setColour(colour);
}

void Bone::setBlend(Blend blend) {
    blending = blend;
    applyBlend(picture(), blend);
    for (const Ptr<Node>& hidden : pictures) applyBlend(hidden.get(), blend);
}

// Skeletons

struct Skeleton::State {
    std::string name;  // also of one that the data doesn't know
    std::shared_ptr<const SkeletonData> data;
    Ptr<Node> figure;              // carries all bones; its origin is the skeleton's own
    Vec2 figurePosition;           // where that lies in the skeleton's rectangle
    std::vector<Ptr<Bone>> bones;  // as in the data

    const Movement* movement = nullptr;  // null: none yet, or one that the data doesn't know
    std::string unknownMovement;
    double frame = 0;
    size_t nextEvent = 0;
    bool playing = false, paused = false;
    bool looping = false;
    bool listed = false;  // among those that are stepped
    int startedIn = 0;    // the step in which a listener started it: it moves on from the next one
    int change = 0;       // counts starts and stops, so that a step notices those made by a listener

    std::shared_ptr<MovementListener> onMovement;  // shared: a listener may replace itself while it runs
    std::shared_ptr<FrameListener> onFrame;

    void tell(Skeleton* skeleton, MovementEvent event) const {
        if (!onMovement || !*onMovement) return;
        // The copy keeps the listener alive while it runs, even if it sets another one.
        const auto listener = onMovement;
        if (movement) return (*listener)(skeleton, event, movement->name);
        // Copied too, because a listener that plays another unknown movement overwrites the
        // string.
        const std::string name = unknownMovement;
        (*listener)(skeleton, event, name);
    }
};

Ptr<Skeleton> Skeleton::create(const std::string& name) {
    constexpr int deepestSkeleton = 8;
    static const auto empty = std::make_shared<const SkeletonData>();

    Skeletons::State& known = *Skeletons::get().state;
    auto data = known.find(name);
    // A file of the same name is read when first asked for, but without a sheet of pictures.
    if (!data && !name.empty() && Files::exists(name + ".xml")) {
        Skeletons::get().add(name + ".xml");
        data = known.find(name);
    }
    if (!data && !name.empty()) logOnce("No skeletal animation " + name);
    std::vector<const SkeletonData*>& making = known.making;
    // Building a skeleton creates the ones in its bones through this same method, so making holds
    // the chain that leads here. If this description is already in it, the building would never
    // end; the fixed depth bounds long chains as well.
    const bool isWithinItself = std::count(making.begin(), making.end(), data.get()) > 0;
    if (data && (isWithinItself || making.size() == deepestSkeleton)) {
        logOnce("Skeletal animation within itself: " + name);
        data = nullptr;
    }

    // Unknown names get an empty description, so callers receive a skeleton without bones rather
    // than null.
    auto skeleton = Ptr<Skeleton>::adopt(new Skeleton(data ? data : empty));
    skeleton->setName(name);
    skeleton->state->name = name;
    making.push_back(data.get());
    skeleton->build();
    making.pop_back();
    return skeleton;
}

Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data) : state(std::make_unique<State>()) {
    state->data = std::move(data);
}

Skeleton::~Skeleton() {
    // The list must not go on stepping a skeleton that is gone.
    if (state->listed) Skeletons::get().state->playing.remove(this);
}

void Skeleton::build() {
    State& s = *state;
    s.figure = Node::create();
    s.bones.reserve(s.data->bones.size());
    for (const BoneData& plan : s.data->bones) {
        const auto bone = make<Bone>();
        bone->setName(plan.name);
        bone->setOrder(plan.order);
        for (const std::string& name : plan.pictures) {
            const auto sprite = Sprite::create(name);
            sprite->setAnchor(plan.anchor);
            // The place in this list is the number that showPicture() and the picture curves use.
            // A skeleton within the bone comes after the sprites.
            bone->pictures.push_back(sprite);
        }
        if (!plan.skeleton.empty()) {
            const auto child = Skeleton::create(plan.skeleton);
            if (!plan.movement.empty()) child->play(plan.movement);
            bone->pictures.push_back(child);
        }
        bone->showPicture(0);
        // A carrier is found by its index among the bones made so far, so the data must list it
        // before the bones that it carries.
        Node* carrier = plan.carrier < 0 ? s.figure.get() : s.bones[plan.carrier].get();
        carrier->add(bone);
        s.bones.push_back(bone);
        pose(static_cast<int>(s.bones.size()) - 1, nullptr);
    }
    // Gives bones that glow by their data their additive blend; the others are normal already.
    setBlend(Blend::normal);

    const Rect area = s.data->hasSize ? Rect{-s.data->origin, s.data->size} : areaOfPictures();
    setSize(area.size);
    // The anchor falls on the skeleton's own origin: a left edge of -50 and a width of 100 give
    // 0.5. The figure is moved by 50 to match, so the bones stay where their data puts them.
    setAnchor({-area.left() / area.size.width, -area.bottom() / area.size.height});
    s.figurePosition = -area.origin;
    s.figure->setPosition(s.figurePosition);
    add(s.figure);
}

// As seen from the skeleton's own origin, before the figure hangs in the skeleton. Never without a width,
// since callers divide by it.
Rect Skeleton::areaOfPictures() const {
    Vec2 low = {INFINITY, INFINITY}, high = -low;
    for (const Ptr<Bone>& bone : state->bones) {
        const Node* picture = bone->picture();
        if (!picture || picture->size() == Size()) continue;
        const Rect box = picture->toWorld().bounds({{}, picture->size()});
        low = {std::min(low.x, box.left()), std::min(low.y, box.bottom())};
        high = {std::max(high.x, box.right()), std::max(high.y, box.top())};
    }
    // Without a picture that has a size, low is still above high, and a square of 100 around the
    // origin is used.
    if (low.x < high.x && low.y < high.y) return {low, {high.x - low.x, high.y - low.y}};
    return {{-50, -50}, {100, 100}};
}

const std::string& Skeleton::figure() const {
    return state->name;
}

// Playing

void Skeleton::play(const std::string& movement, int /*blend*/, int loop) {
    start(state->data->movement(movement), movement, loop);
}

void Skeleton::playIndex(int index, int /*blend*/, int loop) {
    const bool known = index >= 0 && index < movementCount();
    // A wrong index is played as an unknown movement without a name, which still reports its start
    // and end.
    start(known ? &state->data->movements[index] : nullptr, "", loop);
}

void Skeleton::start(const Movement* movement, const std::string& name, int loop) {
    // The listener told at the end may drop the last other reference to this skeleton.
    const Ptr<Skeleton> alive = this;
    State& s = *state;
    if (!movement) s.unknownMovement = name;
    s.movement = movement;
    // Above 0 repeats, 0 plays once, and below 0 the movement's own setting decides, which for an
    // unknown movement means once.
    s.looping = loop > 0 || (loop < 0 && movement && movement->loop);
    s.frame = 0;
    s.nextEvent = 0;
    s.playing = true;
    s.paused = false;
    ++s.change;
    enlist();
    if (movement) {  // bones that it doesn't mention go back to their place
        pose(-1, movement->track(-1));
        for (int i = 0; i < static_cast<int>(s.bones.size()); ++i) pose(i, movement->track(i));
    }
    // Told last, when the state is complete, because the listener may start something else at
    // once.
    s.tell(this, MovementEvent::start);
}

void Skeleton::enlist() {
    Skeletons::State& all = *Skeletons::get().state;
    // If a listener starts it in step 7, step() passes over it while the count is 7 and moves it
    // from step 8 on. Otherwise it could lose part of its beginning to time that passed before the
    // start.
    state->startedIn = all.playing.isStepping() ? all.frame : 0;
    if (!state->listed) all.playing.add(this);
    state->listed = true;
}

void Skeleton::step(float seconds) {
    const Ptr<Skeleton> alive = this;
    State& s = *state;
    if (s.playing) {
        // A skeleton that is paused or off the stage stays in the list and simply waits, with its
        // frame unchanged.
        if (s.paused || !isOnStage() || s.startedIn == Skeletons::get().state->frame) return;
        s.movement ? advance(seconds) : endUnknown();
    }
    // Asked again, since the movement may have ended above or a listener may have started a new
    // one, which must stay listed.
    if (s.playing) return;
    s.listed = false;
    Skeletons::get().state->playing.remove(this);
}

// Whoever waits for the end of a movement, or for the end of its round, gets it.
void Skeleton::endUnknown() {
    State& s = *state;
    const int change = s.change;
    // Cleared before the listeners run, so that a play() from one of them isn't undone.
    s.playing = false;
    if (!s.looping) s.tell(this, MovementEvent::complete);
    // Played once, it reports both events, unless the first listener has started or stopped
    // something. Repeating, it reports the end of one round and then stops too.
    if (s.change == change && isOnStage()) s.tell(this, MovementEvent::loopComplete);
}

void Skeleton::advance(float seconds) {
    // Sums of fractions can fall just short of a whole frame: 11.9995 counts as 12.
    constexpr double rounding = 1e-3;  // of a frame
    State& s = *state;
    const Movement& movement = *s.movement;
    const int change = s.change;
    // A start, stop or pause by a listener, or leaving the stage, makes the rest of this step
    // void. That includes the pose, which the new state may already have set.
    const auto interrupted = [&] { return s.change != change || !isOnStage(); };

    // At a rate of 24, a sixtieth of a second adds 0.4 of a frame.
    s.frame += static_cast<double>(seconds) * s.data->rate;
    while (true) {
        // The events must be sorted by frame, since the loop stops at the first one still to come.
        // They are sent before the end is tested, so an event on the last frame comes before the
        // movement's completion.
        while (s.nextEvent < movement.events.size() &&
               movement.events[s.nextEvent].frame <= s.frame + rounding) {
            // Counted on before the listener runs, so that the event isn't sent twice.
            const FrameEvent& event = movement.events[s.nextEvent++];
            if (!s.onFrame || !*s.onFrame) continue;
            const auto listener = s.onFrame;
            (*listener)(s.bones.empty() ? nullptr : s.bones[event.bone].get(), event.name, event.frame,
                        frame());
            if (interrupted()) return;
        }
        if (s.frame + rounding < movement.frames) break;
        if (!s.looping) {
            // Held exactly on the last frame and shown there, however far the step went beyond it,
            // before the listener hears of it.
            s.frame = movement.frames;
            s.playing = false;
            showPresentFrame();
            return s.tell(this, MovementEvent::complete);
        }
        // What goes beyond the end counts for the next round: 12.2 of 12 frames leaves 0.2. The
        // rounding may let a round end slightly early, and the lower bound keeps that from going
        // below 0. A long step can pass through several rounds, with the events of each.
        s.frame = std::max(s.frame - movement.frames, 0.0);
        s.nextEvent = 0;
        s.tell(this, MovementEvent::loopComplete);
        if (interrupted()) return;
    }
    showPresentFrame();
}

void Skeleton::showPresentFrame() {
    if (!state->movement) return;
    // Bones without a track need nothing here, as start() has put them in their place.
    for (const Track& track : state->movement->tracks) pose(track.bone, &track);
}

// Puts a bone, or the whole figure (-1), where the track has it in the present frame; null: at its place.
void Skeleton::pose(int index, const Track* track) {
    static const BoneData plain;
    const State& s = *state;
    const BoneData& rest = index < 0 ? plain : s.data->bones[index];
    Node& node = index < 0 ? *s.figure : *s.bones[index];

    // Values that stand when no curve sets them, indexed by kind. Place and rotation are added to
    // the bone's own, scale and opacity multiply them, and colour replaces it.
    float value[Curve::kinds] = {};
    value[Curve::scaleX] = value[Curve::scaleY] = 1;
    value[Curve::opacity] = 255;
    value[Curve::red] = rest.colour.r;
    value[Curve::green] = rest.colour.g;
    value[Curve::blue] = rest.colour.b;
    value[Curve::picture] = noPicture;
    if (track)
        for (const Curve& curve : track->curves) value[curve.kind] = curve.at(static_cast<float>(s.frame));

    // Adding a half rounds to the nearest whole: 128 * 128 / 255 = 64.25 becomes 64.75 and then
    // 64. Curves that go too far are held between 0 and 255.
    const auto byte = [](float v) { return static_cast<uint8_t>(std::clamp(v + 0.5f, 0.0f, 255.0f)); };
    const Vec2 place = index < 0 ? s.figurePosition : rest.position;
    node.setPosition(place + Vec2{value[Curve::x], value[Curve::y]});
    node.setScale(rest.scale.x * value[Curve::scaleX], rest.scale.y * value[Curve::scaleY]);
    node.setRotation(rest.rotation + value[Curve::rotation]);
    node.setOpacity(byte(rest.opacity * value[Curve::opacity] / 255));
    if (index < 0) return;

    Bone& bone = *s.bones[index];
    const Colour colour = {byte(value[Curve::red]), byte(value[Curve::green]), byte(value[Curve::blue])};
    // Bone::setColour() also colours the worn picture. Passing on changes only lets a colour that
    // code gave the picture itself last until the bone's own changes.
    if (bone.colour() != colour) bone.setColour(colour);
    // The code's choice of a picture holds until a movement makes its own; that one ends with the movement.
    const int picture = static_cast<int>(value[Curve::picture]);
    if (picture != noPicture) {
        if (picture != bone.shown) bone.showPicture(picture);
        // Set after showPicture(), which clears it.
        bone.keyed = true;
    } else if (bone.keyed) {
        // The movement had chosen the picture and no longer does, so the first one returns; this
        // clears the mark as well.
        bone.showPicture(0);
    }
}

bool Skeleton::hasMovement(const std::string& movement) const {
    return state->data->movement(movement) != nullptr;
}

int Skeleton::movementCount() const {
    return static_cast<int>(state->data->movements.size());
}

const std::string& Skeleton::movement() const {
    return state->movement ? state->movement->name : state->unknownMovement;
}

bool Skeleton::isPlaying() const {
    return state->playing && !state->paused;
}

void Skeleton::stopMovement() {
    // The bones stay as they are and no listener is told. The next step takes the skeleton out of
    // the list.
    state->playing = false;
    ++state->change;
}

void Skeleton::pauseMovement() {
    state->paused = true;
    ++state->change;
    showPresentFrame();  // a listener may pause in the middle of a step
}

void Skeleton::resumeMovement() {
    state->paused = false;
}

void Skeleton::showFrame(int frame) {
    State& s = *state;
    if (!s.movement && movementCount() > 0) s.movement = &s.data->movements[0];
    if (!s.movement) return;
    s.frame = std::clamp(static_cast<float>(frame), 0.0f, s.movement->frames);
    const auto& events = s.movement->events;
    // Events up to and on this frame count as past. With events at 0, 5 and 10, frame 5 gives 2,
    // so after resumeMovement() the next one sent is that at 10.
    s.nextEvent =
        std::count_if(events.begin(), events.end(), [&](auto& event) { return event.frame <= s.frame; });
    // Playing and paused together: isPlaying() says no, but resumeMovement() alone is enough to go
    // on from here.
    s.playing = true;
    s.paused = true;
    ++s.change;
    enlist();
    showPresentFrame();
}

int Skeleton::frame() const {
    const double last = state->movement ? state->movement->frames : 0;
    // While events are sent, the frame may already lie beyond the end, so listeners get the last
    // one at most.
    return static_cast<int>(std::min(state->frame, last));
}

void Skeleton::onMovement(MovementListener listener) {
    // An empty listener switches the reports off, as tell() checks for it.
    state->onMovement = std::make_shared<MovementListener>(std::move(listener));
}

void Skeleton::onFrame(FrameListener listener) {
    state->onFrame = std::make_shared<FrameListener>(std::move(listener));
}

Bone* Skeleton::bone(const std::string& name) const {
    const int index = state->data->boneIndex(name);
    // Bones stand in the same order as in the data, so its index fits both.
    return index < 0 ? nullptr : state->bones[index].get();
}

void Skeleton::setBlend(Blend blend) {
    for (size_t i = 0; i < state->bones.size(); ++i) {
        // The argument, the whole description or the bone's own data can each make it glow, so
        // asking for normal doesn't take away a glow that the data wants.
        const bool glows = blend == Blend::additive || state->data->blend == Blend::additive ||
                           state->data->bones[i].blend == Blend::additive;
        const Blend own = glows ? Blend::additive : Blend::normal;
        // Unchanged bones are left alone, which spares a blend that code has set on a picture.
        // Where a bone carries a skeleton, the call passes on into that one's bones.
        if (state->bones[i]->blending != own) state->bones[i]->setBlend(own);
    }
}

}  // namespace engine
