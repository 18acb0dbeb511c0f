#pragma once

#include "game/basic/ui/ActionWindow.h"
#include "game/ui/dialogs/LevelRestart.h"
#include "game/ui/dialogs/StarLvNode.h"

// A level was lost: back to the level map, or once more.
class FailDialog : public ActionWindow, public LevelRestart {
public:
    static engine::Ptr<FailDialog> create() { return engine::make<FailDialog>(); }
    FailDialog();
    bool init() override;

    void onShow() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    engine::SkeletonFile mFigures{"fla_shibai"};
    engine::Ptr<StarLvNode> mStars;
};
