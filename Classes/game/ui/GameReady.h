#pragma once

#include <string>

#include "engine/draw/Skeleton.h"

// The countdown before a battle. Its end lets the battle begin: until then nothing moves, and neither
// soldiers nor props can be sent.
class GameReady : public engine::Node {
public:
    static engine::Ptr<GameReady> create() { return engine::make<GameReady>(); }
    bool init() override;

    void onShow();
    void stop();  // its battle is left early
    void update(float seconds) override;
    void animationCallback(engine::Skeleton* skeleton, engine::MovementEvent event,
                           const std::string& movement);

private:
    engine::Ptr<engine::Skeleton> createCountdown(const std::string& name);

    engine::Ptr<engine::Node> root;
    engine::Ptr<engine::Skeleton> levelCountdown, matchCountdown;
};
