#pragma once

#include <string>

#include "game/battle/eCampType.h"
#include "game/pvp/PvpProxy.h"

enum ePvpStatus : int {
    PVP_STATUS_None = 0,
    PVP_STATUS_EndSent = 3,
    PVP_STATUS_EndReceived = 4,
};

// A match against other players: keeps the battles on all their devices in step.
// Not built yet: the match itself; nobody takes part in one
class PvpControl {
public:
    virtual ~PvpControl() = default;
    void update(float /*seconds*/) {}  // every frame of a battle
    void doHeartbeat() {}              // the server is there: asks again for what it has left open
    PvpProxy* getPvPProxy() { return &proxy; }

    eCampType getMyCampType() const;
    eCampType getCampTypeByUid(int uin) const;             // none: not in the match
    int getWinUidByCamp(eCampType) const { return -111; }  // -111: nobody has this camp
    bool checkIsAI(eCampType) const { return false; }
    int getPvpPlayerIconId(eCampType camp) const;
    std::string getPvpPlayerName(eCampType camp) const;

    virtual int getPVPMode() const { return mode; }  // 1 a random match, 2 one of a room
    virtual void setPVPMode(int value) { mode = value; }
    virtual bool getIsDead() const { return dead; }  // the local player only watches
    virtual void setIsDead(bool value) { dead = value; }
    virtual bool getLockText() const { return lockText; }
    virtual void setLockText(bool lock) { lockText = lock; }
    virtual bool getIsEnd() const { return ended; }
    virtual void setIsEnd(bool value) { ended = value; }
    virtual bool getIsReConne() const { return reconnected; }  // the next state of the match counts whole
    virtual void setIsReConne(bool value) { reconnected = value; }
    virtual int getWinUin() const { return winUin; }
    virtual void setWinUin(int uin) { winUin = uin; }
    virtual ePvpStatus getPvpStatus() const { return status; }
    virtual void setPvpStatus(ePvpStatus value) { status = value; }

private:
    int mode = 0;
    bool dead = false, ended = true, lockText = false, reconnected = false;
    int winUin = 0;
    ePvpStatus status = PVP_STATUS_None;
    PvpProxy proxy;
};
