#pragma once

#include <string>
#include <vector>

#include "game/net/BaseProxy.h"

// Asks the server about friends, requests and invitations. FriendControl, which owns it, gets the answers.
class FriendProxy : public BaseProxy {
public:
    FriendProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    void sendSearchRequest(int uin, const std::string& nickname);  // 0: by the name alone
    void sendAddFriendRequest(int uin);
    void sendAddConfirmRequest(bool agree, int uin);
    void sendAddConfirmRequest(bool agree, const std::vector<int>& uins);
    void sendSplitUpRequest(int uin);                              // ends a friendship
    void sendPkConfirmRequest(bool isapply, int roomId, int uin);  // answers an invitation

    // The lists
    void sendAllListRequest();
    void sendFriendListRequest();
    void sendApplicationListRequest();
    void sendPKListRequest();

private:
    int acceptedRoom = 0;  // by an invitation, up to the server's answer
};
