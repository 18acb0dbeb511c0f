#include "game/login/LogoScene.h"

#include "engine/stage/Actions.h"
#include "engine/ui/Layouts.h"
#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/guide/GuideManager.h"
#include "game/meta/NoticeControl.h"
#include "game/table/TableManager.h"

bool LogoScene::init() {
    if (!Scene::init()) return false;
    const engine::Ptr<engine::Node> root = engine::loadLayout("ui/LogoPage.csb");
    if (root) add(root);
    mRoot = root ? root.get() : this;
    playLogo();
    return true;
}

// Without a logo the layout itself rests for as long, without a layout the scene: the start goes on, and with
// it the update that may mend them.
void LogoScene::playLogo() {
    constexpr float startScale = 0.8f, growSeconds = 0.2f, restSeconds = 1.3f;
    engine::Node* const logo = mRoot->findName("bg_1");
    engine::Node* const actor = logo ? logo : mRoot;
    const float scale = actor->scale();
    if (logo) logo->setScale(scale * startScale);
    actor->run(engine::sequence({engine::scaleTo(growSeconds, scale), engine::wait(restSeconds),
                                 engine::call([this] { playFinish(); })}));
}

// The tutorial's steps come from the table, so that is loaded first.
void LogoScene::playFinish() {
    Singleton<TableManager>::Get()->loadGuideTable();
    Singleton<ChannelApi>::Get()->callLogin();
    Singleton<GuideManager>::Get()->initGuideData();
    Singleton<NoticeControl>::Get()->requestNotice();
}
