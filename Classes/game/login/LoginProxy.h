#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Object.h"
#include "game/app/Value.h"
#include "game/net/BaseProxy.h"

namespace pelko {
class CSEnterServerResp;
class CSGetServerResp;
class CSHeartBeatResp;
class CSLoginResp;
}  // namespace pelko

// The player's way into the game server, and whether he has arrived there. Three servers are reached in turn,
// each over a new connection: the directory names the login server, which names the game server, which lets
// the player in or into its queue. An address kept from an earlier run leads straight to the last one.
//
// Inside, a heartbeat measures the connection, enters anew when it is lost, and tells the server's time.
class LoginProxy : public BaseProxy, public engine::Object {
public:
    enum eServerState { SERVER_NONE = -1, SERVER_DIRECTORY, SERVER_LOGIN, SERVER_GAME };

    LoginProxy();
    void DoRsp(NetPack& pack) override;
    bool fault(const pelko::CSErrorMsg& error) override;

    // Settings of the build.
    struct Setup {
        std::string fallbackHost;       // of the login server when directory and player record lead nowhere
        std::string account, password;  // that sendRegisterRqst creates
    };
    void setUp(const Setup& setup) { mSetup = setup; }

    void sendGetServerRqst(bool wait);  // starts the way; wait: behind the spinner
    bool checkLogin(bool prompt);       // is the player inside? prompt: he is told if not, and the way starts
    bool isQueued() const;              // for the game server: a new login would cost him his place
    void tryAgain();                    // the player is offline: starts the way, unless he is on it
    void sendOtherRqst();               // what the features ask and tell once the player's record is settled
    void sendTodayRqst();               // of that, what changes with the day; asked again later on
    void enterAgain();                  // after a loss of the connection: a match may wait
    void comeBack(double away);         // to the app, outside a match: the line may have died meanwhile
    void sendRegisterRqst();
    int getCurrSignal() const { return mCurrSignal; }  // 0 worst to 3 best
    int getConnects() const { return mConnects; }      // another number, another connection

    VALUE(bool, IsAccepted, true);       // something has arrived since the last heartbeat
    VALUE(std::string, GameServer, "");  // host:port, as the login server told it
    VALUE(std::string, GameServerName, "");
    VALUE(int, CurrSignalMs, 0);      // round trip of the last heartbeat
    VALUE(int, ConnTimes, 6);         // heartbeats that may still go unanswered
    VALUE(uint64_t, SendStart, 0);    // of the heartbeat without an answer, in ms since 1970; 0: none
    VALUE(uint64_t, ServerTime, 0);   // seconds since 1970, 0 until a server told it
    VALUE(int, RetryLoginServer, 0);  // how often the directory was asked again
    VALUE(eServerState, ServerState, SERVER_NONE);  // who answered last on this connection
    VALUE(bool, LoginSuccess, false);               // the player has been inside in this run

private:
    // The steps of the way.
    void InitNetConnection(const std::string& address);
    void sendLoginRqst(const std::string& host);  // empty: to the address in the player's record
    void sendEnterServerRqst();
    void sendDirectEnterRqst();
    void loginSuccess();

    // What the servers answer.
    void onServer(const pelko::CSGetServerResp& reply);
    void onLogin(const pelko::CSLoginResp& reply);
    void onEntry(const pelko::CSEnterServerResp& reply);
    void onHeartBeat(const pelko::CSHeartBeatResp& reply);

    // While nobody answers.
    void scheduleLoginServer();
    void scheduleLoginServerDefault();

    void startHeartBeat();
    void sendHeartBeat();
    void updateHearBeat();
    void giveUp(int reason);  // the player is outside from now on; in a match he reads why
    void setNow(uint64_t serverTime);
    void currSignalNum();

    Setup mSetup;
    bool mHeartBeatStarted = false;  // the player counts as logged in
    bool mOtherRqstSent = false;
    int mCurrSignal = 3;  // nothing speaks against the line until a heartbeat does
    int mConnects = 0;    // how often a step has connected

    double mStarted = 0;      // the last start of the way
    bool mIsRefused = false;  // a server has said no since
    bool mIsQueued = false;   // on this connection, perhaps with nobody ahead

    // A kept address of a game server may lead nowhere any more. It has one try, then the directory is asked.
    bool mAddressTried = false;
};
