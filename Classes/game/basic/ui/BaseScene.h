#pragma once

#include <set>
#include <string>

#include "engine/stage/Layer.h"
#include "engine/stage/Scene.h"

// A scene with numbered layers and lists of what it needs. The screens of today don't build on it.
class BaseScene : public engine::Scene {
public:
    static engine::Ptr<BaseScene> create();
    void onLeave() override;

    // Layers by id, 0 to 5. Only the layer 2, and those of unknown ids, are made.
    engine::Layer* addLayer(int id);
    engine::Layer* getLayer(int id) const;
    void removeLayer(int id);
    static int getLayerZOrder(int id);

    virtual void loadRes() {}
    virtual bool loadNextRes() { return true; }
    virtual void build() {}
    virtual void cleanRes() {}
    virtual void addResToList(const std::string& name) { resList.insert(name); }
    virtual void addEffSound(const std::string& name) { effSoundList.insert(name); }
    const std::set<std::string>& getResList() const { return resList; }
    int getSceneID() const { return sceneId; }
    int getSceneType() const { return sceneType; }

protected:
    int sceneId = 0, sceneType = 0;

private:
    static engine::Ptr<engine::Layer> createLayer(int id);
    std::set<std::string> resList, effSoundList;
};
