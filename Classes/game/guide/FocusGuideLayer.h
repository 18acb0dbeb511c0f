#pragma once

#include "game/guide/BaseGuideLayer.h"

// "Look here": holes open in the dimmed screen, one for each row, and stay until all begin again. The first
// touch anywhere ends the step.
class FocusGuideLayer : public BaseGuideLayer {
public:
    bool init() override;
    void update(float seconds) override;

protected:
    void onDoGuide() override;
    bool checkTouchSwallow(engine::Vec2 point) override;

private:
    void updateFogLayer();

    bool mTouched = false;
};
