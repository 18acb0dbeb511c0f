#include "game/net/Session.h"

#include <sys/socket.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "game/net/SocketTask.h"

namespace {

// The length of the whole frames that a text begins with. A head that no frame can have ends the counting:
// with it, all that follows counts as whole, since nobody can tell any more where a frame begins.
size_t wholeFrames(std::string_view bytes) {
    size_t whole = 0;
    while (bytes.size() - whole >= MsgHead::serverSize) {
        MsgHead head;
        head.ParseFromArray(bytes.data() + whole);
        if (head.frameSize() < MsgHead::serverSize) return bytes.size();
        if (bytes.size() - whole < size_t(head.frameSize())) break;
        whole += head.frameSize();
    }
    return whole;
}

bool isConnect(const std::unique_ptr<SocketTask>& task) {
    return task->getType() == SocketTask::CONNECT;
}

}  // namespace

Session::Session() = default;
Session::~Session() = default;

void Session::update() {
    forgetCancelled();
    const eSocketState state = getState();
    if (state == SS_CONNECT_FAILED || state == SS_SEND_FAILED || state == SS_RECEIVE_FAILED) disconnect();
    startNext();
    if (getState() != SS_RECEIVED) return;
    deliver();
    startNext();  // what the answers have led to
}

// The connection

void Session::connect(const std::string& host, int port) {
    mHost = host;
    mPort = port;
    postConnect("connect");
}

void Session::reconnect() {
    if (!mTaskList.empty() && isConnect(mTaskList.front())) return;
    disconnect();
    postConnect("reconnect");
}

void Session::postConnect(const char* caller) {
    std::erase_if(mTaskList, isConnect);
    mTaskList.push_back(std::make_unique<SocketConnectTask>(mHost, mPort));
    engine::log("[trace]Session::%s post SocketConnectTask! ip:%s, port:%d!", caller, mHost.c_str(), mPort);
}

void Session::disconnect() {
    {
        const std::lock_guard lock(mStateMutex);
        if (mSocketState == SS_DISCONNECTED) return;
        mSocketState = SS_DISCONNECTED;
        if (mCurrentTask && !mCurrentTask->mIsOver) {
            mCurrentTask->mIsCancelled = true;
            mCancelledTasks.push_back(std::move(mCurrentTask));
        }
    }
    mCurrentTask.reset();
    mTaskList.clear();
    mTail.clear();
    mSocket->onShutdown(SHUT_RDWR);  // wakes the worker if it waits there
    mSocket.reset();
    engine::log("[trace]Session::disconnect current Disconnected!");
}

bool Session::getConnOk() const {
    const eSocketState state = getState();
    return state != SS_DISCONNECTED && state != SS_CONNECTING && state != SS_CONNECT_FAILED;
}

bool Session::isConnecting() const {
    return getState() == SS_CONNECTING || std::any_of(mTaskList.begin(), mTaskList.end(), isConnect);
}

Session::eSocketState Session::getState() const {
    const std::lock_guard lock(mStateMutex);
    return mSocketState;
}

// Frames

void Session::sendPacket(PacketData frame, int command) {
    const auto isTheSame = [command](const Task& task) {
        return task->getType() == SocketTask::SEND &&
               static_cast<SocketSendTask&>(*task).getCommand() == command;
    };
    if (!getConnOk() && std::any_of(mTaskList.begin(), mTaskList.end(), isTheSame)) return;
    mTaskList.push_back(std::make_unique<SocketSendTask>(std::move(frame), command));
    engine::log("[trace]Session::sendPacket post SocketSendTask, msgID:%d!", command);
    if (getState() == SS_IDLE) startNext();
}

void Session::deliver() {
    Task received = std::move(mCurrentTask);  // its bytes must outlast a handler that disconnects
    std::string_view bytes = static_cast<SocketReceiveTask&>(*received).getData();
    std::string joined;
    if (!mTail.empty()) {
        joined = std::exchange(mTail, {}).append(bytes);
        bytes = joined;
    }
    const size_t whole = wholeFrames(bytes);
    mTail = bytes.substr(whole);  // now, since a handler may move on to the next server
    Singleton<NetManager>::Get()->RecvPkg(bytes.data(), int(whole));

    const std::lock_guard lock(mStateMutex);
    if (mSocketState == SS_RECEIVED) mSocketState = SS_IDLE;
    mCurrentTask = std::move(received);
}

// Tasks

void Session::startNext() {
    const eSocketState state = getState();
    if (state != SS_DISCONNECTED && state != SS_IDLE) return;

    Task last = std::move(mCurrentTask);
    const bool hasPolled = last && last->getType() == SocketTask::RECEIVE;
    if (hasPolled) mReceiveTask = std::move(last);

    // Without a connection only a connect can run, wherever it stands.
    auto next = mTaskList.begin();
    if (state == SS_DISCONNECTED) next = std::find_if(next, mTaskList.end(), isConnect);

    if (next != mTaskList.end()) {
        Task task = std::move(*next);
        mTaskList.erase(next);
        start(std::move(task));
    } else if (state == SS_IDLE && !hasPolled) {  // every second frame is enough
        start(mReceiveTask ? std::move(mReceiveTask) : std::make_unique<SocketReceiveTask>());
    }
}

void Session::start(Task task) {
    eSocketState state = SS_RECEIVING;
    if (task->getType() == SocketTask::SEND) state = SS_SENDING;
    if (isConnect(task)) {
        state = SS_CONNECTING;
        mTail.clear();
        mSocket = std::make_shared<GameCom::AsyncSocket>();  // closes what is still open
    }
    task->mSession = this;
    task->mSocket = mSocket;
    task->mIsOver = false;
    mCurrentTask = std::move(task);
    {
        const std::lock_guard lock(mStateMutex);
        mSocketState = state;
    }
    if (state == SS_RECEIVING) {
        mCurrentTask->run();  // never waits, and so what has arrived is dealt with in this very frame
    } else {
        mExecuter.execute(mCurrentTask.get());
    }
}

void Session::onTaskOver(SocketTask& task, eSocketState state) {
    const std::lock_guard lock(mStateMutex);
    task.mIsOver = true;
    if (!task.mIsCancelled) mSocketState = state;
}

void Session::forgetCancelled() {
    if (mCancelledTasks.empty()) return;
    const std::lock_guard lock(mStateMutex);
    std::erase_if(mCancelledTasks, [](const Task& task) { return task->mIsOver; });
}
