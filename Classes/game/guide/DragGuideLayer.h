#pragma once

#include "game/guide/BaseGuideLayer.h"
#include "game/ui/ArrowWidget.h"

// "Drag from here to there": a hand does it, with the battle's own arrow behind it. The player can do it at
// any moment.
class DragGuideLayer : public BaseGuideLayer {
public:
    bool init() override;
    void update(float seconds) override;

protected:
    void onDoGuide() override;
    void onActionOver() override;
    void onHandMoved(const std::string& movement) override;
    bool checkTouchSwallow(engine::Vec2) override { return false; }

private:
    void dragToEnd();

    engine::Ptr<ArrowWidget> mArrow;
    engine::Ptr<engine::Node> mEnd;
    engine::Vec2 mDragStart;
    bool mFollows = false;     // the arrow stretches to the hand
    bool mHandPlaced = false;  // it was at the start before
};
