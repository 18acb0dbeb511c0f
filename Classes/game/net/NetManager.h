#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/net/ConnectingEvent.h"

class BaseProxy;
class NetPack;
struct MsgHead;

// The one entry of the network: sends the requests of the features, and hands each answer to the proxy that
// registered for its command. Render thread only.
class NetManager : public engine::Object {
public:
    void listen(BaseProxy& proxy);  // to all commands for which the command table names its class
    int RegCmdListener(int command, BaseProxy* proxy, bool overwrite);  // -1: there is no proxy
    void delCmdListener(int command);

    void GenRqstMsgHead(MsgHead& head, int command);
    void SendPkg(NetPack& pack, bool unused, bool wait);  // wait: the player does, behind the spinner
    bool checkCmd2Server(int command);                    // does the server that we are with know it?

    // Comes before what the server does as often as it is asked: a claim, a purchase, a new name, a room, a
    // prop in a match. False: the same one still waits for its answer, or the player isn't inside, which he
    // is told.
    bool askOnce(int command, int thing = 0);
    // Did the last answer come right after another one to its command, as by quick taps?
    bool isAnsweredAgain() const { return mIsAnsweredAgain; }
    ConnectingEvent* getConnectingEvent() { return &mConnectingEvent; }  // what the player waits for

    void InitNetConnection(const std::string& host, unsigned short port);  // call DisConnect first
    void DisConnect();                                                     // returns at once
    void ReConnect();
    bool IsConnect() const;
    bool checkConnect() const;  // the same, and tells the player if there is no connection
    bool IsConnecting() const;  // a connect waits for its turn or is under way

    void RecvPkg(const void* data, int length);  // whole server frames, one behind the other
    void DoOneCmd(NetPack& pack);

private:
    struct Asked {
        int command, thing;
        double time;
    };

    std::map<int, BaseProxy*> mCmdListenerMap;  // not owned: a proxy lives as long as the game
    std::vector<Asked> mAsked;                  // what askOnce() has let pass, up to its answer
    std::map<int, double> mAnswered;            // when a command had its last answer
    bool mIsAnsweredAgain = false;
    ConnectingEvent mConnectingEvent;
};
