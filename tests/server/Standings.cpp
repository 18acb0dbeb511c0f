/*
 * Answers four questions about how players stand: a ranking list, the asker's own place, his run
 * of victories and the reward for it. Each handler reads the players of the world and writes
 * straight into the answer, and the table at the end ties it to its command. Claiming is the one
 * step that changes a player: it sets the flag that the question about the run reports.
 */
#include <algorithm>
#include <iterator>

#include "Features.h"

// The ranking, and the reward for winning in a row.

using namespace pelko;

namespace {

constexpr uint32_t ownLeague = 0, everybody = 5;  // ranking lists; between them the leagues

void fill(const World& world, const Player& player, uint32_t place, CSPvpRankingPlayerInfo& info) {
    info.set_order(place);
    info.set_id(player.uin);
    info.set_name(player.shownName());
    info.set_score(player.score);
    info.set_winrate(player.winRate());
    info.set_online(world.isOnline(player));
    info.set_group(player.league());
}

void ranking(Question& question) {
    const CSPvpRankingGetListReq& request = question.message.pvprankinggetlist_req();
    // Leagues go from 1 to 4, so 0 is free to stand for the asker's own. The answer names the list
    // that was really used, not the 0.
    const uint32_t list = request.groundid() == ownLeague ? question.player->league() : request.groundid();
    std::vector<const Player*> ranked;
    for (const auto& [uin, player] : question.world.players) {
        if (player.matches > 0 && (list == everybody || player.league() == list)) ranked.push_back(&player);
    }
    // Equal scores are decided by uin, which gives the strict order that std::sort needs and the
    // same places as rankOf within a league.
    std::sort(ranked.begin(), ranked.end(),
              [](const Player* one, const Player* other) { return one->isBefore(*other); });
    // Cut only after sorting, so that the best remain.
    if (ranked.size() > request.topnsize()) ranked.resize(request.topnsize());

    CSPvpRankingGetListResp& answer = *question.answer.mutable_pvprankinggetlist_resp();
    answer.set_groundid(list);
    uint32_t place = 0;
    for (const Player* player : ranked) fill(question.world, *player, ++place, *answer.add_playerlist());
}

void ownPlace(Question& question) {
    const Player& player = *question.player;
    fill(question.world, player, question.world.rankOf(player),
         *question.answer.mutable_pvprankingplayerinfo_resp()->mutable_rankinfo());
}

void streak(Question& question) {
    const Player& player = *question.player;
    CSStreakWinValueResp& answer = *question.answer.mutable_streakwinvalue_resp();
    answer.set_ret(player.hasClaimed);
    answer.set_streakwinvalue(player.streak);
}

// As "Winner.csv" tells the player. The next win brings the next reward.
void claim(Question& question) {
    constexpr uint32_t diamonds[] = {0, 2, 4, 6, 8, 12, 16, 20, 25, 30, 40};
    Player& player = *question.player;
    const bool isDue = player.streak > 0 && !player.hasClaimed;
    CSStreakWinGetResp& answer = *question.answer.mutable_streakwinget_resp();
    answer.set_ret(isDue);
    // A streak of 3 brings 6 diamonds. From 10 on it is 40, as the index stops at the last entry.
    answer.set_diamondvalue(isDue ? diamonds[std::min<size_t>(player.streak, std::size(diamonds) - 1)] : 0);
    player.hasClaimed |= isDue;
}

constexpr Handler handlers[] = {
    {CMD_PVPRANKINGGETLIST, ranking},
    {CMD_PVPRANKINGPLAYERINFO, ownPlace},
    {CMD_STREAKWINVALUE, streak},
    {CMD_STREAKWINGET, claim},
};

}  // namespace

extern const Feature standingFeature;
const Feature standingFeature = {.handlers = handlers};
