#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ClientSvrMsg.pb.h"

// What the server has for a player: the seven sign-in days, his mail, and the free snack.
struct Gifts {
    uint32_t daysTaken = 0;                     // of the sign-in
    uint64_t lastDay = 0;                       // that he signed in, since 1970
    std::vector<pelko::CSMailInfo> mails = {};  // that he hasn't claimed
    uint32_t mailNumber = 0;                    // of the newest one, which is its id as well
    uint64_t snackDay = 0;                      // that he had his snack last

    Gifts();  // with a welcome mail
    void addMail(const std::string& title, const std::string& content, const std::string& attachment);
};
