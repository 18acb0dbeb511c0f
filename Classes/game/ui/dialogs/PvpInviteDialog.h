#pragma once

#include <vector>

#include "engine/ui/ListView.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/basic/ui/FriendSystem.h"

// The friends whom the player can invite into his room.
class PvpInviteDialog : public ActionWindow {
public:
    static engine::Ptr<PvpInviteDialog> create() { return engine::make<PvpInviteDialog>(); }
    bool init() override;
    void onShow() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    void pushListItem(int row);
    void detailCallback(engine::Widget* sender);

    engine::ListView* list = nullptr;
    engine::Node* emptyNote = nullptr;
    std::vector<FriendSystem::PlayerData> friends;  // by row; copies, since a new list replaces the records
};
