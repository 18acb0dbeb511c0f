#pragma once

#include <list>
#include <string>
#include <vector>

#include "game/battle/FormationV2Row.h"

// The column that marches after one order, row behind row, from one building to another. Its camp holds it
// and steps it; buildings are known by their keys, since they change owner and object meanwhile.
class FormationV2 : public engine::Object {
public:
    static constexpr float RowInterval = 25;  // map units between two rows

    // Uids are those of the buildings' map objects. Null without id, count or way.
    static engine::Ptr<FormationV2> create(unsigned id, int count, int sourceUid, int targetUid);
    FormationV2(unsigned id, int count, int sourceUid, int targetUid);
    ~FormationV2() override;
    bool init() override;
    static int NewId();  // random, from 1 on

    unsigned getId() const { return id; }
    int getExpectedCount() const { return expectedCount; }  // soldiers ordered
    int getSrcBuildUid() const { return srcBuildKey; }      // building keys
    int getDstBuildUid() const { return dstBuildKey; }
    void setScrBuildUid(int key) { srcBuildKey = key; }
    void setDstBuildUid(int key) { dstBuildKey = key; }
    eCampType getSrcCamp() const { return srcCamp; }
    eCampType getDstCamp() const { return dstCamp; }  // when it set off
    eCampType getCurDstCamp() const;                  // now; none: the building is gone
    void setSrcCamp(eCampType camp) { srcCamp = camp; }
    void setDstCamp(eCampType camp) { dstCamp = camp; }

    void enterView(engine::Node* parent, int order);  // rows march under this node
    void exitView();
    void setSpeed(float unitsPerSecond);
    engine::Vec2 getPosition() const;  // the middle of its living soldiers
    int getAliveEntityCount() const { return aliveEntities; }

    // Each frame its camp asks whether a row is due, brings soldiers for it, and lets the rows march.
    bool checkProducer(float seconds);
    void updateProducer(float seconds, int soldiers);
    void closeProducer() { producerClosed = true; }
    bool checkProducerOver() const { return producedCount >= expectedCount || producerClosed; }
    void doProductOver();
    using engine::Object::update;
    void update(float seconds) override;
    bool checkOver() const { return checkProducerOver() && aliveEntities == 0; }
    void doOver();

    void pause();
    void resume();
    void pauseByTimer(float seconds);
    void resumeByTimer();
    void doFreeze(float seconds);  // the rows that march now

    Solider* getEntityInEllipseRange(engine::Vec2 centre, float a, float b, const SoliderFilter& filter);
    void getEntityListInEllipseRange(engine::Vec2 centre, float a, float b, std::vector<Solider*>& found,
                                     const SoliderFilter& filter);

private:
    // One straight piece of the way. Rows turn towards the corner's bisector while they walk it.
    struct PathStep {
        engine::Vec2 start, end, startCorner, endCorner;  // corners: directions
        float length;
    };
    struct FormVarInfo {  // map units per second
        float radiusARate = 0, radiusBRate = 0;
    };
    struct FrozenData {
        std::string timer;
        std::vector<FormationV2Row*> rows;
    };

    bool resetPath(const std::vector<engine::Vec2>& points);
    void findObstacles();
    void calculateFormVarInfo();
    void enterStep(FormationV2Row& row, int step) const;
    void doRowDepart(const FormationV2Row& row);
    void doRowArrived(FormationV2Row& row);
    void calculateAliveEntity();
    void updateFrozen();
    void updateCollision();
    bool checkRowCollision(const FormationV2Row& row, const MapObject& object) const;
    void updateRows(float seconds);
    FormationV2Row::MarchState stateAt(engine::Vec2 position) const;

    unsigned id;
    int expectedCount, producedCount = 0;
    int sourceUid, targetUid;
    int srcBuildKey = 0, dstBuildKey = 0;
    eCampType srcCamp = ECAMP_TYPE_None, dstCamp = ECAMP_TYPE_None;
    bool active = true;  // false: paused
    std::string pauseTimer;

    std::vector<PathStep> steps;
    float pathLength = 0, speed = 0;
    float leavingRadius = 0, arrivingRadius = 0;    // around the ends of the way
    FormVarInfo rates[3];                           // by march state
    std::vector<engine::Ptr<MapObject>> obstacles;  // that its rows can touch, by uid

    float producerClock = 0;  // seconds towards the next row
    bool producerClosed = false;
    std::list<engine::Ptr<FormationV2Row>> rows;  // oldest first
    int aliveEntities = 0;                        // sum over the rows
    std::vector<FrozenData> frozen;

    engine::Node* viewParent = nullptr;
    int viewOrder = 0;
};
