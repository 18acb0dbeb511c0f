/*
 * Moves a column of soldier rows along a path between two buildings. init cuts the searched path
 * into steps and picks the objects near it. checkProducer and updateProducer send off the rows
 * that are due; update recounts the living, lifts freezes, tests collisions and then walks the
 * rows. A row that ends its last step becomes a help or fight message and is dropped. setSpeed has
 * to give a speed above 0 before rows can leave, and it also sets how fast they change shape.
 */
#include "game/battle/FormationV2.h"

#include <algorithm>
#include <climits>

#include "engine/core/Random.h"
#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/battle/MapHandler.h"

namespace {

// Where rows open and close their ranks: this far from the ends of the way, or a third of a shorter one.
constexpr float zoneLength = 30;

BaseBuild* findBuild(int key) {
    return Singleton<BattleControl>::Get()->getTargetBuild(key);
}

float distanceToPiece(engine::Vec2 point, engine::Vec2 start, engine::Vec2 end) {
    const engine::Vec2 piece = end - start;
    const float length = piece.lengthSquared();
    // The projection is held to the piece: from (0,0) to (10,0), the point (13,4) projects to 1.3,
    // is clamped to 1 and lies 5 away from the end. A piece without length counts as its start
    // point.
    const float part = length > 0 ? std::clamp((point - start).dot(piece) / length, 0.0f, 1.0f) : 0;
    return point.distance(start + piece * part);
}

}  // namespace

engine::Ptr<FormationV2> FormationV2::create(unsigned id, int count, int sourceUid, int targetUid) {
    return engine::make<FormationV2>(id, count, sourceUid, targetUid);
}

FormationV2::FormationV2(unsigned id, int count, int sourceUid, int targetUid)
    : id(id), expectedCount(count), sourceUid(sourceUid), targetUid(targetUid) {}

bool FormationV2::init() {
    if (id == 0 || expectedCount <= 0) return false;
    pauseTimer = "FormationV2_" + std::to_string(id) + "_Pause";
    return resetPath(Singleton<MapHandler>::Get()->searchPath(sourceUid, targetUid));
}

FormationV2::~FormationV2() {
    for (const auto& row : rows) row->removeFromParent();
    for (const FrozenData& group : frozen) countdowns().removeTimeCalcultor(group.timer);
    if (!active) countdowns().removeTimeCalcultor(pauseTimer);
}

int FormationV2::NewId() {
    // The upper bound keeps an id unchanged when it is cast to int for messages and buildings.
    return engine::Random::integer(1, INT_MAX);
}

// ---- the way

bool FormationV2::resetPath(const std::vector<engine::Vec2>& points) {
    if (points.size() < 2) return false;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const engine::Vec2 direction = (points[i + 1] - points[i]).normalised();
        // Both pieces at a corner share one direction, so the heading does not jump between steps.
        // For (0,0), (10,0), (10,10) the corner is the normalised sum of (1,0) and (0,1), about
        // (0.71,0.71); the two ends of the way keep their piece's own direction.
        const engine::Vec2 startCorner = i == 0 ? direction : steps.back().endCorner;
        const engine::Vec2 endCorner =
            i + 2 < points.size() ? (direction + (points[i + 2] - points[i + 1]).normalised()).normalised()
                                  : direction;
        const float length = points[i].distance(points[i + 1]);
        steps.push_back({points[i], points[i + 1], startCorner, endCorner, length});
        pathLength += length;
    }
    findObstacles();
    return true;
}

// Neither the map's objects nor the way move: most objects are out of reach for good.
void FormationV2::findObstacles() {
    constexpr float tolerance = 1;
    for (const auto& [uid, object] : Singleton<MapHandler>::Get()->getMapObjectList()) {
        if (uid == sourceUid || uid == targetUid || object->getType() == MapObject::wayPoint) continue;
        // Reckons with the widest a row can get, because the list is made once while rows open and
        // close later.
        const float reach =
            std::max(object->getRadiusA(), object->getRadiusB()) + FormationV2Row::RadiusAMax + tolerance;
        if (std::any_of(steps.begin(), steps.end(), [&object = object, reach](const PathStep& step) {
                return distanceToPiece(object->getPosition(), step.start, step.end) <= reach;
            })) {
            obstacles.push_back(object);
        }
    }
}

