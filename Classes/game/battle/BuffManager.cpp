#include "game/battle/BuffManager.h"

// Not built yet: buffs
BuffManager::BuffManager() = default;
void BuffManager::onReceiveMassage(GameMessage*) {}
void BuffManager::update(float) {}
void BuffManager::clearBuff() {}

float BuffManager::getBuffAttackSpeed(eCampType, float value) const {
    return value;
}
float BuffManager::getBuffMoveSpeed(eCampType, float value) const {
    return value;
}
float BuffManager::getBuffAttack(eCampType, float value) const {
    return value;
}
float BuffManager::getBuffDefence(eCampType, float value) const {
    return value;
}
float BuffManager::getBuffProduceSpeed(eCampType, float value) const {
    return value;
}
bool BuffManager::getExistBuff(eCampType, int) const {
    return false;
}
