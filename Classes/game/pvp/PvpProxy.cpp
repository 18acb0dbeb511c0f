/*
 * Carries the match's requests to the server and hands its replies to PvpControl, which owns this
 * object and keeps the state both work on. The senders read and change that state: sendEnd sets
 * IsEnd, and from then on moves, upgrades, snapshots and item uses are dropped here. Replies about
 * finding a match are taken at any time, the others only while a battle against players runs.
 * After such a reply doHeartbeat runs, and it may call sendEnd again, so control can come back
 * here from PvpControl.
 */
#include "game/pvp/PvpProxy.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/meta/DayTaskControl.h"
#include "game/net/sendRequest.h"
#include "game/pvp/PvpControl.h"
#include "game/user/UserObj.h"

using namespace pelko;
using engine::log;

namespace {

PvpControl& match() {
    return *Singleton<PvpControl>::Get();
}

uint32_t ownUin() {
    return static_cast<uint32_t>(Singleton<UserObj>::Get()->getUin());
}

// Local time plus the offset that doStartRsp and doFight measure: a ts of 1000 received at local
// 400 gives 600, so local 405 goes out as 1005.
double serverTime() {
    return match().getSTime(countdowns().getCurTime());
}

// Converting a negative float to an unsigned type is undefined, so it is raised to 0 first. The
// fraction is cut: 12.9 becomes 12, -3.5 becomes 0.
uint32_t wholeCoordinate(float value) {
    return static_cast<uint32_t>(std::max(value, 0.0f));
}

}  // namespace

// Runs while PvpControl is still being constructed, since this is its first member: match() can't
// be relied on here.
PvpProxy::PvpProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

// ---- finding a match, and getting out of it

void PvpProxy::sendMatchRqst(int type) {
    if (match().getIsWaiing()) return;
    match().setIsWaiing(true);
    // This also marks a match found earlier as declined, and doStartRsp ignores a start that
    // arrives in this state.
    match().setSearch(MATCH_SEARCHED);
    match().setPVPMode(randomMatch);  // the answer needn't tell
    log("[trace]PvpProxy::sendMatchRqst  type = %d ", type);
    sendRequest(CMD_MATCH, &C2ServerMsg::mutable_match_req,
                [&](auto& request) { request.set_type(static_cast<uint32_t>(type)); });
}

// Too late for a match that was found: it is still to come, or to be declined.
void PvpProxy::sendStopMatch(int type) {
    // endSearch calls this first and then tests for MATCH_FOUND; clearing that state here would
    // make it skip the decline.
    if (match().getSearch() != MATCH_FOUND) match().setSearch(MATCH_NONE);
    log("[trace]PvpProxy::sendStopMatch  sendStopMatch");
    sendRequest(CMD_STOPMATCH, &C2ServerMsg::mutable_stopmatch_req,
                [&](auto& request) { request.set_type(static_cast<uint32_t>(type)); });
}

void PvpProxy::sendStartRqst(int type) {
    log("[trace]PvpProxy::sendStartRqst  type = %d ", type);
    sendRequest(CMD_START, &C2ServerMsg::mutable_start_req,
                [&](auto& request) { request.set_type(static_cast<uint32_t>(type)); });
}

// The ts is that of the start reply, which PvpControl::update moves on and restartClock sets anew,
// not serverTime().
void PvpProxy::sendPing() {
    sendRequest(CMD_PING, &C2ServerMsg::mutable_ping_req,
                [](auto& request) { request.set_ts(match().getStartRsp()->ts()); });
}

void PvpProxy::sendLeave() {
    // Must equal matchEnds in PvpControl.cpp, which doEnd posts with the same message.
    constexpr int matchEnds = 2;
    postMessage(MSG_PVP_INFO, match().getPvpType(), match().getPVPMode(), matchEnds);
    log("[trace]PvpProxy::sendLeave  ");
    sendRequest(CMD_LEAVE, &C2ServerMsg::mutable_leave_req, [](auto&) {});
    // IsEnd is true until a battle starts, so declining a first match keeps the winning streak,
    // while leaving an undecided battle sets it to 0.
    if (!match().getIsEnd()) Singleton<DayTaskControl>::Get()->setWinCount(0);
}

