#pragma once

#include <vector>

#include "game/balance/BaseMode.h"

// Won by holding every guarded building until the time is over.
class ModeGuard : public BaseMode {
public:
    void init() override;
    void update() override;
    eBalanceTag getModeType() const override { return EBALANCE_TAG_Guard; }

protected:
    void onOwnerChange(const MessageBuildDestroy& change) override;

private:
    std::vector<int> guarded;  // building keys
};
