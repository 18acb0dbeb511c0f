#include "game/guide/GuideManager.h"

// Not built yet: the tutorial; no step is known, so all count as done
void GuideManager::initGuideData() {}
void GuideManager::update(float) {}
void GuideManager::registGuideMessage(int, int, int, engine::Node*, engine::Node*) {}
void GuideManager::unRegistGuideMessage(bool) {}

bool GuideManager::checkGuideFinish(int) const {
    return true;
}
