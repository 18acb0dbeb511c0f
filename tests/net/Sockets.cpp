/*
 * Tests AsyncSocket and the plain socket functions beside it on real sockets of the local host.
 * The fixture holds a listening door and, after meet, the accepted peer, which the tests drive
 * with system calls. A receive gives the number of bytes, 0 when the peer has closed, -1 for a
 * failure and -2 when nothing came in time.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <chrono>
#include <string>
#include <thread>

#include "game/net/toolkit/AsyncSocket.h"

using namespace GameCom;

namespace {

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// A socket, and the peer that it is connected to.
class Sockets : public testing::Test {
protected:
    // Port 0 lets the system choose a free one, which getlocaladdr then tells.
    Sockets() : door(tcpsocket("127.0.0.1", 0, true)) {
        listen(door, 8);
        getlocaladdr(door, nullptr, &port);
    }
    ~Sockets() override {
        close(door);
        if (peer != -1) close(peer);
    }
    void meet() {
        ASSERT_TRUE(socket.onCreate(nullptr, 0));
        ASSERT_TRUE(socket.onConnect("127.0.0.1", port));
        // Connecting and accepting work in one thread, since the system completes the connect
        // through the backlog before anybody accepts.
        peer = tcpaccept(door, nullptr, nullptr);
    }
    int receive(unsigned wait = 0) { return socket.onReceive(buffer, sizeof buffer, wait); }

    int door, port = 0, peer = -1;
    AsyncSocket socket;
    char buffer[100];
};

TEST_F(Sockets, tellWhatBecameOfAReceive) {
    EXPECT_EQ(receive(), -1) << "no socket";
    meet();
    EXPECT_EQ(receive(), -2) << "nothing there";
    send(peer, "move", 4, 0);
    EXPECT_EQ(receive(1000), 4);
    EXPECT_EQ(socket.onReceive(nullptr, 4, 0), -1);
    // The exchange leaves -1, so the destructor does not close the number again, which may belong
    // to something else by then.
    close(std::exchange(peer, -1));
    EXPECT_EQ(receive(1000), 0) << "closed";
    EXPECT_FALSE(socket.onCreate(nullptr, 0)) << "one at a time";

    socket.onClose();
    meet();
    // Lingering for zero seconds makes close send a reset instead of an orderly end.
    const linger atOnce = {1, 0};
    setsockopt(peer, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
    close(std::exchange(peer, -1));
    EXPECT_EQ(receive(1000), -1) << "reset";
}

TEST_F(Sockets, sendAllOrFail) {
    meet();
    // The 65535 bytes that a length word can count, and the 2 of the word itself.
    const std::string frame(65537, 'x');
    EXPECT_EQ(socket.onSend(frame.data(), int(frame.size())), int(frame.size()))
        << "the largest frame, unread";
    const std::string flood(64 << 20, 'x');
    // Part of it is out, so the stream is broken off inside the data. The 0 below means that not
    // one byte was taken.
    EXPECT_EQ(socket.onSend(flood.data(), int(flood.size())), -1) << "taken in part";
    EXPECT_EQ(socket.onSend(flood.data(), 1, 30), 0) << "no room";
    close(std::exchange(peer, -1));
    EXPECT_EQ(socket.onSend(flood.data(), 1), -1) << "the peer has gone";
}

TEST_F(Sockets, leaveNothingUnsentBehind) {
    const std::string move = "move", flood(64 << 20, 'x');  // more than the peer has room for
    for (const std::string& last : {move, flood}) {
        meet();
        socket.onSend(last.data(), int(last.size()));
        socket.onClose();
        EXPECT_EQ(recv(peer, buffer, 4, 0), 4) << "what has gone out is heard";
        ssize_t length;
        while ((length = recv(peer, buffer, sizeof buffer, 0)) > 0) {
        }
        // An orderly close would give 0. The reset shows that the unsent rest was thrown away and
        // not sent on after onClose.
        EXPECT_EQ(length, -1) << "reset";
        close(std::exchange(peer, -1));
    }
}

TEST_F(Sockets, connectOnlyToSomebody) {
    close(std::exchange(door, tcpsocket("127.0.0.1", 0, true)));  // bound, but nobody listens
    int deaf = 0;
    getlocaladdr(door, nullptr, &deaf);
    const auto connect = [](const char* host, int port) {
        AsyncSocket socket;
        EXPECT_FALSE(socket.onConnect(host, port)) << "there is no socket yet";
        return socket.onCreate(nullptr, 0) && socket.onConnect(host, port, 300);
    };
    EXPECT_FALSE(connect("127.0.0.1", deaf));
    EXPECT_FALSE(connect("no.such.host.invalid", 80));
    // In a new network namespace even the loopback is down. The thread stays in it, so this has to
    // be the last step here.
    if (unshare(CLONE_NEWNET) != 0) GTEST_SKIP() << "only root can go without a network";
    EXPECT_FALSE(connect("127.0.0.1", 80));
}

TEST_F(Sockets, waitOnThroughSignals) {
    meet();
    struct sigaction ignore = {}, before;
    // A handler that does nothing, because a signal set to SIG_IGN would interrupt no call.
    // Without SA_RESTART each signal breaks into the wait, about 12 times in 60 ms.
    ignore.sa_handler = [](int) {};
    sigaction(SIGALRM, &ignore, &before);
    const itimerval often = {{0, 5000}, {0, 5000}}, never = {};
    setitimer(ITIMER_REAL, &often, nullptr);
    const double start = now();
    EXPECT_EQ(receive(60), -2);
    EXPECT_GE(now() - start, 0.059);
    // The timer stops first, because SIGALRM would end the process under its default action.
    setitimer(ITIMER_REAL, &never, nullptr);
    sigaction(SIGALRM, &before, nullptr);
}

TEST_F(Sockets, takeDescriptorsOfAnyNumber) {
    meet();
    rlimit limit;
    getrlimit(RLIMIT_NOFILE, &limit);
    if (limit.rlim_max <= 2000) GTEST_SKIP();
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
    const int low = socket.onDetach();
    EXPECT_EQ(socket.onDetach(), -1);
    EXPECT_FALSE(socket.onAttach(-1));
    // 2000 is beyond the 1024 descriptors that select can take. The copy keeps the connection open
    // when low is closed.
    ASSERT_TRUE(socket.onAttach(fcntl(low, F_DUPFD, 2000)));
    close(low);
    EXPECT_EQ(receive(), -2);
    send(peer, "move", 4, 0);
    EXPECT_EQ(socket.onForceReceive(buffer, sizeof buffer), 4);
    EXPECT_EQ(socket.onSend("yes", 3), 3);
}

TEST_F(Sockets, knowTheirAddresses) {
    meet();
    char address[16];
    int here = 0, there = 0;
    // An accepted socket has the port of its door, while the other side has one chosen by the
    // system.
    EXPECT_EQ(getlocaladdr(peer, address, &there), 0);
    EXPECT_STREQ(address, "127.0.0.1");
    EXPECT_EQ(there, port);
    EXPECT_EQ(getpeeraddr(peer, address, &here), 0);
    EXPECT_NE(here, port);
    EXPECT_EQ(setkeepalive(peer, true, 1, 2, 3), 0);
    EXPECT_EQ(geterror(peer), 0);
    for (const int result :
         {getpeeraddr(-1, address, &here), setnonblocking(-1, true), setreuseaddr(-1, true),
          tcpconnect(-1, "127.0.0.1", port), tcpaccept(-1, nullptr, nullptr)}) {
        EXPECT_EQ(result, -1);
    }
}

TEST(Datagrams, goThereAndBack) {
    const int here = udpsocket("127.0.0.1", 0, false), there = udpsocket("127.0.0.1", 0, false);
    int port = 0, from = 0;
    getlocaladdr(there, nullptr, &port);
    getlocaladdr(here, nullptr, &from);
    EXPECT_EQ(udpsendto(here, "127.0.0.1", port, "hello", 5, 0), 5);
    char address[16], buffer[10];
    unsigned sender = 0;
    EXPECT_EQ(udprecvfrom(there, address, &sender, buffer, sizeof buffer, 0), 5);
    EXPECT_EQ(std::string(buffer, 5) + address, "hello127.0.0.1");
    EXPECT_EQ(int(sender), from);
    EXPECT_EQ(udprecvfrom(there, address, &sender, buffer, sizeof buffer, MSG_DONTWAIT), -1);
    // The failed call has overwritten the sender of the datagram before.
    EXPECT_STREQ(address, "0.0.0.0");
    EXPECT_EQ(sender, 0u);
    close(here);
    close(there);
}

}  // namespace
