#pragma once

#include <string>
#include <vector>

#include "game/basic/ui/FriendSystem.h"
#include "game/pvp/PvpRoomProxy.h"

class PvpInviteDialog;
class PvpRoom;
namespace pelko {
class CSPersonalRoomBeginFightResp;
class CSPersonalRoomBroadcastResp;
class CSPersonalRoomChatResp;
class CSPersonalRoomCountDownResp;
class CSPersonalRoomCreateResp;
class CSPersonalRoomEnterResp;
class CSPersonalRoomInviteResp;
class CSPersonalRoomKickResp;
class CSPersonalRoomLeaveResp;
class CSPersonalRoomModeResp;
}  // namespace pelko

enum eRoomMode : int { ROOM_OF_TWO = 2, ROOM_OF_FOUR = 4 };

constexpr int roomClosed = 3007;  // the server's error: the room is full or gone

// The room in which two or four players gather for a match. The server decides everything: what the player
// does goes out as a request, and the room changes when the server reports it. The window shows what stands
// here; closing it is leaving the room.
class PvpRoomControl {
public:
    // What the player does
    void sendCreateRoomRqst();
    void sendEnterRoomRequest(int roomId, const std::string& serverNode);  // as a call in the chat told them
    void semdChangeRoomModeRqst();                                         // to the other size
    void sendLeaveRoomRqst();
    void sendKilloffPlayer(int uin);
    void sendInvitePlayer(int uin);  // a friend
    void sendChallengeRequest();     // calls everybody in the world chat
    void sendChatRequest(int phrase);
    void sendBeginFightRequest();

    // What the server reports
    void doCreateRoomRsp(const pelko::CSPersonalRoomCreateResp& reply);
    void doEnterRoomRsp(const pelko::CSPersonalRoomEnterResp& reply);  // the whole room, or a newcomer
    void doChangeRoomModeRsp(const pelko::CSPersonalRoomModeResp& reply);
    void doLeaveRoomRsp(const pelko::CSPersonalRoomLeaveResp& reply);
    void doKilloffPlayerRsp(const pelko::CSPersonalRoomKickResp& reply);
    void doInvitePlayerRsp(const pelko::CSPersonalRoomInviteResp& reply);  // the invitation is on its way
    void doChatRsp(const pelko::CSPersonalRoomChatResp& reply);
    void doChallengeRsp(const pelko::CSPersonalRoomBroadcastResp& reply);
    void doBeginFightRsp(const pelko::CSPersonalRoomBeginFightResp& reply);
    void doCountDownRsp(const pelko::CSPersonalRoomCountDownResp& reply);
    bool doErro(int code);  // true: the player is told

    void setWantsRoom(bool wants) { wantsRoom = wants; }
    bool getWantsRoom() const { return wantsRoom; }
    void wantOthersRoom();                  // he has accepted a call or an invitation
    void leaveRoom();                       // and tells the server, which may keep his seat for him
    void deletePlayer(int uin);             // the player himself: he is out of the room
    void forgetRoom();                      // he is in none any more
    void showTip(const std::string& text);  // over the window

    virtual PvpRoom* getPvpRoom() const { return room; }  // null before it is first opened
    virtual void setPvpRoom(PvpRoom* window) { room = window; }
    virtual PvpInviteDialog* getPvpInviteDilog() const { return inviteDialog; }
    virtual void setPvpInviteDilog(PvpInviteDialog* dialog) { inviteDialog = dialog; }
    virtual eRoomMode getRoomMode() const { return mode; }
    virtual void setRoomMode(eRoomMode size) { mode = size; }
    virtual int getRoomId() const { return roomId; }  // 0: in no room
    virtual void setRoomId(int id) { roomId = id; }
    virtual bool getIsHourse() const { return isOwner; }
    virtual void setIsHourse(bool owner) { isOwner = owner; }
    virtual int getPlayerNum() const { return playerNum; }  // 0: in no room
    virtual void setPlayerNum(int count) { playerNum = count; }

    std::vector<FriendSystem::PlayerData> PlayerList;  // by seat; outlives the room

private:
    using Members = std::vector<FriendSystem::PlayerData>;
    void enter(const pelko::CSPersonalRoomEnterResp& reply, const Members& members);
    void endCountdown();
    void refresh();

    PvpRoom* room = nullptr;
    PvpInviteDialog* inviteDialog = nullptr;
    eRoomMode mode = ROOM_OF_FOUR;
    int roomId = 0;
    bool isOwner = false;
    int playerNum = 0;
    bool wantsRoom = true;  // since he has asked for one; not once he has left it or begun a battle
    PvpRoomProxy proxy;
};
