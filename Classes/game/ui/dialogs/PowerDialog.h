#pragma once

#include "engine/ui/Widgets.h"
#include "game/basic/ui/ActionWindow.h"

// The free snack: how long until it is served, and the button that takes it. The controller behind it
// refreshes the dialog through onShow().
class PowerDialog : public ActionWindow {
public:
    static engine::Ptr<PowerDialog> create() { return engine::make<PowerDialog>(); }
    bool init() override;
    void onShow() override;
    void onClose() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

    virtual int getIsGet() const { return mIsGet; }
    virtual void setIsGet(int received) { mIsGet = received; }  // 1: just now, so its end is played
    engine::Text* getTimeLabel() const { return mTimeLabel; }   // the time left, kept by the controller

private:
    void showFigure();
    void showState();

    engine::SkeletonFile mFigures{"fla_tili"};
    engine::Widget* mButton = nullptr;
    engine::Text *mTimeLabel = nullptr, *mTitle = nullptr;
    engine::Node *mTake = nullptr, *mTaken = nullptr, *mHolder = nullptr;
    engine::Ptr<engine::Skeleton> mFigure;
    int mIsGet = 0;
};
