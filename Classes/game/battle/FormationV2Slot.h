#pragma once

#include <vector>

#include "game/battle/Solider.h"

class FormationV2Row;

// A soldier's place in its row: where it belongs, and where it is while it dodges.
class FormationV2Slot : public engine::Object {
public:
    static constexpr float DodgeSpeed = 50, HomingSpeed = 50, DodgeMaxSpeed = 70;  // map units per second

    explicit FormationV2Slot(FormationV2Row* row) : row(row) {}
    ~FormationV2Slot() override;
    bool init() override { return row != nullptr; }

    void putEntity(const engine::Ptr<Solider>& solider);  // its view goes under the row
    engine::Ptr<Solider> takeEntity();
    Solider* getEntity() const { return entity; }

    engine::Vec2 getLogicalPosition() const { return logicalPosition; }
    engine::Vec2 getRealPosition() const { return realPosition; }
    void setLogicalPosition(float x, float y) { logicalPosition = {x, y}; }
    void setRealPosition(float x, float y);
    void setLocalZOrder(int order);
    void setRotation(float degrees);
    void setFlippedX(bool flipped);

    float getDodgeSpeed() const;
    void addCollision(int objectUid, float speed);
    void removeCollision(int objectUid);

private:
    struct Dodge {
        int objectUid;
        float speed;
    };

    FormationV2Row* row;
    engine::Vec2 logicalPosition, realPosition;
    engine::Ptr<Solider> entity;
    std::vector<Dodge> dodges;  // one for each map object that the soldier stands in
};
