#include "game/pvp/PvpProxy.h"

#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/pvp/PvpControl.h"

void PvpProxy::sendEnd(int winner) {
    Singleton<TimeCalculator>::Get()->removeTimeCalcultor("pvp_update");
    PvpControl& match = *Singleton<PvpControl>::Get();
    match.setIsEnd(true);
    if (match.getPvpStatus() != PVP_STATUS_EndReceived) match.setPvpStatus(PVP_STATUS_EndSent);
    match.setWinUin(winner);
}
