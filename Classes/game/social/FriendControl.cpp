/*
 * Keeps the lists of friends, search results, applications and invitations, and shows a tip when a
 * new invitation comes. FriendProxy hands server replies to the update methods, which change a
 * list and then tell the pages through MSG_FRIEND; the player's actions go back out through the
 * proxy. An invitation moves from inviter, the one shown last, to pkPlayer, the one being
 * answered. pkPlayer must be set before an acceptance is sent, because the reply handler removes
 * the invitation it names.
 */
#include "game/social/FriendControl.h"

#include <algorithm>
#include <utility>

#include "ClientSvrMsg.pb.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/FormatText.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/PageFunction.h"
#include "game/battle/BattleControl.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

using PlayerData = FriendSystem::PlayerData;
using PlayerList = FriendControl::PlayerList;

PlayerData recordOf(const pelko::FriendInfo& info) {
    PlayerData player = FriendSystem::read(info, info.nickname());
    player.time = static_cast<int32_t>(info.lastonlinetime());
    player.offlineTime = static_cast<int32_t>(info.lastofflinetime());
    return player;
}

// Of a request only its own time counts.
template <class Request>
PlayerData recordOfRequest(const Request& request) {
    // The times of the enclosed info are read first and then replaced by the request's time and 0.
    PlayerData player = recordOf(request.info());
    player.time = static_cast<int32_t>(request.time());
    player.offlineTime = 0;
    return player;
}

PlayerData recordOf(const pelko::FriendRequestInfo& request) {
    return recordOfRequest(request);
}

// The overloads of recordOf let refill take friends, applications and invitations alike; this one
// adds the room.
PlayerData recordOf(const pelko::FriendPkRequestInfo& invitation) {
    PlayerData player = recordOfRequest(invitation);
    player.roomId = static_cast<int32_t>(invitation.roomid());
    return player;
}

void append(PlayerList& list, PlayerData player) {
    // Entries are shared and constant. The getters copy the list but not the records, so a page's
    // copy stays valid while the list here is refilled.
    list.push_back(std::make_shared<const PlayerData>(std::move(player)));
}

template <class Entries>
void refill(PlayerList& list, const Entries& entries) {
    list.clear();
    for (const auto& entry : entries) append(list, recordOf(entry));
}

PlayerList::const_iterator findUin(const PlayerList& list, int uin) {
    return std::find_if(list.begin(), list.end(), [uin](const auto& player) { return player->uin == uin; });
}

// Removes the first match only; the result tells the caller whether there is news to report.
bool removeUin(PlayerList& list, int uin) {
    const auto found = findUin(list, uin);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

bool isWithin(const PlayerList& list, int position) {
    // The size is cast to int so that a negative position is compared as a signed number.
    return position >= 0 && position < static_cast<int>(list.size());
}

void tell(eFriendNews news) {
    postMessage(MSG_FRIEND, news);
}

}  // namespace

// ---- friends

bool FriendControl::isFriend(int uin) const {
    return findUin(friends, uin) != friends.end();
}

// An empty answer doesn't empty the list: it may have been about the other lists only.
void FriendControl::updateFriendList(const pelko::CSFriendGetInfoResp& reply) {
    listed = true;
    if (reply.friends_size() > 0) refill(friends, reply.friends());
    tell(FRIENDS_LISTED);
}

void FriendControl::updateFriendList(const pelko::CSFriendConfirmAddResp& reply) {
    for (const pelko::FriendInfo& info : reply.newfriend()) {
        if (isFriend(static_cast<int>(info.uin()))) break;
        append(friends, recordOf(info));
    }
    tell(FRIENDS_ADDED);
}

void FriendControl::updateFriendList(const pelko::CSFriendRequestRemoveResp& reply) {
    // Silent when the player isn't in the list, as after deleteFriendItem, which has already
    // removed him and told the pages.
    if (removeUin(friends, static_cast<int>(reply.uin()))) tell(FRIEND_REMOVED);
}

void FriendControl::deleteFriendItem(int uin) {
    // Somebody who isn't in the list causes neither news nor a request.
    if (!removeUin(friends, uin)) return;
    tell(FRIEND_REMOVED);
    proxy.sendSplitUpRequest(uin);
}

// ---- players found

