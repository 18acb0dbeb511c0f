#pragma once

#include <cstdint>

#include "ClientSvrMsg.pb.h"

// The head of a frame. On the wire every field is a big-endian 16-bit word; the length counts what follows
// it.
struct MsgHead {
    uint32_t length = 0;
    int command = 0;  // pelko::CS_CMD_ID
    int fixed1 = 1;   // the two fixed words travel to the server only
    int fixed2 = 1;

    static constexpr int clientSize = 8;
    static constexpr int serverSize = 4;
    int frameSize() const { return int(length) + 2; }

    void Clear() { length = 0, command = 0; }
    bool SerializeToArray(void* out, int bodyLength);  // a client frame's head
    bool ParseFromArray(const char* in);               // a server frame's head
};

// One frame on its way to the server or back: a head, and the envelope of its direction.
class NetPack {
public:
    MsgHead& getMsgHead() { return head; }
    pelko::S2ClientMsg& getS2CMsg() { return received; }
    pelko::C2ServerMsg& getC2SMsg() { return toSend; }
    void Clear();

    int csByteSize() const;            // of the whole frame to the server
    int scByteSize() const;            // of the whole frame from the server, encoded again
    bool SerializeToArray(void* out);  // false: incomplete, or too long for a frame
    bool ParseFromArray(const char* in, unsigned int size);  // false as well: the frame isn't there whole
    uint32_t adler32(const char* data, int length) const;  // adds signed bytes, unlike the published checksum

private:
    MsgHead head;
    pelko::S2ClientMsg received;
    pelko::C2ServerMsg toSend;
};
