/*
 * Plays the server of a test: one thread accepts connections, reads frames, lets the handlers
 * answer and writes what is due. Each round waits in poll without the lock, then takes it to do
 * this work and to tick the features. Answers and world.send both go through post, which applies
 * the first fitting fault and queues pieces with a due time, and write sends them when that time
 * has come. Other threads change the same state under the same lock, which is recursive because
 * locked operations call each other.
 */
#include "LocalServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>

#include "Features.h"
#include "Frames.h"

using namespace pelko;

namespace {

constexpr int tickMilliseconds = 10;

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

sockaddr_in addressOf(const std::string& host, int port) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = inet_addr(host.c_str());
    address.sin_port = htons(uint16_t(port));
    return address;
}

// The peer gets a reset in place of an orderly end.
void forgetOnClose(int fd) {
    const linger atOnce = {1, 0};
    ::setsockopt(fd, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
}

}  // namespace

// The order matters: listen turns port 0 into the real one, which the address needs, and the
// thread starts last because it uses all the rest.
LocalServer::LocalServer(Complaint complaint, const std::string& host, int port)
    : mComplaint(std::move(complaint)), mHost(host), mPort(port), mWake(eventfd(0, EFD_NONBLOCK)) {
    listen(SOMAXCONN);
    mWorld.address = host + ":" + std::to_string(mPort);
    mWorld.send = [this](const Player& player, int command, const S2ClientMsg& message) {
        if (Connection* connection = connectionOf(player)) post(*connection, command, message);
    };
    mWorld.isOnline = [this](const Player& player) { return connectionOf(player) != nullptr; };
    mThread = std::thread([this] { run(); });
}

// Ends the thread before closing anything, since it polls and reads these descriptors until it has
// seen mIsOver.
LocalServer::~LocalServer() {
    mIsOver = true;
    wake();
    mThread.join();
    for (Connection& connection : mConnections) ::close(connection.fd);
    for (const int fd : {mListener, mFiller, mWake}) {
        if (fd != -1) ::close(fd);
    }
}

std::string LocalServer::ownHost() {
    const unsigned id = unsigned(getpid());
    return "127." + std::to_string(1 + (id >> 16) % 254) + "." + std::to_string((id >> 8) % 256) + "." +
           std::to_string(id % 256);
}

// What happened

std::vector<LocalServer::Request> LocalServer::requests() const {
    const std::lock_guard lock(mLock);
    return mRequests;
}

int LocalServer::count(int command) const {
    const std::lock_guard lock(mLock);
    return int(std::count_if(mRequests.begin(), mRequests.end(),
                             [command](const Request& request) { return request.command == command; }));
}

int LocalServer::connections() const {
    const std::lock_guard lock(mLock);
    return mCount;
}

Player LocalServer::player(uint64_t uin) const {
    const std::lock_guard lock(mLock);
    const auto found = mWorld.players.find(uin);
    return found == mWorld.players.end() ? Player{} : found->second;
}

// Polls what the thread would wait for, but without waiting. Holding the lock means that the
// thread isn't halfway through a round, and an answer that is due later doesn't ask for POLLOUT,
// so it doesn't count.
bool LocalServer::isBusy() const {
    const std::lock_guard lock(mLock);
    std::vector<pollfd> fds = work();
    return ::poll(fds.data(), fds.size(), 0) > 0;
}

// What goes wrong

void LocalServer::add(const Fault& fault) {
    const std::lock_guard lock(mLock);
    mFaults.push_back(fault);
}

void LocalServer::clearFaults() {
    const std::lock_guard lock(mLock);
    mFaults.clear();
}

