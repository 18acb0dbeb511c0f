/*
 * Builds a row of soldiers and marches it along one straight piece of the way at a time. init()
 * fills the slots, setPathStep() fixes the end, direction and turn of a piece, and repeated calls
 * of update() bring the row to exactly that end. Before it moves, update() lets updateSlot()
 * spread the slots over a V, where the dodge speeds that doCollision() left in them push soldiers
 * sideways. The ellipse searches work on the resulting real positions, converted to map
 * coordinates with the row's position and face direction.
 */
#include "game/battle/FormationV2Row.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "game/battle/FormationV2.h"
#include "game/battle/MapObject.h"
#include "game/battle/SoliderView.h"

namespace {

constexpr double pi = 3.141592653589793;
constexpr float degreesPerRadian = 57.29578f;
constexpr float nearEnd = 2;  // map units

// 1 to 4 counter-clockwise from the right; 0: none, which includes the full half turn.
int quadrantOf(double angle) {
    if (angle < -pi || angle >= pi) return 0;
    if (angle < -pi / 2) return 3;
    if (angle < 0) return 4;
    return angle < pi / 2 ? 1 : 2;
}

}  // namespace

engine::Ptr<FormationV2Row> FormationV2Row::create(FormationV2* formation, int soldiers) {
    return engine::make<FormationV2Row>(formation, soldiers);
}

FormationV2Row::FormationV2Row(FormationV2* formation, int soldiers)
    : formation(formation), soldiers(soldiers) {}

bool FormationV2Row::init() {
    if (!formation) return false;
    for (int i = 0; i < soldiers; ++i) {
        const auto slot = engine::make<FormationV2Slot>(this);
        slot->putEntity(Solider::create(formation->getSrcCamp(), formation->getDstCamp()));
        slots.push_back(slot);
    }
    calculateAliveEntity();
    return true;
}

void FormationV2Row::cleanUp() {
    formation = nullptr;
    pauseCount = 0;
    // The member is emptied before the soldiers leave, so whatever runs meanwhile finds no slots.
    // It must come before the base clean-up, as takeEntity() still removes each view from this
    // row.
    for (const auto& slot : std::exchange(slots, {})) slot->takeEntity();
    aliveEntities = 0;
    radiusA = radiusB = 0;
    collidingObjects.clear();
    Node::cleanUp();
}

// ---- marching

void FormationV2Row::setPathStep(int step, engine::Vec2 start, engine::Vec2 end, engine::Vec2 startCorner,
                                 engine::Vec2 endCorner, float length) {
    pathStep = step;
    stepEnd = end;
    stepDirection = (end - start).normalised();
    stepLength = length;
    float startAngle = startCorner.angle();
    endAngle = endCorner.angle();
    // May raise either angle by a full turn, so it has to run before startAngle is used; the turn
    // then runs evenly from faceAngle to endAngle without a jump.
    angleDifference = CalculateAngleDiff(startAngle, endAngle);
    setFaceDirection(startAngle);
    lastPosition = start;
    setPosition(start);
}

void FormationV2Row::setFaceDirection(float radians) {
    faceAngle = radians;
    faceDirection = {std::cos(radians), std::sin(radians)};
    const float degrees = radians * degreesPerRadian;
    setRotation(90 - degrees);
    if (faceDirection.x == 0) return;

    // The soldiers stay upright, look where they go, and those below stand in front.
    const bool left = faceDirection.x < 0;
    // Slots run from the row's own left to its right. Facing left, the first slot is the lowest on
    // the map and gets the highest order: six slots get 6 down to 1, facing right 1 up to 6.
    int order = left ? static_cast<int>(slots.size()) : 1;
    for (const auto& slot : slots) {
        slot->setRotation(degrees - 90);
        slot->setFlippedX(left);
        slot->setLocalZOrder(left ? order-- : order++);
    }
}

void FormationV2Row::update(float seconds, float speed, float radiusARate, float radiusBRate,
                            MarchState state) {
    if (pauseCount > 0) return;
    const engine::Vec2 place = position(), toEnd = stepEnd - place;
    // The second test catches a row that has jumped past the end. With the end at 100, a move of 5
    // from 97 leads to 102; the remaining way of -2 is not under nearEnd, but it points against
    // the earlier 3, so the row snaps back. isPathStepOver() relies on this exact placement.
    if (toEnd.lengthSquared() < nearEnd * nearEnd || (stepEnd - lastPosition).dot(toEnd) < 0) {
        setPosition(stepEnd);
        return;
    }

    updateSlot(seconds, radiusARate, radiusBRate, state);
    if (angleDifference != 0 && std::abs(faceAngle - endAngle) > 0.0001f) {
        // Spreads the turn over the time that the piece takes: 0.8 radians on 200 units at speed
        // 50 make 0.2 radians per second.
        setFaceDirection(faceAngle + angleDifference / (stepLength / speed) * seconds);
    }
    lastPosition = place;
    setPosition(place + stepDirection * speed * seconds);
}

void FormationV2Row::updateSlot(float seconds, float radiusARate, float radiusBRate, MarchState state) {
    radiusA = std::clamp(radiusA + radiusARate * seconds, -RadiusAMax, RadiusAMax);
    radiusB = std::clamp(radiusB + radiusBRate * seconds, -RadiusBMax, RadiusBMax);
    // The ends of the width stay free. Six slots with radiusA 70 are 20 apart, at x from -50 to
    // 50. Slots without a living soldier keep their place.
    const float spacing = 2 * radiusA / static_cast<float>(slots.size() + 1);
    const float slope = radiusA != 0 ? radiusB / radiusA : 0;
    const float homeward = FormationV2Slot::HomingSpeed * seconds;

    float x = spacing - radiusA;
    for (const auto& slot : slots) {
        const float y = radiusB - slope * std::abs(x);
        float realX = x;
        if (state == marching) {
            const float present = slot->getRealPosition().x, dodge = slot->getDodgeSpeed();
            // While marching, a dodging soldier drifts on from where he is; otherwise he returns
            // to x by at most homeward, which is 5 units in 0.1 seconds. In the other states he is
            // put on x at once.
            realX = dodge != 0 ? present + dodge * seconds
                               : std::clamp(x, present - homeward, present + homeward);
        }
        slot->setLogicalPosition(x, y);
        slot->setRealPosition(realX, y);
        x += spacing;
    }
}

