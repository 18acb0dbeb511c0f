#pragma once

#include <cstdint>
#include <list>
#include <vector>

#include "ClientSvrMsg.pb.h"

struct World;

// Where players gather for a match with friends. It ends with its owner's leaving.
struct Room {
    struct Invitation {
        uint64_t host, guest;
    };

    uint32_t id;
    uint32_t size = 4;
    std::vector<uint64_t> members = {};        // by seat, the owner first; empty: it is over
    std::vector<Invitation> invitations = {};  // without an answer so far
};

struct Rooms {
    std::list<Room> all;
    uint32_t lastId = 0;
    std::vector<uint64_t> returned;  // players, over a new connection
};

// The invitations that a player hasn't answered, as his friend list shows them.
std::vector<pelko::FriendPkRequestInfo> invitationsOf(World& world, uint64_t guest);
