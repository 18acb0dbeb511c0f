#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "ClientSvrMsg.pb.h"

// What a player has paid, and what he has got for it.
struct Customer {
    struct Payment {
        uint32_t diamonds;
        uint64_t day;  // since 1970
    };

    std::map<std::string, Payment> payments = {};  // by order: one that is told twice counts once
    std::map<uint32_t, uint64_t> claimed = {};     // stages of the recharge activities, and the day
    bool hasNewcomerPack = false;

    void pay(const pelko::SycRechargeData& payment);
    uint32_t diamonds(uint64_t day = 0) const;  // 0: of all days
};
