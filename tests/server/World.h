#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "Friends.h"
#include "Gifts.h"
#include "Matches.h"
#include "Progress.h"
#include "Rooms.h"
#include "Shop.h"
#include "engine/core/Clock.h"

constexpr uint64_t secondsOfDay = 86400;

struct Player {
    uint64_t uin;
    std::string openId = {};
    std::string name = {};    // empty: the server knows none
    std::string record = {};  // as the client last uploaded it
    int ahead = 0;            // players before him in the queue of a full server
    double nextNews = 0;      // when the queue tells him more
    bool isIn = false;        // admitted
    double lostAt = 0;        // when he was missed; 0: he is there

    Customer customer = {};

    // What others see of him
    uint32_t icon = 0;
    uint32_t score = 0;  // of his matches
    uint32_t matches = 0, wins = 0;
    float winRate() const { return matches == 0 ? 0 : float(wins) * 100 / float(matches); }  // in percent
    uint32_t league() const { return score < 100 ? 1 : score < 300 ? 2 : score < 1000 ? 3 : 4; }
    bool isBefore(const Player& other) const {  // in the ranking, where no two share a place
        return score != other.score ? score > other.score : uin < other.uin;
    }
    uint32_t streak = 0;      // random matches won in a row
    bool hasClaimed = false;  // the reward for them
    bool isChampion = false;  // 20 of them once are enough
    uint32_t title() const { return isChampion || streak >= 20; }
    std::string shownName() const { return name.empty() ? "Player " + std::to_string(uin) : name; }
};

// What the local server knows. It goes by players, not by connections: one who comes back over a new
// connection is the same. Whatever a feature has to remember (matches, rooms, mail, friends) is a member
// here, of a type that stands in the feature's own file.
struct World {
    std::map<uint64_t, Player> players;
    std::string address;     // of the server itself: directory, login and game server in one
    int queue = 0;           // players that a newcomer finds before him; 0: the server isn't full
    double clockOffset = 0;  // seconds by which the server's clock is ahead of the game's
    Matches matches;
    Rooms rooms;
    Friends friends;
    std::map<uint64_t, Progress> progress;  // by player
    std::map<uint64_t, Gifts> gifts;        // by player

    double now() const { return engine::Clock::now() + clockOffset; }  // in seconds since 1970
    uint64_t today() const { return uint64_t(now()) / secondsOfDay; }  // in days since then

    uint32_t rankOf(const Player& player) const {  // in his league, from 1; 0 before his first match
        if (player.matches == 0) return 0;
        return 1 + uint32_t(std::count_if(players.begin(), players.end(), [&](const auto& entry) {
                   const Player& other = entry.second;
                   return other.matches > 0 && other.league() == player.league() && other.isBefore(player);
               }));
    }

    uint32_t levelOf(const Player& player) const {  // of achievements
        const auto known = progress.find(player.uin);
        return known == progress.end() ? Progress().level : known->second.level;
    }

    std::function<void(const Player& to, int command, const pelko::S2ClientMsg& message)> send;
    std::function<bool(const Player&)> isOnline;
};
