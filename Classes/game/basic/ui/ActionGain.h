#pragma once

#include <cstdint>
#include <queue>
#include <string>

#include "engine/draw/Skeleton.h"
#include "engine/ui/Text.h"

enum eReceiverType : int {
    RECEIVER_BOUNCE = 0,  // jumps at each arrival
    RECEIVER_COUNT = 1,   // counts up in its text "Text_1"
};

// Things that the player gains burst out of a point, bounce, and fly into a receiver, which shows only
// meanwhile.
class ActionGain : public engine::Node {
public:
    static engine::Ptr<ActionGain> create() { return engine::make<ActionGain>(); }
    bool init() override;

    // Once. The partner is a node that the receiver stands in for: unless it is kept, it is hidden during a
    // flight.
    void addReceiver(eReceiverType type, const engine::Ptr<engine::Node>& receiver, engine::Vec2 position,
                     bool keepPartner, engine::Node* partner);
    // The count starts anew with the first thing of a flight.
    void addItem(const engine::Ptr<engine::Node>& item, engine::Vec2 start, int32_t amount,
                 int32_t countStart);
    void addItem(const std::string& frameName, engine::Vec2 start, int32_t amount, int32_t countStart);
    void removeReceiver();  // the end of a flight; does nothing while something is on its way
    void stopActionGain();  // gives up a flight
    void clearItemList() { mPending = {}; }
    void setMoveAction() {}

private:
    engine::Ptr<engine::Action> flight(engine::Vec2 start);
    void addParticles(engine::Node* item);
    void arrive();
    void bounceReceiver();
    void showPartner(bool show);
    void showCount();

    engine::SkeletonFile mFigures{"fla_TB"};
    engine::Ptr<engine::Node> mItemLayer;
    eReceiverType mType = RECEIVER_BOUNCE;
    engine::Ptr<engine::Node> mPartner, mReceiver;
    engine::Vec2 mReceiverPosition;
    engine::Text* mCountText = nullptr;
    int32_t mCount = 0;
    bool mKeepPartner = true;
    std::queue<int32_t> mPending;  // the amounts on their way
};
