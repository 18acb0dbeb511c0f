#include "game/login/VideoManager.h"

void VideoManager::removeVideoLayer() {
    if (!mVideoLayer || mVideoLayer->references() != 1) return;
    mVideoLayer->removeFromParent();
    mVideoLayer = nullptr;
}
