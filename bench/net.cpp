/*
 * Measures the client's network code in two directions: blocks of bytes go through NetManager to a
 * registered listener, and requests travel to a LocalServer on the loopback address and back.
 * Incoming frames end in Answers, whose counter tells a benchmark that they have arrived. The
 * connected benchmarks call Session::update() themselves, as no game loop runs here. They share
 * one NetManager, so each disconnects before it returns.
 */
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <string>
#include <thread>
#include <vector>

#include "game/app/Singleton.h"
#include "game/net/BaseProxy.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "game/net/Session.h"
#include "game/net/toolkit/AsyncSocket.h"
#include "server/Frames.h"
#include "server/LocalServer.h"

// The frames that the game takes apart per second, beside a bare parse of their envelopes; and the way of a
// request to the server and back, frame by frame, beside a bare echo over the same kind of socket. Each frame
// that is taken apart also writes a line to the log.

namespace {

NetManager& net() {
    return *Singleton<NetManager>::Get();
}

struct Answers : BaseProxy {
    // Registers itself, so constructing one is enough to have the frames of that command end up in
    // DoRsp.
    explicit Answers(int command) { net().RegCmdListener(command, this, true); }
    void DoRsp(NetPack&) override { ++count; }
    int count = 0;
};

// Used by takeApart and bareParse alike, so that their items per second can be compared.
constexpr int framesPerBlock = 20;

// Snapshots of a match's buildings, as they come every few seconds.
pelko::S2ClientMsg snapshot() {
    pelko::S2ClientMsg message;
    pelko::CSPvpMapResp& map = *message.mutable_map_resp();
    map.set_ts(1577880000);
    for (int i = 0; i < 30; ++i) {
        pelko::CSMapData& building = *map.add_data();
        building.set_buildid(i);
        building.set_type(2);
        building.set_level(1);
        // The camps alternate between 5 and 6, fifteen buildings each.
        building.set_camp(5 + i % 2);
        building.set_num(20 + i);
    }
    return message;
}

void takeApart(benchmark::State& state) {
    Answers answers(pelko::CMD_MAP);
    std::string block;
    for (int i = 0; i < framesPerBlock; ++i) block += Frames::write(pelko::CMD_MAP, snapshot());
    // The block holds whole frames only, so no pass leaves a piece of one behind for the next.
    for (auto _ : state) net().RecvPkg(block.data(), int(block.size()));
    // Checks that the listener got all of them: 100 passes must give 2,000.
    if (answers.count != state.iterations() * framesPerBlock) state.SkipWithError("frames were lost");
    state.SetItemsProcessed(answers.count);
}

void bareParse(benchmark::State& state) {
    const std::string envelope = snapshot().SerializeAsString();
    for (auto _ : state) {
        for (int i = 0; i < framesPerBlock; ++i) {
            pelko::S2ClientMsg message;
            // The result isn't used otherwise, and the compiler could drop the parse without this.
            benchmark::DoNotOptimize(message.ParseFromString(envelope));
        }
    }
    state.SetItemsProcessed(state.iterations() * framesPerBlock);
}

void request(benchmark::State& state) {
    // About a sixtieth of a second. Answers are noticed only once per frame, so the measured time
    // grows in steps of this length.
    const auto frame = std::chrono::microseconds(16667);
    LocalServer server([&](const std::string& complaint) { state.SkipWithError(complaint.c_str()); });
    Answers answers(pelko::CMD_GETSERVER);
    net().InitNetConnection("127.0.0.1", uint16_t(server.port()));
    for (auto _ : state) {
        NetPack pack;
        net().GenRqstMsgHead(pack.getMsgHead(), pelko::CMD_GETSERVER);
        pack.getC2SMsg().mutable_getserver_req()->set_openid("me");
        net().SendPkg(pack, false, false);
        // Sleeps before it updates, so a request takes at least one frame even if the answer is
        // there at once.
        for (const int before = answers.count; answers.count == before;) {
            std::this_thread::sleep_for(frame);
            Singleton<Session>::Get()->update();
        }
    }
    net().DisConnect();
}

void idleFrame(benchmark::State& state) {
    LocalServer server([&](const std::string& complaint) { state.SkipWithError(complaint.c_str()); });
    net().InitNetConnection("127.0.0.1", uint16_t(server.port()));
    while (!net().IsConnect()) Singleton<Session>::Get()->update();
    // The connection was completed before this loop, so only updates without a pending request are
    // timed.
    for (auto _ : state) Singleton<Session>::Get()->update();
    net().DisConnect();
}

void bareEcho(benchmark::State& state) {
    // Port 0 lets the system choose a free one, which getlocaladdr then reads back.
    const int door = GameCom::tcpsocket("127.0.0.1", 0, true);
    listen(door, 1);
    int port = 0;
    GameCom::getlocaladdr(door, nullptr, &port);
    std::thread echo([door] {
        const int peer = GameCom::tcpaccept(door, nullptr, nullptr);
        char buffer[100];
        // recv returns 0 once the other side has closed, and that ends the thread.
        for (ssize_t length; (length = recv(peer, buffer, sizeof buffer, 0)) > 0;)
            send(peer, buffer, length, 0);
        close(peer);
    });
    GameCom::AsyncSocket socket;
    if (!socket.onCreate(nullptr, 0) || !socket.onConnect("127.0.0.1", port)) state.SkipWithError("no echo");
    char buffer[20] = {};
    for (auto _ : state) {
        socket.onSend(buffer, sizeof buffer);
        socket.onReceive(buffer, sizeof buffer);
    }
    // Closing comes before the join: the echo thread sits in recv until then, and the join would
    // wait forever.
    socket.onClose();
    echo.join();
    close(door);
}

}  // namespace

BENCHMARK(idleFrame);
BENCHMARK(takeApart);
BENCHMARK(bareParse);
// Real time, because the thread sleeps through most of a request and processor time would leave
// that out.
BENCHMARK(request)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(bareEcho)->Unit(benchmark::kMillisecond)->UseRealTime();

BENCHMARK_MAIN();
