#pragma once

// Asks the server about friends and invitations.
// Not built yet: the requests
class FriendProxy {
public:
    void sendFriendListRequest() {}
    void sendPkConfirmRequest(bool /*accept*/, int /*roomId*/, int /*uin*/) {}  // answers an invitation
};
