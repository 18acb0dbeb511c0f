/*
 * Does one task's work on the socket and tells the session which state follows. Success leads to
 * idle, or to received if bytes came in.
 */
#include "game/net/SocketTask.h"

#include "engine/core/Log.h"

int SocketTask::run() {
    Session& session = *mSession;
    // The flag is read only here: a task cancelled during its work finishes it, and onTaskOver
    // then ignores its state.
    const eSocketState state = mIsCancelled ? Session::SS_DISCONNECTED : work(*mSocket);
    // Let go before the report, while this task surely still exists.
    mSocket.reset();
    session.onTaskOver(*this, state);  // from here on the session may delete this task
    return 0;
}

Session::eSocketState SocketConnectTask::work(GameCom::AsyncSocket& socket) {
    engine::log("[trace]SocketConnectTask:: run begin...");
    if (!socket.onCreate(nullptr, 0)) {
        engine::log("[error]SocketConnectTask::run socket create error!");
        return Session::SS_CONNECT_FAILED;
    }
    if (!socket.onConnect(mHost.c_str(), mPort)) {
        engine::log("[trace]SocketConnectTask::run socket connect error! ip:%s, port:%d", mHost.c_str(),
                    mPort);
        return Session::SS_CONNECT_FAILED;
    }
    return Session::SS_IDLE;
}

Session::eSocketState SocketSendTask::work(GameCom::AsyncSocket& socket) {
    return socket.onSend(mFrame.data(), int(mFrame.size())) > 0 ? Session::SS_IDLE : Session::SS_SEND_FAILED;
}

Session::eSocketState SocketReceiveTask::work(GameCom::AsyncSocket& socket) {
    constexpr int nothingThere = -2;
    mLength = socket.onReceive(mBuffer.data(), int(mBuffer.size()), 0);
    if (mLength > 0) return Session::SS_RECEIVED;
    // Finding nothing is no failure, but 0 and any other negative result are.
    return mLength == nothingThere ? Session::SS_IDLE : Session::SS_RECEIVE_FAILED;
}
