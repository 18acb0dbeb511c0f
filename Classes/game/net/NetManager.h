#pragma once

// Sends requests and hands the answers to those who registered for them.
class NetManager {
public:
    bool IsConnect() const;
};
