#include "game/pvp/PvpRoomControl.h"

#include <algorithm>

#include "ClientSvrMsg.pb.h"
#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"
#include "game/meta/eDayMission.h"
#include "game/pvp/PvpControl.h"
#include "game/social/ChattingControl.h"
#include "game/social/FriendControl.h"
#include "game/ui/dialogs/PvpRoom.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

using engine::log;

namespace {

constexpr const char* startTimer = "cp_start";
constexpr int textInvited = 1019, textOut = 1020, textCalled = 1023, textStarting = 1027, textClosed = 1031;

int ownUin() {
    return static_cast<int>(player().getUin());
}

eRoomMode modeOf(uint32_t size) {
    return size == ROOM_OF_FOUR ? ROOM_OF_FOUR : ROOM_OF_TWO;
}

void askForFriends() {  // whom he may want to invite
    FriendControl& friends = *Singleton<FriendControl>::Get();
    if (friends.getFriendList().empty()) friends.getProxy()->sendFriendListRequest();
}

FriendSystem::PlayerData self() {
    FriendSystem::PlayerData data;
    data.uin = ownUin();
    data.nickname = player().getPlayerName();
    data.icon = player().getPlayerIconID();
    data.group = player().getRankGroup();
    data.rank = player().getRanking();
    data.winrate = player().getWinRate();
    return data;
}

FriendSystem::PlayerData memberOf(const pelko::CSPersonalRoomPlayerInfo& info) {
    FriendSystem::PlayerData data = FriendSystem::read(info, info.name());
    data.index = static_cast<int>(info.index());
    return data;
}

}  // namespace

// ---- what the player does

void PvpRoomControl::sendCreateRoomRqst() {
    wantsRoom = true;
    proxy.sendCreateRoomRequest();
}

void PvpRoomControl::sendEnterRoomRequest(int id, const std::string& serverNode) {
    wantOthersRoom();
    proxy.sendEnterRoomRequest(id, serverNode);
}

// The answer may be lost, and its match begin all the same: he doesn't pay for it.
void PvpRoomControl::wantOthersRoom() {
    wantsRoom = true;
    Singleton<PvpControl>::Get()->setIsHourse(false);
}

void PvpRoomControl::semdChangeRoomModeRqst() {
    if (countdowns().hasKey(startTimer)) return showTip(text(textStarting));
    proxy.sendChangeRoomModeRequest(mode == ROOM_OF_FOUR ? ROOM_OF_TWO : ROOM_OF_FOUR);
}

void PvpRoomControl::sendLeaveRoomRqst() {
    wantsRoom = false;
    proxy.sendLeaveRequest(roomId);
}

void PvpRoomControl::sendKilloffPlayer(int uin) {
    proxy.sendKickOffRequest(uin);
}

void PvpRoomControl::sendInvitePlayer(int uin) {
    proxy.sendInviteFriendRequest(uin);
}

void PvpRoomControl::sendChallengeRequest() {
    proxy.sendChallengeRequest();
}

void PvpRoomControl::sendChatRequest(int phrase) {
    proxy.sendChatRequest(phrase);
}

void PvpRoomControl::sendBeginFightRequest() {
    proxy.sendBeginFightRequest();
    postMessage(MSG_DAY_MISSION, MISSION_ROOM_MATCH);
}

// ---- who is in the room

void PvpRoomControl::doCreateRoomRsp(const pelko::CSPersonalRoomCreateResp& reply) {
    if (reply.roomid() == 0) {
        log("[trace]PvpRoomControl::doCreateRoomRsp ,createRoom Fail");
        return Window::showTextTip(text(textClosed));
    }
    if (!wantsRoom) return proxy.sendLeaveRequest(static_cast<int>(reply.roomid()));
    Singleton<PvpControl>::Get()->endSearch();
    Singleton<SyncControl>::Get()->sendSyncPlayerInfoRqst();
    postMessage(MSG_ENERGY_CHANGE);
    askForFriends();
    PlayerList = {self()};
    roomId = static_cast<int>(reply.roomid());
    isOwner = true;
    Singleton<PvpControl>::Get()->setIsHourse(true);
    playerNum = 1;
    mode = ROOM_OF_FOUR;
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_PVP_ROOM);
}

// Who enters, or comes back, is told the whole room, the others get the newcomer alone. The server may have
// let him in while he was out of touch, or keep his seat although he has left.
void PvpRoomControl::doEnterRoomRsp(const pelko::CSPersonalRoomEnterResp& reply) {
    if (reply.roomid() == 0) {
        log("[trace]PvpRoomControl::doEnterRoomRsp ,enterRoom Fail");
        return Window::showTextTip(text(textClosed));
    }
    if (reply.players().empty()) return;
    Members members;
    for (const pelko::CSPersonalRoomPlayerInfo& info : reply.players()) members.push_back(memberOf(info));

    const int id = static_cast<int>(reply.roomid());
    const bool isWhole = members.size() > 1 || members.front().uin == ownUin();
    if (id != roomId && !isWhole) return;  // a newcomer in a room that isn't his, or no longer
    if (id != roomId && !wantsRoom) return proxy.sendLeaveRequest(id);
    askForFriends();
    if (isWhole) return enter(reply, members);
    ++playerNum;
    PlayerList.push_back(members.front());
    refresh();
}

