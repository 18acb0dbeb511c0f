#pragma once

#include "game/guide/BaseGuideLayer.h"

// "Look here": holes open in the dimmed screen, one for each row, and stay until all begin again. The first
// touch anywhere ends the step, once there was the time to see it.
class FocusGuideLayer : public BaseGuideLayer {
public:
    bool init() override;
    void update(float seconds) override;

protected:
    void onDoGuide() override;
    bool checkTouchSwallow(engine::Vec2 point) override;

private:
    void updateFogLayer();

    float mUnseen = 2;  // seconds until a touch can end it: a battle begins with hasty ones
    bool mTouched = false;
};
