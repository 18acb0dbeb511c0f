/*
 * Runs the opening video on a layer and turns the player's events into the state that VideoManager
 * shares. init registers the layer there before the player starts, and videoEventCallback takes
 * over from then on. Playing or the end of the video leads on through leaveLogo, which shows the
 * update screen once.
 */
#include "game/login/VideoLayer.h"

#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "game/app/Singleton.h"
#include "game/login/VideoManager.h"
#include "game/update/UpdateMgrImp.h"
#include "game/update/UpdateScene.h"

namespace {

VideoManager& video() {
    return *Singleton<VideoManager>::Get();
}

}  // namespace

bool VideoLayer::init() {
    if (!Layer::init()) return false;
    video().setVideoLayer(this);
    video().setVideoState(VideoManager::VS_PLAYING);

    // A little higher than the window, and wider in proportion, so that no edge shows.
    constexpr float surplus = 20;
    const engine::Size window = engine::Stage::get().windowSize();
    const float height = window.height + surplus;
    const auto player = engine::VideoPlayer::create();
    mVideoPlayer = player;
    player->setPosition(window.width / 2, window.height / 2);
    player->setAnchor({0.5f, 0.5f});
    // The width grows by the same ratio as the height: a window of 1000 by 500 gets a video of
    // 1040 by 520.
    player->setSize({window.width * height / window.height, height});
    add(player, 1);
    player->setFile("piantou.mp4");
    player->play();
    player->onEvent(
        [this](engine::VideoPlayer* sender, engine::VideoEvent event) { videoEventCallback(sender, event); });
    return true;
}

void VideoLayer::videoEventCallback(engine::VideoPlayer*, engine::VideoEvent event) {
    engine::log("[trace]VideoLayer::videoEventCallback %d", static_cast<int>(event));
    // Stopped changes neither the state nor the scene.
    if (event == engine::VideoEvent::stopped) return;
    if (event == engine::VideoEvent::playing) {
        video().setVideoState(VideoManager::VS_PLAYING);
    } else {
        remove(mVideoPlayer);  // a paused one doesn't go on either
        video().setVideoState(VideoManager::VS_COMPLETED);
    }
    leaveLogo();
}

void VideoLayer::leaveLogo() {
    UpdateMgrImp& update = *UpdateMgrImp::getInstance();
    // The flag raised below makes later events, and the call from VideoManager, return here.
    if (update.getIsUpdateSceneShow()) return;
    engine::log("[trace]VideoLayer::leaveLogo");
    engine::Stage::get().show(UpdateScene::create());
    update.setIsUpdateSceneShow(true);
}
