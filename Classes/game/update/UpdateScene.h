#pragma once

#include "engine/stage/Scene.h"

// The first screen of a run: starts the update of the resources and shows how far it is, then how far the
// loading is. ResManager leaves it for the first page.
class UpdateScene : public engine::Scene {
public:
    static engine::Ptr<UpdateScene> create();

    bool init() override;
    void onEnter() override;
    void onLeave() override;
    void update(float seconds) override;  // until the music can play

private:
    engine::Ptr<engine::Node> mView;
};
