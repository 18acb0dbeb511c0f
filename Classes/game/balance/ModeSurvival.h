#pragma once

#include "game/balance/BaseMode.h"

// Won by whoever is still there when the time is over, or when the others have neither buildings nor
// formations.
class ModeSurvival : public BaseMode {
public:
    void init() override;
    void update() override;
    eBalanceTag getModeType() const override { return EBALANCE_TAG_Survival; }

protected:
    void onFight() override;
    void onTimeAdded() override { decide(); }
    void onOwnerChange(const MessageBuildDestroy& change) override;

private:
    void decide();
};
