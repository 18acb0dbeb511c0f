#pragma once

#include <map>

#include "engine/core/Geometry.h"
#include "game/net/BaseProxy.h"

class BaseBuild;

// Carries a match between this device and the server, which relays to the other players what each of them
// does. The answers go to PvpControl.
class PvpProxy : public BaseProxy {
public:
    PvpProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    // Finding one, and getting out of it. The types are those of the search or the match.
    void sendMatchRqst(int type);  // nothing while another search is under way
    void sendStopMatch(int type);
    void sendStartRqst(int type);
    void sendPing();   // the answer names the host
    void sendLeave();  // a running match counts as lost

    // In the battle. After the end of the match the first three send nothing.
    void sendFight(int srcKey, int dstKey, int count, int formationId);
    void sendUpgrade(int buildKey, int levelBefore);
    void sendMap(const std::map<int, BaseBuild*>& builds);
    void sendUseItem(int propId, engine::Vec2 point, int buildKey);
    void sendAppearCreep(int pointId, int creepsId);
    void sendEnd(int winner);  // -1000: nobody
};
