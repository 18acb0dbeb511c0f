#pragma once

#include "engine/stage/Scene.h"

// The first scene of a run: the logo. Once it has been seen, the channel is asked to log the player in, whose
// answer opens the opening video, and that leads on.
class LogoScene : public engine::Scene {
public:
    static engine::Ptr<LogoScene> create() { return engine::make<LogoScene>(); }
    bool init() override;

private:
    void playLogo();
    void playFinish();

    engine::Node* mRoot = nullptr;
};
