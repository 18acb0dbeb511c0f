/*
 * Passes chat lines on to the players who are in and answers questions about a single player. A
 * line's name, title and icon come from the server's record of the speaker, not from his request.
 * Lines go out through World::send, while a description goes back as the answer to whoever asked.
 */
#include "Features.h"

// What players say to everybody and in a match, and who they are.

using namespace pelko;

namespace {

constexpr uint32_t inMatch = 2;  // the channel

void say(Question& question) {
    World& world = question.world;
    const CSPvpChatReq& request = question.message.pvpchat_req();
    const Player& speaker = *question.player;
    S2ClientMsg message;
    CSPvpChatResp& line = *message.mutable_pvpchat_resp();
    line.set_channel(request.channel());
    line.set_uin(speaker.uin);
    line.set_name(speaker.shownName());
    line.set_title(speaker.title());
    line.set_content(request.content());
    line.set_id(request.id());
    line.set_icon(speaker.icon);
    for (const auto& [uin, player] : world.players) {
        // Channel 2 reaches only those in a match with the speaker, any other channel everybody
        // who is in. The speaker isn't skipped, so there he gets his own line back.
        const bool hears = request.channel() != inMatch || areInOneMatch(world, uin, speaker.uin);
        if (player.isIn && hears) world.send(player, CMD_PVPCHAT, message);
    }
}

void describe(Question& question) {
    const World& world = question.world;
    const auto found = world.players.find(question.message.queryplayerinfo_req().uin());
    // For an unknown number the answer stays empty, and so nothing is sent.
    if (found == world.players.end()) return;
    const Player& player = found->second;
    CSQueryPlayerInfoResp& answer = *question.answer.mutable_queryplayerinfo_resp();
    answer.set_uin(player.uin);
    answer.set_name(player.shownName());
    answer.set_icon(player.icon);
    answer.set_title(player.title());
    answer.set_level(world.levelOf(player));
    answer.set_score(player.score);
    answer.set_winrate(player.winRate());
    answer.set_group(player.league());
    answer.set_rank(world.rankOf(player));
}

constexpr Handler handlers[] = {{CMD_PVPCHAT, say}, {CMD_QUERYPLAYERINFO, describe}};

}  // namespace

// A const at namespace scope is private to its file unless it is declared extern first.
extern const Feature chatFeature;
const Feature chatFeature = {.handlers = handlers};
