/*
 * Turns envelopes into frames and back. A client frame is a head of 8 bytes, the body and a
 * checksum of 4; a server frame is a head of 4 bytes and the body. The checksum has to be written
 * last, since it covers the fixed words of the head and the body.
 */
#include "game/net/NetPack.h"

#include <algorithm>

#include "game/net/MessageIo.h"

namespace {

constexpr int checksumSize = 4;
constexpr int lengthSize = 2;

char* put16(char* out, uint32_t value) {
    *out++ = char(value >> 8);
    *out++ = char(value);
    return out;
}

uint32_t get16(const char* in) {
    return uint8_t(in[0]) << 8 | uint8_t(in[1]);
}

}  // namespace

bool MsgHead::SerializeToArray(void* out, int bodyLength) {
    // A body of 10 bytes gives 10 + 8 - 2 + 4 = 20, in a frame of 22 bytes.
    length = bodyLength + clientSize - lengthSize + checksumSize;
    char* to = static_cast<char*>(out);
    for (const uint32_t word : {length, uint32_t(command), uint32_t(fixed1), uint32_t(fixed2)})
        to = put16(to, word);
    return true;
}

bool MsgHead::ParseFromArray(const char* in) {
    length = get16(in);
    command = int(get16(in + lengthSize));
    return true;
}

void NetPack::Clear() {
    head.Clear();
    received.Clear();
    toSend.Clear();
}

int NetPack::csByteSize() const {
    return int(toSend.ByteSizeLong()) + MsgHead::clientSize + checksumSize;
}

int NetPack::scByteSize() const {
    return int(received.ByteSizeLong()) + MsgHead::serverSize;
}

bool NetPack::SerializeToArray(void* out) {
    const int size = csByteSize();
    const int bodyLength = size - MsgHead::clientSize - checksumSize;
    // The length has to fit its 16-bit word, so 65537 bytes is the longest frame.
    if (size - lengthSize > UINT16_MAX) return false;

    char* frame = static_cast<char*>(out);
    head.SerializeToArray(frame, bodyLength);
    char* body = frame + MsgHead::clientSize;
    if (!MessageIo::write(toSend, body, bodyLength)) return false;

    const char* checked = frame + MsgHead::serverSize;  // from the fixed words on
    const uint32_t checksum = adler32(checked, int(body + bodyLength - checked));
    put16(put16(body + bodyLength, checksum >> 16), checksum);
    return true;
}

bool NetPack::ParseFromArray(const char* in, unsigned int size) {
    if (size < MsgHead::serverSize) return false;
    head.ParseFromArray(in);
    // The length includes the command word, so it is at least 2, which means an empty body.
    if (head.length < lengthSize || head.length + lengthSize > size) return false;
    return received.ParseFromArray(in + MsgHead::serverSize, int(head.length) - lengthSize);
}

uint32_t NetPack::adler32(const char* data, int length) const {
    constexpr uint32_t modulus = 65521;
    constexpr int blockSize = 5552;

    if (!data) return 1;
    uint32_t s1 = 1;
    uint32_t s2 = 0;
    while (length > 0) {
        const int block = std::min(length, blockSize);
        length -= block;
        for (const char* end = data + block; data < end; ++data) {
            // A negative byte can wrap s1 below zero: 0xFE alone makes it 1 - 2 = 4294967295, then
            // 224 after the modulus. So blockSize is part of the result, and another value can
            // change the checksum.
            s1 += uint32_t(int8_t(*data));
            s2 += s1;
        }
        s1 %= modulus;
        s2 %= modulus;
    }
    return s2 << 16 | s1;
}
