#pragma once

#include <cstdint>
#include <list>
#include <optional>
#include <vector>

#include "ClientSvrMsg.pb.h"

struct World;

// A battle between players, from the news that opponents are found until all have left it.
struct Match {
    struct Seat {
        uint64_t uin;
        bool hasAsked = false;               // for the start
        bool hasPinged = false;              // his battle runs: before that he can't cope with a leave
        std::vector<uint64_t> leavers = {};  // of whom he hasn't heard yet
        bool isBack = false;                 // over a new connection
    };

    uint32_t type;
    bool isRandom;
    std::vector<Seat> seats;             // empty: it is over
    std::vector<uint64_t> leavers = {};  // all: whoever comes back is told again
    bool hasStarted = false;
    uint64_t host = 0;                                // 0: not named yet
    std::optional<pelko::S2ClientMsg> snapshot = {};  // the host's last one of all buildings
    std::optional<pelko::S2ClientMsg> result = {};    // what the first one reported
};

struct Matches {
    std::list<Match> all;
    std::vector<uint64_t> searching;  // for a random match
    size_t size = 2;                  // players of a random match
    double patience = 30;             // seconds for which the place of a lost player is kept
    bool isPlain = false;  // passes on every player's snapshot, and names the host only to whoever pings
};

// Tells the players that they have found each other, and seats them. Type: 1 and 2 have a map for two, 4 has
// one for four, with computer players for those who are missing. Flag: 1 a random match, 2 one of a room.
void makeMatch(World& world, const std::vector<uint64_t>& players, uint32_t type, uint32_t flag);

bool areInOneMatch(World& world, uint64_t one, uint64_t other);
