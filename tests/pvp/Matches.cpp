/*
 * Plays whole matches between several games and checks that they agree on the battle, the host and
 * the winner. The fixture forks a process for each player and keeps a TestServer in its own. A
 * test writes orders of one line into a player's pipe, reads one line back, and polls until the
 * answer is the one it waits for. Trouble comes from faults at the server, from orders such as
 * sleeping or cutting the line, and from signals to a process. start() or meet() has to come
 * first, since there are neither clients nor a server before.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <memory>
#include <sstream>

#include "Client.h"
#include "server/TestServer.h"

using testing::Each;
using testing::ElementsAre;

namespace {

// One building as a player sees it. The fields stand in the order in which buildings() reads them
// from the answer, so both have to change together.
struct Building {
    int key, camp, kind, level, soldiers;
};

// Players in processes of their own, and the server between them.
class Matches : public testing::Test {
protected:
    // kill() passes over players whom a test has ended already. The server is a member and is
    // destroyed after this body, when the clients are gone.
    ~Matches() override {
        for (size_t player = 0; player < clients.size(); ++player) kill(player);
    }

    // They are started before the server has its thread.
    void start(int players, double patience = 30) {
        // The number is the player's index in clients, and his uin at the server is 1001 more:
        // player 2 is 1003.
        for (int number = 0; number < players; ++number) {
            // Index 0 is the end to read from, index 1 the end to write to. The child keeps
            // orders[0] and answers[1], the test the other two.
            int orders[2], answers[2];
            ASSERT_TRUE(::pipe(orders) == 0 && ::pipe(answers) == 0);
            const pid_t child = fork();
            if (child == 0) {
                // The child inherits the test's ends of the earlier players' pipes. If it held on
                // to them, those players would never see the end of their orders while it lives.
                for (const Process& other : clients) ::close(other.orders);
                ::close(orders[1]);
                Client(number).run(orders[0], answers[1]);
                // Without this the child would go on in the loop as a second test and fork players
                // of its own. _exit also skips the exit handlers that it has inherited from the
                // test.
                _exit(0);
            }
            ::close(orders[0]);
            ::close(answers[1]);
            // Only the child holds the writing end of its answers now, so a read here ends when
            // the child does.
            clients.push_back({child, orders[1], answers[0]});
        }
        server = std::make_unique<TestServer>();
        server->setMatches(size_t(players), patience);
        askAll("enter " + server->address());
        for (size_t player = 0; player < clients.size(); ++player) waitFor(player, "online", "1");
    }

    // Brings all players into one match and returns when exactly one of them takes himself for the
    // host, which findHost() relies on. Everybody searches before anybody is waited for, or the
    // first would wait while the others haven't begun.
    void meet(int players, double patience = 30) {
        start(players, patience);
        for (size_t player = 0; player < clients.size(); ++player) ask(player, "search");
        for (size_t player = 0; player < clients.size(); ++player) waitFor(player, "where", "match");
        waitUntil([&] { return hosts() == 1; });
    }

    // Blocks until a whole line has come, so a player stopped by SIGSTOP must not be asked before
    // he goes on. Reading byte by byte leaves whatever follows the line in the pipe. If the
    // process ends, the answer is what has come so far, perhaps nothing.
    std::string ask(size_t player, const std::string& order) {
        const std::string line = order + "\n";
        std::string answer;
        if (::write(clients[player].orders, line.data(), line.size()) < 0) return "gone";
        for (char byte; ::read(clients[player].answers, &byte, 1) == 1 && byte != '\n';) answer += byte;
        return answer;
    }
    // Players who were killed are left out, as their pipes are closed. After a kill the place of
    // an answer is therefore no longer the number of its player.
    std::vector<std::string> askAll(const std::string& order) {
        std::vector<std::string> answers;
        for (size_t player = 0; player < clients.size(); ++player) {
            if (clients[player].id != 0) answers.push_back(ask(player, order));
        }
        return answers;
    }
    // Counts those who take themselves for the host. It can be 0 or 2 for a while, when the role
    // changes hands.
    int hosts() {
        const auto answers = askAll("host");
        return int(std::count(answers.begin(), answers.end(), "1"));
    }
    // Gives the lowest number that claims to be host. The loop ends only at a host, so callers
    // first wait until there is one.
    size_t findHost() {
        size_t player = 0;
        while (clients[player].id == 0 || ask(player, "host") != "1") ++player;
        return player;
    }

    // Turns game time into real microseconds: 20 game seconds at speed 10 are 2 seconds, or
    // 2000000.
    static void waitGameSeconds(double seconds) { usleep(useconds_t(seconds / Client::speed * 1e6)); }
    // The limit counts the sleeps alone, not the time that the condition takes: 400 game seconds
    // are about 2000 rounds of 20 real milliseconds. ASSERT_GT returns from this function only, so
    // after a timeout the test has failed but its next lines still run.
    template <class Condition>
    static void waitUntil(const Condition& isTrue, double gameSeconds = 400) {
        for (; !isTrue(); gameSeconds -= 0.2) {
            ASSERT_GT(gameSeconds, 0);
            waitGameSeconds(0.2);
        }
    }
    // Measures by the player's own clock, so the seconds have passed in his game even if his
    // process lags behind the sleeps of the test.
    void waitOnClock(size_t player, double seconds) {
        const double later = std::stod(ask(player, "clock")) + seconds;
        waitUntil([&] { return std::stod(ask(player, "clock")) > later; });
    }
    // The order is sent again in each round and once more for the trace, so it must be a question
    // that changes nothing. The trace shows the answer from before the waiting.
    void waitFor(size_t player, const std::string& order, const std::string& answer,
                 double gameSeconds = 400) {
        SCOPED_TRACE(order + " of player " + std::to_string(player) + ": " + ask(player, order));
        waitUntil([&] { return ask(player, order) == answer; }, gameSeconds);
    }

    // An id of 0 marks the player as gone, which makes a second call harmless and lets the other
    // methods skip him. SIGKILL also ends a process that SIGSTOP has halted.
    void kill(size_t player) {
        Process& client = clients[player];
        if (client.id == 0) return;
        ::kill(std::exchange(client.id, 0), SIGKILL);
        ::wait(nullptr);
        ::close(client.orders);
        ::close(client.answers);
    }

    // Reads five numbers for each building until the text ends: "7 5 1 2 30" is building 7 of camp
    // 5, kind 1, level 2, with 30 soldiers. An empty answer gives an empty list, which areSame()
    // never accepts.
    std::vector<Building> buildings(size_t player) {
        std::istringstream text(ask(player, "buildings"));
        std::vector<Building> all;
        for (Building b; text >> b.key >> b.camp >> b.kind >> b.level >> b.soldiers;) all.push_back(b);
        return all;
    }
    // Nobody plays or marches any more, and the snapshots of the host have settled what differed.
    void expectSameBattle() {
        waitUntil([&] {
            const auto answers = askAll("busy");
            return std::all_of(answers.begin(), answers.end(),
                               [](const auto& answer) { return answer == "0"; });
        });
        // The host's battle is the measure. Each other living player is compared with it, and both
        // are asked anew in each round, since a snapshot may still be on its way.
        const size_t host = findHost();
        for (size_t player = 0; player < clients.size(); ++player) {
            if (player == host || clients[player].id == 0) continue;
            SCOPED_TRACE(ask(host, "buildings") + "\n" + ask(player, "buildings"));
            waitUntil([&] { return areSame(buildings(host), buildings(player)); });
        }
    }
    static constexpr int anyNumber = 1000;
    // Both lists must have the same buildings in the same order. Camp, kind and level have to be
    // equal, while 12 and 13 soldiers still pass by default and 12 and 14 don't. Two empty lists
    // don't count as the same battle.
    static bool areSame(const std::vector<Building>& one, const std::vector<Building>& other,
                        int soldiers = 1) {  // by which they may differ
        return !one.empty() && std::equal(one.begin(), one.end(), other.begin(), other.end(),
                                          [=](const auto& a, const auto& b) {
                                              return a.key == b.key && a.camp == b.camp && a.kind == b.kind &&
                                                     a.level == b.level &&
                                                     std::abs(a.soldiers - b.soldiers) <= soldiers;
                                          });
    }
    // Tells whether the witness sees the building in the player's hands. The camp comes from the
    // player and the buildings from the witness, so owns(0, 1, key) checks what player 0 knows of
    // a conquest by player 1.
    bool owns(size_t witness, size_t player, int key) {
        const int camp = std::stoi(ask(player, "camp"));
        const auto all = buildings(witness);
        return std::any_of(all.begin(), all.end(),
                           [=](const Building& each) { return each.key == key && each.camp == camp; });
    }
    // Keeps the last match, not the first: whoever came back has entered again, and faults must be
    // set on his newest connection. 0 means that he has never entered.
    int connectionOf(size_t player) const {
        int connection = 0;
        for (const auto& request : server->requests()) {
            const bool isHis = request.message.enterserver_req().uin() == 1001 + player;
            if (request.command == pelko::CMD_ENTERSERVER && isHis) connection = request.connection;
        }
        return connection;
    }
    std::vector<int64_t> reportedWinners() const {
        std::vector<int64_t> winners;
        for (const auto& request : server->requests()) {
            if (request.command == pelko::CMD_END) winners.push_back(request.message.end_req().win());
        }
        return winners;
    }
    // Player 1 is told to lose, but expectOneWinner() accepts either of them as the winner as long
    // as both agree.
    void fightItOut() {
        ask(0, "play");
        ask(1, "play to lose");
        waitForEnd();
    }
    // Being "over" comes first and the result may be shown later, so a test that asked for it
    // after the first loop could still read "none".
    void waitForEnd() {
        for (size_t player = 0; player < clients.size(); ++player) {
            if (clients[player].id != 0) waitFor(player, "where", "over");
        }
        waitUntil([&] {
            const auto shown = askAll("result");
            return std::count(shown.begin(), shown.end(), "none") == 0;
        });
    }

    // For two players only. The answers of winner and loser are joined, so "10" means one win for
    // the winner and none for the other.
    void expectOneWinner() {
        const size_t winner = ask(0, "winner") == "1001" ? 0 : 1;
        EXPECT_THAT(askAll("winner"), Each(std::to_string(1001 + winner)));
        EXPECT_EQ(ask(winner, "result") + ask(1 - winner, "result"), "mWonmLost");
        EXPECT_EQ(ask(winner, "wins") + ask(1 - winner, "wins"), "10");
    }

    struct Process {
        pid_t id;
        int orders, answers;
    };
    // Entries stay here after a kill, so that the numbers of the other players don't shift.
    std::vector<Process> clients;
    std::unique_ptr<TestServer> server;
};

TEST_F(Matches, AreTheSameBattleForBothAndHaveOneWinner) {
    meet(2);
    askAll("upgrade");
    askAll("fill");  // so many soldiers that nobody loses his home at once
    askAll("skirmish");
    expectSameBattle();
    EXPECT_THAT(askAll("props"), Each("4 5 5 5 "));
    // Two battles in which nothing happened would be the same as well, so the server must have
    // received upgrades.
    EXPECT_GT(server->count(pelko::CMD_UPGRADE), 0);

    fightItOut();
    expectOneWinner();
}

TEST_F(Matches, EndInADrawWhenTheTimeRunsOut) {
    meet(2);
    // The streak is put at the server during the match, so that the draw has something to take
    // away. The title must outlast it.
    Player champion = server->player(1001);
    champion.streak = 20;
    server->setPlayer(champion);
    askAll("run out of time");
    waitForEnd();
    EXPECT_THAT(reportedWinners(), Each(-1000));
    EXPECT_THAT(askAll("result"), ElementsAre("mDrawn", "mDrawn"));
    EXPECT_EQ(server->player(1001).streak, 0u);
    EXPECT_EQ(server->player(1001).title(), 1u) << "for good";
}

TEST_F(Matches, AreWonWhenTheOtherIsLost) {
    meet(2, 1);
    const size_t host = findHost();
    // The host gets no snapshot that would tell him that the server is there.
    server->add(
        {.command = pelko::CMD_FIGHT, .connection = connectionOf(host), .times = 1, .isSilent = true});
    // This gives the CMD_FIGHT that the fault leaves unanswered, so the fault has to be in place
    // before.
    ask(host, "expand");
    kill(1 - host);
    waitForEnd();
    EXPECT_THAT(askAll("winner"), ElementsAre(std::to_string(1001 + host)));
    EXPECT_THAT(askAll("result"), ElementsAre("mWon"));
}

TEST_F(Matches, GoOnWithoutOneOfThree) {
    meet(3);
    ask(findHost(), "leave");
    // Whoever left still runs and is asked too, so this also requires that he has given up the
    // role.
    waitUntil([&] { return hosts() == 1; });
    askAll("skirmish");
    waitGameSeconds(20);
    EXPECT_EQ(hosts(), 1);
    EXPECT_EQ(server->count(pelko::CMD_END), 0);
}

TEST_F(Matches, FindAnotherHostWhoPlaysTheComputers) {
    meet(3);
    kill(findHost());
    waitUntil([&] { return hosts() == 1; });
    // Both counts are taken once the new host is there, so that they measure his minute alone.
    const int moves = server->count(pelko::CMD_FIGHT) + server->count(pelko::CMD_UPGRADE);
    const int snapshots = server->count(pelko::CMD_MAP);
    const size_t host = findHost();
    const double minuteLater = std::stod(ask(host, "clock")) + 60;
    waitUntil([&] { return std::stod(ask(host, "clock")) >= minuteLater; });
    EXPECT_GT(server->count(pelko::CMD_FIGHT) + server->count(pelko::CMD_UPGRADE),
              moves);  // nobody else acts
    // 20 snapshots in 60 seconds are one every 3 seconds; 16 to 24 are accepted.
    EXPECT_NEAR(server->count(pelko::CMD_MAP) - snapshots, 20, 4);
}

// A server needn't do more than name the host to whoever asks, and pass on every snapshot.
TEST_F(Matches, FindTheirHostByAsking) {
    meet(3);
    server->setMatches(3, 30, true);
    const size_t first = findHost();
    ask(first, "sleep");
    waitUntil([&] { return hosts() == 2; });  // he doesn't know yet
    ask(first, "wake up");
    waitUntil([&] { return hosts() == 1; });

    ask(first, "leave");
    waitOnClock((first + 1) % 3, 3);
    waitUntil([&] { return hosts() == 1; });
    // The three numbers add up to 3, so what remains is the third player: with first 1 and host 2
    // it is 0.
    const size_t host = findHost(), last = 3 - first - host;
    ask(host, "leave");
    ask(last, "conquer");
    const double later = std::stod(ask(last, "clock")) + 10;
    waitFor(last, "where", "over");
    EXPECT_LT(std::stod(ask(last, "clock")), later);
}

// In a short tunnel the line lives on. A host who was away still takes himself for one.
TEST_F(Matches, ArentSetBackByWhoeverHearsOfALeaveLate) {
    meet(4);
    server->setMatches(4, 30, true);
    // With first 1, second is 2. The leavers are player 0 in the first round and player 3 in the
    // second, so neither round loses one of the two whom the test watches.
    const size_t first = findHost(), second = (first + 1) % 4;
    for (const bool isHost : {false, true}) {
        SCOPED_TRACE(isHost ? "the host" : "another one");
        const size_t late = isHost ? first : second, host = isHost ? second : first;
        // A stopped process can't answer, so until SIGCONT only the others may be asked. One who
        // was ordered to sleep still answers.
        isHost ? void(ask(late, "sleep")) : void(::kill(clients[late].id, SIGSTOP));
        ask((first + (isHost ? 2 : 3)) % 4, "leave");
        waitFor(host, "host", "1");
        const int target = std::stoi(ask(host, "expand"));
        waitUntil([&] { return owns(host, host, target); });
        isHost ? void(ask(late, "wake up")) : void(::kill(clients[late].id, SIGCONT));
        // Gives the latecomer's outdated view time to do harm before the building is checked
        // again.
        waitOnClock(host, 4);
        EXPECT_TRUE(owns(host, host, target));
    }
}

TEST_F(Matches, TakeBackWhoWasCutOff) {
    meet(2);
    askAll("fill");
    for (const bool isHost : {false, true}) {
        SCOPED_TRACE(isHost ? "the host" : "the other one");
        const size_t lost = isHost ? findHost() : 1 - findHost();
        askAll("skirmish");
        EXPECT_EQ(ask(lost, "cut the line"), "0");
        // Nobody orders him to come back: he has to find the way himself.
        waitFor(lost, "online", "1");
        waitUntil([&] { return hosts() == 1; });
        waitGameSeconds(5);
        expectSameBattle();
        // Even if he was the host before, the other has taken over and keeps the role.
        EXPECT_EQ(ask(lost, "host"), "0");
    }
}

// A lost connection would be a way to win against somebody who can't defend himself.
TEST_F(Matches, AreNotDecidedByWhoeverIsOutOfTouch) {
    meet(2);
    const size_t host = findHost(), lost = 1 - host;
    for (const bool isSilent : {false, true}) {
        SCOPED_TRACE(isSilent ? "silent" : "cut");
        if (isSilent) {
            // Looked up within the loop, because the round before has given him a new connection.
            server->add({.connection = connectionOf(lost), .isSilent = true});
            waitOnClock(lost, 16);  // the host could be gone
        } else {
            // The door is closed before the cut, or he would be online again by himself.
            server->setDoor(LocalServer::isClosed);
            ask(lost, "cut the line");
        }
        ask(lost, "conquer");
        waitFor(lost, "rivals", "0");
        server->clearFaults();
        if (isSilent) {  // then he hears the server before he sees the host
            server->add({.command = pelko::CMD_MAP, .isSilent = true});
            ask(host, "upgrade");
            waitOnClock(lost, 1);
            server->clearFaults();
        } else {
            server->setDoor(LocalServer::isOpen);
            ask(lost, "come back");
        }
        // His conquest took place in his own battle alone, and the host's snapshots must undo it.
        expectSameBattle();
        EXPECT_EQ(ask(host, "rivals"), "1");
        EXPECT_EQ(server->count(pelko::CMD_END), 0);
    }
    waitGameSeconds(5);  // it has been so quiet that he asks first
    ask(host, "conquer");
    waitForEnd();
    EXPECT_THAT(askAll("winner"), Each(std::to_string(1001 + host)));
}

// The battles differ for moments, the more so on slow lines.
TEST_F(Matches, AreDecidedByTheHostsBattle) {
    meet(4);
    // Delays are in real seconds, so 0.3 seconds of the game are 0.03 here.
    server->add({.delay = 0.3 / Client::speed});
    const size_t host = findHost(), loser = (host + 1) % clients.size();
    for (size_t player = 0; player < clients.size(); ++player) {
        if (player != host) ask(player, player == loser ? "defeat " + ask(loser, "camp") : "conquer");
    }
    waitOnClock(loser, 1);
    // The loser is defeated in his own battle and the other two have conquered theirs, yet nobody
    // may be out before the host's battle says so.
    EXPECT_THAT(askAll("is out"), Each("0"));
    expectSameBattle();
    EXPECT_EQ(ask(host, "rivals"), "3");

    ask(host, "defeat " + ask(loser, "camp"));
    waitFor(loser, "is out", "1");
    EXPECT_EQ(server->count(pelko::CMD_END), 0);
    ask(host, "conquer");
    waitForEnd();
    EXPECT_THAT(askAll("winner"), Each(std::to_string(1001 + host)));
}

// The server may take minutes to notice.
TEST_F(Matches, AreWonAlthoughTheHostsPhoneIsDead) {
    meet(2);
    const size_t host = findHost(), other = 1 - host;
    ::kill(clients[host].id, SIGSTOP);
    waitOnClock(other, 1);  // his last snapshot may be on its way
    ask(other, "conquer");
    waitOnClock(other, 1);
    EXPECT_EQ(server->count(pelko::CMD_END), 0) << "he may be back";
    // Only this player is asked: waitForEnd() would wait forever for an answer from the halted
    // host.
    waitFor(other, "where", "over");
    EXPECT_EQ(ask(other, "winner"), std::to_string(1001 + other));
    kill(host);
}

TEST_F(Matches, TellWhoeverIsOutAlthoughTheHostsPhoneIsDead) {
    meet(3);
    const size_t host = findHost(), loser = (host + 1) % clients.size();
    ::kill(clients[host].id, SIGSTOP);
    waitOnClock(loser, 1);
    ask(loser, "defeat " + ask(loser, "camp"));
    waitOnClock(loser, 20);
    EXPECT_EQ(ask(loser, "is out"), "0") << "the host may be back, with a battle in which he stands";
    waitFor(loser, "is out", "1");
    kill(host);
}

TEST_F(Matches, KnowWhoHasGivenAnOrder) {
    meet(2);
    askAll("forge");
    waitUntil([&] { return server->count(pelko::CMD_FIGHT) == 2; });
    // Time for the forged orders to reach both players. Nobody may be marching because of them.
    waitGameSeconds(2);
    EXPECT_THAT(askAll("busy"), Each("0"));
}

// Soldiers who set off while he was away still march when he is back, and he never hears of the new tower.
TEST_F(Matches, AreTheSameSoonAfterAReturn) {
    meet(2);
    askAll("fill");
    for (const auto& [leave, comeBack] : {std::pair("cut the line", "come back"), {"sleep", "wake up"}}) {
        SCOPED_TRACE(leave);
        // Asked anew in each round, since the round before has passed the role to the other.
        const size_t lost = findHost(), other = 1 - lost;
        ask(lost, leave);
        waitFor(other, "host", "1");
        ask(other, "turret");
        const int target = std::stoi(ask(other, "expand"));
        waitGameSeconds(4);
        ask(lost, comeBack);
        waitUntil([&] { return owns(other, other, target); });
        server->add({.command = pelko::CMD_MAP, .skip = 3, .isSilent = true});  // so many snapshots must do
        // Camp, kind and level must agree after these few snapshots, while the numbers of soldiers
        // may still differ.
        waitUntil([&] { return areSame(buildings(lost), buildings(other), anyNumber); });
        EXPECT_EQ(ask(lost, "host"), "0");
        server->clearFaults();
    }
}

// On a slow line the first snapshot is there before the server's word that it has heard him.
TEST_F(Matches, LetSoldiersMarchWhoSetOffAfterAReturn) {
    meet(2);
    const size_t lost = 1 - findHost();
    server->add({.command = pelko::CMD_MAP, .isSilent = true});
    ask(lost, "cut the line");
    ask(lost, "come back");
    waitFor(lost, "online", "1");
    // Set only when he is online again, because connectionOf() has to find the new connection. The
    // server still counts the order that it doesn't answer.
    server->add({.command = pelko::CMD_FIGHT, .connection = connectionOf(lost), .isSilent = true});
    ask(lost, "expand");
    waitUntil([&] { return server->count(pelko::CMD_FIGHT) == 1; });
    server->clearFaults();
    waitOnClock(lost, 4);
    // Snapshots get through again, but his order was never confirmed. His soldiers must march on
    // all the same.
    EXPECT_EQ(ask(lost, "busy"), "1");
}

TEST_F(Matches, GoOnWithoutWhoeverSleepsTooLong) {
    meet(2, 1);
    ask(1, "sleep");
    waitFor(0, "where", "over");
    EXPECT_EQ(ask(0, "winner"), "1001");
    ask(1, "wake up");
    waitFor(1, "is sent away", "1");
}

// As in two windows of one screen.
TEST_F(Matches, AreHandedOverWhenOneComesAsTheOtherGoes) {
    meet(2);
    ask(0, "sleep");
    waitFor(1, "host", "1");
    const int target = std::stoi(ask(1, "expand"));
    waitUntil([&] { return owns(1, 1, target); });
    const int snapshots = server->count(pelko::CMD_MAP);
    // One more snapshot has to reach the server after the conquest. Player 0 can learn of it only
    // from there, as player 1 sleeps by the time he wakes.
    waitUntil([&] { return server->count(pelko::CMD_MAP) > snapshots; });
    ask(1, "sleep");
    ask(0, "wake up");
    waitUntil([&] { return owns(0, 1, target); });
    waitFor(0, "host", "1");
}

TEST_F(Matches, LetCreepsComeAlthoughADrawWasLost) {
    meet(3);
    server->add({.command = pelko::CMD_APPEARCREEP, .times = 3, .isSilent = true});
    for (size_t player = 0; player < clients.size(); ++player) {
        waitUntil([&] { return ask(player, "creeps") != "0"; });
    }
    EXPECT_GT(server->count(pelko::CMD_APPEARCREEP), 1);
}

TEST_F(Matches, RepeatTheEndUntilTheServerAnswers) {
    meet(2);
    server->add({.command = pelko::CMD_END, .times = 4, .isSilent = true});
    fightItOut();
    EXPECT_GE(reportedWinners().size(), 3u);
    expectOneWinner();
}

TEST_F(Matches, LeaveALevelAloneThatBeganMeanwhile) {
    start(2);
    ask(0, "search");
    ask(0, "level");
    waitFor(0, "where", "level");
    // Player 1 may search only after the first search has been withdrawn, or the server could
    // still bring the two together.
    waitUntil([&] { return server->count(pelko::CMD_STOPMATCH) == 1; });
    ask(1, "search");
    ask(0, "play");
    waitUntil([&] { return ask(0, "stars") != "0"; });
    EXPECT_EQ(ask(1, "where"), "hub");
}

// On a slow line, each of them tapped three times, by both in the second in which the last ones are ready.
TEST_F(Matches, TakeOneOfEachPropForOneEffect) {
    meet(2);
    for (const size_t player : {0, 1}) waitOnClock(player, 35);
    server->add({.command = pelko::CMD_PVPUSEITEM, .delay = 0.1});
    askAll("all props");
    for (const size_t player : {0, 1}) waitFor(player, "props", "4 4 4 4 ");
    expectSameBattle();
    // Two players with four props each make 8 requests, though 24 taps were made.
    EXPECT_EQ(server->count(pelko::CMD_PVPUSEITEM), 8);
}

}  // namespace
