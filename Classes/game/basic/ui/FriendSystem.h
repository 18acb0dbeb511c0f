#pragma once

#include <cstdint>
#include <string>

// What other players look like to this one.
class FriendSystem {
public:
    // A friend, somebody found or asking, an inviting player, or a member of a room.
    struct PlayerData {
        int32_t uin = 0;
        std::string nickname;
        int32_t icon = 0;
        int32_t group = 0, rank = 0, score = 0;  // in the ranking
        float winrate = 0;
        int32_t time = 0, offlineTime = 0;  // last seen, or when the request came; last gone
        int32_t roomId = 0;                 // where an invitation leads to
        int32_t index = 0;                  // seat in a room
        int32_t title = 0, level = 0;
    };

    // What every message tells of a player, though they don't agree on what his name is called.
    template <class Message>
    static PlayerData read(const Message& message, const std::string& name) {
        PlayerData player;
        player.uin = static_cast<int32_t>(message.uin());
        player.nickname = GetPlainName(name);
        player.icon = static_cast<int32_t>(message.icon());
        player.group = static_cast<int32_t>(message.group());
        player.rank = static_cast<int32_t>(message.rank());
        player.score = static_cast<int32_t>(message.score());
        player.winrate = static_cast<float>(message.winrate());
        player.title = static_cast<int32_t>(message.title());
        player.level = static_cast<int32_t>(message.level());
        return player;
    }

    // What they write, and their names, may come from anywhere: on one line, without markup, and no longer
    // than the game itself would send it.
    static std::string GetPlainText(const std::string& written);
    static std::string GetPlainName(const std::string& name);

    static std::string GetPlayerIconNameFromId(int id);   // 0 to 10; any other gives the first
    static std::string GetRankText(int group, int rank);  // his place in the ranking; below 1: none
};
