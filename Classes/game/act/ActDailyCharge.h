#pragma once

#include "game/act/RechargePage.h"

// Presents for the diamonds that the player buys within a day.
class ActDailyCharge : public RechargePage {
public:
    static engine::Ptr<ActDailyCharge> create() { return engine::make<ActDailyCharge>(); }
    ActDailyCharge() : RechargePage(ACT_DAILY_CHARGE) {}
    bool init() override;
    void onShow() override;
};