// Closes the old listener before opening the next one on the same host and port, which mPort has
// held since the first listen. A closed door has no listener at all, so the system refuses
// connects.
void LocalServer::setDoor(eDoor door) {
    const std::lock_guard lock(mLock);
    if (door == mDoor) return;
    mDoor = door;
    for (int* fd : {&mListener, &mFiller}) {
        if (*fd == -1) continue;
        ::shutdown(*fd, SHUT_RDWR);  // now, though the thread may still be waiting on it
        ::close(std::exchange(*fd, -1));
    }
    if (door == isOpen) listen(SOMAXCONN);
    if (door == isSilent) {  // one connection that nobody accepts fills the shortest queue
        listen(0);
        mFiller = ::socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in address = addressOf(mHost, mPort);
        ::connect(mFiller, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    }
    wake();
}

void LocalServer::drop(Fault::eEnd end) {
    const std::lock_guard lock(mLock);
    for (Connection& connection : mConnections) {
        if (end == Fault::reset) forgetOnClose(connection.fd);
        this->end(connection);
    }
    mConnections.clear();
}

void LocalServer::setQueue(int players) {
    const std::lock_guard lock(mLock);
    mWorld.queue = players;
}

void LocalServer::setClockOffset(double seconds) {
    const std::lock_guard lock(mLock);
    mWorld.clockOffset = seconds;
}

void LocalServer::setMatches(size_t players, double patience, bool isPlain) {
    const std::lock_guard lock(mLock);
    mWorld.matches.size = players;
    mWorld.matches.patience = patience;
    mWorld.matches.isPlain = isPlain;
}

void LocalServer::setPlayer(const Player& player) {
    const std::lock_guard lock(mLock);
    mWorld.players[player.uin] = player;
}

void LocalServer::send(uint64_t uin, int command, const S2ClientMsg& message) {
    const std::lock_guard lock(mLock);
    // Looks the player up in the map because connectionOf compares addresses; a copy would match
    // no connection.
    mWorld.send(mWorld.players[uin], command, message);
    wake();
}

// The thread

void LocalServer::run() {
    while (!mIsOver) {
        // work gives the lock back before poll waits, so that other threads can get in meanwhile.
        // The short timeout lets delayed pieces and ticks have their turn even if nothing arrives.
        std::vector<pollfd> fds = work();
        ::poll(fds.data(), fds.size(), tickMilliseconds);
        uint64_t ignored;
        if (::read(mWake, &ignored, sizeof ignored) < 0) errno = 0;

        const std::lock_guard lock(mLock);
        if (mDoor == isOpen) accept();
        // What poll found isn't looked at: every connection is tried, which works because the
        // sockets don't block. Reading comes first, so an answer without a delay can go out in the
        // same round.
        for (auto connection = mConnections.begin(); connection != mConnections.end();) {
            if (read(*connection) && write(*connection)) {
                ++connection;
            } else {
                end(*connection);
                connection = mConnections.erase(connection);
            }
        }
        const double seconds = now();
        for (auto& [uin, player] : mWorld.players) {
            // Only a zero is replaced, so the time stays that of the first round without him. It
            // is set before the ticks, which reckon from it.
            if (!player.isIn && player.lostAt == 0) player.lostAt = seconds;
        }
        for (const Feature* feature : features()) {
            if (feature->tick) feature->tick(mWorld, seconds);
        }
    }
}

// Who comes, what has come, and room for the answers that are due.
std::vector<pollfd> LocalServer::work() const {
    const std::lock_guard lock(mLock);
    std::vector<pollfd> fds = {{mWake, POLLIN, 0}};
    if (mDoor == isOpen) fds.push_back({mListener, POLLIN, 0});
    for (const Connection& connection : mConnections) {
        const bool isDue = !connection.out.empty() && connection.out.front().due <= now();
        fds.push_back({connection.fd, short(isDue ? POLLIN | POLLOUT : POLLIN), 0});
    }
    return fds;
}

void LocalServer::listen(int backlog) {
    mListener = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    const int on = 1;
    ::setsockopt(mListener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address = addressOf(mHost, mPort);
    sockaddr* const plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    if (::bind(mListener, plain, size) != 0 || ::listen(mListener, backlog) != 0) {
        mComplaint("cannot listen on " + mHost + ":" + std::to_string(mPort));
    }
    ::getsockname(mListener, plain, &size);
    // With port 0 the system has picked one; keeping it lets a door that opens again do so at the
    // same port.
    mPort = ntohs(address.sin_port);
}

void LocalServer::accept() {
    for (int fd; (fd = ::accept4(mListener, nullptr, nullptr, SOCK_NONBLOCK)) != -1;) {
        const int on = 1;
        ::setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);  // pieces stay pieces
        // After 20 s without a network a player is gone, or he would come back as a second one.
        ::setsockopt(fd, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on);
        for (const auto& [option, value] :
             {std::pair(TCP_KEEPIDLE, 5), {TCP_KEEPINTVL, 5}, {TCP_USER_TIMEOUT, 20000}}) {
            ::setsockopt(fd, IPPROTO_TCP, option, &value, sizeof value);
        }
        mConnections.push_back({.fd = fd, .number = ++mCount});
    }
}

// A connection that another device has taken over has no player any more, so its end doesn't mark
// him as gone. isIn is cleared before the lost hooks run, as the one for matches looks at it to
// find a new host.
void LocalServer::end(Connection& connection) {
    ::close(connection.fd);
    Player* const player = connection.player;
    if (!player) return;
    player->isIn = false;
    player->ahead = 0;
    for (const Feature* feature : features()) {
        if (feature->lost && connection.hasEntered) feature->lost(mWorld, *player);
    }
}

LocalServer::Connection* LocalServer::connectionOf(const Player& player) {
    for (Connection& connection : mConnections) {
        if (connection.player == &player) return &connection;
    }
    return nullptr;
}

void LocalServer::wake() {
    const uint64_t one = 1;
    if (::write(mWake, &one, sizeof one) < 0) mComplaint("the server's thread can't be woken");
}

// Requests

bool LocalServer::read(Connection& connection) {
    char buffer[65536];
    for (;;) {
        const ssize_t length = ::recv(connection.fd, buffer, sizeof buffer, 0);
        if (length > 0) {
            connection.in.append(buffer, size_t(length));
            continue;
        }
        // No data for now or an interrupted call leaves the connection open; a length of 0 is the
        // peer's orderly end. takeFrames stands first in the next line, so that frames which came
        // before the end still count.
        const bool isOpen = length == -1 && (errno == EAGAIN || errno == EINTR);
        return takeFrames(connection) && isOpen;
    }
}

bool LocalServer::takeFrames(Connection& connection) {
    size_t taken = 0;
    while (const size_t size = Frames::sizeOf(std::string_view(connection.in).substr(taken))) {
        Request request = {.connection = connection.number};
        const std::string complaint = Frames::read(std::string_view(connection.in).substr(taken, size),
                                                   request.command, request.message);
        if (!complaint.empty()) {
            mComplaint("connection " + std::to_string(connection.number) + ": " + complaint);
            return false;
        }
        taken += size;
        mRequests.push_back(request);
        answer(connection, request);
    }
    connection.in.erase(0, taken);
    return true;
}

void LocalServer::answer(Connection& connection, const Request& request) {
    const Handler* const handler = findHandler(request.command);
    if (!handler) return mComplaint("nobody answers command " + std::to_string(request.command));
    // Before he has entered, only whenEver requests are answered; the others are kept for later
    // with onceIsIn, or else dropped without a word.
    if (!connection.hasEntered && handler->when != Handler::whenEver) {
        if (handler->when == Handler::onceIsIn) connection.early.push_back(request);
        return;
    }

    Question question = {mWorld, connection.player, request.message, {}};
    handler->answer(question);
    if (request.command == CMD_ENTERSERVER) {
        connection.hasEntered = true;
        S2ClientMsg leave;  // the same player on another device, if he still hears it
        leave.mutable_enterserver_resp()->set_overload(0);
        leave.mutable_enterserver_resp()->set_forceexit(1);
        for (Connection& other : mConnections) {
            if (&other == &connection || other.player != connection.player) continue;
            // Without a player the old connection no longer gets his messages, and its end leaves
            // him in. The farewell goes straight into the queue, past the faults.
            other.player = nullptr;
            other.hasEntered = false;
            other.out.push_back({0, Frames::write(CMD_ENTERSERVER, leave), Fault::goOn});
        }
    }
    // An empty answer isn't sent; handlers that use world.send can leave it so.
    if (question.answer.ByteSizeLong() > 0) post(connection, request.command, question.answer);
    if (!connection.hasEntered || !connection.player->isIn) return;
    // The list is emptied before its requests run, so the nested calls find nothing to repeat.
    for (const Request& early : std::exchange(connection.early, {})) answer(connection, early);
}

// Answers

Fault* LocalServer::faultFor(const Connection& connection, int command) {
    // Counts as it goes: with skip 1 and times 2 the first fitting answer passes, the next two are
    // hit and the fourth passes. While a fault skips or is used up, a later one may take the
    // answer.
    for (Fault& fault : mFaults) {
        if (fault.command != 0 && fault.command != command) continue;
        if (fault.connection != 0 && fault.connection != connection.number) continue;
        if (fault.times == 0) continue;
        if (fault.skip > 0) {
            --fault.skip;
            continue;
        }
        if (fault.times > 0) --fault.times;
        return &fault;
    }
    return nullptr;
}

void LocalServer::post(Connection& connection, int command, const S2ClientMsg& message) {
    std::string bytes = Frames::write(command, message);
    const Fault* const fault = faultFor(connection, command);
    if (!fault) {
        connection.out.push_back({0, std::move(bytes), Fault::goOn});
        return;
    }
    if (fault->isSilent) return;
    if (fault->error != 0) {
        S2ClientMsg error;
        error.mutable_error_msg()->set_errcode(fault->error);
        bytes = Frames::write(command, error);
    }
    if (fault->bytes) bytes = *fault->bytes;

    connection.held += bytes;
    // With together at 3, two answers are kept back and the third takes them along in one write.
    if (++connection.heldCount < fault->together) return;
    connection.heldCount = 0;
    bytes = std::exchange(connection.held, {});
    if (fault->endAfter < bytes.size()) bytes.resize(fault->endAfter);

    double due = now() + fault->delay;
    size_t from = 0;
    for (const size_t size : fault->pieces) {
        // The last piece carries the end, so something has to be left for it: sizes {3, 4} cut 10
        // bytes into 3, 4 and 3, while {3, 7} stop after the 3 and leave the 7 as the rest.
        if (from + size >= bytes.size()) break;
        connection.out.push_back({due, bytes.substr(from, size), Fault::goOn});
        from += size;
        due += fault->gap;
    }
    connection.out.push_back({due, bytes.substr(from), fault->end});
}

// Only the front is looked at, so a late piece holds back all behind it and the order stays. False
// means that the connection is over, by an error or by the piece's own end.
bool LocalServer::write(Connection& connection) {
    while (!connection.out.empty() && connection.out.front().due <= now()) {
        Piece& piece = connection.out.front();
        // MSG_NOSIGNAL turns a write to a closed connection into an error; without it SIGPIPE
        // would by default end the process.
        const ssize_t sent = ::send(connection.fd, piece.bytes.data(), piece.bytes.size(), MSG_NOSIGNAL);
        if (sent == -1) return errno == EAGAIN || errno == EINTR;
        piece.bytes.erase(0, size_t(sent));
        // The socket took only a part; the rest goes out in a later round.
        if (!piece.bytes.empty()) return true;
        if (piece.end == Fault::reset) forgetOnClose(connection.fd);
        if (piece.end != Fault::goOn) return false;
        connection.out.pop_front();
    }
    return true;
}
