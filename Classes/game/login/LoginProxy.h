#pragma once

#include <cstdint>

// The way from the channel's login into the game server, and whether the player has arrived there.
class LoginProxy {
public:
    enum eServerState { SERVER_NONE = -1, SERVER_DIRECTORY, SERVER_LOGIN, SERVER_GAME };

    void sendGetServerRqst(bool wait);  // starts the way; wait: shows that it does
    bool checkLogin(bool prompt);       // prompt: tells the player what is missing

    uint64_t getServerTime() const { return mServerTime; }  // seconds since 1970, 0 until a server told it
    void setServerTime(uint64_t time) { mServerTime = time; }
    // Not built yet: nobody measures the connection
    int getCurrSignal() const { return 3; }                       // 0 worst to 3 best
    int getCurrSignalMs() const { return 0; }                     // for a question and its answer
    eServerState getServerState() const { return mServerState; }  // who answered last on this connection
    void setServerState(eServerState state) { mServerState = state; }

private:
    uint64_t mServerTime = 0;
    eServerState mServerState = SERVER_NONE;
};
