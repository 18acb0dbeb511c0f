#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "game/battle/eCampType.h"

class FormationV2Slot;
class SoliderView;

// A marching soldier. It stands in a slot of its row, which moves it.
class Solider : public engine::Object {
public:
    enum Status : unsigned { dead = 1, arrived = 2 };  // bits

    static engine::Ptr<Solider> create(eCampType source, eCampType target);  // null when either is none
    Solider(eCampType source, eCampType target);
    ~Solider() override;
    bool init() override;

    eCampType getSrcCamp() const { return camp; }
    bool checkStatus(unsigned value) const { return (status & value) != 0 || status == value; }
    void addStatus(unsigned value) { status |= value; }

    engine::Vec2 getPosition() const;  // world; zero outside a row
    void setLocalPosition(float x, float y);
    void setLocalZOrder(int order);
    void setLocalRotation(float degrees);
    void faceLeft();
    void faceRight();

    void doBombHit() {}
    void doDead();  // stays in its slot, but counts no more

    void setFormationSlot(FormationV2Slot* value) { slot = value; }
    SoliderView* getView() const { return view; }  // never null

private:
    eCampType camp, target;
    unsigned status = 0;
    FormationV2Slot* slot = nullptr;
    engine::Ptr<SoliderView> view;
};
