#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "ClientSvrMsg.pb.h"

struct World;

// Who is whose friend, and who wants to become one.
struct Friends {
    struct Application {
        uint64_t from, to;
        uint32_t time;
    };

    std::map<uint64_t, std::set<uint64_t>> of;  // both ways
    std::vector<Application> applications;      // without an answer so far
    std::map<uint64_t, uint32_t> goneAt;        // when a player was last seen
};

// A player as others see him in their lists.
pelko::FriendInfo friendInfo(const World& world, uint64_t uin);
