#pragma once

#include "engine/ui/Widgets.h"
#include "game/basic/ui/FriendSystem.h"

// A friend in the list of those who can be invited.
class PvpInviteItem : public engine::Node {
public:
    static engine::Ptr<PvpInviteItem> create(const FriendSystem::PlayerData& player);
    engine::Button* getIcon() const { return icon; }  // leads to the player's card

    void inviteFirendCallback(engine::Widget* sender);  // once, until the list is opened again

private:
    bool build(const FriendSystem::PlayerData& player);

    engine::Button* icon = nullptr;
};
