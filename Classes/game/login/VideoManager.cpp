#include "game/login/VideoManager.h"

#include "game/login/VideoLayer.h"

void VideoManager::removeVideoLayer() {
    if (!mVideoLayer || mVideoLayer->references() != 1) return;
    mVideoLayer->removeFromParent();
    mVideoLayer = nullptr;
    VideoLayer::leaveLogo();  // the video can't do so any more
}
