#pragma once

#include <memory>
#include <vector>

#include "engine/stage/Node.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/social/FriendProxy.h"

namespace pelko {
class CSFriendConfirmAddResp;
class CSFriendGetInfoResp;
class CSFriendQueryResp;
class CSFriendRequestAddResp;
class CSFriendRequestRemoveResp;
class CSPersonalRoomApplyOrRefuseInviteResp;
class CSPersonalRoomInviteResp;
class FriendPkRequestInfo;
}  // namespace pelko

// What MSG_FRIEND tells.
enum eFriendNews : int {
    FRIENDS_LISTED = 1,
    FRIENDS_ADDED = 2,
    FRIEND_REMOVED = 3,
    APPLICATIONS_CHANGED = 4,
    NO_APPLICATIONS = 5,
    APPLICATIONS = 6,
    INVITATIONS_CHANGED = 8,
    NO_INVITATIONS = 9,
    INVITATIONS = 10,
    PLAYERS_FOUND = 11,  // or the last search was cleared
    REQUEST_SENT = 12,   // from a player's card
    NOBODY_FOUND = 13,
    INVITATION_ACCEPTED = 14,
};

// Friends, players found, those who ask to become friends ("applications"), and invitations to the room of a
// match: four lists that the server fills, in the order in which the entries came. Nothing of it is stored.
//
// Positions count within the list that the same method works on; one outside does nothing.
class FriendControl {
public:
    using PlayerData = FriendSystem::PlayerData;
    using PlayerList = std::vector<std::shared_ptr<const PlayerData>>;

    FriendProxy* getProxy() { return &proxy; }

    PlayerList getFriendList() const { return friends; }
    PlayerList getSearchList() const { return searchResults; }
    PlayerList getApplicationList() const { return applications; }
    PlayerList getPkList() const { return pkInvitations; }
    bool isFriend(int uin) const;
    bool isListed() const { return listed; }  // false: an empty list says nothing

    // What the player does
    void deleteFriendItem(int uin);  // ends the friendship
    void clearSearchList();
    void sendAddFriendRequest(int position);               // to a player found
    void sendAddConfirmRequest(bool agree, int position);  // answers an application; it stays in the list
    void deleteApplicationItem(int position);
    void clearApplicationList();
    void deletePkItem(int uin, int roomId);
    void deletePkItem(int roomId);             // refuses all invitations to this room
    void renewPkList() { pkOutdated = true; }  // the next lists count, even without invitations

    // The invitation that the player is answering
    void setPkPlayerData(const PlayerData& player) { pkPlayer = player; }
    const PlayerData* getPkPlayerData() const { return &pkPlayer; }

    // A new invitation slides in at the edge of the screen.
    void showPvpInviteTip(const pelko::FriendPkRequestInfo& invitation);
    void reomovePvpInviteTip();
    void onPvpInvite(engine::Object* sender);
    void acceptPvpInviteCallback(engine::Object* sender);
    const PlayerData* getInviterData() const { return &inviter; }  // whose invitation was shown last

    // What the server reports
    void updateFriendList(const pelko::CSFriendGetInfoResp& reply);
    void updateApplicationList(const pelko::CSFriendGetInfoResp& reply);
    void updatePkList(const pelko::CSFriendGetInfoResp& reply);
    void updateFriendList(const pelko::CSFriendConfirmAddResp& reply);
    void updateFriendList(const pelko::CSFriendRequestRemoveResp& reply);
    void updateSearchList(const pelko::CSFriendQueryResp& reply);
    void updateApplicationList(const pelko::CSFriendRequestAddResp& reply);
    void updatePkList(const pelko::CSPersonalRoomInviteResp& invitation);
    void updatePkList(const pelko::CSPersonalRoomApplyOrRefuseInviteResp& reply);

private:
    void tellApplications() const;
    void tellInvitations() const;

    PlayerList friends, searchResults, applications, pkInvitations;
    bool listed = false;  // by the server
    bool pkOutdated = false;
    PlayerData inviter, pkPlayer;
    engine::Ptr<engine::Node> inviteTip;  // while it is on the screen
    FriendProxy proxy;
};
