#pragma once

#include <unistd.h>

#include <climits>
#include <fstream>
#include <vector>

#include "engine/stage/Scheduler.h"
#include "engine/ui/Text.h"
#include "game/app/listenToServer.h"
#include "game/app/shortcuts.h"
#include "game/login/LoginProxy.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "game/net/Session.h"
#include "game/user/SyncControl.h"
#include "screens/GameScreen.h"
#include "server/TestServer.h"

// The real game, and a server that it finds as directory, login and game server.
class OnlineGame : public GameScreen {
public:
    // At the end of each frame: the game's time stands still while its worker or the server has something to
    // do, however busy the machine is. Neither has for ever: a connect gives up after three seconds, and what
    // the server withholds or delays on purpose isn't waited for.
    void update(float) {
        const auto isWorking = [] {
            const Session::eSocketState state = Singleton<Session>::Get()->getState();
            return state == Session::SS_CONNECTING || state == Session::SS_SENDING;
        };
        while (isWorking() || server.isBusy()) usleep(100);
    }

protected:
    OnlineGame() {
        listenToServer();
        writeDirectory(saves.path, server.address());
        Singleton<ResManager>::Get()->setUpdateResPath();
        player().setOpenID("me");
        control().init();
        control().setSyncSaveDataOver(true);
        engine::Scheduler::get().everyFrame(this, INT_MAX);
    }
    ~OnlineGame() override { engine::Scheduler::get().stopEveryFrame(this); }

    // Where the game looks for the address before its own files.
    static void writeDirectory(const std::string& data, const std::string& address) {
        std::filesystem::create_directories(data + "/data/Resources");
        std::ofstream(data + "/data/Resources/dir_url.json") << R"({"default": ")" << address << "\"}";
    }

    // What the server delays needs real time: a millisecond for each frame, however long that is in the game.
    static void step(float seconds = engine::frameInterval) {
        GameScreen::step(seconds);
        usleep(1000);
    }
    template <class Condition>
    static bool stepUntil(const Condition& isTrue, float seconds = engine::frameInterval, int frames = 5000) {
        while (!isTrue() && frames-- > 0) step(seconds);
        return isTrue();
    }
    // For the server's answer, without any time of the game running out meanwhile.
    template <class Condition>
    static bool await(const Condition& isTrue) {
        return stepUntil(isTrue, 0.002f, 20000);
    }
    static bool getsTip() {  // soon: a text that floats over everything, for two seconds
        return stepUntil([] {
            const auto shown = engine::Stage::get().overlay()->childrenInOrder();
            return dynamic_cast<engine::Text*>(shown.back().get()) != nullptr;
        });
    }
    static bool isInside() {
        return net().IsConnect() && login().getServerState() == LoginProxy::SERVER_GAME;
    }
    static void enter() {
        login().sendGetServerRqst(false);
        ASSERT_TRUE(stepUntil(isInside));
    }
    // To a server that has let the player in, and from then on hears everything and says nothing.
    void connect() {
        server.add({.isSilent = true});
        net().InitNetConnection("127.0.0.1", static_cast<uint16_t>(server.port()));
        ASSERT_TRUE(stepUntil([] { return net().IsConnect(); }));
        NetPack entry;
        entry.getS2CMsg().mutable_enterserver_resp()->set_overload(0);
        login().DoRsp(entry);
        login().setConnTimes(1000);  // no heartbeat will be answered
    }
    std::vector<int> commands() const {  // that the server has heard, in their order
        std::vector<int> all;
        for (const auto& request : server.requests()) all.push_back(request.command);
        return all;
    }

    static LoginProxy& login() { return *Singleton<LoginProxy>::Get(); }
    static NetManager& net() { return *Singleton<NetManager>::Get(); }
    static SyncControl& control() { return *Singleton<SyncControl>::Get(); }

    TestServer server;
};
