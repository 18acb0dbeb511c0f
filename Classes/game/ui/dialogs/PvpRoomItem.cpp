/*
 * Draws one seat of a room, which is taken, open or closed. build() makes the parts once, and
 * PvpRoom then calls showState() or showPlayer() whenever the room changes, so the same item
 * serves different players in turn. Tags link presses to data: the icon carries the seat number
 * and the kick button the uin of the player now shown.
 */
#include "game/ui/dialogs/PvpRoomItem.h"

#include <algorithm>

#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/ui/dialogs/showPlayerCard.h"
#include "game/user/UserObj.h"

engine::Ptr<PvpRoomItem> PvpRoomItem::create(int seat) {
    const auto item = engine::make<PvpRoomItem>();
    return item && item->build(seat) ? item : nullptr;
}

bool PvpRoomItem::build(int number) {
    seat = number;
    const auto root = engine::loadLayout("ui/PVPRoom_node.csb");
    if (!root) return false;
    root->setAnchor({0.5f, 0.5f});
    add(root);
    player = engine::find<engine::Node>(root, "Node_player");
    none = engine::find<engine::Node>(root, "Node_none");
    close = engine::find<engine::Node>(root, "Node_close");
    nameText = engine::find<engine::Text>(player, "Text_name");
    rankText = engine::find<engine::Text>(player, "Text_rank");
    winRateText = engine::find<engine::Text>(player, "Text_win");
    crown = engine::find<engine::Node>(player, "Sprite_crown");
    icon = engine::find<engine::Button>(player, "Button_icon");
    kick = engine::find<engine::Widget>(player, "btn_killPlayer");
    chat = engine::find<engine::Node>(player, "Node_chat");
    chatText = engine::find<engine::Text>(chat, "Text_chat");
    auto* const frame = engine::find<engine::Sprite>(player, "Sprite_iconBg");
    if (!none || !close || !nameText || !rankText || !winRateText || !crown || !icon || !kick || !chatText ||
        !frame) {
        return false;
    }
    // The owner's place is always the first one, so crown and frame are fixed here and never
    // change with the players.
    const bool isOwners = seat == 0;
    crown->setVisible(isOwners);
    if (isOwners) frame->setPicture("ui/PVPRoom/icon_bg_host.png");
    // A seat number rather than a uin, because detailCallback() looks the member up in the list at
    // the time of the press.
    icon->setTag(seat);
    icon->onClick([this](engine::Widget* sender) { detailCallback(sender); });
    kick->onClick([this](engine::Widget* sender) { killoffCallBack(sender); });
    return true;
}

void PvpRoomItem::showState(eState state) {
    player->setVisible(state == taken);
    none->setVisible(state == open);
    close->setVisible(state == closed);
}

void PvpRoomItem::showPlayer(const FriendSystem::PlayerData& data, bool toOwner) {
    constexpr int lowestLeague = 1;
    showState(taken);
    // The old tag still holds the uin shown before, so this must come before setTag(). The time is
    // renewed only when somebody else takes the seat; a mere refresh of the same player does not
    // start the wait in killoffCallBack() again.
    if (kick->tag() != data.uin) seatedAt = countdowns().getCurTime();
    // Only the owner gets this button, and not on seat 0, so he can't throw himself out.
    kick->setVisible(toOwner && seat > 0);
    kick->setTag(data.uin);
    nameText->setText(data.nickname);
    icon->setNormalPicture(FriendSystem::GetPlayerIconNameFromId(data.icon));
    icon->setSize(icon->pictureSize());
    // A player's own icon does not open a card.
    icon->setTouchable(data.uin != static_cast<int>(Singleton<UserObj>::Get()->getUin()));
    // Groups below 1 are raised to 1, so a player with group 0 is described as one of group 1.
    rankText->setText(FriendSystem::GetRankText(std::max(data.group, lowestLeague), data.rank));
    winRateText->setText(formatText("%.2f%%", data.winrate));
}

// A phrase within the time of the one before goes with it.
void PvpRoomItem::showChat(const std::string& phrase) {
    constexpr float seconds = 3;
    chatText->setText(phrase);
    chat->setVisible(true);
    chat->run(engine::sequence({engine::wait(seconds), engine::call([this] { removeChat(); })}));
}

void PvpRoomItem::removeChat() {
    chat->setVisible(false);
}

void PvpRoomItem::detailCallback(engine::Widget* sender) {
    const auto& members = Singleton<PvpRoomControl>::Get()->PlayerList;
    const auto index = static_cast<size_t>(sender->tag());
    // The list may have become shorter since the seat was drawn. A negative tag turns into a huge
    // index and is refused by the same test.
    if (index < members.size()) showPlayerCard(members[index]);
}

// When a player goes the next one moves up, maybe under a finger that taps twice.
void PvpRoomItem::killoffCallBack(engine::Widget* sender) {
    constexpr double rest = 1;
    // A press counts only from one second after the player took the seat: seated at 100, a tap at
    // 100.4 is dropped and one at 101 goes through. So the second tap of a double tap doesn't hit
    // the one who moved up.
    if (countdowns().getCurTime() < seatedAt + rest) return;
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    Singleton<PvpRoomControl>::Get()->sendKilloffPlayer(sender->tag());
}
