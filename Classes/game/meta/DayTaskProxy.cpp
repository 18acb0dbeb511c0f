/*
 * Carries the mission requests to the server and hands the replies to DayTaskControl, which does
 * the actual work. Sending returns no result: the outcome arrives later in DoRsp.
 */
#include "game/meta/DayTaskProxy.h"

#include "game/meta/DayTaskControl.h"
#include "game/net/sendRequest.h"

using pelko::C2ServerMsg;

DayTaskProxy::DayTaskProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void DayTaskProxy::sendMissionListReq() {
    sendRequest(pelko::CMD_MISSIONLIST, &C2ServerMsg::mutable_missionlist_req, [](auto&) {});
}

void DayTaskProxy::sendMissionComplete(int missionId) {
    // When askOnce answers false for this command and mission, the claim isn't sent.
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_MISSIONCOMPLETE, missionId)) return;
    sendRequest(pelko::CMD_MISSIONCOMPLETE, &C2ServerMsg::mutable_missioncomplete_req,
                [&](auto& request) { request.set_missionid(static_cast<uint32_t>(missionId)); });
}

// Handles one kind of reply per pack, the first that is present. Packs with none of the three pass
// without effect, so replies meant for others do no harm here.
void DayTaskProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    if (reply.has_missionlist_resp()) {
        missions.syncMissionFromServer(reply.missionlist_resp());
    } else if (reply.has_missioncomplete_resp()) {
        missions.updateMission(reply.missioncomplete_resp().mission());
    } else if (reply.has_missionupdate_resp()) {
        missions.backpayMission(static_cast<int>(reply.missionupdate_resp().missionid()),
                                static_cast<int>(reply.missionupdate_resp().value()));
    }
}
