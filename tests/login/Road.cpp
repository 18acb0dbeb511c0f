/*
 * Starts the built program as a child process, follows it by its log until the hub and ends it
 * with a signal. A file in the data folder tells it where the server is, so a test chooses between
 * a running TestServer and an address without one. The folder outlives each start: what one run
 * saved is what the next begins with, unless the test removes or replaces it. Results are read
 * from the log, the save file and the server's record.
 */
#include <gmock/gmock.h>
#include <signal.h>

#include <functional>

#include "SaveData.pb.h"
#include "host/Program.h"
#include "server/TestServer.h"

using testing::ElementsAre;
using testing::EndsWith;

namespace {

// The built program, from its logo to the hub.
class Road : public Program {
protected:
    Road() { setenv("ASAN_OPTIONS", "detect_leaks=0", 1); }  // the Java machine keeps some to the end

    static constexpr const char *syncPage = "massageType=[40]", *hub = "massageType=[5]";

    // Something may happen in the hub before the player leaves.
    void playToHub(const std::string& server, const std::function<void()>& happen = {}) {
        const std::string resources = folder.path + "data/Resources/";
        std::filesystem::create_directories(resources);
        std::ofstream(resources + "dir_url.json") << R"({"default": ")" << server << "\"}";
        // A test may start the program several times in one folder, and lines of an earlier run
        // must not count for this one.
        std::filesystem::remove(folder.path + "log.txt");
        start({"--headless", "--speed", "4", "--level", "0", "--data", folder.path});
        waitFor(hub);
        // The program still runs here, so this is the place to wait for whatever has to be
        // finished before the signal ends it.
        if (happen) happen();
        kill(child, SIGINT);
        EXPECT_EQ(end(), 0) << log;
        EXPECT_TRUE(logFile(hub));
    }
};

TEST_F(Road, LeadsFromTheLogoOverTheServersToTheHub) {
    TestServer server;
    playToHub(server.address());
    EXPECT_TRUE(logFile(syncPage));
    playToHub(server.address());
    EXPECT_TRUE(logFile(syncPage));

    std::vector<int> commands;
    for (const auto& request : server.requests()) {
        // The commands are compared by number: all up to the entry, and the request for the
        // player's data. Heartbeats are dropped because their count depends on time.
        const bool isOfTheRoad =
            request.command <= pelko::CMD_ENTERSERVER || request.command == pelko::CMD_GETPLAYERDATA;
        if (isOfTheRoad && request.command != pelko::CMD_HEARTBEAT) commands.push_back(request.command);
    }
    // The first start makes four requests, the second only the last two: it goes to the game
    // server without asking directory and login again.
    EXPECT_THAT(commands,
                ElementsAre(pelko::CMD_GETSERVER, pelko::CMD_LOGIN, pelko::CMD_ENTERSERVER,
                            pelko::CMD_GETPLAYERDATA, pelko::CMD_ENTERSERVER, pelko::CMD_GETPLAYERDATA));
    EXPECT_THAT(server.player(1001).openId, EndsWith(folder.path));  // each folder is a player of its own
}

// He gets in when his hub stands already, and the server's copy names a game server that has moved since.
TEST_F(Road, ANewPhoneGetsThePlayersRecordAndStaysOnline) {
    TestServer server;
    playToHub(server.address());
    Player player = server.player(1001);
    pelko::UserData record;
    record.set_version(1);
    record.set_gold(5000);
    record.set_maxopencheckpoint(1160);
    record.set_uin(player.uin);
    record.set_openid(player.openId);
    pelko::LoginData& way = *record.mutable_logindata();
    way.set_lastservertime(0);
    // Nothing of the test server is at port 1. The last check of this test wants the real address
    // in place of this one, on the phone and on the server.
    way.set_gameservername("gamed0");
    way.set_loginserverdir("127.0.0.1:1");
    way.set_gameserverdir("127.0.0.1:1");
    player.record = record.SerializeAsString();
    server.setPlayer(player);

    // Without its save the phone is new, while the server still has the record with 5000 diamonds.
    std::filesystem::remove(folder.path + "userdata.db");
    // Swallows one entry request, so that this run reaches the hub without the server.
    server.add({.command = pelko::CMD_ENTERSERVER, .times = 1, .isSilent = true});
    playToHub(server.address(), [&] {
        EXPECT_FALSE(logFile(syncPage));
        // The first run made one entry request, so the second is this run's. Waits for it at most
        // 6000 times 10 ms, a minute, and then gives the withheld answer by hand.
        for (int i = 0; i < 6000 && server.count(pelko::CMD_ENTERSERVER) < 2; ++i) usleep(10000);
        pelko::S2ClientMsg entered;
        entered.mutable_enterserver_resp()->set_overload(0);
        server.send(player.uin, pelko::CMD_ENTERSERVER, entered);
        waitFor("doUploadSaveDataRsp");
    });

    playToHub(server.address());
    EXPECT_TRUE(logFile(syncPage)) << "online again";
    std::ifstream file(folder.path + "userdata.db", std::ios::binary);
    for (const std::string& save :
         {std::string(std::istreambuf_iterator<char>(file), {}), server.player(1001).record}) {
        // Parsing clears the message first, so nothing of the record set up above can make these
        // checks pass.
        ASSERT_TRUE(record.ParseFromString(save));
        EXPECT_EQ(record.gold(), 5000u);
        EXPECT_EQ(record.maxopencheckpoint(), 1160u);
        EXPECT_EQ(record.logindata().gameserverdir(), server.address());
    }
}

