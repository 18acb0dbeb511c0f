#pragma once

#include <functional>
#include <string>

#include "game/basic/MessageHandler.h"

// Payments that are confirmed before there is a shop to credit them: right after the login the server may
// tell of one that was made in an earlier run, while the tables still load and the server's record is still
// to come. Nobody asks for it again, so it waits in a file of its own.
class EarlyPayments : public MessageHandler {
public:
    EarlyPayments();  // at launch, once the player's record is loaded
    void onReceiveMassage(GameMessage* message) override;

    // Has their products credited. From now on the shop listens itself.
    void handOver(const std::function<void(int product)>& credit);

private:
    void keep(const std::string& payments);

    std::string mPayments;  // a line each: product and order
};
