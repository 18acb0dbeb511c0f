#pragma once

#include <vector>

#include "game/balance/BaseMode.h"

// Won by the side that holds every objective, or that alone holds buildings.
class ModeObjective : public BaseMode {
public:
    void init() override;

protected:
    void onOwnerChange(const MessageBuildDestroy& change) override;

private:
    std::vector<int> objectives;  // building keys
};

class ModeDestory : public ModeObjective {
public:
    eBalanceTag getModeType() const override { return EBALANCE_TAG_Destory; }
};

class ModeOccupy : public ModeObjective {
public:
    eBalanceTag getModeType() const override { return EBALANCE_TAG_Occupy; }
};
