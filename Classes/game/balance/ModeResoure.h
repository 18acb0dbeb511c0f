#pragma once

#include <map>
#include <string>

#include "game/balance/BaseMode.h"

class BaseBuild;

// A race: each target building gives its owner a point at its own interval.
class ModeResoure : public BaseMode {
public:
    static constexpr int winningScore = 300;

    void init() override;
    void update() override;
    void doFail() override;
    eBalanceTag getModeType() const override { return EBALANCE_TAG_Resoure; }

protected:
    void onOwnerChange(const MessageBuildDestroy& change) override;

private:
    static void startScoring(const BaseBuild& build, const std::string& countdown);
    void doEndMode(eCampType camp);
    std::map<int, std::string> scores;  // building key to the key of its countdown
    bool lost = false;                  // a match may go on without this player
};
