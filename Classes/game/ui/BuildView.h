#pragma once

#include "engine/stage/Node.h"
#include "game/battle/eBulidType.h"
#include "game/battle/eCampType.h"
#include "game/battle/eExpressType.h"
#include "game/ui/eBuildAni.h"

class BaseBuild;

// What is seen of a building: its look, level, soldiers and signs. Keeps the building's key only and looks it
// up at every refresh.
// Not built yet: the drawing; no building has a view
class BuildView : public engine::Node {
public:
    static engine::Ptr<BuildView> createView(eCampType, int /*buildKey*/, eBulidType) { return nullptr; }

    void updateUI() {}  // draws what the building marks as changed
    void playAni(eBuildAni) {}
    bool changeExpress(eExpressType) { return false; }
    void adjustByLevel(eBulidType, int /*level*/) {}
    engine::Size getBuildSize() const { return {}; }
    void setHide(bool show) { setVisible(show); }

    void setBubbleNode(engine::Node*) {}
    void removeBubble() {}
    void callSOS(bool /*show*/) {}
    void setExchangeProgress(int /*percentLeft*/) {}
    void showExchangeProgress(bool /*show*/) {}
    void updateUpgradePrg(eCampType, float /*percentLeft*/) {}
    void playLevelingArmature() {}
    void playLeveledArmature() {}
    void addPropAimEffect() {}
    void RemovePropAimEffect() {}

    void playCreepsBornAni() {}
    void playCreepsDeadAni() {}
    void showCreepsTomb(bool /*show*/) {}

    void doBuildUpgrade() {}
    virtual int getBuildID() const { return buildId; }
    virtual void setBuildID(int key) { buildId = key; }
    virtual bool getTouch() const { return canTouch; }
    virtual void setTouch(bool touch) { canTouch = touch; }

private:
    int buildId = 0;
    bool canTouch = false;
};
