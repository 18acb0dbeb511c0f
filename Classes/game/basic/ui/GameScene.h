#pragma once

#include <functional>
#include <map>

#include "engine/stage/Scene.h"
#include "game/basic/ui/PageBase.h"

// Base of the full-screen pages. Each is made once with a scene of its own and kept. What a page adds as its
// children goes into a content layer; above that one lies the layer that carries the open dialogs while the
// page is current.
//
// On a change of pages: unload() and onClose() of the old one, loadAsync() of the new one, and once that
// calls back, the scenes are exchanged and onShow() runs.
class GameScene : public PageBase {
public:
    static GameScene* Create(const std::string& key);                      // null: there is no such page
    static engine::Ptr<GameScene> createWithName(const std::string& key);  // a new one without a scene

    GameScene();

    virtual void resetWindowManager();  // takes over the host of the dialogs
    virtual bool loadAsync(const std::function<void()>& loaded);
    virtual void loadSync() {}
    virtual void loadOver() {}  // the scene has entered
    virtual void unload() {}

    void setScene(const engine::Ptr<engine::Scene>& scene);  // the scene's user data then tells the page
    engine::Scene* getScene() const { return mScene.get(); }
    engine::Layer* getContent() const { return mContentLayer.get(); }  // without the dialogs
    void uiReset();
    void onGameSceneEnter() {}
    void onGameSceneEnterTransitionDidFinish() { loadOver(); }
    void onGameSceneExitTransitionDidStart() {}
    void onGameSceneExit() {}

    // The content layer's.
    void addChild(const engine::Ptr<engine::Node>& child, int order, int tag) override;
    engine::Node* findTag(int tag) const override;
    engine::Node* findName(std::string_view name) const override;
    int childCount() const override;
    void remove(engine::Node* child, bool cleanUp = true) override;
    void removeTag(int tag, bool cleanUp = true) override;
    void removeName(std::string_view name, bool cleanUp = true) override;
    void removeAll(bool cleanUp = true) override;

    static std::map<std::string, engine::Ptr<GameScene>>& CACHE_GAMESCENE;  // all, by key
    static GameScene* CurGameScene;                                         // the page shown last
    static GameScene* PerGameScene;                                         // and the one before it

private:
    engine::Ptr<engine::Layer> mContentLayer, mUILayer;
    engine::Ptr<engine::Scene> mScene;
};
