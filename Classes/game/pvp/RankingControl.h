#pragma once

// Asks the server for rankings.
// Not built yet: the requests
class RankingProxy {
public:
    void sendRankInfoReg() {}  // the player's own place
};

// The ranking of the players.
class RankingControl {
public:
    RankingProxy* getProxy() { return &proxy; }

private:
    RankingProxy proxy;
};
