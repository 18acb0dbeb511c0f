#pragma once

#include <string>
#include <vector>

#include "engine/draw/Skeleton.h"
#include "engine/draw/Sprite.h"

// The arrow along a drag: stretched and turned so that it runs from one point to another, with as many steps
// as there is room for. Hidden until it is given a way that is long enough.
class ArrowWidget : public engine::Node {
public:
    static engine::Ptr<ArrowWidget> create();
    bool initUI();

    // In the parent's space. onTarget: it ends a little before the point.
    void stat2end(engine::Vec2 start, engine::Vec2 end, bool onTarget);
    void reset();
    virtual void onMenuItemAction(std::string /*name*/, engine::Object* /*sender*/) {}

private:
    void fillWay(float length);
    void addStep();

    engine::SkeletonFile mFigures{"fla_Battle_arrow"};
    engine::Ptr<engine::Skeleton> mArrowArmature;  // points to the right
    engine::Ptr<engine::Node> mWay, mTip;
    std::vector<engine::Ptr<engine::Sprite>> mSteps;  // from the tip on; some may be hidden
};
