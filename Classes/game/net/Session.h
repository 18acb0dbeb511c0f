#pragma once

// The one connection to a server, polled once per frame.
class Session {
public:
    void update();
    bool getConnOk() const { return false; }
};
