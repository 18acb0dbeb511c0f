/*
 * Makes the full-screen pages by key, keeps them, and ties each to a scene of its own. A page has
 * two layers: its children are led into the content layer, while the dialogs' host goes into the
 * one above. The scene's hooks call back into the page.
 */
#include "game/basic/ui/GameScene.h"

#include "game/app/Singleton.h"
#include "game/basic/ui/Screen.h"
#include "game/basic/ui/Window.h"

// Outlives the program's own end: a page and its scene hold each other for good.
std::map<std::string, engine::Ptr<GameScene>>& GameScene::CACHE_GAMESCENE =
    *Singleton<std::map<std::string, engine::Ptr<GameScene>>>::Get();
GameScene* GameScene::CurGameScene = nullptr;
GameScene* GameScene::PerGameScene = nullptr;

GameScene* GameScene::Create(const std::string& key) {
    const auto known = CACHE_GAMESCENE.find(key);
    // The cache owns the page; callers get a bare pointer.
    if (known != CACHE_GAMESCENE.end()) return known->second.get();
    const engine::Ptr<GameScene> page = createWithName(key);
    if (!page) return nullptr;
    CACHE_GAMESCENE[key] = page;
    page->setScene(engine::Scene::create());
    return page.get();
}

engine::Ptr<GameScene> GameScene::createWithName(const std::string& key) {
    return makeScreen<GameScene>(key);
}

GameScene::GameScene() : mContentLayer(engine::Layer::create()), mUILayer(engine::Layer::create()) {
    // Node's version on purpose: the page's own addChild() would put the layer into the content
    // layer, that is, into itself.
    Node::addChild(mContentLayer, 0, -1);
    Node::addChild(mUILayer, 1, -1);
    uiReset();
}

void GameScene::uiReset() {
    mContentLayer->setOrder(0);
    mUILayer->setOrder(1);
}

void GameScene::resetWindowManager() {
    mUILayer->add(Window::LAYER_UIMANAGER_LAYER);
    uiReset();
}

bool GameScene::loadAsync(const std::function<void()>& loaded) {
    // Nothing to load here, so the callback runs before this returns. An override has to call it
    // as well, since the change of pages waits for it.
    if (loaded) loaded();
    return true;
}

void GameScene::setScene(const engine::Ptr<engine::Scene>& scene) {
    mScene = scene;
    mScene->add(this);
    mScene->setUserData(this);
    // The hooks hold a bare pointer to the page, which has to live as long as they can be called.
    mScene->entered = [this] { onGameSceneEnter(); };
    mScene->enterFinished = [this] { onGameSceneEnterTransitionDidFinish(); };
    mScene->leaveBegins = [this] { onGameSceneExitTransitionDidStart(); };
    mScene->left = [this] { onGameSceneExit(); };
}

void GameScene::addChild(const engine::Ptr<engine::Node>& child, int order, int tag) {
    // The order counts only within the content layer: a child with 100 still lies below the
    // dialogs.
    mContentLayer->addChild(child, order, tag);
    uiReset();
}

engine::Node* GameScene::findTag(int tag) const {
    return mContentLayer->findTag(tag);
}

engine::Node* GameScene::findName(std::string_view name) const {
    return mContentLayer->findName(name);
}

int GameScene::childCount() const {
    return mContentLayer->childCount();
}

void GameScene::remove(engine::Node* child, bool cleanUp) {
    mContentLayer->remove(child, cleanUp);
}

void GameScene::removeTag(int tag, bool cleanUp) {
    mContentLayer->removeTag(tag, cleanUp);
}

void GameScene::removeName(std::string_view name, bool cleanUp) {
    mContentLayer->removeName(name, cleanUp);
}

void GameScene::removeAll(bool cleanUp) {
    // Both layers stay in place, and so do the dialogs.
    mContentLayer->removeAll(cleanUp);
}
