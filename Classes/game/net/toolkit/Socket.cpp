/*
 * Wraps the system's IPv4 socket calls in free functions, and adds a class that holds one
 * descriptor. Address carries a sockaddr_in with its size, so that one object can be handed to the
 * system or filled in by it. The free functions leave ownership of a descriptor to the caller.
 * Socket keeps its own in an atomic that is -1 when empty, and closes it by way of onDetach, which
 * takes it out first.
 */
#include "game/net/toolkit/Socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <string>

namespace GameCom {

namespace {

// An IPv4 address as the system's calls take it.
struct Address {
    Address() = default;
    Address(in_addr_t host, int port) {
        value.sin_family = AF_INET;
        value.sin_addr.s_addr = host;
        // A port is cut to 16 bits, so 65537 becomes 1, and is stored in network byte order.
        value.sin_port = htons(uint16_t(port));
    }

    operator sockaddr*() { return reinterpret_cast<sockaddr*>(&value); }
    int port() const { return ntohs(value.sin_port); }
    void writeTo(char* text) const { inet_ntop(AF_INET, &value.sin_addr, text, INET_ADDRSTRLEN); }

    sockaddr_in value = {};
    socklen_t size = sizeof value;
};

int boundSocket(int kind, const char* address, int port, bool reuse) {
    const int fd = ::socket(AF_INET, kind | SOCK_CLOEXEC, 0);
    if (fd == -1) return -1;
    if (reuse) setreuseaddr(fd, true);
    // Null binds to every local interface. Any other text must be a numeric address, since
    // inet_addr resolves no names.
    Address local(address ? inet_addr(address) : htonl(INADDR_ANY), port);
    if (::bind(fd, local, local.size) == 0) return fd;
    ::close(fd);
    return -1;
}

int setOption(int fd, int option, int value) {
    return fd == -1 ? -1 : ::setsockopt(fd, SOL_SOCKET, option, &value, sizeof value);
}

using AddressQuery = int (*)(int, sockaddr*, socklen_t*);

int getAddress(AddressQuery query, int fd, char* address, int* port) {
    if (fd == -1) return -1;
    Address found;
    // The size goes in as the room there is and comes back as the length of the address.
    const int result = query(fd, found, &found.size);
    if (result < 0) return result;
    if (address) found.writeTo(address);
    if (port) *port = found.port();
    return 0;
}

}  // namespace

int tcpsocket(const char* address, int port, bool reuse) {
    return boundSocket(SOCK_STREAM, address, port, reuse);
}

int udpsocket(const char* address, int port, bool reuse) {
    return boundSocket(SOCK_DGRAM, address, port, reuse);
}

int tcpconnect(int fd, const char* host, int port) {
    if (fd == -1) return -1;
    addrinfo wanted = {};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    // Only IPv4 is asked for, to match the sockets made above, and only the first address found is
    // tried.
    if (::getaddrinfo(host, std::to_string(uint16_t(port)).c_str(), &wanted, &found) != 0) return -1;
    const int result = ::connect(fd, found->ai_addr, found->ai_addrlen);
    ::freeaddrinfo(found);
    return result;
}

int tcpaccept(int fd, char* address, int* port) {
    if (fd == -1) return -1;
    Address peer;
    const int accepted = ::accept(fd, peer, &peer.size);
    if (accepted == -1) return -1;
    if (address) peer.writeTo(address);
    if (port) *port = peer.port();
    return accepted;
}

int udpsendto(int fd, const char* address, int port, const void* data, int length, int flags) {
    Address to(address ? inet_addr(address) : htonl(INADDR_ANY), port);
    return int(::sendto(fd, data, size_t(length), flags, to, to.size));
}

int udprecvfrom(int fd, char* address, unsigned* port, void* buffer, int length, int flags) {
    Address from;
    const int result = int(::recvfrom(fd, buffer, size_t(length), flags, from, &from.size));
    if (address) from.writeTo(address);
    if (port) *port = unsigned(from.port());
    return result;
}

int setnonblocking(int fd, bool on) {
    if (fd == -1) return -1;
    const int flags = ::fcntl(fd, F_GETFL);
    if (flags == -1) return -1;
    // The other flags were read first and are kept; only O_NONBLOCK changes.
    return ::fcntl(fd, F_SETFL, on ? flags | O_NONBLOCK : flags & ~O_NONBLOCK) == -1 ? -1 : 0;
}

int setreuseaddr(int fd, bool on) {
    return setOption(fd, SO_REUSEADDR, on);
}

int setkeepalive(int fd, bool on, int, int, int) {
    return setOption(fd, SO_KEEPALIVE, on) < 0 ? -1 : 0;
}

int getpeeraddr(int fd, char* address, int* port) {
    return getAddress(::getpeername, fd, address, port);
}

int getlocaladdr(int fd, char* address, int* port) {
    return getAddress(::getsockname, fd, address, port);
}

// After a connect that didn't wait, its outcome is found here once the socket is writable.
int geterror(int fd) {
    int error = 0;
    socklen_t size = sizeof error;
    ::getsockopt(fd, SOL_SOCKET, SO_ERROR, &error, &size);
    return error;
}

Socket::Socket() {
    std::signal(SIGPIPE, SIG_IGN);  // a send to a peer who has gone fails, and doesn't end the game
}

bool Socket::onCreate(const char* address, int port) {
    if (mFd != -1) return false;
    mFd = tcpsocket(address, port, true);
    return mFd != -1;
}

bool Socket::onShutdown(int how) {
    // Ends the traffic but keeps the descriptor, which onClose must still give back.
    return mFd != -1 && ::shutdown(mFd, how) == 0;
}

bool Socket::onAttach(int fd) {
    if (fd == -1) return false;
    mFd = fd;
    return true;
}

int Socket::onDetach() {
    // One atomic step, so of two threads that close at once only one gets the descriptor; the
    // other gets -1.
    return mFd.exchange(-1);
}

void Socket::close() {
    // During destruction this reaches Socket's own onDetach, not an override.
    if (const int fd = onDetach(); fd != -1) ::close(fd);
}

// With no descriptors to watch, poll is a plain timer; a signal may end it early.
void Socket::sleep(unsigned milliseconds) {
    ::poll(nullptr, 0, int(milliseconds));
}

}  // namespace GameCom
