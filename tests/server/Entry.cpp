#include "Features.h"

// The way in: directory, login, entry, the queue of a full server; and the heartbeat.

using namespace pelko;

namespace {

constexpr double queueStep = 0.3;  // seconds between two news from the queue

void getServer(Question& question) {
    question.answer.mutable_getserver_resp()->set_loginserver(question.world.address);
}

// The same player again for the same account, unless he is here already: two clients with the same settings
// are two players.
void login(Question& question) {
    auto& players = question.world.players;
    const std::string& openId = question.message.login_req().openid();
    uint64_t uin = 1001;
    for (; players.count(uin); ++uin) {
        if (players[uin].openId == openId && !question.world.isOnline(players[uin])) break;
    }
    Player& player = players.try_emplace(uin, Player{uin, openId}).first->second;
    question.player = &player;

    CSLoginResp& answer = *question.answer.mutable_login_resp();
    answer.set_uin(uin);
    answer.set_gameserveraddr(question.world.address);
}

void enter(Question& question) {
    const CSEnterServerReq& request = question.message.enterserver_req();
    World& world = question.world;
    const uint64_t uin = request.uin();
    Player& player = world.players.try_emplace(uin, Player{uin, request.openid()}).first->second;
    question.player = &player;

    CSEnterServerResp& answer = *question.answer.mutable_enterserver_resp();
    answer.set_gameservername("gamed0");
    answer.set_overload(world.queue > 0);
    player.ahead = world.queue;
    if (player.ahead > 0) {
        player.isIn = false;
        player.nextNews = 0;
        answer.set_wait_num(player.ahead);
    } else {
        tellEntered(world, player, request.retry() == 1);
    }
}

// The three commands that the queue may use, in turn.
void moveQueue(World& world, double seconds) {
    static constexpr int commands[] = {CMD_LOGIN_PUSH_503, CMD_LOGIN_PUSH_505, CMD_LOGIN_PUSH_506};
    for (auto& [uin, player] : world.players) {
        if (player.ahead == 0 || !world.isOnline(player)) continue;
        if (player.nextNews == 0) player.nextNews = seconds + queueStep;
        if (seconds < player.nextNews) continue;
        player.nextNews = seconds + queueStep;

        S2ClientMsg news;
        if (--player.ahead > 0) {
            news.mutable_queue_req()->set_uin(uin);
            news.mutable_queue_req()->set_remain_num(player.ahead);
        } else {
            news.mutable_canenter_req()->set_uin(uin);
        }
        world.send(player, commands[player.ahead % std::size(commands)], news);
    }
}

void enterDirectly(Question& question) {
    question.answer.mutable_directenter_resp()->set_ret(1);  // here that is a yes
    tellEntered(question.world, *question.player, false);
}

void beat(Question& question) {
    CSHeartBeatResp& answer = *question.answer.mutable_heartbeat_resp();
    answer.set_ret(0);
    answer.set_ts(uint32_t(question.world.now()));
}

constexpr Handler handlers[] = {
    {CMD_GETSERVER, getServer, Handler::whenEver},
    {CMD_LOGIN, login, Handler::whenEver},
    {CMD_ENTERSERVER, enter, Handler::whenEver},
    {CMD_DIRECTENTER, enterDirectly},
    {CMD_HEARTBEAT, beat},
};

}  // namespace

extern const Feature entryFeature;
const Feature entryFeature = {.handlers = handlers, .tick = moveQueue};
