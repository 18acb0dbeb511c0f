#pragma once

#include <functional>
#include <string>

#include "engine/stage/Layer.h"
#include "game/battle/eBuffType.h"
#include "game/battle/eCampType.h"
#include "game/ui/ePropType.h"

class HpSlider;

// The layer that a battle is drawn on and played through. It always stands, also without pictures: rows march
// under it, and shells and returning soldiers land through its actions. Lies at the origin, unscaled.
// Not built yet: map, building views, touches, time, and all effects but the flights
class BattleView : public engine::Layer {
public:
    virtual bool load();
    void updateUI(float seconds);  // every frame of a battle
    void clean();

    void setEnbelTouch(bool enabled) { touchEnabled = enabled; }
    void setSlider(HpSlider* slider) { forceBar = slider ? slider : forceBar; }
    void refreshSliderPercent() {}
    void activeGuide() {}

    // Flights: the callback comes once, at the landing, unless the battle ends before.
    void playBombShootAni(engine::Vec2 start, engine::Vec2 end, std::function<void()> landed);
    void playReturnSoliderParticle(engine::Vec2 start, engine::Vec2 end, std::function<void()> landed);

    void playBombExplosionAni(engine::Vec2) {}
    void playPropAni(ePropType, engine::Vec2) {}
    void playFreezeAni(engine::Vec2, float /*seconds*/) {}
    void playCookBottom(engine::Vec2) {}
    void addBuildBuffEffect(int /*buildKey*/, const std::string& /*skeleton*/, uint8_t /*opacity*/) {}
    void removeBuildBuffEffect(int /*buildKey*/) {}
    void addBuffTips(eBuffType, int /*insId*/) {}

private:
    bool touchEnabled = false;
    HpSlider* forceBar = nullptr;
};
