#pragma once

#include "engine/stage/Node.h"

// Whether the opening video plays, and the layer that it plays on.
class VideoManager {
public:
    enum eVideoState { VS_PLAYING = 0, VS_COMPLETED = 3 };  // completed: also before it was started

    eVideoState getVideoState() const { return mVideoState; }
    void setVideoState(eVideoState state) { mVideoState = state; }
    engine::Node* getVideoLayer() const { return mVideoLayer; }
    void setVideoLayer(engine::Node* layer) { mVideoLayer = layer; }  // not held
    void removeVideoLayer();  // unless somebody else than its parent holds it

private:
    eVideoState mVideoState = VS_COMPLETED;
    engine::Node* mVideoLayer = nullptr;
};
