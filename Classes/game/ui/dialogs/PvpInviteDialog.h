/*
 * Declares the window that shows one row for each friend and follows friend messages while it is
 * open. It only keeps pointers to its widgets; the friends themselves stay with FriendControl.
 */
#pragma once

#include "engine/ui/ListView.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/basic/ui/FriendSystem.h"

// The friends whom the player can invite into his room.
class PvpInviteDialog : public ActionWindow, public MessageHandler {
public:
    static engine::Ptr<PvpInviteDialog> create() { return engine::make<PvpInviteDialog>(); }
    PvpInviteDialog();
    bool init() override;
    void onShow() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;

private:
    void showFriends();
    void pushListItem(const FriendSystem::PlayerData& player);

    // Both are null until init() has found them, and init() fails without either.
    engine::ListView* list = nullptr;
    engine::Node* emptyNote = nullptr;
};
