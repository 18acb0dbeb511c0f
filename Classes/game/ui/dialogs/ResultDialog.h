#pragma once

#include "game/basic/ui/ActionWindow.h"
#include "game/ui/dialogs/StarLvNode.h"

// A level was won: its stars, and the way on to the next level or back to the level map.
class ResultDialog : public ActionWindow {
public:
    static engine::Ptr<ResultDialog> create() { return engine::make<ResultDialog>(); }
    bool init() override;

    void onEnter() override;
    void onShow() override;
    void onClose() override;
    void initStar();
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    engine::Ptr<engine::Skeleton> createEffect(const std::string& name);
    void goOn();

    engine::SkeletonFile mFigures{"fla_pvpshengli"};
    engine::Ptr<engine::Skeleton> mGlow;
    engine::Ptr<engine::Node> mStarCentre;  // holds the animation of the stars won
    engine::Ptr<StarLvNode> mStars;
};
