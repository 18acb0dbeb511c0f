/*
 * Lists the friends who can be invited and keeps the rows in step with FriendControl. onShow()
 * empties the list, shows the friends known so far and asks for a fresh list; each MSG_FRIEND then
 * runs showFriends() again, which only adds and removes what differs.
 */
#include "game/ui/dialogs/PvpInviteDialog.h"

#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/social/FriendControl.h"
#include "game/ui/dialogs/PvpInviteItem.h"
#include "game/ui/dialogs/showPlayerCard.h"

PvpInviteDialog::PvpInviteDialog() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_FRIEND, this);
}

bool PvpInviteDialog::init() {
    engine::Node* const root = loadUI("ui/PVPInvite.csb");
    if (!root) return false;
    list = engine::findBelow<engine::ListView>(root, "ListView");
    emptyNote = engine::findBelow<engine::Node>(root, "mEmpty");
    if (!list || !emptyNote) return false;
    onLocateClickCallback(root);
    return true;
}

void PvpInviteDialog::onShow() {
    // Starting from nothing gives new rows, so invite buttons that were switched off in an earlier
    // showing can be pressed again.
    list->removeAll();
    showFriends();
    Singleton<FriendControl>::Get()->getProxy()->sendFriendListRequest();
}

void PvpInviteDialog::onReceiveMassage(GameMessage*) {
    if (isShow()) showFriends();
}

// Who is still a friend keeps his row, and with it the button that was pressed.
void PvpInviteDialog::showFriends() {
    const FriendControl& control = *Singleton<FriendControl>::Get();
    for (const auto& row : list->childrenInOrder()) {
        if (!control.isFriend(row->tag())) list->remove(row.get());
    }
    for (const auto& player : control.getFriendList()) {
        if (!list->findTag(player->uin)) pushListItem(*player);
    }
    // No rows are not enough for the note: the control must also report that it is listed.
    emptyNote->setVisible(list->itemCount() == 0 && control.isListed());
}

void PvpInviteDialog::pushListItem(const FriendSystem::PlayerData& player) {
    constexpr engine::Size rowSize{640, 160};
    constexpr engine::Vec2 place{320, 60};
    const auto item = PvpInviteItem::create(player);
    if (!item) return;
    item->getIcon()->onClick([player](engine::Widget*) { showPlayerCard(player); });
    item->setPosition(place);
    const auto holder = engine::Widget::create();
    holder->setSize(rowSize);
    // showFriends() recognises a row by this tag, so it must be on the holder, the node that the
    // list contains, and not just on the item inside.
    holder->setTag(player.uin);
    holder->add(engine::Ptr<engine::Node>(item));
    list->append(holder);
}

void PvpInviteDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onClose") setShow(false);
}