void FormationV2::setSpeed(float unitsPerSecond) {
    const float value = std::max(0.0f, unitsPerSecond);  // buffs may take more than there is
    if (value == speed) return;
    speed = value;
    calculateFormVarInfo();
}

// A row starts as a point, opens to a V while it leaves, turns the V inside out on the way, and closes again.
void FormationV2::calculateFormVarInfo() {
    // The times below divide by speed. At 0 the former rates stay; no row leaves then either, as
    // the interval in checkProducer becomes infinite.
    if (speed == 0) return;
    const bool isShort = pathLength <= 3 * zoneLength;
    // A way of 300 gives zones of 30 and a march of 240. A way of 60 gives zones of 20, a march of
    // 20 and two thirds of the full depth, so the V deepens equally fast per unit of way in both.
    const float zone = isShort ? pathLength / 3 : zoneLength;
    const float depth = FormationV2Row::RadiusBMax * zone / zoneLength;
    const float zoneTime = zone / speed, marchTime = (pathLength - 2 * zone) / speed;
    leavingRadius = arrivingRadius = zone;
    // Radius A gains its maximum, holds, and loses it again. Radius B gains depth, loses twice
    // that on the march and gains it back, so its changes add up to 0. The rates rise with speed,
    // which makes the shape depend on the way covered and not on the pace.
    if (zoneTime > 0) {
        rates[FormationV2Row::leaving] = {FormationV2Row::RadiusAMax / zoneTime, depth / zoneTime};
        rates[FormationV2Row::arriving] = {-FormationV2Row::RadiusAMax / zoneTime, depth / zoneTime};
    }
    if (marchTime > 0) rates[FormationV2Row::marching] = {0, -2 * depth / marchTime};
}

void FormationV2::enterStep(FormationV2Row& row, int index) const {
    const PathStep& step = steps[index];
    row.setPathStep(index, step.start, step.end, step.startCorner, step.endCorner, step.length);
}

FormationV2Row::MarchState FormationV2::stateAt(engine::Vec2 position) const {
    if (position.distanceSquared(steps.front().start) <= leavingRadius * leavingRadius) {
        return FormationV2Row::leaving;
    }
    return position.distanceSquared(steps.back().end) <= arrivingRadius * arrivingRadius
               ? FormationV2Row::arriving
               : FormationV2Row::marching;
}

eCampType FormationV2::getCurDstCamp() const {
    const BaseBuild* target = findBuild(dstBuildKey);
    return target ? target->getCamp() : ECAMP_TYPE_None;
}

// ---- where it is seen

void FormationV2::enterView(engine::Node* parent, int order) {
    if (!parent) return;
    exitView();
    viewParent = parent;
    viewOrder = order;
    for (const auto& row : rows) viewParent->add(row, viewOrder);
}

// viewParent is not owned, so this has to run before the node is gone. Without a parent, update
// neither moves the rows nor tests collisions.
void FormationV2::exitView() {
    if (!viewParent) return;
    for (const auto& row : rows) viewParent->remove(row);
    viewParent = nullptr;
    viewOrder = 0;
}

engine::Vec2 FormationV2::getPosition() const {
    engine::Vec2 sum;
    int count = 0;
    for (const auto& row : rows) {
        for (const auto& slot : row->getSlots()) {
            const Solider* const solider = slot->getEntity();
            if (!solider || solider->checkStatus(Solider::dead)) continue;
            sum += solider->getPosition();
            ++count;
        }
    }
    return count > 0 ? sum / static_cast<float>(count) : sum;
}

// ---- departure and arrival

// At most one row per frame; surplus time counts for the next one.
bool FormationV2::checkProducer(float seconds) {
    if (!active || checkProducerOver()) return false;
    producerClock += seconds;
    // At speed 50 a row is due every 0.5 seconds. A clock of 0.7 releases one and keeps 0.2; the
    // first row waits a full interval too.
    const float interval = RowInterval / speed;
    if (producerClock < interval) return false;
    producerClock -= interval;
    return true;
}

