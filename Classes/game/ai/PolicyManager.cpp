#include "game/ai/PolicyManager.h"

// Not built yet: the rules of the computer players
bool PolicyManager::init() {
    return true;
}

bool PolicyManager::doBuildAIState(BaseBuild*, int) {
    return false;
}
