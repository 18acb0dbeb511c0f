/*
 * Builds one row of the invitation list from a friend's data and sends the invitation. create()
 * returns null if the layout or one of its widgets is missing, so the caller has to test it. The
 * friend's uin travels as the tag of the invite button, and nothing else of his data is kept.
 */
#include "game/ui/dialogs/PvpInviteItem.h"

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/net/NetManager.h"
#include "game/pvp/PvpRoomControl.h"

engine::Ptr<PvpInviteItem> PvpInviteItem::create(const FriendSystem::PlayerData& player) {
    const auto item = engine::make<PvpInviteItem>();
    return item && item->build(player) ? item : nullptr;
}

bool PvpInviteItem::build(const FriendSystem::PlayerData& player) {
    constexpr float iconShift = 20;
    const auto root = engine::loadLayout("ui/PVPInvite_node.csb");
    if (!root) return false;
    root->setAnchor({0.5f, 0.5f});
    add(root);
    auto* const name = engine::find<engine::Text>(root, "Text_name");
    auto* const winRate = engine::find<engine::Text>(root, "Text_win");
    auto* const invite = engine::find<engine::Widget>(root, "Button_invite");
    icon = engine::find<engine::Button>(root, "Button_icon");
    if (!name || !winRate || !invite || !icon) return false;

    name->setText(player.nickname);
    winRate->setText(formatText("%.2f%%", player.winrate));
    icon->setNormalPicture(FriendSystem::GetPlayerIconNameFromId(player.icon));
    icon->setSize(icon->pictureSize());
    // The shift is relative to the place in the layout, so x = 100 becomes 80; a second run on the
    // same node would move it again.
    icon->setX(icon->position().x - iconShift);
    invite->setTag(player.uin);
    invite->onClick([this](engine::Widget* sender) { inviteFirendCallback(sender); });
    return true;
}

void PvpInviteItem::inviteFirendCallback(engine::Widget* sender) {
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    // Switched off before the request goes out, so that a second tap can't send another.
    sender->setBright(false);
    sender->setTouchable(false);
    Singleton<PvpRoomControl>::Get()->sendInvitePlayer(sender->tag());
}
