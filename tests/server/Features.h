#pragma once

#include <span>

#include "ClientSvrMsg.pb.h"
#include "World.h"

// A request that has come in. What the handler writes into the answer goes back under the request's command;
// an answer that stays empty isn't sent. For others there is World::send.
struct Question {
    World& world;
    Player*& player;  // whose connection it is; null before the login
    const pelko::C2ServerMsg& message;
    pelko::S2ClientMsg answer;
};

struct Handler {
    enum eWhen {
        whenIn,    // sent before the entry request, it is dropped
        whenEver,  // also by somebody who hasn't entered
        onceIsIn,  // sent before the entry request, it counts after it
    };

    int command;
    void (*answer)(Question&);
    eWhen when = whenIn;
};

// A group of requests with a file of its own, entered in the list of Features.cpp. What has no handler stays
// without an answer, and the server complains.
struct Feature {
    std::span<const Handler> handlers;
    void (*entered)(World&, Player&, bool isBack) = nullptr;  // isBack: he keeps his seats
    void (*lost)(World&, Player&) = nullptr;                  // his connection; he may come back
    void (*tick)(World&, double seconds) = nullptr;           // often; the seconds only grow
};

std::span<const Feature* const> features();
const Handler* findHandler(int command);
void tellEntered(World& world, Player& player, bool isBack);
