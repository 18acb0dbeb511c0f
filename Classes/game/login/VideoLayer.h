#pragma once

#include "engine/media/VideoPlayer.h"
#include "engine/stage/Layer.h"

// Plays the opening video above all scenes. The first one of a run leads from the logo to the update screen
// behind it.
class VideoLayer : public engine::Layer {
public:
    static engine::Ptr<VideoLayer> create() { return engine::make<VideoLayer>(); }
    bool init() override;

    static void leaveLogo();  // to the update screen, unless it has been shown in this run

private:
    void videoEventCallback(engine::VideoPlayer* sender, engine::VideoEvent event);

    engine::VideoPlayer* mVideoPlayer = nullptr;
};
