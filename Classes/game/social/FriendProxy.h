#pragma once

// Asks the server about friends and invitations.
// Not built yet: the requests
class FriendProxy {
public:
    void sendFriendListRequest() {}
    void sendAllListRequest() {}  // friends, applications and invitations
    void sendPkConfirmRequest(bool /*accept*/, int /*roomId*/, int /*uin*/) {}  // answers an invitation
};
