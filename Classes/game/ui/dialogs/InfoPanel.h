#pragma once

#include "engine/ui/Widgets.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/basic/ui/FriendSystem.h"

namespace pelko {
class CSQueryPlayerInfoResp;
}

enum eInfoPanelType : int { INFO_OF_PLAYER = 0, INFO_OF_FRIEND = 1 };  // opened from the list of friends

// The card of one player. There is one of it: fill it with one of the init() forms, then show it.
class InfoPanel : public ActionWindow, public MessageHandler {
public:
    static engine::Ptr<InfoPanel> create() { return engine::make<InfoPanel>(); }
    InfoPanel();

    bool init() override;  // on a card that stands: the player's own
    virtual void init(const pelko::CSQueryPlayerInfoResp& reply);
    virtual void init(const FriendSystem::PlayerData& player, eInfoPanelType type = INFO_OF_PLAYER);

    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;
    void deleteFriendCallback(int uin);  // the player has confirmed it

private:
    bool initUI();
    void show(const FriendSystem::PlayerData& player);
    void showOwnParts(bool own);
    void enableApply(bool enable);
    void apply();

    engine::Text *name = nullptr, *level = nullptr, *id = nullptr;
    engine::Text *ranking = nullptr, *score = nullptr, *winRate = nullptr;
    engine::Sprite *head = nullptr, *applySign = nullptr;
    engine::Widget* headBackground = nullptr;
    engine::Node *ownRow = nullptr, *title = nullptr;
    engine::Widget *applyButton = nullptr, *deleteButton = nullptr;
    int shownUin = 0;  // 0: the player himself
};
