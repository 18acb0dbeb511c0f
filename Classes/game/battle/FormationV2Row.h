#pragma once

#include <functional>
#include <vector>

#include "engine/stage/Node.h"
#include "game/battle/FormationV2Slot.h"

class FormationV2;
class MapObject;

using SoliderFilter = std::function<bool(Solider*)>;  // an empty one accepts everybody

// Up to six soldiers side by side, on one straight piece of their formation's way at a time. Has a space of
// its own: y ahead, x to the right. The layer that it marches on lies at the world's origin, unscaled, so
// that map and world are the same to it.
class FormationV2Row : public engine::Node {
public:
    static constexpr float RadiusAMax = 70, RadiusBMax = 25;
    enum MarchState : int { leaving, marching, arriving };

    static engine::Ptr<FormationV2Row> create(FormationV2* formation, int soldiers);
    FormationV2Row(FormationV2* formation, int soldiers);
    bool init() override;
    void cleanUp() override;  // gives its soldiers up

    void setPathStep(int step, engine::Vec2 start, engine::Vec2 end, engine::Vec2 startCorner,
                     engine::Vec2 endCorner, float length);
    int getPathStep() const { return pathStep; }
    bool isPathStepOver() const { return position() == stepEnd; }  // stands exactly on the end
    using engine::Node::update;
    void update(float seconds, float speed, float radiusARate, float radiusBRate, MarchState state);
    void updateSlot(float seconds, float radiusARate, float radiusBRate, MarchState state);
    void setFaceDirection(float radians);
    engine::Vec2 getFaceDirection() const { return faceDirection; }
    float getRadiusA() const { return radiusA; }  // half width
    float getRadiusB() const { return radiusB; }  // depth of the V, below 0: it points backwards
    engine::Vec2 toMap(engine::Vec2 own) const {
        return position() + faceDirection.turnedRight() * own.x + faceDirection * own.y;
    }
    engine::Vec2 toLocal(engine::Vec2 map) const {
        const engine::Vec2 way = map - position();
        return {way.dot(faceDirection.turnedRight()), way.dot(faceDirection)};
    }

    void doPause();  // pauses add up
    void doResume();
    void doCollision(MapObject* object, bool colliding);
    void doArrived();

    void calculateAliveEntity();
    int getAliveEntityCount() const { return aliveEntities; }  // as of the last calculation
    Solider* getEntityInEllipseRange(engine::Vec2 centre, float a, float b, const SoliderFilter& filter);
    void getEntityListInEllipseRange(engine::Vec2 centre, float a, float b, std::vector<Solider*>& found,
                                     const SoliderFilter& filter);
    const std::vector<engine::Ptr<FormationV2Slot>>& getSlots() const { return slots; }

    // The way to turn from one angle to the other; may shift one of them by a full turn.
    static float CalculateAngleDiff(float& from, float& to);

private:
    template <class Visit>
    void visitEllipse(engine::Vec2 centre, float a, float b, const SoliderFilter& filter, Visit visit);

    FormationV2* formation;
    int soldiers;  // at the start
    int pauseCount = 0;
    std::vector<engine::Ptr<FormationV2Slot>> slots;
    int pathStep = 0;
    engine::Vec2 stepEnd, stepDirection, lastPosition;
    float stepLength = 0;
    float faceAngle = 0, endAngle = 0, angleDifference = 0;  // radians
    engine::Vec2 faceDirection;
    float radiusA = 0, radiusB = 0;
    int aliveEntities = 0;
    std::vector<int> collidingObjects;  // uids
};
