#pragma once

class BaseProxy;
class NetPack;
struct MsgHead;

// Sends requests and hands the answers to those who registered for them.
class NetManager {
public:
    bool IsConnect() const;

    void GenRqstMsgHead(MsgHead& head, int command);
    void SendPkg(NetPack& pack, bool unused, bool wait);                // wait: shows the spinner
    int RegCmdListener(int command, BaseProxy* proxy, bool overwrite);  // -1: there is no proxy
};
