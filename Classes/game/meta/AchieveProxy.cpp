/*
 * Sends the requests for achievements and passes the answers on to AchieveControl, which keeps the
 * state. The constructor signs up with the NetManager; DoRsp then looks at which part a reply
 * carries and calls the control's method for it. The claims go out only if askOnce agrees, while
 * the query isn't held back.
 */
#include "game/meta/AchieveProxy.h"

#include "engine/core/Log.h"
#include "game/meta/AchieveControl.h"
#include "game/net/sendRequest.h"

using pelko::C2ServerMsg;

AchieveProxy::AchieveProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void AchieveProxy::sendQueryAchievementStatus() {
    sendRequest(pelko::CMD_GETACHIEVEMENT, &C2ServerMsg::mutable_getachievementreq, [](auto&) {});
}

void AchieveProxy::sendGetAchievementAward(int achievementId) {
    // If askOnce says no, nothing is sent and the caller isn't told.
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_RECEIVEACHIEVEMENT)) return;
    sendRequest(pelko::CMD_RECEIVEACHIEVEMENT, &C2ServerMsg::mutable_receiveachievement_req,
                [&](auto& request) { request.set_achievementid(static_cast<uint32_t>(achievementId)); });
}

void AchieveProxy::sendReceiveAchievementRewardReq(int level) {
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_RECEIVEACHIEVEMENTREWARD)) return;
    sendRequest(pelko::CMD_RECEIVEACHIEVEMENTREWARD, &C2ServerMsg::mutable_receiveachievementreward_req,
                [&](auto& request) { request.set_achievementlevel(static_cast<uint32_t>(level)); });
}

void AchieveProxy::DoRsp(NetPack& pack) {
    const pelko::S2ClientMsg& reply = pack.getS2CMsg();
    AchieveControl& control = *Singleton<AchieveControl>::Get();
    // An error is looked for first, so a reply that has one is only logged and changes nothing in
    // the control.
    if (reply.has_error_msg()) {
        engine::log("[trace]AchieveProxy::DoRsp error!");
    } else if (reply.has_getachievement_resp()) {
        engine::log("[trace]AchieveProxy has_getachievementresp");
        control.doQueryAchievementStatus(reply.getachievement_resp());
    } else if (reply.has_receiveachievement_resp()) {
        engine::log("[trace]AchieveProxy has_receiveachievement_req");
        control.doReceiveAchievement(reply.receiveachievement_resp());
    } else if (reply.has_receiveachievementreward_resp()) {
        engine::log("[trace]AchieveProxy has_receiveachievementreward_resp");
        control.doReceiveAward(reply.receiveachievementreward_resp());
        // Asked after the control has dealt with the gift, so that a fresh status follows it.
        sendQueryAchievementStatus();
    }
}

bool AchieveProxy::fault(const pelko::CSErrorMsg&) {
    engine::log("[trace]AchieveProxy::fault exist!");
    return true;
}
