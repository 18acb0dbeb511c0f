#include "game/ui/dialogs/PvpInviteDialog.h"

#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/social/FriendControl.h"
#include "game/ui/dialogs/PvpInviteItem.h"
#include "game/ui/dialogs/showPlayerCard.h"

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
    const FriendControl& control = *Singleton<FriendControl>::Get();
    friends.clear();
    list->removeAll();
    for (const auto& each : control.getFriendList()) friends.push_back(*each);
    for (int row = 0; row < static_cast<int>(friends.size()); ++row) pushListItem(row);
    emptyNote->setVisible(friends.empty() && control.isListed());
}

void PvpInviteDialog::pushListItem(int row) {
    constexpr engine::Size rowSize{640, 160};
    constexpr engine::Vec2 place{320, 60};
    const auto item = PvpInviteItem::create(friends[row]);
    if (!item) return;
    item->getIcon()->setTag(row);
    item->getIcon()->onClick([this](engine::Widget* sender) { detailCallback(sender); });
    item->setPosition(place);
    const auto holder = engine::Widget::create();
    holder->setSize(rowSize);
    holder->add(engine::Ptr<engine::Node>(item));
    list->append(holder);
}

void PvpInviteDialog::detailCallback(engine::Widget* sender) {
    showPlayerCard(friends[static_cast<size_t>(sender->tag())]);
}

void PvpInviteDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onClose") setShow(false);
}
