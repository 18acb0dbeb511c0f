#pragma once

#include <vector>

#include "game/basic/MessageHandler.h"

// Payments that are confirmed before there is a shop to credit them: right after the login the server may
// tell of one that was made in an earlier run, while the tables still load and the server's record is still
// to come. Nobody asks for it again.
class EarlyPayments : public MessageHandler {
public:
    EarlyPayments();  // at launch
    void onReceiveMassage(GameMessage* message) override;

    // Their products. From now on the shop listens itself.
    std::vector<int> handOver();

private:
    std::vector<int> mProducts;
};
