#pragma once

#include <map>

#include "engine/core/Geometry.h"

class BaseBuild;

// Sends what happens in a match to the server, which relays it to the other players.
// Not built yet: the requests; without a server there is no match
class PvpProxy {
public:
    void sendFight(int /*srcKey*/, int /*dstKey*/, int /*count*/, int /*formationId*/) {}
    void sendUseItem(int /*propId*/, engine::Vec2 /*point*/, int /*buildKey*/) {}
    void sendUpgrade(int /*buildKey*/, int /*levelBefore*/) {}
    void sendMap(const std::map<int, BaseBuild*>& /*builds*/) {}
    void sendAppearCreep(int /*pointId*/, int /*creepsId*/) {}
    void sendEnd(int winner);  // -1000: nobody
    void sendLeave() {}
};
