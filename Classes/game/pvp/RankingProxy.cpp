/*
 * Asks for ranking lists and for the player's own standing, and parts the answers: a list goes on
 * to RankingControl, while the standing is written straight into the player's record.
 */
#include "game/pvp/RankingProxy.h"

#include "game/app/shortcuts.h"
#include "game/basic/postMessage.h"
#include "game/net/sendRequest.h"
#include "game/pvp/RankingControl.h"
#include "game/user/UserObj.h"

using namespace pelko;

namespace {

uint32_t ownUin() {
    return static_cast<uint32_t>(player().getUin());
}

void takeOwnPlace(const CSPvpRankingPlayerInfo& info) {
    // Only the player's own entry may change his record; one with another id is dropped.
    if (info.id() != ownUin()) return;
    player().setRanking(static_cast<int>(info.order()));
    player().setPvpScore(static_cast<int>(info.score()));
    player().setWinRate(info.winrate());
    // A reply without a group leaves the league as it was, instead of setting it to 0.
    if (info.has_group()) player().setRankGroup(static_cast<int>(info.group()));
    // Sent last, so that whoever listens finds the new values in place.
    postMessage(MSG_CHANGE_NAME, 1);  // the lobby and his card show it
}

}  // namespace

RankingProxy::RankingProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void RankingProxy::DoRsp(NetPack& pack) {
    const S2ClientMsg& reply = pack.getS2CMsg();
    if (reply.has_pvprankinggetlist_resp()) {
        Singleton<RankingControl>::Get()->doRankingRsp(reply.pvprankinggetlist_resp());
    }
    // Tested apart from the list, so a pack that holds both has both handled.
    if (reply.has_pvprankingplayerinfo_resp()) takeOwnPlace(reply.pvprankingplayerinfo_resp().rankinfo());
}

void RankingProxy::sendListReq(eRankingGroupType group, int count) {
    sendRequest(CMD_PVPRANKINGGETLIST, &C2ServerMsg::mutable_pvprankinggetlist_req, [&](auto& request) {
        request.set_groundid(static_cast<uint32_t>(group));
        request.set_topnsize(static_cast<uint32_t>(count));
    });
}

void RankingProxy::sendRankInfoReg() {
    sendRequest(CMD_PVPRANKINGPLAYERINFO, &C2ServerMsg::mutable_pvprankingplayerinfo_req,
                [](auto& request) { request.set_uin(ownUin()); });
}
