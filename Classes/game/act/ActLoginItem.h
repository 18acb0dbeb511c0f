#pragma once

#include "engine/ui/Widgets.h"

// A card of the seven sign-in days: what the day gives, and the button that claims it.
class ActLoginItem : public engine::Widget {
public:
    static engine::Ptr<ActLoginItem> create() { return engine::make<ActLoginItem>(); }
    bool init() override;

    void updateInfo(int day, bool claimed, bool reached, int giftId);
    void onBtnClickCallBack(engine::Widget* sender, engine::TouchPhase phase);
    void onTouch();  // the table reports a tap on the card, right after the button's own touch
    engine::Widget* getGuideNode() const { return mButton; }

private:
    enum eState : int { CLAIMED = 1, CLAIMABLE = 2, NOT_YET = 3 };
    void showState(eState state);
    void showGift(int giftId);

    bool mPressed = false;   // the last touch ended on the button
    std::string mDayFormat;  // the layout's text
    engine::Text *mDay = nullptr, *mName = nullptr;
    engine::Node* mThing = nullptr;  // a place from "ui/ItemNode.csb"
    engine::Node *mClaimableImage = nullptr, *mNotYetImage = nullptr, *mClaimedImage = nullptr;
    engine::Widget* mButton = nullptr;
};
