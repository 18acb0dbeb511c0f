#pragma once

#include <string>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "game/battle/eBuffType.h"
#include "game/battle/eCampType.h"

class BuffView;

// One of the three places beside a camp's portrait where a running buff is shown. Holds its view, which hangs
// in the battle page and may outlive it.
class BuffIconNode {
public:
    BuffIconNode();
    virtual ~BuffIconNode();

    void start(eCampType camp, eBuffType type, float seconds);
    void update();
    void clearNode();
    void setPosition(engine::Vec2 position);
    BuffView* getBuffView() const { return view; }

    virtual eCampType getCampType() const { return campType; }
    virtual void setCampType(eCampType value) { campType = value; }
    virtual eBuffType getBuffType() const { return buffType; }
    virtual void setBuffType(eBuffType value) { buffType = value; }
    virtual bool getLock() const { return lock; }  // in use
    virtual void setLock(bool value) { lock = value; }

private:
    eCampType campType = ECAMP_TYPE_Neutral;
    eBuffType buffType = EBUFF_TYPE_None;
    bool lock = false;
    engine::Ptr<BuffView> view;
    std::string timer;
    float total = 0;  // seconds
};
