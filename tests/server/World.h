#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace pelko {
class S2ClientMsg;
}

struct Player {
    uint64_t uin;
    std::string openId = {};
    std::string name = {};    // empty: the server knows none
    std::string record = {};  // as the client last uploaded it
    int ahead = 0;            // players before him in the queue of a full server
    double nextNews = 0;      // when the queue tells him more
    bool isIn = false;        // admitted
};

// What the local server knows. It goes by players, not by connections: one who comes back over a new
// connection is the same. Whatever a feature has to remember (matches, rooms, mail, friends) is a member
// here, of a type that stands in the feature's own file.
struct World {
    std::map<uint64_t, Player> players;
    std::string address;     // of the server itself: directory, login and game server in one
    int queue = 0;           // players that a newcomer finds before him; 0: the server isn't full
    double clockOffset = 0;  // seconds by which the server's clock is ahead of the game's

    std::function<void(const Player& to, int command, const pelko::S2ClientMsg& message)> send;
    std::function<bool(const Player&)> isOnline;
};
