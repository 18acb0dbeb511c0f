/*
 * Turns an XML description into SkeletonData records and works out the value of a curve at a given
 * frame. readSkeletons opens the file and hands each skeleton element to readSkeleton, which
 * copies a model if "like" names one, then reads bones, then movements. That order matters: tracks
 * and events find their bones by name, and colour curves start from the bone's own colour. A
 * "like" sees only what was read before it, so a model has to stand earlier in the file.
 */
#include "engine/draw/SkeletonData.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/draw/XmlValues.h"

namespace engine {

namespace {

// Outermost bones have depth 0, so 17 levels are read; what is nested deeper is left out without a
// log line.
constexpr int deepestBone = 16;
constexpr float defaultFrames = 12;

float eased(float t, Ease ease) {
    switch (ease) {
        case Ease::linear:
            return t;
        case Ease::in:
            return t * t;
        case Ease::out:
            return t * (2 - t);
        case Ease::inout:
            return t * t * (3 - 2 * t);
        case Ease::back: {  // overshoots by a tenth
            // Starts at 0 and ends at 1: t = 0 gives 1 + 1 * (-2.7 + 1.7) = 0. The peak of about
            // 1.1 lies near t = 0.58.
            const float left = t - 1;
            return 1 + left * left * (2.7f * left + 1.7f);
        }
        case Ease::step:
            return 0;
    }
    return t;
}

Ease easeOf(pugi::xml_attribute attribute) {
    static constexpr std::pair<std::string_view, Ease> names[] = {
        {"in", Ease::in},     {"out", Ease::out},   {"inout", Ease::inout},
        {"back", Ease::back}, {"step", Ease::step},
    };
    for (const auto& [name, ease] : names)
        if (name == attribute.value()) return ease;
    return Ease::linear;
}

// An attribute that is there but empty counts as given, so it can clear an inherited text.
std::string textOf(pugi::xml_attribute attribute, const std::string& otherwise) {
    return attribute ? attribute.value() : otherwise;
}

// "a.png, b c.png": names may hold blanks.
std::vector<std::string> listOf(std::string_view text) {
    std::vector<std::string> names;
    while (!text.empty()) {
        const size_t comma = std::min(text.find(','), text.size());
        std::string_view name = text.substr(0, comma);
        text.remove_prefix(std::min(comma + 1, text.size()));
        const size_t first = name.find_first_not_of(" \t\n"), last = name.find_last_not_of(" \t\n");
        // Empty entries take no number: in "a.png,,b.png" the second picture is 1, not 2.
        if (first != name.npos) names.emplace_back(name.substr(first, last - first + 1));
    }
    return names;
}

// Attributes that are absent keep what the bone has, so that a skeleton like another names only what differs.
void readBone(pugi::xml_node node, BoneData& bone) {
    bone.position = pairOf(node.attribute("position"), bone.position);
    bone.scale = pairOf(node.attribute("scale"), bone.scale);
    bone.anchor = pairOf(node.attribute("anchor"), bone.anchor);
    bone.rotation = realOf(node.attribute("rotation"), bone.rotation);
    bone.opacity = std::clamp(realOf(node.attribute("opacity"), bone.opacity), 0.0f, 255.0f);
    bone.colour = colourOf(node.attribute("colour"), bone.colour);
    bone.order = integerOf(node.attribute("order"), bone.order);
    bone.blend = blendOf(node.attribute("blend"), bone.blend);
    if (const auto pictures = node.attribute("picture")) bone.pictures = listOf(pictures.value());
    bone.skeleton = textOf(node.attribute("skeleton"), bone.skeleton);
    bone.movement = textOf(node.attribute("play"), bone.movement);
}

// Appends a bone before its children, so a carrier has a smaller index than what it carries. Only
// the first bones, as many as inherited says, are matched by name: they came from the model and
// keep their carrier, wherever the element stands now.
void readBones(pugi::xml_node parent, int carrier, size_t inherited, int depth, SkeletonData& data) {
    for (const pugi::xml_node node : parent.children("bone")) {
        const std::string name = node.attribute("name").value();
        // Worked out anew for each element, because appending a bone may move the vector's
        // storage. For the same reason the recursion gets an index, not a reference.
        const auto known = data.bones.begin() + static_cast<std::ptrdiff_t>(inherited);
        const auto found = std::find_if(data.bones.begin(), known, [&](auto& b) { return b.name == name; });
        int index = static_cast<int>(found - data.bones.begin());
        if (found == known) {
            index = static_cast<int>(data.bones.size());
            data.bones.emplace_back();
            data.bones.back().name = name;
            data.bones.back().carrier = carrier;
        }
        readBone(node, data.bones[index]);
        if (depth < deepestBone) readBones(node, index, inherited, depth + 1, data);
    }
}

// A curve is made together with its first key, which is why complete may look at the front key
// unchecked.
void addKey(Track& track, Curve::Kind kind, float frame, float value, Ease ease) {
    auto curve = std::find_if(track.curves.begin(), track.curves.end(),
                              [kind](const Curve& known) { return known.kind == kind; });
    if (curve == track.curves.end()) curve = track.curves.insert(curve, Curve{kind, {}});
    curve->keys.push_back({frame, value, ease});
}

// Keys in order of time; a value that nothing sets at the start comes from its rest.
void complete(Curve& curve, Colour colour) {
    // In the order of Curve::Kind, which indexes it; a new kind needs its rest value here.
    const float rest[Curve::kinds] = {
        0, 0, 1, 1, 0, 255, float(colour.r), float(colour.g), float(colour.b), noPicture};
    // Stable, so of two keys on the same frame the one later in the file holds from there on.
    std::stable_sort(curve.keys.begin(), curve.keys.end(),
                     [](const Curve::Key& a, const Curve::Key& b) { return a.frame < b.frame; });
    // Opacity with a single key of 0 at frame 10 gets 255 at frame 0 and, with linear ease, stands
    // at 127.5 in frame 5.
    if (curve.keys.front().frame > 0)
        curve.keys.insert(curve.keys.begin(), {0, rest[curve.kind], Ease::linear});
}

Track readTrack(pugi::xml_node parent, int bone, Colour colour, float frames) {
    Track track;
    track.bone = bone;
    bool first = true;
    for (const pugi::xml_node node : parent.children("key")) {
        // Without "at" the first key stands at 0 and later ones at the end, so two plain keys span
        // the whole movement.
        const float frame = std::clamp(realOf(node.attribute("at"), first ? 0 : frames), 0.0f, frames);
        const Ease ease = easeOf(node.attribute("ease"));
        const auto key = [&](Curve::Kind kind, float value) { addKey(track, kind, frame, value, ease); };
        first = false;
        if (const auto position = node.attribute("position")) {
            const Vec2 value = pairOf(position);
            key(Curve::x, value.x);
            key(Curve::y, value.y);
        }
        if (const auto scale = node.attribute("scale")) {
            const Vec2 value = pairOf(scale, {1, 1});
            key(Curve::scaleX, value.x);
            key(Curve::scaleY, value.y);
        }
        if (const auto rotation = node.attribute("rotation")) key(Curve::rotation, realOf(rotation));
        if (const auto opacity = node.attribute("opacity")) key(Curve::opacity, realOf(opacity, 255));
        if (const auto colour = node.attribute("colour")) {
            const Colour value = colourOf(colour);
            key(Curve::red, value.r);
            key(Curve::green, value.g);
            key(Curve::blue, value.b);
        }
        if (const auto picture = node.attribute("picture")) {
            const int number = std::max(integerOf(picture, -1), -1);
            // Picture numbers must not blend: halfway from 0 to 2, a linear ease would give
            // picture 1.
            addKey(track, Curve::picture, frame, static_cast<float>(number), Ease::step);
        }
    }
    for (Curve& curve : track.curves) complete(curve, colour);
    return track;
}

// Replaces the bone's whole track: one taken over from a model also loses the curves that the new
// track doesn't set. A track without curves leaves the old one in place.
void setTrack(Movement& movement, Track track) {
    if (track.curves.empty()) return;
    std::erase_if(movement.tracks, [&](const Track& known) { return known.bone == track.bone; });
    movement.tracks.push_back(std::move(track));
}

float latestFrame(pugi::xml_node node) {
    float latest = 0;
    for (const pugi::xml_node child : node.children()) {
        latest = std::max(latest, realOf(child.attribute("at")));
        for (const pugi::xml_node key : child.children("key"))
            latest = std::max(latest, realOf(key.attribute("at")));
    }
    return latest;
}

void readMovement(pugi::xml_node node, SkeletonData& data) {
    Movement movement;
    const auto like = node.attribute("like");
    if (const Movement* model = like ? data.movement(like.value()) : nullptr) movement = *model;
    movement.name = textOf(node.attribute("name"), "play");
    movement.loop = node.attribute("loop").as_bool(movement.loop);

    // The length has to be settled before the tracks are read, since readTrack clamps keys to it
    // and puts later keys without "at" there.
    movement.frames = std::max(movement.frames, latestFrame(node));
    if (movement.frames == 0) movement.frames = defaultFrames;
    // An explicit "frames" wins even when it is shorter: with 10, a key at 15 is read as one at
    // 10.
    movement.frames = std::clamp(realOf(node.attribute("frames"), movement.frames), 1.0f, 1e6f);

    setTrack(movement, readTrack(node, -1, Colour(), movement.frames));
    for (const pugi::xml_node child : node.children("bone")) {
        const int bone = data.boneIndex(child.attribute("name").value());
        if (bone >= 0) setTrack(movement, readTrack(child, bone, data.bones[bone].colour, movement.frames));
    }
    for (const pugi::xml_node child : node.children("event")) {
        const int frame = std::clamp(integerOf(child.attribute("at")), 0, static_cast<int>(movement.frames));
        // An event without a bone, or with an unknown one, goes to bone 0.
        movement.events.push_back({frame, child.attribute("name").value(),
                                   std::max(data.boneIndex(child.attribute("bone").value()), 0)});
    }
    std::stable_sort(movement.events.begin(), movement.events.end(),
                     [](const FrameEvent& a, const FrameEvent& b) { return a.frame < b.frame; });

    // A movement of a known name takes that one's place in the list, so the indices of the others
    // stay.
    const auto known = std::find_if(data.movements.begin(), data.movements.end(),
                                    [&](const Movement& m) { return m.name == movement.name; });
    if (known == data.movements.end())
        data.movements.push_back(std::move(movement));
    else
        *known = std::move(movement);
}

void readSkeleton(pugi::xml_node node, const std::string& defaultName, float rate, SkeletonSet& set) {
    SkeletonData data;
    data.rate = rate;
    if (const auto model = node.attribute("like")) {
        const auto found = std::find_if(set.begin(), set.end(),
                                        [&](const auto& known) { return known->name == model.value(); });
        // The copy brings the model's rate too, so the file-wide rate no longer counts then.
        if (found != set.end()) data = **found;
    }
    data.name = textOf(node.attribute("name"), defaultName);
    data.rate = std::clamp(realOf(node.attribute("rate"), data.rate), 1.0f, 1000.0f);
    data.blend = blendOf(node.attribute("blend"), data.blend);
    if (const auto size = node.attribute("size")) {
        const Vec2 value = pairOf(size);
        data.size = {value.x, value.y};
        data.hasSize = value.x > 0 && value.y > 0;
        // A new size puts the origin in its centre, so 200 x 100 gives (100, 50), and drops an
        // inherited origin; "origin" below may still change it.
        data.origin = Vec2{data.size.width, data.size.height} / 2;
    }
    data.origin = pairOf(node.attribute("origin"), data.origin);

    readBones(node, -1, data.bones.size(), 0, data);
    for (const pugi::xml_node movement : node.children("movement")) readMovement(movement, data);
    set.push_back(std::make_shared<SkeletonData>(std::move(data)));
}

}  // namespace

// The keys must be in order and not empty. After the last key its value holds. Between (0, 0) and
// (10, 100), frame 5 gives 50 with a linear ease and 25 with Ease::in.
float Curve::at(float frame) const {
    const auto next =
        std::find_if(keys.begin(), keys.end(), [frame](const Key& k) { return k.frame > frame; });
    if (next == keys.begin()) return next->value;
    const Key& before = *(next - 1);
    if (next == keys.end()) return before.value;
    // next lies after frame and before doesn't, so the divisor is above 0 even with several keys
    // on one frame.
    const float way = (frame - before.frame) / (next->frame - before.frame);
    return before.value + (next->value - before.value) * eased(way, next->ease);
}

const Track* Movement::track(int bone) const {
    const auto found = std::find_if(tracks.begin(), tracks.end(), [bone](auto& t) { return t.bone == bone; });
    return found == tracks.end() ? nullptr : &*found;
}

int SkeletonData::boneIndex(const std::string& name) const {
    const auto found =
        std::find_if(bones.begin(), bones.end(), [&](auto& bone) { return bone.name == name; });
    return found == bones.end() ? -1 : static_cast<int>(found - bones.begin());
}

const Movement* SkeletonData::movement(const std::string& name) const {
    const auto found =
        std::find_if(movements.begin(), movements.end(), [&](auto& m) { return m.name == name; });
    return found == movements.end() ? nullptr : &*found;
}

SkeletonSet readSkeletons(const std::string& file) {
    pugi::xml_document document;
    if (!readXml(file, document)) return {};

    SkeletonSet set;
    const pugi::xml_node root = document.document_element();
    // "figures/hero.xml" gives "hero", the name for skeletons that bring none.
    const std::string name = std::filesystem::path(file).stem().string();
    const float rate = realOf(root.attribute("rate"), 24);
    // The root may be a skeleton itself; it is read before its children, so that they can be
    // "like" it.
    if (std::string_view(root.name()) == "skeleton") readSkeleton(root, name, rate, set);
    for (const pugi::xml_node node : root.children("skeleton")) readSkeleton(node, name, rate, set);
    if (set.empty()) logOnce("No skeletal animation in " + file);
    return set;
}

}  // namespace engine
