#pragma once

#include <poll.h>

#include <atomic>
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "ClientSvrMsg.pb.h"
#include "World.h"

// Something that goes wrong with answers, and with what the server sends unasked.
struct Fault {
    enum eEnd { goOn, hangUp, reset };

    // Which ones
    int command = 0;     // 0: under any command
    int connection = 0;  // counted from 1 in the order of their coming; 0: on any
    int skip = 0;        // so many pass first
    int times = -1;      // so many are hit, -1: all

    // What becomes of them
    bool isSilent = false;
    uint32_t error = 0;                     // an error reply instead
    std::optional<std::string> bytes = {};  // these instead, whatever they are
    double delay = 0;                       // seconds
    std::vector<size_t> pieces = {};        // written in pieces of these sizes, the rest at last,
    double gap = 0.05;                      // with so many seconds between them
    int together = 1;                       // so many in one write
    eEnd end = goOn;                        // the connection ends with it,
    size_t endAfter = std::string::npos;    // after so many of its bytes
};

// Directory, login and game server of a test, in one: a thread that answers over a real socket. It checks
// every frame that comes in. All operations may be called while it runs.
class LocalServer {
public:
    using Complaint = std::function<void(const std::string&)>;  // runs on the server's thread
    struct Request {
        int connection;
        int command = 0;
        pelko::C2ServerMsg message = {};
    };
    enum eDoor { isOpen, isClosed, isSilent };  // closed: refuses connects; silent: never answers them

    explicit LocalServer(Complaint complaint, const std::string& host = "127.0.0.1", int port = 0);
    ~LocalServer();

    static std::string ownHost();  // a loopback address that no other running process uses
    std::string address() const { return mWorld.address; }
    int port() const { return mPort; }

    // What happened
    std::vector<Request> requests() const;
    int count(int command) const;
    int connections() const;  // that ever came
    Player player(uint64_t uin) const;
    bool isBusy() const;  // has something to read, or to send that isn't late on purpose

    // What goes wrong
    void add(const Fault& fault);  // the first that fits holds
    void clearFaults();
    void setDoor(eDoor door);                    // for new connections
    void drop(Fault::eEnd end = Fault::hangUp);  // all connections, at once
    void setQueue(int players);  // the server is full, and a newcomer finds so many before him
    void setClockOffset(double seconds);
    void setMatches(size_t players, double patience = 30, bool isPlain = false);  // see Matches

    void setPlayer(const Player& player);
    void send(uint64_t uin, int command, const pelko::S2ClientMsg& message);  // unasked

private:
    struct Piece {
        double due;
        std::string bytes;
        Fault::eEnd end;
    };
    struct Connection {
        int fd;
        int number;
        Player* player = nullptr;
        bool hasEntered = false;
        std::string in = {};
        std::string held = {};  // answers that wait to be written together
        int heldCount = 0;
        std::list<Piece> out = {};
        std::vector<Request> early = {};  // what counts only once the player is in
    };

    void run();
    std::vector<pollfd> work() const;
    void listen(int backlog);
    void accept();
    bool read(Connection& connection);  // false: the connection is over; for the next two as well
    bool takeFrames(Connection& connection);
    bool write(Connection& connection);
    void answer(Connection& connection, const Request& request);
    void post(Connection& connection, int command, const pelko::S2ClientMsg& message);
    Fault* faultFor(const Connection& connection, int command);
    void end(Connection& connection);
    Connection* connectionOf(const Player& player);
    void wake();

    Complaint mComplaint;
    std::string mHost;
    int mPort;
    int mListener = -1;
    int mFiller = -1;  // fills the queue of a door that stays silent
    int mWake;

    mutable std::recursive_mutex mLock;  // for all below
    World mWorld;
    std::list<Connection> mConnections;
    int mCount = 0;
    std::vector<Request> mRequests;
    std::list<Fault> mFaults;
    eDoor mDoor = isOpen;

    std::atomic<bool> mIsOver = false;
    std::thread mThread;
};