void FriendControl::updateSearchList(const pelko::CSFriendQueryResp& reply) {
    // Both ids are cut to 32 unsigned bits, so one sent with its sign widened to 64 bits still
    // matches: -5 gives 4294967291 on both sides.
    const auto self = static_cast<uint32_t>(Singleton<UserObj>::Get()->getUin());
    searchResults.clear();
    // When the first hit is the player himself, the search counts as having found nobody.
    if (reply.players_size() > 0 && static_cast<uint32_t>(reply.players(0).uin()) != self) {
        refill(searchResults, reply.players());
    }
    tell(searchResults.empty() ? NOBODY_FOUND : PLAYERS_FOUND);
}

void FriendControl::clearSearchList() {
    searchResults.clear();
    // Told as PLAYERS_FOUND with an empty list, so that clearing doesn't look like a failed
    // search.
    tell(PLAYERS_FOUND);
}

void FriendControl::sendAddFriendRequest(int position) {
    if (isWithin(searchResults, position)) proxy.sendAddFriendRequest(searchResults[position]->uin);
}

// ---- applications

void FriendControl::updateApplicationList(const pelko::CSFriendGetInfoResp& reply) {
    if (reply.requests_size() > 0) refill(applications, reply.requests());
    tell(APPLICATIONS_CHANGED);
    tellApplications();
}

void FriendControl::updateApplicationList(const pelko::CSFriendRequestAddResp& reply) {
    if (!reply.has_info()) return;
    PlayerData player = recordOf(reply.info());
    // Whoever applies again moves to the end instead of standing there twice: 7, 9 and a new 7
    // give 9, 7.
    removeUin(applications, player.uin);
    append(applications, std::move(player));
    tell(APPLICATIONS_CHANGED);
    tellApplications();
}

void FriendControl::tellApplications() const {
    tell(applications.empty() ? NO_APPLICATIONS : APPLICATIONS);
}

void FriendControl::sendAddConfirmRequest(bool agree, int position) {
    if (isWithin(applications, position)) proxy.sendAddConfirmRequest(agree, applications[position]->uin);
}

void FriendControl::deleteApplicationItem(int position) {
    if (!isWithin(applications, position)) return;
    applications.erase(applications.begin() + position);
    tell(APPLICATIONS_CHANGED);
    tellApplications();
}

void FriendControl::clearApplicationList() {
    // Sends no news, unlike the removal of a single application.
    applications.clear();
}

// ---- invitations

void FriendControl::updatePkList(const pelko::CSFriendGetInfoResp& reply) {
    // The exchange comes first so that the mark is used up by this answer whatever it holds. With
    // two invitations in the list, an empty answer leaves both; after renewPkList it removes them.
    if (std::exchange(pkOutdated, false) || reply.pk_size() > 0) refill(pkInvitations, reply.pk());
    tell(INVITATIONS_CHANGED);
    tellInvitations();
}

// The hub shows applications only while there are no invitations.
void FriendControl::tellInvitations() const {
    if (!pkInvitations.empty()) return tell(INVITATIONS);
    tell(NO_INVITATIONS);
    tellApplications();
}

void FriendControl::updatePkList(const pelko::CSPersonalRoomInviteResp& invitation) {
    // The message carries just the new invitation, so the list is asked for again and refilled
    // when that answer comes. The tip doesn't wait for it.
    proxy.sendPKListRequest();
    showPvpInviteTip(invitation.info());
}

void FriendControl::updatePkList(const pelko::CSPersonalRoomApplyOrRefuseInviteResp& reply) {
    // The answer to a refusal changes nothing here.
    if (!reply.isapply()) return;
    reomovePvpInviteTip();
    // The accepted invitation is taken from pkPlayer, not from the reply.
    deletePkItem(pkPlayer.uin, pkPlayer.roomId);
    proxy.sendPKListRequest();
    tell(INVITATION_ACCEPTED);
}

void FriendControl::deletePkItem(int uin, int roomId) {
    // Player and room must both match, as one player may have invited to several rooms.
    const auto found = std::find_if(pkInvitations.begin(), pkInvitations.end(), [=](const auto& invitation) {
        return invitation->uin == uin && invitation->roomId == roomId;
    });
    if (found != pkInvitations.end()) pkInvitations.erase(found);
    tellInvitations();
}

