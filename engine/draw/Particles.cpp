/*
 * Reads particle effects from XML and runs them, each node with a swarm of its own. The parsed
 * Effect never changes and is shared by the nodes that name the same file, while State belongs to
 * one node. A single callback on the stage steps the living effects: step() moves the old
 * particles and removes the dead, then emit() adds new ones. draw() works out colour, opacity and
 * scale afresh from a particle's age, so none of these are stored.
 */
#include "engine/draw/Particles.h"

#include <algorithm>
#include <map>
#include <numbers>
#include <random>

#include "engine/core/Log.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/draw/StepList.h"
#include "engine/draw/XmlValues.h"
#include "engine/stage/Stage.h"

namespace engine {

namespace {

constexpr float degree = std::numbers::pi_v<float> / 180;
constexpr size_t mostParticles = 2000;

// What a file says. Pairs marked as ranges give each particle a value in between; the others are what a
// particle has at its birth and at its end.
struct Effect {
    std::string picture;
    Blend blend = Blend::normal;
    float rate = 30;            // per second
    float seconds = -1;         // of emitting; negative: for ever
    int burst = 0;              // at once at the start
    bool trail = false;         // particles stay behind when the effect moves
    Vec2 area;                  // they are born within
    Vec2 life = {1, 1};         // range, seconds
    Vec2 direction = {0, 360};  // range, degrees clockwise from the top
    Vec2 speed;                 // range
    Vec2 pull;                  // by which the speed changes in a second
    Vec2 rotation, spin;        // ranges, degrees and degrees per second
    Vec2 scale = {1, 1}, opacity = {255, 0};
    Colour colour, endColour;
};

struct Particle {
    // In the node's own space, or in its parent's when the effect leaves a trail.
    Vec2 position, speed;
    float age, life;
    float rotation, spin;
};

// Shared by all effects and always the same: what merely looks nice must not draw from the battle's numbers.
float randomIn(Vec2 range) {
    static std::minstd_rand source;
    constexpr auto span = static_cast<float>(std::minstd_rand::max());
    return range.x + (range.y - range.x) * (static_cast<float>(source()) / span);
}

std::shared_ptr<const Effect> readEffect(const std::string& plist) {
    pugi::xml_document document;
    if (!readXml(plist, document)) return nullptr;
    const pugi::xml_node node = document.child("particles");
    if (!node) {
        logOnce("No particles in " + plist);
        return nullptr;
    }
    Effect e;
    e.picture = node.attribute("picture").value();
    e.blend = blendOf(node.attribute("blend"));
    e.rate = std::clamp(realOf(node.attribute("rate"), e.rate), 0.0f, 10000.0f);
    e.seconds = realOf(node.attribute("seconds"), e.seconds);
    e.burst = std::clamp(integerOf(node.attribute("burst")), 0, static_cast<int>(mostParticles));
    e.trail = node.attribute("trail").as_bool();
    e.area = pairOf(node.attribute("area"));
    e.life = pairOf(node.attribute("life"), e.life);
    e.direction = pairOf(node.attribute("direction"), e.direction);
    e.speed = pairOf(node.attribute("speed"));
    e.pull = pairOf(node.attribute("pull"));
    e.rotation = pairOf(node.attribute("rotation"));
    e.spin = pairOf(node.attribute("spin"));
    e.scale = pairOf(node.attribute("scale"), e.scale);
    e.opacity = pairOf(node.attribute("opacity"), e.opacity);
    e.colour = colourOf(node.attribute("colour"));
    // Without an end colour the particles keep their first one. The alpha of both goes unused, as
    // draw() takes it from opacity.
    e.endColour = colourOf(node.attribute("endColour"), e.colour);
    return std::make_shared<const Effect>(std::move(e));
}

// Missing files are not remembered: an update may bring them.
std::shared_ptr<const Effect> findEffect(const std::string& plist) {
    static auto& known = *new std::map<std::string, std::shared_ptr<const Effect>>;
    const auto found = known.find(plist);
    if (found != known.end()) return found->second;
    auto effect = readEffect(plist);
    if (effect) known[plist] = effect;
    return effect;
}

StepList<Particles>& living() {
    // Never destroyed, because an effect that dies while the program's statics are torn down still
    // calls remove().
    static auto& list = *new StepList<Particles>;
    return list;
}

}  // namespace

struct Particles::State {
    std::shared_ptr<const Effect> effect;
    Ptr<SpriteFrame> frame;
    std::vector<Particle> flying;
    float emitted = 0;  // seconds
    float owed = 0;     // parts of a particle that are still to be born
    bool emitting = false;
    bool removesItself = false;
};

Particles::Particles() : state(std::make_unique<State>()) {
    // One callback serves all effects. It is registered when the first one is built and captures
    // none of them, so it can outlive each.
    [[maybe_unused]] static const bool registered = [] {
        Stage::get().afterActions(
            [](float seconds) { living().forEach([seconds](Particles& effect) { effect.step(seconds); }); });
        return true;
    }();
    living().add(this);
}

Particles::~Particles() {
    living().remove(this);
}

Ptr<Particles> Particles::create(const std::string& plist) {
    auto particles = Ptr<Particles>::adopt(new Particles);
    State& s = *particles->state;
    s.effect = findEffect(plist);
    // Without an effect emitting stays false, so isOver() holds from the start, and neither step()
    // nor draw() reaches the null pointer.
    if (!s.effect) return particles;
    s.frame = SpriteFrames::get().picture(s.effect->picture);
    s.emitting = true;
    // The burst is a debt that the first step on the stage pays at once.
    s.owed = static_cast<float>(s.effect->burst);
    return particles;
}

void Particles::setRemovesItself(bool removes) {
    state->removesItself = removes;
}

bool Particles::isOver() const {
    return !state->emitting && state->flying.empty();
}

void Particles::step(float seconds) {
    State& s = *state;
    if (!isOnStage()) return;
    if (!isOver()) {
        for (Particle& p : s.flying) {
            p.age += seconds;
            p.speed += s.effect->pull * seconds;
            p.position += p.speed * seconds;
            p.rotation += p.spin * seconds;
        }
        // The dead leave before new ones are born, which makes room below mostParticles; the
        // newborn first move in the next step.
        std::erase_if(s.flying, [](const Particle& p) { return p.age >= p.life; });
        if (s.emitting) emit(seconds);
    }
    // Its actions may carry somebody home: they end first.
    if (s.removesItself && isOver() && actionCount() == 0) removeFromParent();
}

void Particles::emit(float seconds) {
    State& s = *state;
    const Effect& e = *s.effect;
    // Only the part of the step before the end counts: with seconds 1, emitted 0.95, a step of 0.1
    // and a rate of 100, rest is 0.05 and adds 5 particles, not 10.
    const float rest = e.seconds < 0 ? seconds : std::min(seconds, e.seconds - s.emitted);
    s.emitted += seconds;
    s.owed += std::max(rest, 0.0f) * e.rate;
    s.emitting = e.seconds < 0 || s.emitted < e.seconds;

    const Transform place = e.trail ? toParent() : Transform();
    for (; s.owed >= 1 && s.flying.size() < mostParticles; --s.owed) {
        // 0 degrees points up and 90 to the right, hence the sine for x and the cosine for y.
        const float angle = randomIn(e.direction) * degree;
        const Vec2 way = Vec2{std::sin(angle), std::cos(angle)} * randomIn(e.speed);
        const Vec2 start = {randomIn({-e.area.x / 2, e.area.x / 2}), randomIn({-e.area.y / 2, e.area.y / 2})};
        // The lower limit on life keeps draw() from dividing by zero.
        s.flying.push_back({place.apply(start), way, 0, std::clamp(randomIn(e.life), 0.01f, 60.0f),
                            randomIn(e.rotation), randomIn(e.spin)});
    }
    // Fractions carry over: a rate of 30 at 60 steps a second gives a particle every other step.
    // If mostParticles ended the loop, the remaining debt is cut to one, or it would burst out as
    // soon as there is room.
    s.owed = std::min(s.owed, 1.0f);
}

void Particles::draw(Painter& painter, const Transform& toWorld, float opacity) {
    const State& s = *state;
    if (!s.frame || s.flying.empty()) return;
    const Effect& e = *s.effect;
    // Particles of a trail are already in the parent's space, so the node's own transform is taken
    // out of toWorld again. This is what lets them stay behind when the node moves.
    const Transform space = e.trail ? toParent().inverse().then(toWorld) : toWorld;
    const Size size = s.frame->originalSize();
    for (const Particle& p : s.flying) {
        const float t = p.age / p.life;
        const auto between = [t](float from, float to) { return from + (to - from) * t; };
        const auto byte = [](float v) { return static_cast<uint8_t>(std::clamp(v, 0.0f, 255.0f)); };
        const Colour colour = {
            byte(between(e.colour.r, e.endColour.r)), byte(between(e.colour.g, e.endColour.g)),
            byte(between(e.colour.b, e.endColour.b)), byte(between(e.opacity.x, e.opacity.y) * opacity)};
        const float scale = between(e.scale.x, e.scale.y);
        const float cosine = std::cos(p.rotation * degree) * scale,
                    sine = std::sin(p.rotation * degree) * scale;
        Transform own = {cosine, -sine, sine, cosine, 0, 0};
        // The painter starts at the lower-left corner, but position is the centre: 20 by 10,
        // unturned at scale 1 and at 100, 50, starts at 90, 45. This needs own still without a
        // shift, so tx and ty are set afterwards.
        const Vec2 corner = p.position - own.apply({size.width / 2, size.height / 2});
        own.tx = corner.x;
        own.ty = corner.y;
        painter.picture(*s.frame, size, own.then(space), colour, e.blend);
    }
}

}  // namespace engine
