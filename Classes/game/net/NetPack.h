#pragma once

#include "ClientSvrMsg.pb.h"

struct MsgHead {
    int command = 0;  // pelko::CS_CMD_ID
};

// One frame on its way to the server or back: a head, and the envelope of its direction.
// Not built yet: the frame's bytes
class NetPack {
public:
    MsgHead& getMsgHead() { return head; }
    pelko::S2ClientMsg& getS2CMsg() { return received; }
    pelko::C2ServerMsg& getC2SMsg() { return toSend; }

private:
    MsgHead head;
    pelko::S2ClientMsg received;
    pelko::C2ServerMsg toSend;
};