// ---- in the battle

void PvpProxy::sendFight(int srcKey, int dstKey, int count, int formationId) {
    if (match().getIsEnd()) return;
    log("[trace]PvpProxy::sendFight  src = %d,dest = %d ,num = %d , forId =%d ", srcKey, dstKey, count,
        formationId);
    sendRequest(CMD_FIGHT, &C2ServerMsg::mutable_fight_req, [&](auto& request) {
        request.set_uin(ownUin());
        request.set_src(static_cast<uint32_t>(srcKey));
        request.set_dest(static_cast<uint32_t>(dstKey));
        request.set_num(static_cast<uint32_t>(count));
        request.set_ts(serverTime());
        // The id comes back with the relay: doFight strikes the move from the unconfirmed ones by
        // it and lets the waiting formation go on.
        request.set_formationid(static_cast<uint32_t>(formationId));
    });
}

void PvpProxy::sendUpgrade(int buildKey, int levelBefore) {
    if (match().getIsEnd()) return;
    log("[trace]PvpProxy::sendUpgrade  buildId = %d,level = %d ", buildKey, levelBefore);
    sendRequest(CMD_UPGRADE, &C2ServerMsg::mutable_upgrade_req, [&](auto& request) {
        request.set_uin(ownUin());
        request.set_buildid(static_cast<uint32_t>(buildKey));
        request.set_ts(serverTime());
        // The level before the upgrade; doUpgrade on the other devices hands it to
        // setServerUpLevel, or -1 when the field is absent.
        request.set_level(static_cast<uint32_t>(levelBefore));
    });
}

void PvpProxy::sendMap(const std::map<int, BaseBuild*>& builds) {
    if (match().getIsEnd()) return;
    log("[trace]PvpProxy::sendMap  builList size = %d ", static_cast<int>(builds.size()));
    sendRequest(CMD_MAP, &C2ServerMsg::mutable_map_req, [&](auto& request) {
        for (const auto& [key, build] : builds) {
            // Either sign of an upgrade in progress makes the level go out as 0: a level 2
            // building being upgraded is sent as 0, not 2.
            const bool isUpgrading = build->isCurUpgrade() || build->getServerUpLevel() != 0;
            CSMapData& entry = *request.add_data();
            entry.set_buildid(static_cast<uint32_t>(key));
            entry.set_type(build->getBuildType());
            entry.set_level(isUpgrading ? 0 : static_cast<uint32_t>(build->getLevel()));
            entry.set_camp(build->getCamp());
            entry.set_num(static_cast<uint32_t>(build->getOwnPeople()));
            // doMapRsp gathers these ids into a set for the building and passes it to
            // s2cUpdateBuild together with the number of people.
            for (const int id : build->getTarFormationIdList()) {
                entry.add_list()->set_id(static_cast<uint32_t>(id));
            }
        }
        request.set_ts(serverTime());
    });
}

void PvpProxy::sendUseItem(int propId, engine::Vec2 point, int buildKey) {
    // The end is tested first, so askOnce isn't reached once the match is decided.
    if (match().getIsEnd() || !Singleton<NetManager>::Get()->askOnce(CMD_PVPUSEITEM, propId)) return;
    log("[trace]PvpProxy::sendUseItem  use Item id = %d ,buildId = %d", propId, buildKey);
    sendRequest(CMD_PVPUSEITEM, &C2ServerMsg::mutable_pvpuseitem_req, [&](auto& request) {
        request.set_itemid(propId);
        // Without the offset that serverTime() adds for moves and upgrades.
        request.set_ts(TimeCalculator::getSystemTime());
        request.set_x(wholeCoordinate(point.x));
        request.set_y(wholeCoordinate(point.y));
        request.set_buildid(static_cast<uint32_t>(buildKey));
    });
}

