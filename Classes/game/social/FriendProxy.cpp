/*
 * Turns the player's decisions about friends and invitations into requests, and hands the replies
 * to FriendControl. acceptedRoom links an acceptance with its outcome: it is set before the
 * request goes out and cleared by a successful reply or by an error. The list requests share one
 * command and differ only in the lists they name.
 */
#include "game/social/FriendProxy.h"

#include <utility>

#include "game/net/sendRequest.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/social/FriendControl.h"

using namespace pelko;

namespace {

// Ids have 32 bits here, and go out with their sign.
uint64_t widen(int uin) {
    // The sign is extended, so -2 goes out as 18446744073709551614 and gives -2 again when cut to
    // 32 bits.
    return static_cast<uint64_t>(int64_t{uin});
}

// The caller's function marks the wanted lists. Whichever they are, the answer is a
// friendgetinfo_resp.
template <class Fill>
void askForLists(const Fill& name) {
    sendRequest(CMD_FRIENDGETINFO, &C2ServerMsg::mutable_friendgetinfo_req, [&](auto& request) {
        request.set_uin(0);
        name(request);
    });
}

}  // namespace

FriendProxy::FriendProxy() {
    Singleton<NetManager>::Get()->listen(*this);
}

// Goes by the message that is there, not by the command it came under.
void FriendProxy::DoRsp(NetPack& pack) {
    const S2ClientMsg& reply = pack.getS2CMsg();
    FriendControl& friends = *Singleton<FriendControl>::Get();
    if (reply.has_friendgetinfo_resp()) {
        // All three updates run even if one list was asked for, which is why each of them has to
        // cope with an empty part.
        friends.updateFriendList(reply.friendgetinfo_resp());
        friends.updateApplicationList(reply.friendgetinfo_resp());
        friends.updatePkList(reply.friendgetinfo_resp());
    } else if (reply.has_friendrequestadd_resp()) {
        // A reply without otheruin leaves the applications as they are.
        if (reply.friendrequestadd_resp().has_otheruin()) {
            friends.updateApplicationList(reply.friendrequestadd_resp());
        }
    } else if (reply.has_friendrequestremove_resp()) {
        friends.updateFriendList(reply.friendrequestremove_resp());
    } else if (reply.has_friendconfirmadd_resp()) {
        friends.updateFriendList(reply.friendconfirmadd_resp());
    } else if (reply.has_friendquery_resp()) {
        friends.updateSearchList(reply.friendquery_resp());
    } else if (reply.has_personalroomapplyorrefuseinvite_resp()) {
        // Cleared on success, so that a later error isn't blamed on this room.
        if (reply.personalroomapplyorrefuseinvite_resp().isapply()) acceptedRoom = 0;
        friends.updatePkList(reply.personalroomapplyorrefuseinvite_resp());
    }
}

// The invitations to a room that is full or closed are refused, which may bring the same error again.
bool FriendProxy::fault(const CSErrorMsg& error) {
    // Any error uses up the remembered room. Say room 42 was accepted and roomClosed comes: its
    // invitations are refused and the result is true. The refusals don't set acceptedRoom, so if
    // the same error comes back, room is 0, nothing more is sent and the result is false. This
    // keeps the two from going round in a circle.
    const int room = std::exchange(acceptedRoom, 0);
    if (error.errcode() != roomClosed) return true;
    if (room != 0) Singleton<FriendControl>::Get()->deletePkItem(room);
    return room != 0;
}

void FriendProxy::sendSearchRequest(int uin, const std::string& nickname) {
    sendRequest(CMD_FRIENDQUERY, &C2ServerMsg::mutable_friendquery_req, [&](auto& request) {
        request.set_uin(widen(uin));
        request.set_nickname(nickname);
    });
}

void FriendProxy::sendAddFriendRequest(int uin) {
    sendRequest(CMD_FRIENDREQUESTADD, &C2ServerMsg::mutable_friendrequestadd_req,
                [&](auto& request) { request.set_uin(widen(uin)); });
}

void FriendProxy::sendAddConfirmRequest(bool agree, int uin) {
    // The braces make a list with the one element uin, not a list of that length.
    sendAddConfirmRequest(agree, std::vector{uin});
}

void FriendProxy::sendAddConfirmRequest(bool agree, const std::vector<int>& uins) {
    sendRequest(CMD_FRIENDCONFIRMADD, &C2ServerMsg::mutable_friendconfirmadd_req, [&](auto& request) {
        request.set_agree(agree);
        // All players go into one request and get the same answer.
        for (const int uin : uins) request.add_uins(widen(uin));
    });
}

void FriendProxy::sendSplitUpRequest(int uin) {
    sendRequest(CMD_FRIENDREQUESTREMOVE, &C2ServerMsg::mutable_friendrequestremove_req,
                [&](auto& request) { request.set_uin(widen(uin)); });
}

void FriendProxy::sendPkConfirmRequest(bool isapply, int roomId, int uin) {
    if (isapply) {
        // Only an acceptance is remembered, and before it is sent, so that fault can tell which
        // room an error concerns.
        acceptedRoom = roomId;
        Singleton<PvpRoomControl>::Get()->wantOthersRoom();
    }
    sendRequest(CMD_PERSONALROOMAPPLYORREFUSEINVITE,
                &C2ServerMsg::mutable_personalroomapplyorrefuseinvite_req, [&](auto& request) {
                    request.set_isapply(isapply);
                    request.set_roomid(static_cast<uint32_t>(roomId));
                    request.set_uin(widen(uin));
                });
}

// After a login: rooms may have closed meanwhile.
void FriendProxy::sendAllListRequest() {
    // Must precede the answer: it makes the next list of invitations count even when it is empty.
    Singleton<FriendControl>::Get()->renewPkList();
    askForLists([](auto& request) {
        request.set_friends(true);
        request.set_requests(true);
        request.set_pk(true);
    });
}

void FriendProxy::sendFriendListRequest() {
    askForLists([](auto& request) { request.set_friends(true); });
}

void FriendProxy::sendApplicationListRequest() {
    askForLists([](auto& request) { request.set_requests(true); });
}

void FriendProxy::sendPKListRequest() {
    // Doesn't call renewPkList, so unless that mark is still set, an empty answer leaves the known
    // invitations in place.
    askForLists([](auto& request) { request.set_pk(true); });
}
