/*
 * Handles friendships from the search for a player to the parting. An application waits in
 * world.friends until its receiver answers; agreeing turns it into an entry on both sides, and
 * parting removes both again. The friend lists must therefore stay symmetrical. The one who asks
 * usually gets an answer, and the other player is told through World::send. friendInfo gives the
 * picture of a player that all these messages share.
 */
#include "Friends.h"

#include <algorithm>

#include "Features.h"

// Friends: finding players, requests and their answers, and the lists.

using namespace pelko;

namespace {

FriendRequestInfo requestInfo(const World& world, const Friends::Application& application) {
    FriendRequestInfo request;
    *request.mutable_info() = friendInfo(world, application.from);
    request.set_time(application.time);
    return request;
}

void find(Question& question) {
    const CSFriendQueryReq& request = question.message.friendquery_req();
    CSFriendQueryResp& answer = *question.answer.mutable_friendquery_resp();
    for (const auto& [uin, player] : question.world.players) {
        // Nobody finds himself. Others match by their number or by their exact shown name, so one
        // search can give several players.
        if (uin == question.player->uin) continue;
        if (uin == request.uin() || player.shownName() == request.nickname()) {
            *answer.add_players() = friendInfo(question.world, uin);
        }
    }
}

void apply(Question& question) {
    World& world = question.world;
    const uint64_t from = question.player->uin, to = question.message.friendrequestadd_req().uin();
    // Applying to oneself, to an unknown player or to a friend does nothing, and the empty answer
    // isn't sent.
    if (from == to || !world.players.count(to) || world.friends.of[from].count(to)) return;
    // A repeated application replaces the old one, so there is at most one for each pair and
    // direction, with the latest time.
    std::erase_if(world.friends.applications,
                  [&](const Friends::Application& old) { return old.from == from && old.to == to; });
    world.friends.applications.push_back({from, to, uint32_t(world.now())});

    question.answer.mutable_friendrequestadd_resp()->set_uin(to);
    S2ClientMsg message;
    CSFriendRequestAddResp& told = *message.mutable_friendrequestadd_resp();
    // The receiver's copy names the applicant first and himself as the other, while the answer to
    // the applicant carries the receiver's number.
    told.set_uin(from);
    told.set_otheruin(to);
    *told.mutable_info() = requestInfo(world, world.friends.applications.back());
    world.send(world.players[to], CMD_FRIENDREQUESTADD, message);
}

void answerApplications(Question& question) {
    World& world = question.world;
    const CSFriendConfirmAddReq& request = question.message.friendconfirmadd_req();
    const uint64_t to = question.player->uin;
    CSFriendConfirmAddResp& answer = *question.answer.mutable_friendconfirmadd_resp();
    answer.set_agree(request.agree());
    for (const uint64_t from : request.uins()) {
        // The count of erased entries shows whether there was an application at all. A number
        // without one, or named twice in the request, makes no friend. A refusal also removes the
        // application, but the applicant hears nothing of it.
        const size_t answered =
            std::erase_if(world.friends.applications,
                          [&](const Friends::Application& old) { return old.from == from && old.to == to; });
        if (answered == 0 || !request.agree()) continue;
        // Both directions are entered together, since part and the lists look at one side only.
        world.friends.of[from].insert(to);
        world.friends.of[to].insert(from);
        *answer.add_newfriend() = friendInfo(world, from);
        S2ClientMsg message;
        message.mutable_friendconfirmadd_resp()->set_agree(true);
        *message.mutable_friendconfirmadd_resp()->add_newfriend() = friendInfo(world, to);
        world.send(world.players[from], CMD_FRIENDCONFIRMADD, message);
    }
}

void list(Question& question) {
    const World& world = question.world;
    const CSFriendGetInfoReq& request = question.message.friendgetinfo_req();
    const uint64_t uin = question.player->uin;
    CSFriendGetInfoResp& answer = *question.answer.mutable_friendgetinfo_resp();
    // Each of the three lists is filled only if the request asks for it.
    if (request.friends()) {
        for (const uint64_t other : question.world.friends.of[uin])
            *answer.add_friends() = friendInfo(world, other);
    }
    if (request.requests()) {
        for (const Friends::Application& application : world.friends.applications) {
            if (application.to == uin) *answer.add_requests() = requestInfo(world, application);
        }
    }
    if (request.pk()) {
        for (const FriendPkRequestInfo& invitation : invitationsOf(question.world, uin))
            *answer.add_pk() = invitation;
    }
}

void part(Question& question) {
    World& world = question.world;
    const uint64_t self = question.player->uin, other = question.message.friendrequestremove_req().uin();
    // If they weren't friends, nobody is told. Otherwise both sides are erased before the news
    // goes out.
    if (world.friends.of[self].erase(other) == 0) return;
    world.friends.of[other].erase(self);
    // Each hears about the other: if 1001 parts from 1002, 1001 gets the number and name of 1002,
    // and 1002 those of 1001. The regular answer stays empty, so the one who parts gets this
    // message alone.
    const auto tell = [&](uint64_t to, uint64_t about) {
        S2ClientMsg message;
        message.mutable_friendrequestremove_resp()->set_uin(about);
        message.mutable_friendrequestremove_resp()->set_nickname(world.players[about].shownName());
        world.send(world.players[to], CMD_FRIENDREQUESTREMOVE, message);
    };
    tell(self, other);
    tell(other, self);
}

// Keeps the moment at which the connection was lost, for the times in friendInfo.
void lose(World& world, Player& player) {
    world.friends.goneAt[player.uin] = uint32_t(world.now());
}

constexpr Handler handlers[] = {
    {CMD_FRIENDQUERY, find},   {CMD_FRIENDREQUESTADD, apply},   {CMD_FRIENDCONFIRMADD, answerApplications},
    {CMD_FRIENDGETINFO, list}, {CMD_FRIENDREQUESTREMOVE, part},
};

}  // namespace

// The number must belong to a known player, as at() throws for any other.
FriendInfo friendInfo(const World& world, uint64_t uin) {
    const Player& player = world.players.at(uin);
    const auto gone = world.friends.goneAt.find(uin);
    const uint32_t seen = gone == world.friends.goneAt.end() ? 0 : gone->second;
    FriendInfo info;
    info.set_uin(uin);
    info.set_nickname(player.shownName());
    info.set_icon(player.icon);
    info.set_group(player.league());
    info.set_rank(world.rankOf(player));
    info.set_winrate(uint32_t(player.winRate()));
    // isIn decides, because the entry in goneAt stays after a return. Somebody who is in has now
    // as his online time and 0 as his offline time. Somebody who left at 500 has 500 in both, and
    // without a recorded loss both are 0.
    info.set_lastonlinetime(player.isIn ? uint32_t(world.now()) : seen);
    info.set_lastofflinetime(player.isIn ? 0 : seen);
    info.set_score(player.score);
    info.set_title(player.title());
    info.set_level(world.levelOf(player));
    return info;
}

// Gives the constant external linkage, so that the list of features can refer to it.
extern const Feature friendFeature;
const Feature friendFeature = {.handlers = handlers, .lost = lose};
