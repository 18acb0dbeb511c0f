#include <gmock/gmock.h>
#include <signal.h>

#include "host/Program.h"
#include "server/TestServer.h"

using testing::ElementsAre;

namespace {

// The built program, from its logo to the hub.
class Road : public Program {
protected:
    Road() { setenv("ASAN_OPTIONS", "detect_leaks=0", 1); }  // the Java machine keeps some to the end

    static constexpr const char *syncPage = "massageType=[40]", *hub = "massageType=[5]";

    void playToHub(const std::string& server) {
        const std::string resources = folder.path() + "data/Resources/";
        std::filesystem::create_directories(resources);
        std::ofstream(resources + "dir_url.json") << R"({"default": ")" << server << "\"}";
        std::filesystem::remove(folder.path() + "log.txt");
        start({"--headless", "--level", "0", "--data", folder.path()});
        waitFor(hub);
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
        const bool isOfTheRoad = request.command <= 502 || request.command == 803;
        if (isOfTheRoad && request.command != 501) commands.push_back(request.command);
    }
    EXPECT_THAT(commands, ElementsAre(200, 500, 502, 803, 502, 803));
}

TEST_F(Road, LeadsToTheHubWithoutAServer) {
    playToHub("127.0.0.1:1");
    EXPECT_FALSE(logFile(syncPage));
}

}  // namespace