void FormationV2::updateProducer(float, int soldiers) {
    if (!active) return;
    if (const auto row = FormationV2Row::create(this, soldiers)) {
        enterStep(*row, 0);
        rows.push_back(row);
        aliveEntities += row->getAliveEntityCount();
        if (viewParent) viewParent->add(row, viewOrder);
        doRowDepart(*row);
    }
    // Counted even when no row could be made; otherwise checkProducerOver might not come true.
    producedCount += soldiers;
}

void FormationV2::doRowDepart(const FormationV2Row& row) {
    if (BaseBuild* source = findBuild(srcBuildKey)) source->addStatus(EBUILD_STATUS_Sending);
    postMessage(MSG_ROW_DEPART, static_cast<int>(id), srcCamp, dstCamp, srcBuildKey, dstBuildKey,
                row.getAliveEntityCount());
}

void FormationV2::doProductOver() {
    BaseBuild* source = findBuild(srcBuildKey);
    if (!source) return;
    source->removeStatus(EBUILD_STATUS_Sending);
    source->removeSendingFormation(dstBuildKey, static_cast<int>(id));
}

void FormationV2::doRowArrived(FormationV2Row& row) {
    const int soldiers = row.getAliveEntityCount(), formation = static_cast<int>(id);
    if (BaseBuild* target = findBuild(dstBuildKey)) {
        // The owner at this moment decides, not dstCamp: a building that the sender's camp has
        // taken during the march gets help instead of a fight.
        const eCampType owner = target->getCamp();
        if (soldiers > 0 && owner == srcCamp) {
            target->addStatus(EBUILD_STATUS_BeHelped);
            postMessage(MSG_TRANSFORM, soldiers, dstBuildKey, srcBuildKey, 0, formation);
        } else if (soldiers > 0) {
            target->addStatus(EBUILD_STATUS_BeAttack);
            postMessage(MSG_FIGHT, srcCamp, owner, soldiers, dstBuildKey, srcBuildKey, 0, formation);
        }
        target->insertComeInFormationId(formation);
    }
    // The groups hold plain pointers. They must forget the row before updateRows drops it from the
    // list, or updateFrozen could resume a row that no longer exists.
    for (FrozenData& group : frozen) std::erase(group.rows, &row);
    row.doArrived();
    row.removeFromParent();
}

void FormationV2::doOver() {
    const int formation = static_cast<int>(id);
    if (BaseBuild* target = findBuild(dstBuildKey)) {
        target->removeStatus(EBUILD_STATUS_BeHelped);
        target->removeStatus(EBUILD_STATUS_BeAttack);
        target->removeComeInFormationId(formation);
        target->insertTarFormationId(formation);
    }
    // updateRows drops a row when it arrives, so one still listed here has not reached the
    // building.
    const int fellOnTheWay = rows.empty() ? 0 : 1;
    postMessage(MSG_FORMATION_OVER, formation, srcCamp, dstCamp, srcBuildKey, dstBuildKey, fellOnTheWay);
}

// ---- each frame

void FormationV2::update(float seconds) {
    // Comes first so that a pause that has just run out lets the rows march in the same frame.
    if (!active && countdowns().getTimeLeft(pauseTimer) == 0) resumeByTimer();
    calculateAliveEntity();
    if (!active || !viewParent) return;
    updateFrozen();
    updateCollision();
    updateRows(seconds);
}

void FormationV2::calculateAliveEntity() {
    aliveEntities = 0;
    for (const auto& row : rows) {
        row->calculateAliveEntity();
        aliveEntities += row->getAliveEntityCount();
    }
}

void FormationV2::updateCollision() {
    for (const auto& row : rows) {
        for (const auto& object : obstacles) {
            if (object->isVisible()) row->doCollision(object, checkRowCollision(*row, *object));
        }
    }
}

