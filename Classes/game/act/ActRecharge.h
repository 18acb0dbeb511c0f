#pragma once

#include "game/act/RechargePage.h"

struct GiftThing;

// Presents for all the diamonds that the player buys while the activity lasts.
class ActRecharge : public RechargePage {
public:
    static engine::Ptr<ActRecharge> create() { return engine::make<ActRecharge>(); }
    ActRecharge() : RechargePage(ACT_RECHARGE) {}
    bool init() override;
    void onShow() override;

private:
    void showTime(const RechargeData& stage);
    void showReward(int giftId);
    engine::Ptr<engine::Node> createRowNode(const GiftThing& thing);

    engine::SkeletonFile mFigures{"fla_LeiJiCZ"};
};
