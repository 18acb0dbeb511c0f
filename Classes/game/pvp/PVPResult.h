#pragma once

#include <array>

#include "engine/ui/Text.h"
#include "game/basic/ui/ActionWindow.h"

namespace pelko {
class CSPlayerPvpResult;
}

// The end of a match as the server has confirmed it: the winner with his deeds, the others below him. After a
// draw the player himself stands in the winner's place. One who has lost also sees his new rank.
class PVPResult : public ActionWindow {
public:
    static engine::Ptr<PVPResult> create() { return engine::make<PVPResult>(); }
    bool init() override;

    void onShow() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    struct Row {
        engine::Text *name, *score;
        float height;  // of the score, which floats away from there
    };
    struct Numbers {
        engine::Text *name, *score, *kills, *soldiers;
    };

    void initView();
    void clear();
    void showWinner(const pelko::CSPlayerPvpResult& result);
    void showOwn(const pelko::CSPlayerPvpResult& result);
    void initResultNode(const pelko::CSPlayerPvpResult& result);  // the next row
    void onUpdateAnimation(int slot, int uin);                    // his portrait; 0 is the winner's

    engine::SkeletonFile mFigures{"fla_pvpshengli"};
    std::array<Row, 3> mRows = {};
    size_t mRowCount = 0;
    Numbers mWinner = {};
    engine::Node* mOwnPanel = nullptr;
    engine::Text *mOwnName = nullptr, *mOwnScore = nullptr, *mOwnRank = nullptr;
    engine::Node *mWon = nullptr, *mDrawn = nullptr, *mLost = nullptr;  // the words above
    engine::Ptr<engine::Skeleton> mGlow, mRibbon;
};
