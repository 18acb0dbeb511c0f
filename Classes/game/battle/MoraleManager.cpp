#include "game/battle/MoraleManager.h"

// Not built yet: morale
MoraleManager::MoraleManager() = default;
void MoraleManager::onReceiveMassage(GameMessage*) {}
void MoraleManager::registMoraleMessage(eCampType, float, int, int) {}
void MoraleManager::update(float) {}
void MoraleManager::clearMorale() {}
void MoraleManager::cleanMoraleManager() {}

float MoraleManager::getMoraleValueByCamp(eCampType) const {
    return -1;
}