// Angles jump from pi to -pi on the left. From 3.0 to -3.0 the direct difference is -6.0; raising
// the target to 3.283 gives a turn of 0.283 instead. The raised angle is always the one below, and
// the caller gets it back through the reference.
float FormationV2Row::CalculateAngleDiff(float& from, float& to) {
    const int start = quadrantOf(from), end = quadrantOf(to);
    if (start == 0 || end == 0) return 0;
    const float direct = to - from;

    // Only between the left quadrants, above and below, and between opposite ones does the way lead across
    // the half turn, where the angles jump.
    const bool fromAbove = start <= 2, toAbove = end <= 2;
    const bool across = start + end == 5 && (start == 2 || start == 3);
    const bool opposite = std::abs(start - end) == 2;
    if (fromAbove == toAbove || !(across || opposite)) return direct;

    float& shifted = fromAbove ? to : from;
    const float raised = static_cast<float>(shifted + 2 * pi);
    const float around = fromAbove ? raised - from : to - raised;
    // Opposite quadrants can be nearer either way. From 0.5 to -2 the direct -2.5 beats 3.783
    // around; from 1 to -2.5 the 2.783 around beats -3.5.
    if (opposite && std::abs(around) >= std::abs(direct)) return direct;
    shifted = raised;
    return around;
}

// ---- pauses and obstacles

void FormationV2Row::doPause() {
    ++pauseCount;
    pause();
    for (const auto& slot : slots) {
        if (slot->getEntity()) slot->getEntity()->getView()->pause();
    }
}

void FormationV2Row::doResume() {
    if (pauseCount > 0) --pauseCount;
    // Only the resume that brings the count to 0 sets the soldiers and the row going again;
    // surplus calls cannot push it below 0.
    if (pauseCount > 0) return;
    for (const auto& slot : slots) {
        if (slot->getEntity()) slot->getEntity()->getView()->resume();
    }
    resume();
}

// Soldiers that stand in the object step aside, away from its centre.
void FormationV2Row::doCollision(MapObject* object, bool colliding) {
    if (pauseCount > 0 || !object) return;
    const int uid = object->getUid();
    const auto known = std::find(collidingObjects.begin(), collidingObjects.end(), uid);
    if (!colliding) {
        if (known == collidingObjects.end()) return;
        collidingObjects.erase(known);
        for (const auto& slot : slots) slot->removeCollision(uid);
        return;
    }

    if (known == collidingObjects.end()) collidingObjects.push_back(uid);
    const float centre = toLocal(object->getPosition()).x;
    // A repeated report of the same object tests each soldier anew, so those who have stepped out
    // stop dodging while others may start.
    for (const auto& slot : slots) {
        const engine::Vec2 place = slot->getRealPosition();
        if (object->containsPoint(toMap(place))) {
            slot->addCollision(uid,
                               centre < place.x ? FormationV2Slot::DodgeSpeed : -FormationV2Slot::DodgeSpeed);
        } else {
            slot->removeCollision(uid);
        }
    }
}

// ---- soldiers

void FormationV2Row::doArrived() {
    for (const auto& slot : slots) {
        if (slot->getEntity()) slot->getEntity()->addStatus(Solider::arrived);
    }
}

void FormationV2Row::calculateAliveEntity() {
    aliveEntities = static_cast<int>(std::count_if(slots.begin(), slots.end(), [](const auto& slot) {
        return slot->getEntity() && !slot->getEntity()->checkStatus(Solider::dead);
    }));
}

// Visits the soldiers in slot order until the visitor has seen enough.
template <class Visit>
void FormationV2Row::visitEllipse(engine::Vec2 centre, float a, float b, const SoliderFilter& filter,
                                  Visit visit) {
    // Turns down a distant row before its soldiers are looked at: radiusA 70 and an ellipse of 100
    // by 60 give a reach of 170. Both a and b are divisors below and must be above 0.
    const float reach = radiusA + std::max(a, b);
    if (position().distanceSquared(centre) > reach * reach) return;
    for (const auto& slot : slots) {
        Solider* solider = slot->getEntity();
        if (!solider || (filter && !filter(solider))) continue;
        const engine::Vec2 way = centre - toMap(slot->getRealPosition());
        if (way.x * way.x / (a * a) + way.y * way.y / (b * b) <= 1 && !visit(solider)) return;
    }
}

// Yields the first match in slot order, not the nearest, or null. Dead soldiers count too unless
// the filter refuses them.
Solider* FormationV2Row::getEntityInEllipseRange(engine::Vec2 centre, float a, float b,
                                                 const SoliderFilter& filter) {
    Solider* found = nullptr;
    visitEllipse(centre, a, b, filter, [&found](Solider* solider) {
        found = solider;
        return false;
    });
    return found;
}

// Appends to found without clearing it, so one list can collect from several rows.
void FormationV2Row::getEntityListInEllipseRange(engine::Vec2 centre, float a, float b,
                                                 std::vector<Solider*>& found, const SoliderFilter& filter) {
    visitEllipse(centre, a, b, filter, [&found](Solider* solider) {
        found.push_back(solider);
        return true;
    });
}
