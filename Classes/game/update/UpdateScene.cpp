/*
 * Entering the scene puts up the update view and then sets the updater going; leaving takes the
 * view away again.
 */
#include "game/update/UpdateScene.h"

#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/update/UpdateMgrImp.h"
#include "game/update/UpdateView.h"

engine::Ptr<UpdateScene> UpdateScene::create() {
    return engine::make<UpdateScene>();
}

bool UpdateScene::init() {
    scheduleUpdate();
    return Scene::init();
}

void UpdateScene::onEnter() {
    Scene::onEnter();
    mView = UpdateView::create("Update.csb");
    add(mView);
    UpdateMgrImp::getInstance()->startUpdate();
}

void UpdateScene::onLeave() {
    Scene::onLeave();
    if (mView) mView->removeFromParent();
    mView = nullptr;
}

// Tried again in each frame until the sound manager allows music; then the track starts and the
// frame updates end.
void UpdateScene::update(float) {
    SoundManager& sound = *Singleton<SoundManager>::Get();
    if (!sound.getCanPlayMusic()) return;
    sound.playMusicBg(MUSIC_UPDATE);
    unscheduleUpdate();
}
