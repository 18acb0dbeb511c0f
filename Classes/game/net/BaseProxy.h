#pragma once

class NetPack;
namespace pelko {
class CSErrorMsg;
}

// What every feature that talks to the server derives from. Its constructor asks the NetManager to listen,
// which looks its commands up in the command table.
class BaseProxy {
public:
    virtual void DoRsp(NetPack& pack) = 0;  // an answer, or what the server sends unasked
    virtual bool fault(const pelko::CSErrorMsg& /*error*/) { return true; }  // true: the player is told

protected:
    ~BaseProxy() = default;
};
