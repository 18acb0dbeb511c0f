/*
 * Keeps the rooms, and turns what one player asks into messages for the others. Most handlers look
 * up the sender's room by his uin, change its members or invitations, and tell the members. A
 * player sits in one room at most, because create() and enter() first take him out of his old one.
 * An emptied room stays in the list until the next tick removes it, so references to rooms hold
 * while a handler runs. An invitation lasts no longer than its sender's place in the room:
 * leaving, being kicked and the start of a match all withdraw it.
 */
#include "Rooms.h"

#include <algorithm>
#include <utility>

#include "Features.h"

// Rooms: who is in them, invitations and calls, and their match.

using namespace pelko;

namespace {

constexpr double patience = 30;  // seconds for which the seat of a lost player is kept
constexpr uint32_t ofARoom = 2;  // the match

// The one refusal for several cases: the room is unknown, empty or full, the player is already in
// it, or he is in none where one is needed.
enum eError { roomClosed = 3007 };

auto memberAt(Room& room, uint64_t uin) {
    return std::find(room.members.begin(), room.members.end(), uin);
}

// An emptied room matches nobody, so a room found here has at least one member, and front() may be
// called on it.
Room* roomOf(World& world, uint64_t uin) {
    for (Room& room : world.rooms.all) {
        if (memberAt(room, uin) != room.members.end()) return &room;
    }
    return nullptr;
}

void sendAll(World& world, const Room& room, int command, const S2ClientMsg& message, uint64_t except = 0) {
    for (const uint64_t uin : room.members) {
        if (uin != except) world.send(world.players[uin], command, message);
    }
}

// ---- coming and going

S2ClientMsg membersOf(World& world, const Room& room, size_t firstSeat = 0) {
    S2ClientMsg message;
    CSPersonalRoomEnterResp& answer = *message.mutable_personalroomenter_resp();
    answer.set_roomid(room.id);
    answer.set_roomtype(room.size);
    // With a firstSeat above 0 only the later seats are listed, but they keep their true numbers:
    // seat 2 goes out as index 3.
    for (size_t seat = firstSeat; seat < room.members.size(); ++seat) {
        const Player& player = world.players[room.members[seat]];
        CSPersonalRoomPlayerInfo& info = *answer.add_players();
        info.set_uin(player.uin);
        info.set_name(player.shownName());
        info.set_icon(player.icon);
        info.set_group(player.league());
        info.set_rank(world.rankOf(player));
        info.set_winrate(uint32_t(player.winRate()));
        info.set_index(uint32_t(seat + 1));
        info.set_score(player.score);
        info.set_title(player.title());
        info.set_level(world.levelOf(player));
    }
    return message;
}

S2ClientMsg leaveOf(const Room& room, uint64_t uin) {
    S2ClientMsg message;
    message.mutable_personalroomleave_resp()->set_uin(uin);
    message.mutable_personalroomleave_resp()->set_roomid(room.id);
    return message;
}

// The host is here whoever sent the invitation, which may be any member and not just the owner.
// The guests are told as if he had left the room.
void withdrawInvitations(World& world, Room& room, uint64_t host) {
    std::erase_if(room.invitations, [&](const Room::Invitation& invitation) {
        if (invitation.host != host) return false;
        world.send(world.players[invitation.guest], CMD_PERSONALROOMLEAVE, leaveOf(room, host));
        return true;
    });
}

// Without its owner nobody could start the match: the others have to leave as well.
void leave(World& world, uint64_t uin, bool isTold = true) {
    Room* const room = roomOf(world, uin);
    if (!room) return;
    // Has to be read before the erasing, after which the next member is in front.
    const bool isOwner = room->members.front() == uin;
    // Goes out while he is still a member, so that he hears it too, unless isTold is false.
    sendAll(world, *room, CMD_PERSONALROOMLEAVE, leaveOf(*room, uin), isTold ? 0 : uin);
    withdrawInvitations(world, *room, uin);
    room->members.erase(memberAt(*room, uin));
    // The next member is now in front and counts as the owner, so the call repeats until the room
    // is empty. With members 7, 8 and 9, the leaving of 7 makes 8 leave and then 9, each of whom
    // is told of his own leaving.
    if (isOwner && !room->members.empty()) leave(world, room->members.front());
}

void enter(World& world, uint32_t id, const Player& player, S2ClientMsg& answer) {
    const auto found = std::find_if(world.rooms.all.begin(), world.rooms.all.end(),
                                    [id](const Room& room) { return room.id == id; });
    // A room without members is over, though it may still be in the list.
    const bool isOpen =
        found != world.rooms.all.end() && !found->members.empty() && found->members.size() < found->size;
    // Refused before anything changes, so a failed attempt doesn't cost the player the room he is
    // in.
    if (!isOpen || roomOf(world, player.uin) == &*found) {
        answer.mutable_error_msg()->set_errcode(roomClosed);
        return;
    }
    // Empties his old room at most and removes none from the list, so found stays valid.
    leave(world, player.uin);
    found->members.push_back(player.uin);
    // The newcomer gets the whole list, the others only his entry, which is the last one. On
    // success the answer itself stays empty.
    world.send(player, CMD_PERSONALROOMENTER, membersOf(world, *found));
    sendAll(world, *found, CMD_PERSONALROOMENTER, membersOf(world, *found, found->members.size() - 1),
            player.uin);
}

void create(Question& question) {
    Rooms& rooms = question.world.rooms;
    // If he owned a room, this closes it for its other members too.
    leave(question.world, question.player->uin);
    // Numbers go up and aren't taken from closed rooms, so an id from an old call doesn't lead
    // into a newer room.
    rooms.all.push_back({.id = ++rooms.lastId, .members = {question.player->uin}});
    question.answer.mutable_personalroomcreate_resp()->set_roomid(rooms.lastId);
}

void enterByCall(Question& question) {
    enter(question.world, question.message.personalroomenter_req().roomid(), *question.player,
          question.answer);
}

void leaveRoom(Question& question) {
    leave(question.world, question.player->uin);
}

// What needs a room. Whoever is in none is told so.
template <void (*answer)(Question&, Room&)>
void inRoom(Question& question) {
    // Turns a function that needs a room into a plain handler, so that the room is looked up in
    // one place.
    Room* const room = roomOf(question.world, question.player->uin);
    if (room) return answer(question, *room);
    question.answer.mutable_error_msg()->set_errcode(roomClosed);
}

template <void (*answer)(Question&, Room&)>
void byOwner(Question& question, Room& room) {
    // Others are ignored without an answer. To be used inside inRoom, which makes sure that there
    // is a member in front.
    if (room.members.front() == question.player->uin) answer(question, room);
}

void kick(Question& question, Room& room) {
    const uint64_t uin = question.message.personalroomkick_req().uin();
    // The owner can't kick himself: his going has to close the room, which only leave() does.
    if (uin == question.player->uin || memberAt(room, uin) == room.members.end()) return;
    S2ClientMsg message;
    message.mutable_personalroomkick_resp()->set_uin(uin);
    // Sent before the erasing, so that the kicked player hears it as well.
    sendAll(question.world, room, CMD_PERSONALROOMKICK, message);
    withdrawInvitations(question.world, room, uin);
    room.members.erase(memberAt(room, uin));
}

// ---- invitations and calls

FriendPkRequestInfo invitationOf(const World& world, const Room& room, uint64_t host) {
    FriendPkRequestInfo invitation;
    *invitation.mutable_info() = friendInfo(world, host);
    // The time at which the message is made, also when an old invitation is listed again.
    invitation.set_time(uint32_t(world.now()));
    invitation.set_roomid(room.id);
    return invitation;
}

void invite(Question& question, Room& room) {
    World& world = question.world;
    const uint64_t host = question.player->uin, guest = question.message.personalroominvite_req().uin();
    if (!world.players.count(guest)) return;
    // One invitation a guest and room: a new one replaces the old, even if another member sent
    // that.
    std::erase_if(room.invitations, [guest](const Room::Invitation& old) { return old.guest == guest; });
    room.invitations.push_back({host, guest});

    S2ClientMsg message;
    message.mutable_personalroominvite_resp()->set_uin(guest);
    *message.mutable_personalroominvite_resp()->mutable_info() = invitationOf(world, room, host);
    world.send(world.players[guest], CMD_PERSONALROOMINVITE, message);
    // The inviter gets only the guest's uin back, while the guest gets the details of room and
    // host.
    question.answer.mutable_personalroominvite_resp()->set_uin(guest);
}

void answerInvitation(Question& question) {
    const CSPersonalRoomApplyOrRefuseInviteReq& request =
        question.message.personalroomapplyorrefuseinvite_req();
    const uint64_t guest = question.player->uin;
    // Takes the error of enter(), if there is one, so that the question's answer is filled only
    // once the outcome is known. A refusal leaves it empty.
    S2ClientMsg entry;
    if (request.isapply()) enter(question.world, request.roomid(), *question.player, entry);
    for (Room& room : question.world.rooms.all) {
        if (room.id != request.roomid()) continue;
        // The invitation is used up whether he accepted, refused or found the room full. Those to
        // other rooms stay open.
        std::erase_if(room.invitations, [guest](const Room::Invitation& old) { return old.guest == guest; });
    }
    if (entry.has_error_msg()) {
        question.answer = entry;
        return;
    }
    question.answer.mutable_personalroomapplyorrefuseinvite_resp()->set_isapply(request.isapply());
    question.answer.mutable_personalroomapplyorrefuseinvite_resp()->set_roomid(request.roomid());
}

void call(Question& question, Room& room) {
    World& world = question.world;
    S2ClientMsg message;
    CSPersonalRoomBroadcastResp& broadcast = *message.mutable_personalroombroadcast_resp();
    broadcast.set_uin(question.player->uin);
    broadcast.set_name(question.player->shownName());
    broadcast.set_roomid(room.id);
    broadcast.set_time(uint32_t(world.now()));
    broadcast.set_icon(question.player->icon);
    broadcast.set_servernode("gamed0");
    broadcast.set_title(question.player->title());
    // Goes to everyone who is in, not just to members or friends.
    for (const auto& [uin, player] : world.players) {
        if (player.isIn) world.send(player, CMD_PERSONALROOMBROADCAST, message);
    }
}

// ---- in the room

void say(Question& question, Room& room) {
    S2ClientMsg message;
    message.mutable_personalroomchat_resp()->set_uin(question.player->uin);
    message.mutable_personalroomchat_resp()->set_id(question.message.personalroomchat_req().id());
    message.mutable_personalroomchat_resp()->set_words("");
    sendAll(question.world, room, CMD_PERSONALROOMCHAT, message);
}

void changeSize(Question& question, Room& room) {
    // Whatever isn't 4 is taken as 2, so no other size gets into a room.
    const uint32_t size = question.message.personalroommode_req().mode() == 4 ? 4 : 2;
    // With three members the room can't shrink to 2, and nobody is told anything.
    if (room.members.size() > size) return;
    room.size = size;
    S2ClientMsg message;
    message.mutable_personalroommode_resp()->set_mode(size);
    sendAll(question.world, room, CMD_PERSONALROOMMODE, message);
}

void beginMatch(Question& question, Room& room) {
    World& world = question.world;
    if (room.members.size() < 2) return;
    S2ClientMsg message;
    message.mutable_personalroombeginfight_resp()->set_roomid(room.id);
    sendAll(world, room, CMD_PERSONALROOMBEGINFIGHT, message);

    // Needs the list of members, so it comes before the next line empties it.
    for (const uint64_t uin : room.members) withdrawInvitations(world, room, uin);
    // The room is already empty when makeMatch() runs, and the next tick removes it. Its size of 2
    // or 4 serves as the type of the match.
    makeMatch(world, std::exchange(room.members, {}), room.size, ofARoom);
}

// ---- connections

void comeBack(World& world, Player& player, bool isBack) {
    if (!isBack) return leave(world, player.uin, false);  // he has started the game anew
    // He is only noted here. The next tick sends him the state of his room.
    world.rooms.returned.push_back(player.uin);
}

// Others came and went meanwhile, and his room may have closed.
void welcomeBack(World& world, uint64_t uin) {
    const Player& player = world.players[uin];
    if (const Room* const room = roomOf(world, uin)) {
        // Asked with his own uin twice, this tells whether he is in a match at all. The start of a
        // match empties the room, so having none doesn't mean that his has closed.
        world.send(player, CMD_PERSONALROOMENTER, membersOf(world, *room));
    } else if (!areInOneMatch(world, uin, uin)) {
        S2ClientMsg message;
        message.mutable_personalroomleave_resp()->set_uin(uin);
        world.send(player, CMD_PERSONALROOMLEAVE, message);
    }
}

void missPlayers(World& world, double seconds) {
    // The list is taken out and emptied in one step, so each return is answered once.
    for (const uint64_t uin : std::exchange(world.rooms.returned, {})) welcomeBack(world, uin);
    std::vector<uint64_t> gone;
    for (const Room& room : world.rooms.all) {
        for (const uint64_t uin : room.members) {
            const Player& player = world.players[uin];
            // Lost at 100, he keeps his seat up to 130. Leaving would change the members under
            // this loop, so the names are collected first.
            if (!player.isIn && seconds > player.lostAt + patience) gone.push_back(uin);
        }
    }
    // An owner's leaving may already have taken out others on the list. For them leave() finds no
    // room and does nothing.
    for (const uint64_t uin : gone) leave(world, uin);
    std::erase_if(world.rooms.all, [](const Room& room) { return room.members.empty(); });
}

constexpr Handler handlers[] = {
    {CMD_PERSONALROOMCREATE, create},
    {CMD_PERSONALROOMENTER, enterByCall},
    {CMD_PERSONALROOMLEAVE, leaveRoom, Handler::onceIsIn},
    {CMD_PERSONALROOMKICK, inRoom<byOwner<kick>>},
    {CMD_PERSONALROOMINVITE, inRoom<invite>},
    {CMD_PERSONALROOMAPPLYORREFUSEINVITE, answerInvitation},
    {CMD_PERSONALROOMBROADCAST, inRoom<call>},
    {CMD_PERSONALROOMCHAT, inRoom<say>},
    {CMD_PERSONALROOMMODE, inRoom<byOwner<changeSize>>},
    {CMD_PERSONALROOMBEGINFIGHT, inRoom<byOwner<beginMatch>>},
};

}  // namespace

// Builds each entry anew from the open invitations of all rooms, since a guest has no list of his
// own.
std::vector<FriendPkRequestInfo> invitationsOf(World& world, uint64_t guest) {
    std::vector<FriendPkRequestInfo> open;
    for (const Room& room : world.rooms.all) {
        for (const Room::Invitation& invitation : room.invitations) {
            if (invitation.guest == guest) open.push_back(invitationOf(world, room, invitation.host));
        }
    }
    return open;
}

extern const Feature roomFeature;
const Feature roomFeature = {.handlers = handlers, .entered = comeBack, .tick = missPlayers};
