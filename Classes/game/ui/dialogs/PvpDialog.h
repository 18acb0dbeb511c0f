#pragma once

#include "engine/draw/Skeleton.h"
#include "engine/ui/Widgets.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/Window.h"

// The lobby of matches against other players: the player searches for an opponent, opens a room for friends,
// buys energy, and sees how he stands. What comes of a search is PvpControl's; here it shows only that one is
// under way.
class PvpDialog : public Window, public MessageHandler {
public:
    static engine::Ptr<PvpDialog> create() { return engine::make<PvpDialog>(); }
    PvpDialog();
    bool init() override;

    void onEnter() override;
    void onShow() override;
    void onClose() override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;

    void powerTip();                                       // says once how energy comes back
    void refreshBtn(int state);                            // -1: a search is under way
    void resetUI();                                        // none is
    void updateMacth(float);                               // nobody was found in time
    void updateRankingData();                              // how the player stands
    void onClickBuyEngerCallBack(engine::Widget* sender);  // he buys energy

private:
    bool findWidgets(engine::Node* root);
    void addFigures();
    void showHead(int iconId);
    void showConnection();

    bool canPlay();  // he is told if not
    void searchMatch();
    void cancelSearch();
    void openRoom();
    void leave();

    engine::Text *energyText = nullptr, *tipText = nullptr, *adviceText = nullptr;
    engine::Text *placeText = nullptr, *scoreText = nullptr, *winRateText = nullptr;
    engine::Button *randomButton = nullptr, *roomButton = nullptr;
    engine::Node *searchPanel = nullptr, *progress = nullptr, *offlineNote = nullptr;
    engine::Sprite *tierBadge = nullptr, *titleBadge = nullptr, *head = nullptr;

    engine::SkeletonFile progressFigure{"fla_pvpjindutiao"}, searchFigure{"fla_pvpPipei"};
    bool showPowerTip = true;  // at the next showing
    bool stopSent = false;     // for the present search
    int matchType = 2;         // of the last search
};
