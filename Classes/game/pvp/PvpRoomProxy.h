#pragma once

#include <string>

#include "game/net/BaseProxy.h"

// Carries what happens in a room between this device and the server. The answers go to PvpRoomControl.
class PvpRoomProxy : public BaseProxy {
public:
    PvpRoomProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendCreateRoomRequest();
    void sendEnterRoomRequest(int roomId, const std::string& serverNode);
    void sendChangeRoomModeRequest(int mode);
    void sendLeaveRequest(int roomId);
    void sendKickOffRequest(int uin);
    void sendInviteFriendRequest(int uin);
    void sendChallengeRequest();
    void sendChatRequest(int phrase);
    void sendBeginFightRequest();
};
