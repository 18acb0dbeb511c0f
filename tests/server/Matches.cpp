/*
 * Carries a match from the search to the last player's leaving. Searching players are gathered
 * until enough are there, makeMatch seats them, and the match starts once each seat has asked.
 * From then on requests are relayed to the seats, checkHost moves the role of host to somebody
 * present, and the first end report fixes the result. A lost connection leaves the seat in place:
 * the tick greets whoever comes back within the patience, removes whoever doesn't, and erases
 * matches without seats.
 */
#include "Matches.h"

#include <algorithm>
#include <utility>

#include "Features.h"

// Matches: finds opponents, relays what they do, names the host, and confirms the result.

using namespace pelko;

namespace {

constexpr uint32_t firstCamp = 5;
// Has to stay clear of the computers' ids, which are -1, -2 and so on.
constexpr int nobody = -1000;

enum eError { notInMatch = 3005, matchCancelled = 3006 };

S2ClientMsg errorOf(eError code) {
    S2ClientMsg message;
    message.mutable_error_msg()->set_errcode(code);
    return message;
}

Match::Seat* seatOf(Match& match, uint64_t uin) {
    const auto seat = std::find_if(match.seats.begin(), match.seats.end(),
                                   [uin](const Match::Seat& each) { return each.uin == uin; });
    return seat == match.seats.end() ? nullptr : &*seat;
}

// A player leaves his old match before makeMatch seats him again, so the first one found is his
// only one.
Match* matchOf(World& world, uint64_t uin) {
    for (Match& match : world.matches.all) {
        if (seatOf(match, uin)) return &match;
    }
    return nullptr;
}

void sendAll(World& world, const Match& match, int command, const S2ClientMsg& message, uint64_t except = 0) {
    for (const Match::Seat& seat : match.seats) {
        if (seat.uin != except) world.send(world.players[seat.uin], command, message);
    }
}

S2ClientMsg foundOf(const Match& match) {
    S2ClientMsg message;
    message.mutable_match_resp()->set_match_ret(1);
    message.mutable_match_resp()->set_type(match.type);
    message.mutable_match_resp()->set_flag(match.isRandom ? 1 : 2);
    return message;
}

S2ClientMsg hostOf(const World& world, const Match& match) {
    S2ClientMsg message;
    message.mutable_ping_resp()->set_host(int64_t(match.host));
    message.mutable_ping_resp()->set_ts(world.now());
    return message;
}

// The host stays as long as he is there without a break. All hear at once of a new one.
// False: nobody is there.
bool checkHost(World& world, Match& match) {
    // A seat that is just back doesn't count, though its player is in, because he missed a part.
    // If host 7 drops out of seats 7, 8 and 9, then 8 takes over and stays host after 7's return.
    const auto isThere = [&](const Match::Seat& seat) {
        return world.players[seat.uin].isIn && !seat.isBack;
    };
    const Match::Seat* const host = seatOf(match, match.host);
    if (!match.hasStarted || match.result || (host && isThere(*host))) return true;
    const auto next = std::find_if(match.seats.begin(), match.seats.end(), isThere);
    if (next == match.seats.end()) return false;
    // The first host isn't announced to all, since each player hears of him in the answer to his
    // own ping.
    const bool isFirst = std::exchange(match.host, next->uin) == 0;
    if (!isFirst && !world.matches.isPlain) sendAll(world, match, CMD_PING, hostOf(world, match));
    return true;
}

// Leavers wait in the seat until its player has pinged and is in. The exchange then empties the
// list, so he hears of each once, unless welcomeBack fills it again.
void tellLeavers(World& world, Match::Seat& seat) {
    const Player& player = world.players[seat.uin];
    if (!seat.hasPinged || !player.isIn) return;
    for (const uint64_t uin : std::exchange(seat.leavers, {})) {
        S2ClientMsg message;
        message.mutable_leave_resp()->set_uin(int64_t(uin));
        world.send(player, CMD_LEAVE, message);
    }
}

void countStreak(Player& player, bool hasWon) {
    player.isChampion = player.title();
    player.streak = hasWon ? player.streak + 1 : 0;
    player.hasClaimed = false;
}

// What leaving means depends on the match: after the result only the seat goes; before the start
// the match is cancelled for all; in between it ends his streak if the opponents were random, and
// the others hear of it. The seat is removed first, so the leaver gets none of these messages and
// can't be named host.
void leave(World& world, uint64_t uin) {
    Match* const match = matchOf(world, uin);
    if (!match) return;
    std::erase_if(match->seats, [uin](const Match::Seat& seat) { return seat.uin == uin; });
    if (match->result) return;
    if (!match->hasStarted) {
        sendAll(world, *match, CMD_START, errorOf(matchCancelled));
        match->seats.clear();
        return;
    }
    if (match->isRandom) countStreak(world.players[uin], false);
    match->leavers.push_back(uin);
    for (Match::Seat& seat : match->seats) {
        seat.leavers.push_back(uin);
        tellLeavers(world, seat);
    }
    checkHost(world, *match);
}

// ---- finding each other

void search(Question& question) {
    World& world = question.world;
    std::vector<uint64_t>& searching = world.matches.searching;
    const uint64_t uin = question.player->uin;
    leave(world, uin);
    // Asking twice mustn't give him two seats.
    if (std::find(searching.begin(), searching.end(), uin) == searching.end()) searching.push_back(uin);
    if (searching.size() < world.matches.size) return;
    // Type 4 has four camps and type 1 has two: three searchers get type 4 and one computer.
    const uint32_t type = searching.size() > 2 ? 4 : 1;
    makeMatch(world, std::exchange(searching, {}), type, 1);
}

void stopSearch(Question& question) {
    std::erase(question.world.matches.searching, question.player->uin);
    // Merely creating the empty reply gives the answer a size above 0, without which it wouldn't
    // be sent.
    question.answer.mutable_stopmatch_resp();
}

void start(Question& question) {
    World& world = question.world;
    Match* const match = matchOf(world, question.player->uin);
    if (!match || match->hasStarted) return;  // the clients of a room ask twice
    seatOf(*match, question.player->uin)->hasAsked = true;
    // The last seat to ask starts the match for all, and everybody gets the same message then.
    match->hasStarted = std::all_of(match->seats.begin(), match->seats.end(),
                                    [](const Match::Seat& seat) { return seat.hasAsked; });
    if (!match->hasStarted) return;

    S2ClientMsg message;
    CSPvpStartResp& answer = *message.mutable_start_resp();
    answer.set_mapid(1);
    answer.set_type(match->type);
    answer.set_ts(world.now());
    const size_t camps = match->type == 4 ? 4 : 2;
    for (size_t camp = 0; camp < camps; ++camp) {
        CSPlayerPoint& point = *answer.add_points();
        point.set_point(firstCamp + uint32_t(camp));
        if (camp < match->seats.size()) {
            const Player& player = world.players[match->seats[camp].uin];
            point.set_uin(int64_t(player.uin));
            point.set_name(player.shownName());
            point.set_icon(player.icon);
        } else {  // each its own, so that a winner can be told
            // Counts down from -1: with 2 seats, camp 2 gets 2 - 2 - 1 = -1 and camp 3 gets -2.
            point.set_uin(int64_t(match->seats.size()) - int64_t(camp) - 1);
            point.set_name("Computer");
        }
    }
    sendAll(world, *match, CMD_START, message);
}

// ---- in the battle

// What needs a match. Whoever is in none is told so, and nothing else: his client takes any other word for a
// match that he still has to leave.
template <void (*answer)(Question&, Match&)>
void inMatch(Question& question) {
    Match* const match = matchOf(question.world, question.player->uin);
    if (!match) {
        question.answer = errorOf(notInMatch);
    } else if (match->hasStarted) {
        answer(question, *match);
    }
}

template <void (*answer)(Question&, Match&)>
void beforeEnd(Question& question, Match& match) {
    // Late moves are dropped without an answer. CMD_END isn't wrapped in this, as it has to repeat
    // the result.
    if (!match.result) answer(question, match);
}

// Finds a host if there is none yet or the old one is gone, names him to the asker, and only then
// lets the asker hear of leavers.
void ping(Question& question, Match& match) {
    World& world = question.world;
    checkHost(world, match);
    world.send(*question.player, CMD_PING, hostOf(world, match));
    Match::Seat& seat = *seatOf(match, question.player->uin);
    seat.hasPinged = true;
    tellLeavers(world, seat);
}

// Requests and relays have the same fields. Who has sent one is never taken from it: the others can't tell.
template <class Request, class Relay>
void copyFields(const Request& request, Relay& relay) {
    // Goes through the wire format, so fields are matched by number. Parsing clears the relay
    // first, which is why callers set the uin afterwards.
    relay.ParseFromString(request.SerializeAsString());
}

void fight(Question& question, Match& match) {
    S2ClientMsg relay;
    copyFields(question.message.fight_req(), *relay.mutable_fight_resp());
    relay.mutable_fight_resp()->set_uin(int64_t(question.player->uin));
    sendAll(question.world, match, CMD_FIGHT, relay);
}

void upgrade(Question& question, Match& match) {
    S2ClientMsg relay;
    copyFields(question.message.upgrade_req(), *relay.mutable_upgrade_resp());
    relay.mutable_upgrade_resp()->set_uin(int64_t(question.player->uin));
    sendAll(question.world, match, CMD_UPGRADE, relay);
}

void appearCreep(Question& question, Match& match) {
    S2ClientMsg relay;
    copyFields(question.message.appearcreep_req(), *relay.mutable_appearcreep_resp());
    sendAll(question.world, match, CMD_APPEARCREEP, relay);
}

void useItem(Question& question, Match& match) {
    const CSPvpUseItemReq& request = question.message.pvpuseitem_req();
    S2ClientMsg message;
    CSPvpUseItemResp& relay = *message.mutable_pvpuseitem_resp();
    relay.set_uin(int64_t(question.player->uin));
    relay.set_itemid(request.itemid());
    relay.set_ts(request.ts());
    relay.set_x(request.x());
    relay.set_y(request.y());
    relay.set_buildid(request.buildid());
    sendAll(question.world, match, CMD_PVPUSEITEM, message);
}

// Older builds send one after each leave. Passed on, it would unseat the host.
void snapshot(Question& question, Match& match) {
    if (question.player->uin != match.host && !question.world.matches.isPlain) return;
    S2ClientMsg relay;
    copyFields(question.message.map_req(), *relay.mutable_map_resp());
    sendAll(question.world, match, CMD_MAP, relay, question.player->uin);
    // Kept for a player who comes back when nobody else is there to be host.
    match.snapshot = relay;
}

// ---- the end

void score(World& world, int64_t winner, CSPvpEndResp& answer, uint64_t uin) {
    // The old score goes into the result before the gain is added, the win rate only after this
    // match has been counted: a winner with 100 points shows 100 and 30, and then has 130. With
    // nobody as the winner each gets 10; otherwise a loser gets 5.
    Player& player = world.players[uin];
    const bool hasWon = winner == int64_t(uin);
    const uint32_t gain = hasWon ? 30 : winner == nobody ? 10 : 5;
    CSPlayerPvpResult& result = *answer.add_result();
    result.set_uin(int64_t(uin));
    result.set_name(player.shownName());
    result.set_prevscore(player.score);
    result.set_addscore(gain);
    player.score += gain;
    player.matches += 1;
    player.wins += hasWon;
    result.set_winrate(int(player.winRate()));
}

void end(Question& question, Match& match) {
    // The first report decides; whoever reports later gets that same result, whatever his own
    // says.
    if (match.result) {
        question.answer = *match.result;
        return;
    }
    World& world = question.world;
    const int64_t winner = question.message.end_req().win();
    CSPvpEndResp& answer = *match.result.emplace().mutable_end_resp();
    answer.set_win(winner);
    answer.set_ts(world.now());
    for (const Match::Seat& seat : match.seats) {
        score(world, winner, answer, seat.uin);
        if (match.isRandom) countStreak(world.players[seat.uin], winner == int64_t(seat.uin));
    }
    // Ranks need a loop of their own, because they compare scores that must all have been added by
    // then.
    for (CSPlayerPvpResult& result : *answer.mutable_result()) {
        result.set_newrank(world.rankOf(world.players[uint64_t(result.uin())]));
    }
    // Added after the ranks, or the loop above would look up a computer's id among the players.
    if (winner <= 0 && winner != nobody) {
        CSPlayerPvpResult& computer = *answer.add_result();
        computer.set_uin(winner);
        computer.set_name("Computer");
        computer.set_prevscore(0);
        computer.set_addscore(0);
        computer.set_winrate(0);
    }
    // The reporter gets it here as well, so the answer itself stays empty.
    sendAll(world, match, CMD_END, *match.result);
}

void leaveMatch(Question& question) {
    leave(question.world, question.player->uin);
}

// ---- connections

void lose(World& world, Player& player) {
    std::erase(world.matches.searching, player.uin);
    // He keeps his seat; only his place in the search and the role of host can go.
    if (Match* const match = matchOf(world, player.uin)) checkHost(world, *match);
}

void comeBack(World& world, Player& player, bool) {
    // Only marks the seat; the next tick sends him what he needs.
    if (Match* const match = matchOf(world, player.uin)) seatOf(*match, player.uin)->isBack = true;
}

// He has to know who is host before he does anything: it was him, perhaps. A game that has been started anew
// knows of no match, and answers by leaving it.
void welcomeBack(World& world, Match& match, Match::Seat& seat) {
    const Player& player = world.players[seat.uin];
    // Asked while he still counts as away, so false means that nobody but him could be host; the
    // second call below then gives him the role.
    const bool isAlone = !checkHost(world, match);  // rather somebody who has seen it all
    seat.isBack = false;
    seat.leavers = match.leavers;  // what he was told may have been lost with the line
    if (!match.hasStarted) {
        if (!seat.hasAsked) world.send(player, CMD_MATCH, foundOf(match));  // the others wait for him
        return;
    }
    if (match.result) return world.send(player, CMD_END, *match.result);
    if (isAlone && match.snapshot) world.send(player, CMD_MAP, *match.snapshot);
    checkHost(world, match);
    if (!world.matches.isPlain) world.send(player, CMD_PING, hostOf(world, match));
    tellLeavers(world, seat);
}

// Those to be removed are gathered first, since leave takes seats out of the very lists that the
// loops walk through. With a patience of 30, a player lost at 100 goes once the time is past 130.
void missPlayers(World& world, double seconds) {
    std::vector<uint64_t> gone;
    for (Match& match : world.matches.all) {
        for (Match::Seat& seat : match.seats) {
            const Player& player = world.players[seat.uin];
            if (player.isIn) {
                if (seat.isBack) welcomeBack(world, match, seat);
            } else if (seconds > player.lostAt + world.matches.patience) {
                gone.push_back(seat.uin);
            }
        }
    }
    for (const uint64_t uin : gone) leave(world, uin);
    std::erase_if(world.matches.all, [](const Match& match) { return match.seats.empty(); });
}

constexpr Handler handlers[] = {
    {CMD_MATCH, search},
    {CMD_STOPMATCH, stopSearch},
    {CMD_START, start},
    {CMD_PING, inMatch<beforeEnd<ping>>},
    {CMD_FIGHT, inMatch<beforeEnd<fight>>},
    {CMD_UPGRADE, inMatch<beforeEnd<upgrade>>},
    {CMD_APPEARCREEP, inMatch<beforeEnd<appearCreep>>},
    {CMD_PVPUSEITEM, inMatch<beforeEnd<useItem>>},
    {CMD_MAP, inMatch<beforeEnd<snapshot>>},
    {CMD_END, inMatch<end>},
    {CMD_LEAVE, leaveMatch},
};

}  // namespace

bool areInOneMatch(World& world, uint64_t one, uint64_t other) {
    const Match* const match = matchOf(world, one);
    // Two players without a match aren't together: the first test keeps two null pointers from
    // counting as equal.
    return match && match == matchOf(world, other);
}

void makeMatch(World& world, const std::vector<uint64_t>& players, uint32_t type, uint32_t flag) {
    Match match = {.type = type, .isRandom = flag == 1, .seats = {}};
    for (const uint64_t uin : players) {
        // Gives up whatever match he was in, so that nobody sits in two.
        leave(world, uin);
        match.seats.push_back({.uin = uin});
    }
    sendAll(world, match, CMD_MATCH, foundOf(match));
    world.matches.all.push_back(std::move(match));
}

// The extern gives the const external linkage, so that other files can refer to it.
extern const Feature matchFeature;
const Feature matchFeature = {.handlers = handlers, .entered = comeBack, .lost = lose, .tick = missPlayers};
