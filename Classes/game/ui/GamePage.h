#pragma once

#include <array>
#include <string>

#include "engine/draw/Skeleton.h"
#include "engine/ui/Widgets.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/GameScene.h"
#include "game/battle/eCampType.h"
#include "game/guide/eGuideSituation.h"
#include "game/ui/GameReady.h"
#include "game/ui/LittleTips.h"

// The battle screen: hosts the battle layer and draws all that stands around the field. It pays for the
// level, builds the battle, counts down, and at the end shows the fireworks and the result.
//
// The page is made once and shown for every battle: resetGameUi() renews what belongs to a single one.
class GamePage : public GameScene, public MessageHandler {
public:
    static engine::Ptr<GamePage> create() { return engine::make<GamePage>(); }
    GamePage();
    bool init() override;

    // The course of the page
    bool loadAsync(const std::function<void()>& loaded) override;  // false: too little power for the level
    void loadOver() override;
    void unload() override;
    void onEnter() override;
    void onLeave() override;
    void resetGameUi();

    using GameScene::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;
    void onCallBackshowShop(engine::Widget* sender);  // leaves a match

    // The share of soldiers that a drag sends
    void changeOutPercentBg(int percent);
    void showSoldierControl(bool show);
    void SliderBtnOpaAction();
    void setOpacityAction(engine::Node* node, bool full);  // it fades to half of what it has
    void valueChanged(engine::Slider* sender);

    // The level's goals
    void resetStarStr();
    void changeStarStr(int starTag, bool);

    // The portraits of the camps
    void initResModeScoreUI();
    void updateResModeScore();
    void loadCampScoreInfo(int /*number*/, eCampType) {}
    void initMoraleView() {}

private:
    // Building the page
    void findWidgets();
    void createFireworks();
    void handOverPropWidgets();

    // Loading
    void resetPauseButton(bool isMatch);
    void showLevel();  // its title and its time

    void chooseShare(int percent);
    void pauseLevel();
    void pauseMatch();
    void openChat();
    void toggleStarPanel();

    void endLevel(bool won, const std::string& reason);
    void openResult();  // once, whatever the fireworks do
    void showSignal(bool levelChanged);
    void showBattleTip(int kind, engine::Vec2 point);
    void guide(int gate, eGuideSituation situation);

    engine::Ptr<engine::Node> root;
    engine::Ptr<engine::Node> battleHolder, barHolder, tipsNode, shareBackground, starPanel, timeFrame;
    std::array<engine::Ptr<engine::Button>, 4> shareButtons;  // 25, 50, 75 and 100 percent
    std::array<engine::Ptr<engine::Text>, 4> shareLabels;     // likewise
    std::array<engine::Ptr<engine::Node>, 4> campPanels;
    engine::Ptr<engine::CheckBox> starBox;
    engine::Ptr<engine::Text> title, timeText, pingText, signalTip;
    engine::Ptr<engine::LoadingBar> timeBar;
    engine::Ptr<engine::Sprite> signal;
    engine::Ptr<engine::Button> pauseButton, chatButton;
    engine::Ptr<engine::Skeleton> fireworks;
    engine::Ptr<GameReady> countdown;
    engine::Ptr<engine::Node> chatPanel;  // of a match, once it has been opened
    engine::Ptr<LittleTips> tips;         // in the first levels
    bool resultPending = false;
};
