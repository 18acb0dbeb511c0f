/*
 * Keeps numbered layers as children of the scene, with the id as the tag that finds and removes
 * them. addLayer() returns a layer that is already there, so asking twice makes no second one.
 */
#include "game/basic/ui/BaseScene.h"

#include <iterator>

#include "engine/core/Log.h"

engine::Ptr<BaseScene> BaseScene::create() {
    return engine::make<BaseScene>();
}

void BaseScene::onLeave() {
    Scene::onLeave();
    unscheduleUpdate();
}

int BaseScene::getLayerZOrder(int id) {
    // Order 3 stays free: id 2 gives 2, but id 3 gives 4.
    constexpr int orders[] = {0, 1, 2, 4, 5, 6};
    return id >= 0 && id < static_cast<int>(std::size(orders)) ? orders[id] : 0;
}

engine::Ptr<engine::Layer> BaseScene::createLayer(int id) {
    const bool comesFromElsewhere = id >= 0 && id <= 5 && id != 2;
    return comesFromElsewhere ? nullptr : engine::Layer::create();
}

engine::Layer* BaseScene::addLayer(int id) {
    if (auto* known = dynamic_cast<engine::Layer*>(findTag(id))) return known;
    // Null for 0, 1, 3, 4 and 5: the caller gets those only after they were added under their tag.
    const auto layer = createLayer(id);
    if (layer) add(layer, getLayerZOrder(id), id);
    return layer;
}

engine::Layer* BaseScene::getLayer(int id) const {
    auto* layer = dynamic_cast<engine::Layer*>(findTag(id));
    if (!layer) {
        engine::log("[warn]BaseScene::getLayer,fail to get layer id %d,this=[%s]", id, describe().c_str());
    }
    return layer;
}

void BaseScene::removeLayer(int id) {
    removeTag(id);
}
