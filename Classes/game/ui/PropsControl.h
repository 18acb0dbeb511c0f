#pragma once

#include <string>

#include "engine/core/Geometry.h"
#include "game/battle/eCampType.h"
#include "game/ui/ePropType.h"

// The props that the player uses in a battle: which one is chosen, where it is aimed, and how long each kind
// cools down.
// Not built yet: slots, aiming, applying and cooling down
class PropsControl {
public:
    virtual ~PropsControl() = default;

    void update() {}  // every frame of a battle
    bool setProp(int id, bool fromEcho);
    bool isPropIng() const { return pending; }   // chosen, but not applied yet
    int getCurPropId() const { return propId; }  // stays until the next choice; 0: none
    ePropType getCurPropType() const;
    void setPropUseCamp(eCampType camp) { useCamp = camp; }
    void doProp(engine::Vec2, bool /*fromEcho*/) { pending = false; }
    void propEvetCancel() { pending = false; }
    virtual engine::Vec2 getTouchPos() const { return touchPos; }  // where the cook prop strikes
    virtual void setTouchPos(engine::Vec2 point) { touchPos = point; }

    void setCdTime(int /*id*/) {}  // one is spent, and its kind cools down
    void showNoticeText(const std::string&) {}
    void initSaveProp() {}  // the slots that the player has saved
    void clean();
    void cleanCdTime() { pending = false; }  // the battle is over: nothing cools down any more

private:
    int propId = 0;
    bool pending = false;
    eCampType useCamp = ECAMP_TYPE_None;
    engine::Vec2 touchPos;
};
