/*
 * Drives the client's connection against a local server through requests, cut and broken frames,
 * the queue, reconnects and failures. Most tests begin with enterGame, which opens a fresh
 * connection and clears the answers; then they send requests, step the session until enough
 * answers are there and compare the commands. In these lists 502 is the entry, 507 a rename and
 * 803 a download. Faults added to the server shape its answers.
 */
#include <chrono>
#include <random>

#include "Online.h"

using namespace pelko;
using namespace std::string_literals;
using testing::ElementsAre;
using testing::Pair;

namespace {

// Builds a frame as the server sends it. The length includes the two bytes of the command: an
// envelope of 5 bytes for command 507 is preceded by 00 07 01 FB.
std::string frame(int command, const std::string& envelope) {
    const size_t length = envelope.size() + 2;
    return std::string{char(length >> 8), char(length), char(command >> 8), char(command)} + envelope;
}

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

class Connection : public Online {
protected:
    // Needs answers.commands to be empty, or an older answer passes for the one to the entry. A
    // failed assertion leaves only this method, and the test goes on.
    void enterGame() {
        net().DisConnect();
        connect();
        enter();
        ASSERT_TRUE(hasAnswers(1));
        answers.commands.clear();
    }
    std::vector<int> asked() {
        std::vector<int> commands;
        for (const auto& request : server.requests()) commands.push_back(request.command);
        return commands;
    }
};

TEST_F(Connection, carriesRequestsAndAnswersInTheirOrder) {
    enterGame();
    rename("first");
    rename("second");
    download();
    ASSERT_TRUE(hasAnswers(3));
    EXPECT_THAT(answers.commands, ElementsAre(507, 507, 803));
    EXPECT_EQ(server.player(7).name, "second");
}

TEST_F(Connection, keepsWhatIsAskedWhileThereIsNone) {
    // Requests made without a connection wait for the next connect and go out in their order. They
    // open no connection themselves, as the five frames below show.
    rename("kept");
    rename("dropped");  // the same command waits already
    enter();
    for (int i = 0; i < 5; ++i) step();
    EXPECT_FALSE(net().IsConnect());
    EXPECT_FALSE(net().IsConnecting());

    connect();
    EXPECT_TRUE(net().IsConnecting());
    ASSERT_TRUE(hasAnswers(1));
    EXPECT_TRUE(net().IsConnect());
    EXPECT_FALSE(net().IsConnecting());
    EXPECT_THAT(asked(), ElementsAre(507, 502));
    EXPECT_EQ(server.requests()[0].message.changename_req().name(), "kept");
}

TEST_F(Connection, joinsFramesThatTheNetworkCuts) {
    enterGame();
    rename("a name");
    ASSERT_TRUE(hasAnswers(1));
    server.setPlayer({.uin = 7, .record = "a small record"});
    // Head, tag and length of the inner message, its ret, tag and length of the record, and 14
    // letters make 25 bytes. The cut falls at 1 to 24, and the rename behind it shows that the
    // next frame is still found.
    const size_t size = 4 + 3 + 2 + 2 + 14;
    for (size_t cut = 1; cut < size; ++cut) {
        server.clearFaults();
        server.add({.pieces = {cut}, .gap = 0.005});
        answers.commands.clear();
        download();
        rename("another");
        ASSERT_TRUE(hasAnswers(2)) << cut;
        EXPECT_THAT(answers.commands, ElementsAre(803, 507)) << cut;
    }

    std::mt19937 random(1);
    // The length word becomes 60013, still below 65535: 60000 letters, 4 bytes for their tag and
    // length, 2 for ret, 5 for tag and length of the inner message and 2 for the command.
    std::string record(60000, 0);
    for (char& letter : record) letter = char('a' + random() % 26);
    server.setPlayer({.uin = 7, .record = record});
    for (int i = 0; i < 20; ++i) {
        server.clearFaults();
        // The first piece has 0 to 4 bytes, so it ends within the head or right behind it.
        server.add({.pieces = {random() % 5, random() % 60000, random() % 100}, .gap = 0.005});
        answers.commands.clear();
        download();
        ASSERT_TRUE(hasAnswers(1));
        EXPECT_EQ(answers.last.getplayerdata_resp().playerdata(), record);
    }
}

TEST_F(Connection, goesOnAfterBadFrames) {
    const std::string good = frame(507, "\xAA\x02\x02\x08\x00"s),
                      last = frame(803, "\x82\x05\x04\x08\x00\x12\x00"s);
    // The bytes take the place of the server's own answer to download. An unreadable frame costs
    // what follows it in the block but not the connection, while a frame without a listener costs
    // only itself.
    const struct {
        std::string bytes;
        std::vector<int> arrive;
    } cases[] = {
        {good + good + last, {507, 507, 803}},
        {good + frame(507, "\xAA\x02\x00"s) + good, {507}},  // a required field is missing
        {good + frame(507, "\xAA\x02\x02\x08\x00\xF8\x07\x01"s) + last, {507, 507, 803}},  // an unknown one
        {good + frame(507, "\xAA\x02\x04\x08\x00\x08\x00"s) + last, {507, 507, 803}},      // one sent twice
        {good + "\x00\x00\x01\xFB"s + good, {507}},
        {good + "\x00\x01\x01\xFB"s + good, {507}},
        {good + frame(999, "") + good, {507, 507}},  // nobody listens to it
    };
    enterGame();
    for (const auto& [bytes, arrive] : cases) {
        SCOPED_TRACE(testing::PrintToString(bytes));
        server.clearFaults();
        server.add({.command = 803, .times = 1, .bytes = bytes});
        answers.commands.clear();
        download();
        ASSERT_TRUE(hasAnswers(arrive.size()));
        // The answer to this comes after the block and proves that reading has found its place
        // again.
        rename("next");
        ASSERT_TRUE(hasAnswers(arrive.size() + 1));
        EXPECT_EQ(answers.commands.back(), 507);
        answers.commands.pop_back();
        EXPECT_EQ(answers.commands, arrive);
    }

    // Such a long frame never comes whole. The way out is a new connection, which knows nothing of it.
    server.clearFaults();
    // Promises 65535 bytes after the length word, so the next answer is taken for the rest of this
    // frame.
    server.add({.times = 1, .bytes = "\xFF\xFF\x01\xFB"s});
    answers.commands.clear();
    download();
    rename("swallowed");
    // A short limit, as here the frames are expected to run out.
    EXPECT_FALSE(stepUntil([&] { return !answers.commands.empty(); }, 100));
    net().DisConnect();
    enterGame();
}

TEST_F(Connection, waitsInTheQueueOfAFullServer) {
    Answers queue{503, 504, 505, 506};
    // Each answer overwrites last, so every number has to be seen before the next one comes.
    const auto ahead = [&] { return queue.last.queue_req().remain_num(); };
    server.setQueue(3);
    enterGame();
    EXPECT_EQ(answers.last.enterserver_resp().wait_num(), 3u);
    EXPECT_TRUE(stepUntil([&] { return ahead() == 2; }));
    EXPECT_TRUE(stepUntil([&] { return ahead() == 1; }));
    EXPECT_TRUE(stepUntil([&] { return queue.last.has_canenter_req(); }));
    EXPECT_FALSE(server.player(7).isIn);
    // Being allowed in is not yet being in: the player enters only with this request.
    ask(CMD_DIRECTENTER, [](auto& message) { message.mutable_directenter_req()->set_uin(7); });
    EXPECT_TRUE(stepUntil([&] { return queue.last.directenter_resp().ret() == 1; }));
    EXPECT_TRUE(server.player(7).isIn);
}

TEST_F(Connection, movesOnToTheNextServerInsideAnAnswer) {
    enterGame();
    // The extra byte looks like the start of another frame. If it were kept for the new
    // connection, it would form 01 00, a length of 256, with the first byte of the next frame.
    server.add({.command = 803, .times = 1, .bytes = frame(803, "\x82\x05\x04\x08\x00\x12\x00"s) + "\x01"});
    answers.react = [&] {
        answers.react = nullptr;
        net().DisConnect();
        rename("waits");
        connect();
        enter();
    };
    const auto update = [&] {
        session().update();
        return answers.commands.size() == 1;
    };
    download();
    ASSERT_TRUE(stepUntil(update));
    EXPECT_NE(session().getState(), Session::SS_DISCONNECTED) << "the connect begins in the same frame";
    ASSERT_TRUE(hasAnswers(2)) << "what was left of the old connection is forgotten";
    EXPECT_EQ(answers.commands.back(), 502);
    EXPECT_EQ(server.connections(), 2);
}

TEST_F(Connection, isMadeOnceWhenAskedForTwice) {
    // No frame runs between these calls, so the server gets to see a single connection.
    for (int i = 0; i < 2; ++i) {
        net().DisConnect();
        connect();
    }
    enter();
    ASSERT_TRUE(hasAnswers(1));
    EXPECT_EQ(server.connections(), 1);

    connect();  // without letting go of the old one
    rename("dropped before the entry");
    enter();
    // The first entry counts too, as the answers were not cleared.
    ASSERT_TRUE(hasAnswers(2));
    EXPECT_EQ(server.connections(), 2);
}

TEST_F(Connection, isOverWhenEitherSideEndsIt) {
    for (const auto end : {Fault::hangUp, Fault::reset}) {
        answers.commands.clear();
        enterGame();
        server.drop(end);
        ASSERT_TRUE(stepUntil([] { return !net().IsConnect(); }));
    }
    server.setDoor(LocalServer::isClosed);
    connect();
    rename("dropped with the failed connect");
    ASSERT_TRUE(stepUntil([] { return !net().IsConnecting(); }));
    EXPECT_FALSE(net().IsConnect());
    server.setDoor(LocalServer::isOpen);

    // Counted before the door's next visitors, to show that the rename of the failed connect is
    // not sent later.
    const int requests = server.count(CMD_CHANGENAME);
    enterGame();
    net().DisConnect();
    EXPECT_FALSE(net().IsConnect());
    net().ReConnect();
    enter();
    ASSERT_TRUE(hasAnswers(1));
    EXPECT_EQ(server.count(CMD_CHANGENAME), requests);
}

TEST_F(Connection, toASilentHostHoldsNobodyUp) {
    TestServer silent;
    silent.setDoor(LocalServer::isSilent);
    net().InitNetConnection("127.0.0.1", uint16_t(silent.port()));
    for (int i = 0; i < 20; ++i) step();
    EXPECT_EQ(session().getState(), Session::SS_CONNECTING);

    // The old connect would go on for three seconds.
    const double start = now();
    net().DisConnect();
    enterGame();
    // Below the three seconds, so the old connect was given up and not waited for.
    EXPECT_LT(now() - start, 2);
}

// Whatever is asked for in whatever moment: the next connection is a whole one.
TEST_F(Connection, survivesAnyOrderOfEvents) {
    std::mt19937 random(testing::UnitTest::GetInstance()->random_seed() + 1);
    for (int round = 0; round < 300; ++round) {
        switch (random() % 8) {
            case 0:
                net().DisConnect();
                break;
            case 1:
                connect();
                break;
            case 2:
                server.drop(random() % 2 ? Fault::hangUp : Fault::reset);
                break;
            case 3:
                net().DisConnect();
                connect();
                enter();
                break;
            case 4:
                net().ReConnect();
                break;
            default:
                rename("x");
                download();
        }
        // With 0 frames several events pile up before the next update.
        for (int frames = int(random() % 4); frames > 0; --frames) {
            session().update();
            usleep(random() % 500);
        }
    }
    net().DisConnect();
    // Late answers from the rounds above would otherwise satisfy enterGame at once.
    answers.commands.clear();
    enterGame();
}

}  // namespace
