/*
 * Passes what the server reports about a room on to PvpRoomControl, and puts the requests of that
 * class into packets. No room state is kept here: DoRsp picks the handler by the message that is
 * present, and the send methods only fill in their request. Invitations that reach this player,
 * and those to be withdrawn, go to FriendControl instead.
 */
#include "game/pvp/PvpRoomProxy.h"

#include "engine/core/Log.h"
#include "game/net/sendRequest.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/social/FriendControl.h"

using namespace pelko;

namespace {

// Here ids go out with their sign.
uint64_t widen(int uin) {
    // The step over int64_t keeps a negative uin negative: -1 goes out as 18446744073709551615,
    // where a cast to uint32_t first would make it 4294967295.
    return static_cast<uint64_t>(int64_t{uin});
}

// Who has left a room waits for nobody there.
void withdrawInvitations(const CSPersonalRoomLeaveResp& reply) {
    // Without a room id there is no telling which invitations are meant, so they all stay.
    if (!reply.has_roomid()) return;
    FriendControl& friends = *Singleton<FriendControl>::Get();
    const int room = static_cast<int>(reply.roomid());
    // The tip goes only if it is about this room; the entry in the list is deleted either way.
    if (room == friends.getInviterData()->roomId) friends.reomovePvpInviteTip();
    friends.deletePkItem(room);
}

}  // namespace

// The proxy is a member of PvpRoomControl, so it begins to listen when that is made.
PvpRoomProxy::PvpRoomProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

void PvpRoomProxy::DoRsp(NetPack& pack) {
    const S2ClientMsg& reply = pack.getS2CMsg();
    PvpRoomControl& room = *Singleton<PvpRoomControl>::Get();
    if (reply.has_personalroomcreate_resp()) {
        room.doCreateRoomRsp(reply.personalroomcreate_resp());
    } else if (reply.has_personalroomenter_resp()) {
        room.doEnterRoomRsp(reply.personalroomenter_resp());
    } else if (reply.has_personalroommode_resp()) {
        room.doChangeRoomModeRsp(reply.personalroommode_resp());
    } else if (reply.has_personalroomleave_resp()) {
        room.doLeaveRoomRsp(reply.personalroomleave_resp());
        // PvpRoomControl ignores a report that names another room than its own. The invitations
        // are looked through all the same, as they may well be for a room the player isn't in.
        withdrawInvitations(reply.personalroomleave_resp());
    } else if (reply.has_personalroomkick_resp()) {
        room.doKilloffPlayerRsp(reply.personalroomkick_resp());
    } else if (reply.has_personalroominvite_resp()) {
        const CSPersonalRoomInviteResp& invitation = reply.personalroominvite_resp();
        // One message serves both ends of an invitation. With info it is a call to this player and
        // goes to his list; without, it confirms one that he has sent.
        if (invitation.has_info()) return Singleton<FriendControl>::Get()->updatePkList(invitation);
        room.doInvitePlayerRsp(invitation);
    } else if (reply.has_personalroomchat_resp()) {
        room.doChatRsp(reply.personalroomchat_resp());
    } else if (reply.has_personalroombeginfight_resp()) {
        room.doBeginFightRsp(reply.personalroombeginfight_resp());
    } else if (reply.has_personalroombroadcast_resp()) {
        room.doChallengeRsp(reply.personalroombroadcast_resp());
    } else if (reply.has_personalroomcountdown_resp()) {
        room.doCountDownRsp(reply.personalroomcountdown_resp());
    }
}

bool PvpRoomProxy::fault(const CSErrorMsg& error) {
    engine::log("[trace]PvpRoomProxy::fault code = %u", error.errcode());
    // The result comes from the room: roomClosed makes it leave and gives false, unless the player
    // was still trying to get into one. Other codes give true.
    return Singleton<PvpRoomControl>::Get()->doErro(static_cast<int>(error.errcode()));
}

void PvpRoomProxy::sendCreateRoomRequest() {
    // If askOnce says no, nothing goes out and the caller isn't told. PvpRoomControl has set
    // wantsRoom before the call in either case.
    if (!Singleton<NetManager>::Get()->askOnce(CMD_PERSONALROOMCREATE)) return;
    sendRequest(CMD_PERSONALROOMCREATE, &C2ServerMsg::mutable_personalroomcreate_req, [](auto&) {});
}

void PvpRoomProxy::sendEnterRoomRequest(int roomId, const std::string& serverNode) {
    if (!Singleton<NetManager>::Get()->askOnce(CMD_PERSONALROOMENTER)) return;
    sendRequest(CMD_PERSONALROOMENTER, &C2ServerMsg::mutable_personalroomenter_req, [&](auto& request) {
        request.set_roomid(static_cast<uint32_t>(roomId));
        request.set_servernode(serverNode);
    });
}

// The mode is the number of seats, 2 or 4, and it is the one wanted, not the present one. The room
// keeps its size until doChangeRoomModeRsp.
void PvpRoomProxy::sendChangeRoomModeRequest(int mode) {
    sendRequest(CMD_PERSONALROOMMODE, &C2ServerMsg::mutable_personalroommode_req,
                [&](auto& request) { request.set_mode(static_cast<uint32_t>(mode)); });
}

// The id needn't be that of the present room: PvpRoomControl also gives back a room that was
// granted after the player had stopped wanting one.
void PvpRoomProxy::sendLeaveRequest(int roomId) {
    sendRequest(CMD_PERSONALROOMLEAVE, &C2ServerMsg::mutable_personalroomleave_req,
                [&](auto& request) { request.set_roomid(static_cast<uint32_t>(roomId)); });
}

void PvpRoomProxy::sendKickOffRequest(int uin) {
    sendRequest(CMD_PERSONALROOMKICK, &C2ServerMsg::mutable_personalroomkick_req,
                [&](auto& request) { request.set_uin(widen(uin)); });
}

void PvpRoomProxy::sendInviteFriendRequest(int uin) {
    sendRequest(CMD_PERSONALROOMINVITE, &C2ServerMsg::mutable_personalroominvite_req,
                [&](auto& request) { request.set_uin(widen(uin)); });
}

void PvpRoomProxy::sendChallengeRequest() {
    sendRequest(CMD_PERSONALROOMBROADCAST, &C2ServerMsg::mutable_personalroombroadcast_req, [](auto&) {});
}

void PvpRoomProxy::sendChatRequest(int phrase) {
    sendRequest(CMD_PERSONALROOMCHAT, &C2ServerMsg::mutable_personalroomchat_req,
                [&](auto& request) { request.set_id(static_cast<uint32_t>(phrase)); });
}

// Nothing is started here. The match begins with doBeginFightRsp, when the server's answer comes.
void PvpRoomProxy::sendBeginFightRequest() {
    sendRequest(CMD_PERSONALROOMBEGINFIGHT, &C2ServerMsg::mutable_personalroombeginfight_req, [](auto&) {});
}
