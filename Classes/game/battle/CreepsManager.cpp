#include "game/battle/CreepsManager.h"

// Not built yet: creeps never appear
void CreepsManager::addCreepsPoint(int, OpenCallback) {}
void CreepsManager::update(float) {}
void CreepsManager::occupyCreepPoint(int) {}
void CreepsManager::resetCreepPoint(int) {}
void CreepsManager::syncPvpCreepsInfo(int, int) {}
void CreepsManager::cleanup() {}