// In the order of the seats, which may have gaps. Whoever comes into an empty room has opened it, and didn't
// hear the answer.
void PvpRoomControl::enter(const pelko::CSPersonalRoomEnterResp& reply, const Members& members) {
    PlayerList = members;
    std::stable_sort(PlayerList.begin(), PlayerList.end(),
                     [](const auto& one, const auto& other) { return one.index < other.index; });
    Singleton<PvpControl>::Get()->endSearch();
    mode = modeOf(reply.roomtype());
    isOwner = static_cast<int>(reply.roomid()) == roomId ? isOwner : members.size() == 1;
    Singleton<PvpControl>::Get()->setIsHourse(isOwner);
    roomId = static_cast<int>(reply.roomid());
    playerNum = static_cast<int>(members.size());
    if (room && room->isShow()) return refresh();
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_PVP_ROOM);
}

void PvpRoomControl::doChangeRoomModeRsp(const pelko::CSPersonalRoomModeResp& reply) {
    if (reply.mode() == 0) return;
    mode = modeOf(reply.mode());
    if (playerNum != mode) endCountdown();
    refresh();
}

// A late report about an old room doesn't count for the present one.
void PvpRoomControl::doLeaveRoomRsp(const pelko::CSPersonalRoomLeaveResp& reply) {
    if (reply.has_roomid() && static_cast<int>(reply.roomid()) != roomId) return;
    deletePlayer(static_cast<int>(reply.uin()));
}

void PvpRoomControl::doKilloffPlayerRsp(const pelko::CSPersonalRoomKickResp& reply) {
    deletePlayer(static_cast<int>(reply.uin()));
}

void PvpRoomControl::leaveRoom() {
    if (roomId == 0) return;
    sendLeaveRoomRqst();
    deletePlayer(ownUin());
}

// The player himself gets out even when he isn't listed: the window has no other way out.
void PvpRoomControl::deletePlayer(int uin) {
    const bool isSelf = uin == ownUin();
    const auto member = std::find_if(PlayerList.begin(), PlayerList.end(),
                                     [uin](const auto& each) { return each.uin == uin; });
    const bool isListed = member != PlayerList.end();
    if (roomId == 0 || (!isSelf && !isListed)) return;

    endCountdown();
    if (isListed) PlayerList.erase(member);
    if (!isSelf) {
        --playerNum;
        return refresh();
    }
    forgetRoom();  // the window may be yet to come
    if (room) room->setShow(false);
    GeneralDialogOther::tell(text(textOut));
}

void PvpRoomControl::forgetRoom() {
    isOwner = false;
    roomId = 0;
    playerNum = 0;
}

// A request from within a room is refused when the room is gone, or the player's seat. What he pressed twice
// may also find that the room has gone into its match.
bool PvpRoomControl::doErro(int code) {
    const bool isEntry = roomId == 0 && wantsRoom;
    if (isEntry || code != roomClosed) return true;
    leaveRoom();
    return false;
}

void PvpRoomControl::endCountdown() {
    if (!countdowns().hasKey(startTimer)) return;
    countdowns().removeTimeCalcultor(startTimer);
    if (room) room->getTimeNode()->parent()->setVisible(false);
}

void PvpRoomControl::refresh() {
    if (!room) return;
    room->changeMode();
    room->showPlayer();
}

// ---- what they do there

void PvpRoomControl::doInvitePlayerRsp(const pelko::CSPersonalRoomInviteResp& reply) {
    log("[trace]PvpRoomControl::doInvitePlayerRsp, uin:%d", static_cast<int>(reply.uin()));
    showTip(text(textInvited));
}

void PvpRoomControl::doChatRsp(const pelko::CSPersonalRoomChatResp& reply) {
    if (room) room->showChat(static_cast<int>(reply.uin()), static_cast<int>(reply.id()));
}

void PvpRoomControl::doChallengeRsp(const pelko::CSPersonalRoomBroadcastResp& reply) {
    log("[trace]PvpRoomControl::doChallengeRsp, time:%llu", static_cast<unsigned long long>(reply.time()));
    Singleton<ChattingControl>::Get()->sendChallengeMsg(reply);
    if (isOwner && reply.uin() == static_cast<uint32_t>(player().getUin())) showTip(text(textCalled));
}

void PvpRoomControl::doBeginFightRsp(const pelko::CSPersonalRoomBeginFightResp& reply) {
    log("[trace]PvpRoomControl::doBeginFightRsp, mapId:%u", reply.roomid());
    PvpControl& match = *Singleton<PvpControl>::Get();
    if (roomId == 0 && battle().getIsPvp()) return;  // its match has begun
    const bool isToldAgain = match.getSearch() == MATCH_FOUND;
    if (roomId == 0 && !wantsRoom && !isToldAgain) return match.decline();  // he was just leaving
    wantsRoom = false;
    forgetRoom();
    if (room) room->setShow(false);
    match.setPVPMode(roomMatch);
    match.startGame(mode);
}

void PvpRoomControl::doCountDownRsp(const pelko::CSPersonalRoomCountDownResp& reply) {
    log("[trace]PvpRoomControl::doCountDownRsp, roomId:%u", reply.roomid());
    countdowns().createTimeCalcultor(startTimer, static_cast<float>(reply.seconds()));
}

void PvpRoomControl::showTip(const std::string& tip) {
    if (room) Window::showTextTip(tip);
}
