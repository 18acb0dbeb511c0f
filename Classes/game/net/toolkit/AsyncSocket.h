#pragma once

#include "game/net/toolkit/Socket.h"

namespace GameCom {

// A TCP connection to a server, on which nothing waits longer than asked, in milliseconds. Only the resolving
// of a name takes as long as it takes.
class AsyncSocket : public Socket {
public:
    static constexpr unsigned defaultWait = 3000;

    bool onCreate(const char* address, int port) override;

    bool onConnect(const char* host, int port) override { return onConnect(host, port, defaultWait); }
    int onReceive(void* buffer, int length) override { return onReceive(buffer, length, defaultWait); }
    int onForceReceive(void* buffer, int length) override {
        return onForceReceive(buffer, length, defaultWait);
    }
    int onSend(const void* data, int length) override { return onSend(data, length, defaultWait); }

    virtual bool onConnect(const char* host, int port, unsigned wait);
    virtual int onReceive(void* buffer, int length, unsigned wait);       // bytes; 0: closed by the peer, -1:
                                                                          // broken, -2: nothing there
    virtual int onForceReceive(void* buffer, int length, unsigned wait);  // likewise
    virtual int onSend(const void* data, int length, unsigned wait);      // all of it; 0: no room in time,
                                                                          // else negative
};

}  // namespace GameCom