// A player has won something on a new phone without a network, and the server has a copy of his record, with
// that version.
class NewPhone : public Road, public testing::WithParamInterface<int> {
protected:
    static constexpr uint32_t basket = 10001;
    static constexpr uint32_t level = 1010;  // he took its gift on both phones: 20 diamonds and a basket

    static void give(pelko::UserData& record, uint32_t diamonds, uint32_t baskets, uint32_t highestLevel) {
        record.set_gold(diamonds);
        record.set_maxopencheckpoint(highestLevel);
        record.add_awarddata()->set_id(level);
        record.mutable_awarddata(0)->set_receive(1);
        record.add_propdata()->set_id(basket);
        // The basket was added at the end of the list, which is where rbegin points.
        record.mutable_propdata()->rbegin()->set_count(baskets);
    }
    pelko::UserData save() const {
        std::ifstream file(folder.path + "userdata.db", std::ios::binary);
        pelko::UserData record;
        EXPECT_TRUE(record.ParseFromIstream(&file));
        return record;
    }
};

TEST_P(NewPhone, AndServerEndWithAllThatWasThereOrWon) {
    playToHub("127.0.0.1:1");
    pelko::UserData phone = save(), copy, both, damaged;
    // The level's gift is in both records but may count only once: 5000 + 50 - 20 = 5030 diamonds
    // and 140 + 3 - 1 = 142 baskets. The highest level is the greater of 1010 and 1160.
    give(phone, 20 + 30, 1 + 2, level);
    give(copy, 5000, 140, 1160);
    copy.set_uin(1001);
    copy.set_openid(phone.openid());
    copy.set_version(GetParam());
    damaged.set_gold(5030 + 100);  // broken off behind the diamonds, of which some were paid since the upload

    TestServer server;
    struct Start {
        const char* what;
        // References, because the later rows name a record that is still empty when the list is
        // made. The first round fills it, so that round has to stay first.
        const pelko::UserData &phone, &server;
        uint32_t diamonds = 5030;
    };
    // Whichever side already has the sum, the 30 diamonds won must not be added again: 5030 stays
    // 5030. In the last row the phone's 5130 diamonds stand, and baskets and level come from the
    // server.
    for (const Start& start : {Start{"with a network at last", phone, copy},
                               {"killed before the upload", both, copy},
                               {"killed before the save, or an old backup", phone, both},
                               {"half a save", damaged, both, 5130}}) {
        SCOPED_TRACE(start.what);
        server.setPlayer({1001, phone.openid(), "", start.server.SerializeAsString()});
        folder.write("userdata.db", start.phone.SerializeAsString());
        // Ending the program before the upload is answered could leave the old record on the
        // server.
        playToHub(server.address(), [this] { waitFor("doUploadSaveDataRsp"); });
        pelko::UserData uploaded;
        ASSERT_TRUE(uploaded.ParseFromString(server.player(1001).record));
        for (const pelko::UserData& record : {save(), uploaded}) {
            EXPECT_EQ(record.gold(), start.diamonds);
            EXPECT_EQ(record.propdata(0).count(), 142u);
            EXPECT_EQ(record.maxopencheckpoint(), 1160u);
        }
        both = uploaded;
    }
}

// The outcome has to be the same whatever version the server's copy bears.
INSTANTIATE_TEST_SUITE_P(ACopyWithVersion, NewPhone, testing::Values(0, 1, 12));

TEST_F(Road, LeadsToTheHubWithoutAServer) {
    playToHub("127.0.0.1:1");
    EXPECT_FALSE(logFile(syncPage));
}

}  // namespace
