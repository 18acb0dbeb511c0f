#pragma once

#include <vector>

#include "game/basic/ui/FriendSystem.h"
#include "game/social/FriendProxy.h"

namespace pelko {
class CSPersonalRoomInviteResp;
}

// Friends, those who want to become one, and their invitations to a match.
// Not built yet: the lists; without a server all are empty
class FriendControl {
public:
    using PlayerList = std::vector<FriendSystem::PlayerData*>;

    PlayerList getFriendList() const { return {}; }
    PlayerList getPkList() const { return {}; }           // invitations, the newest last
    PlayerList getApplicationList() const { return {}; }  // who wants to become a friend
    FriendProxy* getProxy() { return &mProxy; }

    // The invitation that the player is answering.
    void setPkPlayerData(const FriendSystem::PlayerData* player) { mPkPlayer = *player; }
    FriendSystem::PlayerData* getPkPlayerData() { return &mPkPlayer; }

    void updatePkList(const pelko::CSPersonalRoomInviteResp& /*invitation*/) {
    }                                                                 // a new one: the player is told
    void deletePkItem(int /*roomId*/) {}                              // refuses all to that room
    FriendSystem::PlayerData* getInviterData() { return &mInviter; }  // whose invitation was shown last
    void reomovePvpInviteTip() {}

private:
    FriendProxy mProxy;
    FriendSystem::PlayerData mPkPlayer, mInviter;
};