// Two rectangles are apart when one side of either separates them. Most pairs are too far away for that test.
bool FormationV2::checkRowCollision(const FormationV2Row& row, const MapObject& object) const {
    const float a = object.getRadiusA(), b = object.getRadiusB();
    const float rowA = row.getRadiusA(), rowB = row.getRadiusB();
    const float reach = std::max(a, b) + rowA;
    if (row.position().distanceSquared(object.getPosition()) > reach * reach) return false;

    using Corners = std::array<engine::Vec2, 4>;
    // Expects corners seen from the centre of the other rectangle: with a half width of 10,
    // corners whose x runs from 12 to 20 lie wholly to its right, so the two are apart.
    const auto isApart = [](const Corners& corners, float halfWidth, float halfHeight) {
        const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
        const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
        return right < -halfWidth || left > halfWidth || top < -halfHeight || bottom > halfHeight;
    };
    if (isApart({row.toLocal(object.getLTPoint()), row.toLocal(object.getRTPoint()),
                 row.toLocal(object.getLBPoint()), row.toLocal(object.getRBPoint())},
                rowA, rowB)) {
        return false;
    }
    // The first pass tried the row's sides, this one tries the object's. One pass alone would miss
    // pairs that are parted by a side of the other rectangle.
    const auto corner = [&](float x, float y) { return object.convertWorldToLocal(row.toMap({x, y})); };
    return !isApart({corner(-rowA, rowB), corner(rowA, rowB), corner(-rowA, -rowB), corner(rowA, -rowB)}, a,
                    b);
}

void FormationV2::updateRows(float seconds) {
    for (auto entry = rows.begin(); entry != rows.end();) {
        FormationV2Row& row = **entry;
        if (row.isPathStepOver()) {
            // With three steps, index 2 makes next 3, which equals the size: the way is done.
            // After an earlier step the row enters the next one and still moves in this frame.
            const int next = row.getPathStep() + 1;
            if (next == static_cast<int>(steps.size())) {
                // Taken off at once rather than at the next recount, so checkOver can hold in the
                // same frame in which the last row arrives.
                aliveEntities -= row.getAliveEntityCount();
                doRowArrived(row);
                entry = rows.erase(entry);
                continue;
            }
            enterStep(row, next);
        }
        const FormationV2Row::MarchState state = stateAt(row.position());
        row.update(seconds, speed, rates[state].radiusARate, rates[state].radiusBRate, state);
        ++entry;
    }
}

// ---- pauses

// A pause that is in force already is not added to: its one end must let the rows go.
void FormationV2::pause() {
    if (!active) return;
    active = false;
    for (const auto& row : rows) row->doPause();
}

void FormationV2::resume() {
    if (active) return;
    active = true;
    for (const auto& row : rows) row->doResume();
}

void FormationV2::pauseByTimer(float seconds) {
    pause();
    countdowns().createTimeCalcultor(pauseTimer, seconds);
}

void FormationV2::resumeByTimer() {
    resume();
    countdowns().removeTimeCalcultor(pauseTimer);
}

void FormationV2::doFreeze(float seconds) {
    // One counter for every formation keeps the timer names apart, so freezes can overlap and each
    // ends on its own. Rows that set off later are not in the group.
    static int freezes = 0;
    FrozenData group = {"FormationV2_FrozenData_" + std::to_string(++freezes), {}};
    for (const auto& row : rows) {
        row->doPause();
        group.rows.push_back(row);
    }
    countdowns().createTimeCalcultor(group.timer, seconds);
    frozen.push_back(std::move(group));
}

void FormationV2::updateFrozen() {
    std::erase_if(frozen, [](const FrozenData& group) {
        // Each listed row gets one doResume for the one doPause of doFreeze; rows that have
        // arrived meanwhile are off the list already.
        if (countdowns().getTimeLeft(group.timer) != 0) return false;
        for (FormationV2Row* row : group.rows) row->doResume();
        countdowns().removeTimeCalcultor(group.timer);
        return true;
    });
}

// ---- who is near

Solider* FormationV2::getEntityInEllipseRange(engine::Vec2 centre, float a, float b,
                                              const SoliderFilter& filter) {
    for (const auto& row : rows) {
        // Takes the first hit from the oldest row on, which need not be the nearest soldier.
        if (Solider* found = row->getEntityInEllipseRange(centre, a, b, filter)) return found;
    }
    return nullptr;
}

void FormationV2::getEntityListInEllipseRange(engine::Vec2 centre, float a, float b,
                                              std::vector<Solider*>& found, const SoliderFilter& filter) {
    for (const auto& row : rows) row->getEntityListInEllipseRange(centre, a, b, found, filter);
}
