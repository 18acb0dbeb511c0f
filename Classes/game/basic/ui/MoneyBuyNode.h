#pragma once

#include "engine/draw/Skeleton.h"
#include "engine/ui/Text.h"
#include "game/basic/MessageHandler.h"

// The player's diamonds near the upper right corner, with a button that leads to the shop. The navigator
// keeps the only one and lays it over the pages that show it.
class MoneyBuyNode : public engine::Node, public MessageHandler {
public:
    static engine::Ptr<MoneyBuyNode> create() { return engine::make<MoneyBuyNode>(); }
    MoneyBuyNode();
    bool init() override;

    void onReceiveMassage(GameMessage* message) override;

private:
    void onBuy();

    engine::SkeletonFile mFigures{"fla_ZuanShitx"};
    engine::Text* mCountText = nullptr;
};