void PvpProxy::sendAppearCreep(int pointId, int creepsId) {
    log("[trace]PvpProxy::sendAppearCreep  creepid = %d ,dataid = %d", pointId, creepsId);
    sendRequest(CMD_APPEARCREEP, &C2ServerMsg::mutable_appearcreep_req, [&](auto& request) {
        // The field creepid carries the point and dataid the creeps; doAppearCreep reads them the
        // same way.
        request.set_creepid(static_cast<uint32_t>(pointId));
        request.set_ts(TimeCalculator::getSystemTime());
        request.set_dataid(static_cast<uint32_t>(creepsId));
    });
}

// Goes out again and again until the server answers, also after the end.
void PvpProxy::sendEnd(int winner) {
    countdowns().removeTimeCalcultor(snapshotTimer);
    match().setIsEnd(true);
    // Must not fall back from EndReceived: doHeartbeat would start repeating the request, and
    // doEnd would let a repeated answer through and count the result twice.
    if (match().getPvpStatus() != PVP_STATUS_EndReceived) match().setPvpStatus(PVP_STATUS_EndSent);
    // Kept because doHeartbeat repeats the request with this value.
    match().setWinUin(winner);
    log("[trace]PvpProxy::sendEnd  win uin = %d ", winner);
    sendRequest(CMD_END, &C2ServerMsg::mutable_end_req, [&](auto& request) {
        request.set_win(winner);
        request.set_ts(serverTime());
    });
}

// ---- what the server says

// Goes by the message that is there, not by the command it came under.
void PvpProxy::DoRsp(NetPack& pack) {
    const S2ClientMsg& reply = pack.getS2CMsg();
    // The :: is needed: the new local name already hides the function in its own initializer.
    PvpControl& match = ::match();
    if (reply.has_match_resp()) return match.doMatchRsp(reply.match_resp());
    if (reply.has_start_resp()) return match.doStartRsp(reply.start_resp());
    if (reply.has_stopmatch_resp()) return match.doStopMatch(reply.stopmatch_resp());
    if (!Singleton<BattleControl>::Get()->getIsPvp()) {
        // The server takes us for a player. While the next match is coming this is only the rest of the last
        // one, and to leave would be to leave the next. But a search without a find may never have arrived.
        const bool hasGivenUp = match.getSearch() == MATCH_SEARCHED && !match.getIsWaiing();
        // With MATCH_FOUND, or a search still marked as waiting, the message is dropped without a
        // word to the server.
        if (match.getSearch() == MATCH_NONE || hasGivenUp) sendLeave();
        return;
    }

    if (reply.has_ping_resp()) {
        match.doPingRsp(reply.ping_resp());
    } else if (reply.has_map_resp()) {
        match.doMapRsp(reply.map_resp());
    } else if (reply.has_upgrade_resp()) {
        match.doUpgrade(reply.upgrade_resp());
    } else if (reply.has_fight_resp()) {
        match.doFight(reply.fight_resp());
    } else if (reply.has_end_resp()) {
        match.doEnd(reply.end_resp());
    } else if (reply.has_leave_resp()) {
        match.doLeave(reply.leave_resp());
    } else if (reply.has_pvpuseitem_resp()) {
        match.doUseItem(reply.pvpuseitem_resp());
    } else if (reply.has_appearcreep_resp()) {
        match.doAppearCreep(reply.appearcreep_resp());
    }
    // Comes after the reply is applied: doEnd has then set EndReceived, and the end isn't
    // requested once more.
    match.doHeartbeat();
}

bool PvpProxy::fault(const CSErrorMsg& error) {
    // True only when a search was under way and has now failed; the code for not being in a match
    // gives false.
    return match().doErro(static_cast<int>(error.errcode()));
}
