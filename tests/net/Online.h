/*
 * Gives the network tests a listener that records what arrives and a fixture that drives the
 * game's client against a TestServer. Requests go from ask through NetManager, and answers reach
 * Answers while step updates the session. Since connect only begins a connection, a test has to
 * step on until its condition holds.
 */
#pragma once

#include <gmock/gmock.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/net/BaseProxy.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "game/net/Session.h"
#include "server/TestServer.h"

// Notes the answers that it gets, by the field that they came in.
class Answers : public BaseProxy {
public:
    explicit Answers(std::initializer_list<int> commands) {
        for (const int command : commands) Singleton<NetManager>::Get()->RegCmdListener(command, this, true);
    }
    void DoRsp(NetPack& pack) override {
        commands.push_back(pack.getMsgHead().command);
        last = pack.getS2CMsg();
        // Runs last, so that it finds this answer already noted.
        if (react) react();
    }
    // An answer with an error ends here and not in DoRsp. Returning true lets the game show the
    // player the text for it.
    bool fault(const pelko::CSErrorMsg& error) override {
        errors.push_back(int(error.errcode()));
        return isForPlayer;
    }

    std::vector<int> commands, errors;
    pelko::S2ClientMsg last;
    std::function<void()> react;
    bool isForPlayer = false;
};

// The game's side of the network, stepped frame by frame, and a server.
class Online : public testing::Test {
protected:
    static NetManager& net() { return *Singleton<NetManager>::Get(); }
    static Session& session() { return *Singleton<Session>::Get(); }

    void connect() { net().InitNetConnection("127.0.0.1", uint16_t(server.port())); }
    static void ask(int command, const std::function<void(pelko::C2ServerMsg&)>& fill) {
        NetPack pack;
        net().GenRqstMsgHead(pack.getMsgHead(), command);
        fill(pack.getC2SMsg());
        net().SendPkg(pack, false, false);
    }
    static void enter() {
        ask(pelko::CMD_ENTERSERVER, [](auto& message) {
            message.mutable_enterserver_req()->set_uin(7);
            message.mutable_enterserver_req()->set_openid("me");
            message.mutable_enterserver_req()->set_retry(0);
        });
    }
    static void rename(const std::string& name) {
        ask(pelko::CMD_CHANGENAME, [&](auto& message) { message.mutable_changename_req()->set_name(name); });
    }
    static void download() {
        ask(pelko::CMD_GETPLAYERDATA, [](auto& message) { message.mutable_getplayerdata_req(); });
    }

    static void step() {
        session().update();
        usleep(1000);
    }
    // Gives up after the given number of frames, which at 1 ms of sleep each take at least 5
    // seconds by default. The condition is asked once more for the result, so it must still hold
    // then.
    template <class Condition>
    static bool stepUntil(const Condition& isTrue, int frames = 5000) {
        while (!isTrue() && frames-- > 0) step();
        return isTrue();
    }
    // Counts from the last time that answers.commands was cleared, and leaves out the errors.
    bool hasAnswers(size_t count) {
        return stepUntil([&] { return answers.commands.size() >= count; });
    }

    TestServer server;
    Answers answers{pelko::CMD_ENTERSERVER, pelko::CMD_CHANGENAME, pelko::CMD_GETPLAYERDATA};
};
