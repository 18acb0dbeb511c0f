#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/basic/ui/FriendSystem.h"

// A seat of a room, with its player.
class PvpRoomItem : public engine::Node {
public:
    enum eState { taken, open, closed };  // closed: the room is for two

    static engine::Ptr<PvpRoomItem> create(int seat);  // from 0; the first one is the owner's

    void showState(eState state);
    void showPlayer(const FriendSystem::PlayerData& player, bool toOwner);  // to the room's owner
    void showChat(const std::string& phrase);
    void removeChat();

    void detailCallback(engine::Widget* sender);   // the player's card
    void killoffCallBack(engine::Widget* sender);  // out of the room with him

private:
    bool build(int seat);

    int seat = 0;
    double seatedAt = 0;  // the player, by the frame's clock
    engine::Node *player = nullptr, *none = nullptr, *close = nullptr, *chat = nullptr, *crown = nullptr;
    engine::Text *nameText = nullptr, *rankText = nullptr, *winRateText = nullptr, *chatText = nullptr;
    engine::Button* icon = nullptr;
    engine::Widget* kick = nullptr;
};
