#include "game/statistics/Statistics.h"

#include "engine/core/Log.h"

// Not built yet: the services
bool Statistics::init() {
    engine::log("[trace]Statistics::init : no statics sdk active");
    return false;
}
