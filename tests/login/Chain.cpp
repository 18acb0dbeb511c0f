/*
 * Runs the login against a test server that listens on real sockets, and checks which requests
 * arrive and when the player is inside. The way leads from the directory to the login server and
 * on to the game server, whose address is remembered for later starts. The server can be told to
 * stay silent, refuse, queue or drop connections. Game time moves only by steps, while the sockets
 * run on their own, so waits are loops over a condition. Counts on the server grow through a whole
 * test and are compared with earlier values.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <random>

#include "OnlineGame.h"
#include "engine/ui/Text.h"
#include "game/app/ChannelApi.h"
#include "game/battle/BattleControl.h"
#include "game/net/NetPack.h"
#include "game/net/toolkit/AsyncSocket.h"
#include "game/pvp/PvpControl.h"
#include "server/Frames.h"

using namespace pelko;
using testing::ElementsAre;

namespace {

class Chain : public OnlineGame {
protected:
    // Gives an answer straight to the login, past socket and server, so that its fields can be
    // chosen freely.
    template <class Fill>
    static void answer(const Fill& fill) {
        NetPack pack;
        fill(pack.getS2CMsg());
        login().DoRsp(pack);
    }
    // Cuts the list to the first few, as heartbeats and other requests may already have followed.
    std::vector<int> firstCommands(size_t count) const {
        std::vector<int> all = commands();
        all.resize(std::min(count, all.size()));
        return all;
    }
    // The sockets go on while no time passes in the game, however busy the machine is.
    template <class Condition>
    static bool standStillUntil(const Condition& isTrue) {
        // Up to 20000 steps of zero seconds: a slow machine gets more tries, but no timeout of the
        // game can run out meanwhile.
        return stepUntil(isTrue, 0, 20000);
    }
    // Clears the stored address and the one the login holds, so that the next start has to begin
    // at the directory.
    static void forgetAddress() {
        player().setGameServerDir("");
        login().setGameServer("");
    }
    // The next start of the program, as the chain sees it.
    static void leave() { net().DisConnect(); }
    static std::string boxText() {
        const engine::Node* const box = Window::find("GenerlDialog.csb")->getUIRoot();
        return dynamic_cast<const engine::Text*>(box->findName("mContentLabel"))->text();
    }
    // Another device of the player, which then says no more.
    void enterElsewhere(GameCom::AsyncSocket& device) const {
        NetPack entry;
        // Copies the third request the server has received, which is the player's entry. It is
        // there only after a full login over directory and login server.
        entry.getMsgHead().command = CMD_ENTERSERVER;
        *entry.getC2SMsg().mutable_enterserver_req() = server.requests()[2].message.enterserver_req();
        std::vector<char> frame(static_cast<size_t>(entry.csByteSize()));
        ASSERT_TRUE(entry.SerializeToArray(frame.data()) && device.onCreate(nullptr, 0) &&
                    device.onConnect("127.0.0.1", server.port()));
        ASSERT_GT(device.onSend(frame.data(), static_cast<int>(frame.size())), 0);
    }
};

TEST_F(Chain, LeadsOverThreeServersAndLaterStraightIn) {
    enter();
    EXPECT_THAT(firstCommands(3), ElementsAre(CMD_GETSERVER, CMD_LOGIN, CMD_ENTERSERVER));
    // One connection for each server of the chain.
    EXPECT_EQ(server.connections(), 3);
    const auto requests = server.requests();
    const auto& entry = requests[2].message.enterserver_req();
    EXPECT_EQ(entry.uin(), player().getUin());
    EXPECT_EQ(entry.openid(), "me");
    EXPECT_EQ(entry.retry(), 0u);
    EXPECT_TRUE(entry.has_imei() && entry.has_version());
    EXPECT_TRUE(requests[0].message.getserver_req().has_uin());
    EXPECT_EQ(player().getGameServerDir(), server.address());
    EXPECT_TRUE(login().checkLogin(false));

    leave();
    // With the address remembered, one more connection is enough: the directory stays at 1
    // request, and 3 connections become 4.
    enter();
    EXPECT_EQ(server.count(CMD_GETSERVER), 1);
    EXPECT_EQ(server.count(CMD_ENTERSERVER), 2);
    EXPECT_EQ(server.connections(), 4);
}

// As on a first start without a network. Some channels answer with a session alone.
TEST_F(Chain, WhomTheChannelHasNotLoggedInStaysOutside) {
    // Without an open id there is nobody to log in. Pages, a direct question and ten seconds of
    // waiting must not open a connection.
    player().setOpenID("");
    go(PAGE_SELECT_WORLD);
    go(PAGE_FRIEND);
    EXPECT_FALSE(login().checkLogin(true));
    stepUntil([] { return false; }, 0.1f, 100);
    EXPECT_EQ(server.connections(), 0);
    // A session without an open id is enough to begin.
    Singleton<ChannelApi>::Get()->setSession("session");
    go(PAGE_FRIEND);
    EXPECT_TRUE(stepUntil(isInside));
}

TEST_F(Chain, TwoStartsByOneTapLeadInOnce) {
    // The first round goes over the directory, the second straight to the remembered game server.
    // Hence one directory request in total, and entries that rise from 1 to 2.
    for (const bool hasAddress : {false, true}) {
        SCOPED_TRACE(hasAddress);
        login().sendGetServerRqst(false);
        login().sendGetServerRqst(false);
        ASSERT_TRUE(stepUntil([] { return net().IsConnect(); }));
        // A third start, when the line is up but the player may not be inside yet, must not begin
        // the chain again.
        login().sendGetServerRqst(false);
        ASSERT_TRUE(stepUntil(isInside));
        EXPECT_EQ(server.count(CMD_GETSERVER), 1);
        EXPECT_EQ(server.count(CMD_ENTERSERVER), hasAddress ? 2 : 1);
        leave();
    }
}

TEST_F(Chain, AGameServerThatHasMovedIsFoundAgain) {
    // Nobody listens at this address, so the remembered way fails and the chain has to start from
    // the directory.
    player().setGameServerDir("127.0.0.1:1");
    login().sendGetServerRqst(false);
    stepUntil([] { return false; }, engine::frameInterval, 50);
    EXPECT_EQ(server.connections(), 0);
    go(PAGE_SELECT_WORLD);
    EXPECT_FALSE(login().checkLogin(true));  // a feature asks, and the hub begins anew
    ASSERT_TRUE(stepUntil(isInside));
    EXPECT_EQ(player().getGameServerDir(), server.address());

    // The same for one that only refuses.
    leave();
    const int asked = server.count(CMD_GETSERVER);
    S2ClientMsg refusal;
    refusal.mutable_enterserver_resp()->set_overload(0);
    // The value is 0, yet the answer is a refusal: what counts is that the field is present.
    refusal.mutable_enterserver_resp()->set_forceexit(0);
    server.add({.command = CMD_ENTERSERVER, .times = 1, .bytes = Frames::write(CMD_ENTERSERVER, refusal)});
    login().sendGetServerRqst(false);
    const std::string refused = "[trace]LoginProxy has_forceexit == true";
    // Waits for the trace of the refusal, since being outside alone would also be true before the
    // answer has come.
    ASSERT_TRUE(stepUntil([&] { return std::count(logged.begin(), logged.end(), refused) == 1; }));
    EXPECT_FALSE(isInside());
    enter();
    // One more directory request shows that the refusal has made the login forget the address.
    EXPECT_EQ(server.count(CMD_GETSERVER), asked + 1);
}

TEST_F(Chain, EntryAnswersAreReadInTheirOrder) {
    // Each case starts outside with a place of 9. A refusal leaves the 9 alone, a queue takes the
    // place from the answer or 0 if it has none, and an entry clears it.
    struct Case {
        const char* what;
        bool refuses, hasPlace;
        uint32_t overload;
        bool isIn;
        uint32_t place;
    };
    for (const Case& c : {
             Case{"refused, whatever else it says", true, true, 1, false, 9},
             Case{"queued", false, true, 1, false, 4},
             Case{"queued without a place", false, false, 1, false, 0},
             Case{"any other value lets in", false, true, 2, true, 0},
         }) {
        SCOPED_TRACE(c.what);
        leave();
        player().setWaitNum(9);
        answer([&](auto& reply) {
            auto& entry = *reply.mutable_enterserver_resp();
            // Set to 0 on purpose, as the presence of the field decides and not its value.
            entry.set_overload(c.overload);
            entry.set_gameservername(c.what);
            if (c.refuses) entry.set_forceexit(0);
            if (c.hasPlace) entry.set_wait_num(4);
        });
        EXPECT_EQ(login().getServerState() == LoginProxy::SERVER_GAME, c.isIn);
        EXPECT_EQ(player().getWaitNum(), c.place);
        EXPECT_EQ(player().getGameServerName(), c.what);
    }
}

TEST_F(Chain, TheQueueOfAFullServerEndsInside) {
    go(PAGE_SELECT_WORLD);
    server.setQueue(3);
    login().sendGetServerRqst(false);
    // A queue of 3 is first seen as a place of 2, the number of those ahead.
    ASSERT_TRUE(stepUntil([] { return player().getWaitNum() == 2; }));
    // Asks as a player who keeps tapping would. The repeated question must not log him in anew,
    // which the single entry below proves.
    const auto tapUntilInside = [] { return login().checkLogin(true) && isInside(); };
    EXPECT_FALSE(tapUntilInside());
    EXPECT_THAT(boxText(), testing::HasSubstr("ahead of you: 2"));
    ASSERT_TRUE(stepUntil([] { return player().getWaitNum() == 1; }));
    answer([](auto& reply) { reply.mutable_queue_req()->set_remain_num(0); });  // he is the next one
    ASSERT_TRUE(stepUntil(tapUntilInside));
    EXPECT_EQ(server.count(CMD_ENTERSERVER), 1) << "who logs in anew goes to the end";
    EXPECT_EQ(server.count(CMD_DIRECTENTER), 1);

    // Admitted at once after a connection that was lost in the queue.
    player().setWaitNum(5);
    EXPECT_FALSE(login().checkLogin(false));
    server.setQueue(0);
    leave();
    enter();
    EXPECT_TRUE(login().checkLogin(false));
}

TEST_F(Chain, WhoIsRefusedAtHisTurnMayAskAgain) {
    go(PAGE_SELECT_WORLD);
    server.setQueue(1);
    const std::string refused = "[trace]NetManager::DoOneCmd cmdid=504,errorcode=1";
    for (const bool wasInside : {false, true}) {
        SCOPED_TRACE(wasInside);
        // The trace is counted from zero in each round, so old lines have to go first.
        logged.clear();
        // Refuses one direct entry only; the next attempt gets through.
        server.add({.command = CMD_DIRECTENTER, .times = 1, .error = 1});
        // Reaches the queue by two ways: from outside by a normal start, and from inside by
        // entering again.
        wasInside ? login().enterAgain() : login().sendGetServerRqst(false);
        ASSERT_TRUE(stepUntil([&] { return std::ranges::count(logged, refused) == 1; }));
        // The question is answered with no and a box, but it also starts the login that ends
        // inside without another tap.
        EXPECT_FALSE(login().checkLogin(true));
        EXPECT_EQ(boxText(), text(801));
        ASSERT_TRUE(stepUntil(isInside));
    }
}

// A phone and a tablet, both open.
TEST_F(Chain, WhoPlaysElsewhereStaysOutsideUntilHeAsks) {
    enum { inTheHub, inAnotherApp, inAMatch };
    go(PAGE_SELECT_WORLD);
    enter();
    for (const int place : {inTheHub, inAnotherApp, inAMatch}) {
        SCOPED_TRACE(place);
        battle().setIsPvp(place == inAMatch);
        PvpControl& match = *Singleton<PvpControl>::Get();
        // Outside a match the player is shown as having found an opponent, so that the check for
        // MATCH_NONE below has something to change.
        match.setSearch(place == inAMatch ? MATCH_NONE : MATCH_SEARCHED);
        if (place == inAnotherApp) app.toBackground();
        const int entries = server.count(CMD_ENTERSERVER);
        GameCom::AsyncSocket tablet;
        // The socket lives to the end of the round, so the other device holds its connection while
        // the player is kept out.
        enterElsewhere(tablet);
        while (server.count(CMD_ENTERSERVER) == entries) usleep(1000);
        if (place == inAnotherApp) app.toForeground();
        // The loss of the place has to be read first; until then the player still counts as logged
        // in.
        ASSERT_TRUE(stepUntil([] { return !login().checkLogin(false); }));
        EXPECT_EQ(boxText(), text(802));
        EXPECT_EQ(match.getSearch(), MATCH_NONE) << "nobody looks for an opponent any more";
        app.toBackground();  // the program was held up for a moment
        app.toForeground();
        // 600 steps of 0.1 s are a minute in which the game must not push the other device out
        // again. The one new entry is that of the device itself.
        stepUntil([] { return false; }, 0.1f, 600);
        EXPECT_EQ(server.count(CMD_ENTERSERVER), entries + 1);

        opened.clear();
        // Without a current page, a change to the hub can be seen in the list of opened pages.
        navigator().setCurrentUIType(PAGE_NONE);
        tap(Window::find("GenerlDialog.csb")->getUIRoot()->findDeep("m_sure"));
        run(0.1f);
        // Only a match is left for the hub by the button; elsewhere the player stays where he is.
        EXPECT_EQ(std::ranges::count(opened, PAGE_SELECT_WORLD), place == inAMatch);
        battle().setIsPvp(false);
        // Now he asks himself, and this starts the login that was held back so far.
        EXPECT_FALSE(login().checkLogin(true));
        ASSERT_TRUE(stepUntil(isInside));
    }
}

// Directory, remembered login server and fallback host, each with its time.
TEST_F(Chain, SilentServersAreAskedInTurn) {
    const std::string host = LocalServer::ownHost();
    // The fallback listens on the host that setUp() gets, on a port of its own, so its requests
    // can be told from those of the first server.
    TestServer fallback(host, 8083);
    for (TestServer* silent : {&server, &fallback}) silent->add({.isSilent = true});
    player().setLoginServerDir(server.address());
    login().setUp({host, "", ""});
    login().sendGetServerRqst(false);

    const double start = engine::Clock::now();
    // How often the directory, the remembered login server and the fallback have been asked.
    const auto asked = [&] {
        return std::vector<int>{server.count(CMD_GETSERVER), server.count(CMD_LOGIN),
                                fallback.count(CMD_LOGIN)};
    };
    struct Case {
        double second;
        std::vector<int> asked;
    };
    // Each question has 7 s: the directory gets three, at 0, 7 and 14, the login server one at 21,
    // and the fallback four from 28 to 49.
    for (const Case& c : {Case{0, {1, 0, 0}},
                          {7, {2, 0, 0}},
                          {14, {3, 0, 0}},
                          {21, {3, 1, 0}},
                          {28, {3, 1, 1}},
                          {35, {3, 1, 2}},
                          {42, {3, 1, 3}},
                          {49, {3, 1, 4}}}) {
        SCOPED_TRACE(c.second);
        // The count is taken before the moment comes and checked again 0.1 s ahead of it. The next
        // step then crosses it by 0.1 s.
        const std::vector<int> before = asked();
        while (engine::Clock::now() < start + c.second - 0.1) step(0.05f);
        EXPECT_EQ(asked(), before) << "too early";
        step(0.2f);
        // Waits for the sockets without moving the game's time, so the following 7 s are not
        // shortened.
        EXPECT_TRUE(standStillUntil([&] { return asked() == c.asked; }));
    }
    while (engine::Clock::now() < start + 80) step(0.05f);
    // Half a minute after the last question no other has come: the chain has given up.
    EXPECT_EQ(asked(), (std::vector<int>{3, 1, 4}));

    fallback.clearFaults();
    server.clearFaults();
    enter();
    // A login that succeeds resets the count of retries, so the next trouble starts with the full
    // number.
    EXPECT_EQ(login().getRetryLoginServer(), 0);
}

TEST_F(Chain, WhoKeepsTappingGetsInWithoutADirectory) {
    server.add({.command = CMD_GETSERVER, .isSilent = true});
    player().setLoginServerDir(server.address());
    // A tap every 3 s comes sooner than the 7 s a silent server is given. If a tap restarted the
    // wait, the chain would never get past the directory.
    double nextTap = 0;
    EXPECT_TRUE(stepUntil([&] {
        if (engine::Clock::now() >= nextTap) {
            login().sendGetServerRqst(false);
            nextTap = engine::Clock::now() + 3;
        }
        return isInside();
    }));
}

// What is left of the budget after each heartbeat, and what the server has heard by then.
TEST_F(Chain, AHeartbeatWithoutAnswerEntersAnewAndGivesUp) {
    struct Case {
        const char* what;
        bool isLost;
        std::vector<int> budget, entries;
    };
    // On a silent line the budget falls by one at first, then by two with each new entry: 4
    // becomes 2 and then 0, while the entries rise to 1 and 2. On a lost line it falls by two from
    // the second heartbeat on, and no entry reaches the closed server.
    for (const Case& c : {Case{"silent", false, {6, 5, 4, 2, 0, 0}, {0, 0, 0, 1, 2, 2}},
                          Case{"lost", true, {6, 4, 2, 0, 0}, {0, 0, 0, 0, 0}}}) {
        SCOPED_TRACE(c.what);
        enter();
        const int entries = server.count(CMD_ENTERSERVER);
        server.add({.isSilent = true});
        battle().setIsPvp(true);
        std::vector<int> budget;
        for (size_t beat = 0; beat < c.budget.size(); ++beat) {
            // 70 steps of 0.1 s are the 7 s between two heartbeats.
            for (int frame = 0; frame < 70; ++frame) step(0.1f);
            budget.push_back(login().getConnTimes());
            EXPECT_TRUE(
                standStillUntil([&] { return server.count(CMD_ENTERSERVER) - entries == c.entries[beat]; }));
            if (beat > 0 || !c.isLost) continue;
            // The door closes before the line is dropped, so that no quick reconnect can slip in.
            server.setDoor(LocalServer::isClosed);
            server.drop(Fault::reset);
        }
        EXPECT_EQ(budget, c.budget);
        EXPECT_FALSE(login().checkLogin(false));
        EXPECT_TRUE(Window::isOpen("GenerlDialog.csb")) << "a match tells it";
        Window::setAllWindowHide();
        battle().setIsPvp(false);

        // Faults and door are reset before the next page, which has to bring the player back for
        // the second case too.
        server.clearFaults();
        server.setDoor(LocalServer::isOpen);
        go(PAGE_FRIEND);
        EXPECT_TRUE(stepUntil(isInside)) << "and the next page leads back in";
    }
}

TEST_F(Chain, AnyAnswerKeepsTheConnection) {
    enter();
    // Only heartbeats stay without an answer; a change of name is still answered.
    server.add({.command = CMD_HEARTBEAT, .isSilent = true});
    const int connections = server.connections();
    // Six rounds would use up the whole budget on a silent line. Here an answer in each round
    // keeps it at 6.
    for (int beat = 0; beat < 6; ++beat) {
        control().getSyncProxy()->sendChangeName("Bao");
        // The answer must be in before time moves on, or the next heartbeat would count a miss.
        ASSERT_TRUE(standStillUntil([] { return login().getIsAccepted(); }));
        for (int frame = 0; frame < 70; ++frame) step(0.1f);
    }
    EXPECT_EQ(login().getConnTimes(), 6);
    EXPECT_EQ(server.connections(), connections);
}

// The network was away for so long that the heartbeat has given up.
TEST_F(Chain, WhoeverIsToldThatHeIsOfflineGetsBackIn) {
    const auto isOffline = [] { return !net().IsConnect() && !login().checkLogin(false); };
    // Sets the budget to 0 at once instead of waiting for the heartbeats to use it up. The door
    // opens again at the end, so only the will to reconnect is missing.
    const auto loseNetwork = [&] {
        server.setDoor(LocalServer::isClosed);
        server.drop();
        login().setConnTimes(0);
        ASSERT_TRUE(stepUntil(isOffline, 0.1f));
        server.setDoor(LocalServer::isOpen);
    };
    enter();
    for (const int page : {PAGE_FRIEND, PAGE_ACT, PAGE_DAY_TASK, PAGE_RANKING, PAGE_CHATTING, PAGE_NONE}) {
        SCOPED_TRACE(page);
        go(PAGE_SELECT_WORLD);
        loseNetwork();
        // The last entry stands for no page at all: the player comes back from another app.
        if (page == PAGE_NONE) {
            app.toBackground();
            app.toForeground();
        } else {
            go(page);
        }
        ASSERT_TRUE(stepUntil(isInside));
        Window::setAllWindowHide();
    }
    // The remembered address outlives every one of these losses, so the directory was asked just
    // at the first login.
    EXPECT_EQ(server.count(CMD_GETSERVER), 1);

    loseNetwork();
    battle().setIsPvp(true);
    // During a match the check reports the lost line but must not start a connection.
    EXPECT_FALSE(net().checkConnect());
    EXPECT_FALSE(net().IsConnecting()) << "in a match";
    battle().setIsPvp(false);

    // The lobby tries by itself, but no box of a refusal leads to the next one.
    for (const auto end : {Fault::hangUp, Fault::goOn}) {
        SCOPED_TRACE(end);
        go(PAGE_SELECT_WORLD);
        loseNetwork();
        logged.clear();
        const int entries = server.count(CMD_ENTERSERVER);
        // No number of times is given, so the refusal stays until clearFaults(). A login that
        // tried again by itself would show as a second entry.
        server.add({.command = CMD_ENTERSERVER, .error = 1, .end = end});
        go(PAGE_PVP);
        const std::string refused = "[trace]NetManager::DoOneCmd cmdid=502,errorcode=1";
        ASSERT_TRUE(standStillUntil([&] { return std::ranges::count(logged, refused) == 1; }));
        stepUntil([] { return false; }, 0.1f, 100);
        EXPECT_EQ(server.count(CMD_ENTERSERVER), entries + 1);
        server.clearFaults();
        app.toBackground();
        // After a minute away the return counts as a new occasion, and the login may try again.
        engine::Clock::advance(60);
        app.toForeground();
        EXPECT_TRUE(stepUntil(isInside));
    }
}

TEST_F(Chain, AReturnToTheAppFindsOutWhetherTheLineHasDied) {
    const auto leaveAndReturn = [this] {
        app.toBackground();
        app.toForeground();
    };
    // A start time of 0 means that no question is open.
    const auto isAnswered = [] { return login().getSendStart() == 0; };
    enter();
    const int connects = login().getConnects();
    // Stops 0.1 s before the heartbeat at 7 s. The return asks on its own, and the heartbeat that
    // falls due in the next second must not take the open question for a dead line.
    run(6.9f);
    leaveAndReturn();
    run(1);  // the answer has its time, though a heartbeat was due
    ASSERT_TRUE(standStillUntil(isAnswered));
    run(7);
    ASSERT_TRUE(standStillUntil(isAnswered));
    // No new connect: a line that answers is kept.
    EXPECT_EQ(login().getConnects(), connects);

    // Measures game time from the return until the player is inside. It first waits for isRead
    // without moving the time, so that what the socket already holds is handled before the clock
    // runs.
    const auto timeToEntry = [&](const auto& isRead) {
        const int before = login().getConnects();
        const double start = engine::Clock::now();
        leaveAndReturn();
        EXPECT_TRUE(standStillUntil(isRead));
        EXPECT_TRUE(stepUntil([=] { return login().getConnects() > before; }, 0.1f));
        EXPECT_TRUE(standStillUntil(isInside));
        return engine::Clock::now() - start;
    };
    S2ClientMsg late;  // came while he was away, and says nothing of the line now
    late.mutable_heartbeat_resp()->set_ret(0);
    server.send(player().getUin(), CMD_HEARTBEAT, late);
    // Silences the present connection alone; the one that replaces it gets its answers.
    server.add({.connection = server.connections(), .isSilent = true});
    login().setIsAccepted(false);
    // A silent line is given up after one wait of about 7 s. A dropped one, below, is known at
    // once and must not cost that wait.
    EXPECT_LT(timeToEntry([] { return login().getIsAccepted(); }), 8);
    server.drop();
    EXPECT_LT(timeToEntry([] { return !net().IsConnect(); }), 1);
}

TEST_F(Chain, HeartbeatsMeasureTheSignalAndTellTheTime) {
    struct Case {
        int milliseconds, signal;
    };
    // The pairs lie on both sides of each limit: 1300 and 1299, 800 and 799, 400 and 399. The last
    // two, a start in the future and a wait of over four minutes, must not count as a weak signal.
    for (const Case& c :
         {Case{1300, 0}, {1299, 1}, {800, 1}, {799, 2}, {400, 2}, {399, 3}, {-5, 3}, {255556, 3}}) {
        SCOPED_TRACE(c.milliseconds);
        // For -5 the conversion wraps round, and the subtraction wraps back to a start 5 ms ahead
        // of now.
        login().setSendStart(engine::Clock::milliseconds() - static_cast<uint64_t>(c.milliseconds));
        answer([](auto& reply) { reply.mutable_heartbeat_resp()->set_ret(0); });
        EXPECT_EQ(login().getCurrSignal(), c.signal);
        EXPECT_GE(login().getCurrSignalMs(), 0);
        EXPECT_LE(login().getCurrSignalMs(), 1300);
    }
    // The answers made by hand carried no time, so none may have been set.
    EXPECT_EQ(login().getServerTime(), 0u);
    server.setClockOffset(7200);
    enter();
    ASSERT_TRUE(stepUntil([] { return login().getServerTime() != 0; }));
    // The server's clock is two hours ahead, and the player's time has to follow it within 2 s.
    EXPECT_NEAR(static_cast<double>(player().getNowTime()), engine::Clock::now() + 7200, 2);
}

TEST_F(Chain, EveryAnswerMayArriveInPieces) {
    // Moves the cut through the first 39 bytes, so that answers break inside the frame's head as
    // well as behind it.
    for (size_t cut = 1; cut < 40; ++cut) {
        server.clearFaults();
        server.add({.pieces = {cut}, .gap = 0.004});
        // Without the address each round passes all three servers, which gives 39 requests to the
        // directory and 39 entries.
        forgetAddress();
        enter();
        leave();
    }
    EXPECT_EQ(server.count(CMD_GETSERVER), 39);
    EXPECT_EQ(server.count(CMD_ENTERSERVER), 39);
}

// Whenever the connection goes, in the middle of a frame or of a connect, the player gets back in.
TEST_F(Chain, EveryLossEndsInside) {
    // A fixed seed, so a loss that fails comes back in the next run under the same number.
    std::mt19937 random(1);
    enter();
    for (int loss = 0; loss < 200; ++loss) {
        SCOPED_TRACE(loss);
        server.clearFaults();
        const auto end = random() % 2 ? Fault::hangUp : Fault::reset;
        // Sometimes the line also ends by itself, after 0 to 11 bytes and so in the middle of an
        // answer.
        if (random() % 2) server.add({.times = 1, .end = end, .endAfter = random() % 12});
        if (random() % 4 == 0) server.setDoor(LocalServer::isClosed);
        // Up to 11 steps of 0.7 s make 7.7 s, enough to pass a heartbeat; with 0 the loss hits the
        // login at its start.
        for (unsigned frames = random() % 12; frames > 0; --frames) step(0.7f);
        server.drop(end);
        for (unsigned frames = random() % 5; frames > 0; --frames) step(0.7f);
        server.setDoor(LocalServer::isOpen);

        login().setServerTime(0);  // the next heartbeat that is answered tells it
        double nextStart = 0;
        const auto isBack = [&nextStart] {
            // Once the heartbeat has given up, the player taps what needs the login.
            if (!login().checkLogin(false) && engine::Clock::now() > nextStart) {
                // Taps at most once in 10 s, so the chain has time to work between two taps.
                login().sendGetServerRqst(false);
                nextStart = engine::Clock::now() + 10;
            }
            // Being inside is not enough: a server time that is set again proves that the new line
            // carries answers.
            return isInside() && login().getServerTime() != 0;
        };
        // 500 steps of 0.7 s allow 350 s for the way back, with the heartbeat giving up in
        // between.
        ASSERT_TRUE(stepUntil(isBack, 0.7f, 500));
    }
}

}  // namespace
