#pragma once

#include "engine/ui/Picture.h"
#include "game/guide/BaseGuideLayer.h"

// "Tap this": the dimmed screen closes in on a target, and a hand taps there. A forced step lets touches pass
// in the hole only.
class ClickGuideLayer : public BaseGuideLayer {
public:
    bool init() override;
    void update(float seconds) override;
    void onGuideCallback() override;

protected:
    void onDoGuide() override;
    void onActionOver() override;
    void onHandMoved(const std::string& movement) override;
    bool checkTouchSwallow(engine::Vec2 point) override;

private:
    void createClickLayer(const GuideData& row);
    void updateFogLayer();
    bool drawHole(const GuideData& row);  // true: it has closed in
    bool isCovered() const;

    engine::Ptr<engine::Picture> mFrame, mRing;  // around the hole
    bool mReady = false;                         // the hand has shown what to do
};
