#pragma once

#include <array>
#include <string>

#include "engine/ui/LoadingBar.h"
#include "engine/ui/Text.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/meta/AchieveLayout.h"

namespace pelko {
class CSGetAchievementResp;
}

// The achievements in four tabs, the first with all that can be claimed, and the player's points and level.
class AchievePanel : public ActionWindow {
public:
    static engine::Ptr<AchievePanel> create() { return engine::make<AchievePanel>(); }
    bool init() override;
    void setShow(bool show) override;
    void onClose() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

    void onSelectLayout(int tab);
    void updateUI(const pelko::CSGetAchievementResp& status);
    void showAward(int id, bool granted);  // the achievement, or the text that tells why not

    // The row of a claimed achievement goes and those below it close up. False: nothing moves.
    bool removeTableViewCell(int achievementId);

private:
    void updateContent(const pelko::CSGetAchievementResp& status);
    void updateRedTip();
    void drawTab(int tab, bool selected);
    void scheduleLoad();

    static constexpr int tabCount = AchieveLayout::tabCount;
    std::array<engine::Widget*, tabCount> mTabs{};
    std::array<engine::Ptr<AchieveLayout>, tabCount> mLayers;
    int mTab = 1;

    engine::Node* mContent = nullptr;
    engine::Text *mPoints = nullptr, *mLevel = nullptr, *mNeeded = nullptr;
    engine::Node* mPointsIcon = nullptr;
    engine::LoadingBar* mBar = nullptr;
    engine::Widget* mAward = nullptr;

    struct Claim {  // whose row is going
        engine::Ptr<engine::TableView> table;
        int index = 0;
        float offset = 0;
    };
    Claim mClaim;
};
