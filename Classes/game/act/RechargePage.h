#pragma once

#include <vector>

#include "engine/draw/Skeleton.h"
#include "engine/ui/Button.h"
#include "game/act/ActControl.h"
#include "game/act/ActLayout.h"

class RechargeData;

// What the three pages that reward the buying of diamonds have in common: each shows the present stage of its
// activity, with a button that claims the reward and one that leads to the shop.
class RechargePage : public ActLayout {
public:
    void updateInfo() override { onShow(); }
    virtual void onShow() = 0;
    void _onMenuAction(const engine::Widget* sender);

protected:
    explicit RechargePage(ACTTYPE type) : mType(type) {}
    bool load(const char* layout);
    engine::Skeleton* addFigure(engine::Node* parent, const char* name, engine::Vec2 position);

    // A row of places for the reward. What doesn't fit in isn't shown.
    bool addSlot(engine::Node* slot, engine::Node* place);  // the slot shows and hides with its place
    void fillSlots(int giftId);

    // The labels are named here, since the pages give them in different order.
    void showProgress(const RechargeData& stage, int count, const char* countLabel, const char* missingLabel);
    virtual void showStatus(int status);  // of the stage

    engine::Node* mRoot = nullptr;
    engine::Ptr<engine::Button> mCharge;

private:
    struct Slot {
        engine::Node *slot, *place;
    };

    const ACTTYPE mType;
    engine::Button* mGet = nullptr;
    engine::Node *mToShop = nullptr, *mTaken = nullptr;  // what the charge button says
    std::vector<Slot> mSlots;
};