void FriendControl::deletePkItem(int roomId) {
    // The predicate also sends the refusal. That works because std::erase_if applies it exactly
    // once to each element, so each invitation to the room is refused once.
    std::erase_if(pkInvitations, [&](const auto& invitation) {
        if (invitation->roomId != roomId) return false;
        proxy.sendPkConfirmRequest(false, roomId, invitation->uin);
        return true;
    });
    tell(INVITATIONS_CHANGED);
    tellInvitations();
}

// ---- the tip of a new invitation

namespace {

// Scenes are kept: a tip that stayed in one would slide on when the page returns.
class InviteTip : public engine::Node {
public:
    void onLeave() override {
        Node::onLeave();
        Singleton<FriendControl>::Get()->reomovePvpInviteTip();
    }
};

// A player who learns the game isn't drawn away from his levels.
bool mayInterrupt() {
    constexpr int lastLevelOfLearners = 1140;
    if (Singleton<BattleControl>::Get()->getIsPvp()) return false;
    if (Singleton<PvpRoomControl>::Get()->getPlayerNum() != 0) return false;
    const int page = Singleton<PageFunction>::Get()->getCurrentUIType();
    // Level 1140 still counts as learning: on PAGE_GAME no tip comes, on other pages it does. From
    // 1141 on the page no longer matters.
    return Singleton<UserObj>::Get()->getMaxOpenCheckPoint() > lastLevelOfLearners ||
           (page != PAGE_SELECT_LEVEL && page != PAGE_GAME);
}

}  // namespace

void FriendControl::showPvpInviteTip(const pelko::FriendPkRequestInfo& invitation) {
    // Comes before the checks, so an older tip goes away even if the new one may not be shown.
    reomovePvpInviteTip();
    engine::Scene* const scene = engine::Stage::get().scene();
    if (!mayInterrupt() || !scene) return;
    const engine::Ptr<engine::Node> root = engine::loadLayout("PVPInviteTip_node.csb");
    if (!root) return;

    // Set only once the layout is loaded, so a suppressed tip leaves the former inviter in place.
    inviter = recordOf(invitation);
    if (auto* const name = engine::findBelow<engine::Text>(root, "Text_name"))
        name->setText(inviter.nickname);
    if (auto* const agree = engine::findBelow<engine::Widget>(root, "Button_Agree")) {
        agree->onClick([this](engine::Widget* sender) { onPvpInvite(sender); });
    }

    constexpr float width = 322, slideSeconds = 0.5f, restSeconds = 3;
    constexpr int tipOrder = 100;
    const engine::Size window = engine::Stage::get().windowSize();
    inviteTip = engine::make<InviteTip>();
    inviteTip->add(root);
    // Starts half its width beyond the right edge and slides in by its full width. In a window
    // 1280 wide, x goes from 1441 to 1119, rests for 3 seconds and returns, 4 seconds in all.
    inviteTip->setPosition(window.width + width / 2, window.height - 100);
    inviteTip->run(engine::sequence({engine::moveBy(slideSeconds, {-width, 0}), engine::wait(restSeconds),
                                     engine::moveBy(slideSeconds, {width, 0}),
                                     engine::call([this] { reomovePvpInviteTip(); })}));
    scene->add(inviteTip, tipOrder);
}

void FriendControl::reomovePvpInviteTip() {
    // The member is emptied before the node is removed. If the removal calls onLeave, which comes
    // back here, the second call finds nothing to do, and the local pointer keeps the node alive
    // until the end.
    const engine::Ptr<engine::Node> tip = std::move(inviteTip);
    if (tip) tip->removeFromParent();
}

// Another invitation may come before he has decided.
void FriendControl::onPvpInvite(engine::Object*) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    // From here on the answer works with this copy: acceptPvpInviteCallback sends its room and
    // player, and the reply removes the same pair.
    setPkPlayerData(inviter);
    constexpr int textInvited = 1021;
    GeneralDialogOther::offer(
        formatText(Singleton<TableManager>::Get()->getText(textInvited), inviter.nickname),
        [this](engine::Widget* sender) { acceptPvpInviteCallback(sender); });
}

void FriendControl::acceptPvpInviteCallback(engine::Object*) {
    // Without a connection the dialog stays open, so that he can press again.
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GeneralDialogOther::hide();
    proxy.sendPkConfirmRequest(true, pkPlayer.roomId, pkPlayer.uin);
}
