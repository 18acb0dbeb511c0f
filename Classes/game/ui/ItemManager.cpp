#include "game/ui/ItemManager.h"

// Not built yet: the battle's pictures
bool ItemManager::init(int) {
    return true;
}
