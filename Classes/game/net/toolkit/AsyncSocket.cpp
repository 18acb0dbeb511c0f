#include "game/net/toolkit/AsyncSocket.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <cerrno>
#include <chrono>
#include <utility>

namespace GameCom {

namespace {

// What the descriptor is ready for, 0 when the time is over. A signal doesn't end the wait.
int waitUntilReady(int fd, short events, unsigned milliseconds) {
    using namespace std::chrono;
    const auto end = steady_clock::now() + std::chrono::milliseconds(milliseconds);
    pollfd wanted = {fd, events, 0};
    int left = int(milliseconds);
    int count;
    while ((count = ::poll(&wanted, 1, left)) == -1 && errno == EINTR) {
        left = int(std::max(ceil<std::chrono::milliseconds>(end - steady_clock::now()), 0ms).count());
    }
    return count < 0 ? POLLERR : wanted.revents;
}

}  // namespace

bool AsyncSocket::onCreate(const char* address, int port) {
    if (!Socket::onCreate(address, port)) return false;
    if (setnonblocking(mFd, true) != 0) {
        onClose();
        return false;
    }
    // A frame is sent whole or not at all, so the largest one must find room. Small ones must not wait for
    // the peer to confirm the last.
    const int sendBuffer = 256 * 1024;
    const int atOnce = 1;
    ::setsockopt(mFd, SOL_SOCKET, SO_SNDBUF, &sendBuffer, sizeof sendBuffer);
    ::setsockopt(mFd, IPPROTO_TCP, TCP_NODELAY, &atOnce, sizeof atOnce);
    // What a dead line has kept must not arrive once the game has given it up: the answer would reach nobody.
    const linger dropUnsent = {1, 0};
    ::setsockopt(mFd, SOL_SOCKET, SO_LINGER, &dropUnsent, sizeof dropUnsent);
    // Who waits in the server's queue sends nothing, and would never notice that the line is dead.
    setkeepalive(mFd, true, 0, 0, 0);
    for (const auto& [option, value] :
         {std::pair(TCP_KEEPIDLE, 20), {TCP_KEEPINTVL, 5}, {TCP_KEEPCNT, 3}}) {  // seconds, and probes
        ::setsockopt(mFd, IPPROTO_TCP, option, &value, sizeof value);
    }
    return true;
}

bool AsyncSocket::onConnect(const char* host, int port, unsigned wait) {
    if (mFd == -1) return false;
    tcpconnect(mFd, host, port);
    if (!(waitUntilReady(mFd, POLLOUT, wait) & POLLOUT) || geterror(mFd) != 0) return false;
    return getpeeraddr(mFd, nullptr, nullptr) == 0;  // without a network all else looks like success
}

int AsyncSocket::onReceive(void* buffer, int length, unsigned wait) {
    if (!buffer || mFd == -1) return -1;
    const int ready = waitUntilReady(mFd, POLLIN | POLLPRI, wait);
    if (ready == 0) return -2;
    if (ready & POLLPRI) return -1;
    const int received = int(::recv(mFd, buffer, size_t(length), 0));
    return received == -1 && (errno == EAGAIN || errno == EINTR) ? -2 : received;
}

int AsyncSocket::onForceReceive(void* buffer, int length, unsigned wait) {
    setnonblocking(mFd, false);
    const int received = onReceive(buffer, length, wait);
    setnonblocking(mFd, true);
    return received;
}

int AsyncSocket::onSend(const void* data, int length, unsigned wait) {
    if (!data || mFd == -1) return -1;
    const int ready = waitUntilReady(mFd, POLLOUT | POLLPRI, wait);
    if (ready == 0) return 0;
    if (ready == POLLPRI) return -2;
    return ::send(mFd, data, size_t(length), 0) == length ? length : -1;
}

}  // namespace GameCom
