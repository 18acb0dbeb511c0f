#pragma once

#include "game/act/RechargePage.h"

// The present for the first diamonds that a player buys.
class ActFirstCharge : public RechargePage {
public:
    static engine::Ptr<ActFirstCharge> create() { return engine::make<ActFirstCharge>(); }
    ActFirstCharge() : RechargePage(ACT_FIRST_CHARGE) {}
    bool init() override;
    void onShow() override;

private:
    void showStatus(int status) override;
    void hangUpButton(const engine::Skeleton* figure);

    engine::SkeletonFile mFigures{"fla_scjl"};
    engine::Skeleton* mButtonFigure = nullptr;  // moves the charge button
};
