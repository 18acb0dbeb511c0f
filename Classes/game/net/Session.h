#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "game/net/toolkit/SingleThreadExecuter.h"

class SocketTask;
namespace GameCom {
class AsyncSocket;
}

// The one connection to a server, polled once per frame. It queues what is to be done on the socket, one task
// at a time. Whatever may have to wait, connects and sends, is done on a worker thread; what has arrived is
// there without waiting. After a failure it rests with an empty queue until somebody connects again.
class Session {
public:
    enum eSocketState {
        SS_DISCONNECTED = 0,
        SS_IDLE = 1,
        SS_CONNECTING = 2,
        SS_CONNECT_FAILED = 3,
        SS_SENDING = 5,
        SS_SEND_FAILED = 6,
        SS_RECEIVING = 7,
        SS_RECEIVED = 8,
        SS_RECEIVE_FAILED = 9,
    };
    using PacketData = std::vector<char>;  // a whole frame

    Session();
    ~Session();

    void update();

    void connect(const std::string& host, int port);  // takes the place of a connect that still waits
    void sendPacket(PacketData frame, int command);   // waits for a connection if there is none
    void disconnect();                                // drops what is queued or under way
    void reconnect();                                 // to the same server

    bool getConnOk() const;
    bool isConnecting() const;  // a connect waits for its turn or is under way
    eSocketState getState() const;

private:
    friend class SocketTask;
    using Task = std::unique_ptr<SocketTask>;

    void postConnect(const char* caller);
    void deliver();
    void startNext();
    void start(Task task);
    void onTaskOver(SocketTask& task, eSocketState state);  // on the worker thread
    void forgetCancelled();

    std::string mHost;
    int mPort = 0;
    std::shared_ptr<GameCom::AsyncSocket> mSocket;  // shared with the task that works on it
    std::string mTail;                              // the beginning of a frame whose rest hasn't arrived yet

    std::deque<Task> mTaskList;
    Task mCurrentTask;                  // with the worker, or over and not dealt with yet
    std::vector<Task> mCancelledTasks;  // still with the worker
    Task mReceiveTask;                  // kept for the next time, with its buffer

    mutable std::mutex mStateMutex;
    eSocketState mSocketState = SS_DISCONNECTED;

    GameCom::SingleThreadExecuter mExecuter;  // last: it waits for its worker before the rest goes
};
