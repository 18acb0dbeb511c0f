#pragma once

#include <array>

#include "engine/ui/Widgets.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/GameScene.h"

// The hub: where the player arrives after the start and returns to between battles. It leads to everything
// else, and red dots mark the entries behind which something waits.
class SelectWorldPage : public GameScene, public MessageHandler {
public:
    static engine::Ptr<SelectWorldPage> create() { return engine::make<SelectWorldPage>(); }
    SelectWorldPage();
    bool init() override;

    // The course of the page
    bool loadAsync(const std::function<void()>& loaded) override;
    void onEnter() override;
    void onLeave() override;
    void onShow() override;
    void onClose() override;
    void resetUIShow();   // name, invitation, chat button
    void resetTipShow();  // the dots of what the controllers know by themselves

    using GameScene::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;
    void playTipAction(engine::Node* entry, bool show);  // its red dot
    void pkIconCallback(engine::Widget* sender);         // the player accepts the invitation

private:
    void findWidgets();
    void addGainReceivers();
    void playAnimations();
    void arrangeEntries();
    void addChatButton();
    void showHead(int iconId);
    void announceToGuide();

    void openInfoPanel();
    void answerInvitation();

    void showTip(int kind, bool show);
    void showEntry(int kind, bool show);
    void showFriendNews(int list);

    engine::Ptr<engine::Node> root;
    engine::Ptr<engine::Node> shop, winner, newerGift, power;  // these share a row of slots
    std::array<engine::Vec2, 4> slots;                         // as the layout places them
    engine::Ptr<engine::Node> gift, achievements, daily, bag, friends, invitation;
    engine::Ptr<engine::Button> head;
    engine::Ptr<engine::Text> playerName;
};
