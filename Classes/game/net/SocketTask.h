#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "game/net/Session.h"
#include "game/net/toolkit/AsyncSocket.h"
#include "game/net/toolkit/ThreadTask.h"

// One step of the session's work on its socket. Connects and sends run on the worker thread. The session
// makes a task, hands it over and deletes it once its run is over.
class SocketTask : public GameCom::ThreadTask {
public:
    enum eType { CONNECT = 0, SEND = 2, RECEIVE = 3 };

    virtual eType getType() const = 0;
    int run() final;

protected:
    using eSocketState = Session::eSocketState;

    virtual eSocketState work(GameCom::AsyncSocket& socket) = 0;  // the state in which it leaves the session

private:
    friend class Session;

    // Given by the session when it hands the task over.
    Session* mSession = nullptr;
    std::shared_ptr<GameCom::AsyncSocket> mSocket;  // whichever of task and session lets go last closes it

    std::atomic<bool> mIsCancelled = false;  // the session has gone on: what comes out interests nobody
    bool mIsOver = false;                    // guarded by the session's lock of its state
};

class SocketConnectTask : public SocketTask {
public:
    SocketConnectTask(std::string host, int port) : mHost(std::move(host)), mPort(port) {}
    eType getType() const override { return CONNECT; }

private:
    eSocketState work(GameCom::AsyncSocket& socket) override;

    std::string mHost;
    int mPort;
};

class SocketSendTask : public SocketTask {
public:
    SocketSendTask(Session::PacketData frame, int command) : mFrame(std::move(frame)), mCommand(command) {}
    eType getType() const override { return SEND; }
    int getCommand() const { return mCommand; }

private:
    eSocketState work(GameCom::AsyncSocket& socket) override;

    Session::PacketData mFrame;
    int mCommand;
};

// Takes what has arrived and doesn't wait for more. Used again and again.
class SocketReceiveTask : public SocketTask {
public:
    eType getType() const override { return RECEIVE; }
    std::string_view getData() const { return {mBuffer.data(), size_t(mLength)}; }

private:
    eSocketState work(GameCom::AsyncSocket& socket) override;

    std::vector<char> mBuffer = std::vector<char>(65535);
    int mLength = 0;
};
