/*
 * Runs the four tabs of the friend window: friends, search, applications and invitations to a
 * match. The lists belong to FriendControl; the dialog draws them as rows, sends requests through
 * the control or its proxy and redraws when a friend message reports a change. Each row and its
 * buttons carry a tag made of a base and the position in the control's list, from which a click
 * finds its player again. Only the current tab is drawn, so a tab has to be changed to before its
 * list is updated. A timer lights the dots for waiting applications and invitations while the
 * window is open.
 */
#include "game/ui/dialogs/FriendDialog.h"

#include <charconv>
#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/login/LoginProxy.h"
#include "game/net/NetManager.h"
#include "game/ui/dialogs/matchEnergy.h"
#include "game/ui/dialogs/showPlayerCard.h"
#include "game/user/UserObj.h"

namespace {

constexpr int mostFriends = 45;
constexpr int visitsPerRequest = 5;
constexpr const char* dotTimer = "dots";

constexpr int textInvited = 1021, textDecline = 1022, textListFull = 8000, textFriendsAlready = 8001,
              textNobody = 8002, textRecently = 8004, textHours = 8005, textDays = 8006, textMonths = 8007,
              textLongAgo = 8008, textOnline = 8010;

// What tells the buttons of the rows apart; the position in the list is added.
enum eRowTag {
    // The bases lie 1000 apart, so positions below that can't run into the next range: the yes
    // button of application 3 has tag 6003, and subtracting TAG_APPLY_YES gives 3 again.
    TAG_FRIEND = 1000,
    TAG_FOUND = 2000,
    TAG_ADD = 3000,
    TAG_APPLICATION = 4000,
    TAG_APPLY_NO = 5000,
    TAG_APPLY_YES = 6000,
    TAG_INVITATION = 7000,
    TAG_PK_NO = 8000,
    TAG_PK_YES = 9000,
};

// The tabs in their order
struct TabParts {
    const char *button, *panel;
    // The height at which the selection mark stands when this tab is open.
    float markHeight;
    const char* row;
    int rowTag;
    // Such a list is drawn from its end; the tags still hold the position in the list, not the row
    // on the screen.
    bool newestFirst;
};
// Indexed with eTab, like the dialog's tabs, so the order here must match that enum.
constexpr TabParts parts[] = {
    {"Button_mine", "Panel_1", 340, "ui/FriendNode_mine.csb", TAG_FRIEND, false},
    {"Button_search", "Panel_2", 240, "ui/FriendNode_search.csb", TAG_FOUND, false},
    {"Button_apply", "Panel_3", 145, "ui/FriendNode_apply.csb", TAG_APPLICATION, true},
    {"Button_pk", "Panel_4", 50, "ui/FriendNode_pk.csb", TAG_INVITATION, true},
};

FriendControl& control() {
    return *Singleton<FriendControl>::Get();
}

std::string time2Chinese(int time) {
    // Months are counted as 30 days, and the divisions below round down: 7000 seconds give 1 hour
    // and 200000 give 2 days. Up to one hour counts as recent, and more than 180 days as long ago.
    constexpr int64_t hour = 3600, day = 24 * hour, month = 30 * day, halfAYear = 6 * month;
    const auto serverTime = static_cast<int64_t>(Singleton<LoginProxy>::Get()->getServerTime());
    // A server time of 0 falls back on the device's clock. The absolute value keeps a time
    // slightly in the future from giving a negative number of hours.
    const int64_t passed = std::abs((serverTime != 0 ? serverTime : engine::Clock::seconds()) - time);
    if (passed <= hour) return text(textRecently);
    if (passed <= day) return formatText(text(textHours), passed / hour);
    if (passed <= month) return formatText(text(textDays), passed / day);
    if (passed <= halfAYear) return formatText(text(textMonths), passed / month);
    return text(textLongAgo);
}

std::string lastSeen(const FriendControl::PlayerData& player) {
    return player.offlineTime < player.time ? text(textOnline) : time2Chinese(player.offlineTime);
}

// 0 for a name, also for one that begins with a number. Large ids are negative numbers here.
int readUin(const std::string& typed) {
    uint32_t uin = 0;
    const char* const end = typed.data() + typed.size();
    // The whole text must be digits: "123" gives 123, while "12ab" stops at the a and gives 0. A
    // number too large for 32 bits leaves uin at 0, and 4294967295 becomes -1.
    return std::from_chars(typed.data(), end, uin).ptr == end ? static_cast<int>(uin) : 0;
}

// Null: the row is older than the list.
std::shared_ptr<const FriendControl::PlayerData> playerAt(const FriendControl::PlayerList& list,
                                                          int position) {
    // A click without a sender has tag 0, which turns into a negative position after the base is
    // subtracted and also ends as null.
    return position >= 0 && position < static_cast<int>(list.size()) ? list[position] : nullptr;
}

}  // namespace

FriendDialog::FriendDialog() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_FRIEND, this);
}

bool FriendDialog::init() {
    engine::Node* const root = loadUI("ui/FriendPanel.csb");
    engine::Node* const side = engine::find<engine::Node>(root, "Image_2");
    if (!side) return false;
    for (int i = 0; i < TAB_COUNT; ++i) {
        Tab& tab = tabs[i];
        tab.button = engine::find<engine::Widget>(side, parts[i].button);
        tab.panel = engine::find<engine::Widget>(root, parts[i].panel);
        tab.list = engine::find<engine::ListView>(tab.panel, "ListView_1");
        tab.emptyNote = engine::find<engine::Node>(tab.panel, "Text_Tip");
        if (!tab.button || !tab.list || !tab.emptyNote) return false;
    }
    selectBg = engine::find<engine::Node>(side, "Sprite_selectBg");
    batchAccept = engine::findBelow<engine::Widget>(root, "Button_batchAccept");
    batchReject = engine::findBelow<engine::Widget>(root, "Button_batchReject");
    friendCount = engine::findBelow<engine::Text>(root, "Text_count");
    searchField = engine::findBelow<engine::TextField>(root, "TextField_search");
    auto* const most = engine::findBelow<engine::Text>(root, "Text_max");
    if (!selectBg || !batchAccept || !batchReject || !friendCount || !searchField || !most) return false;
    most->setText("/" + std::to_string(mostFriends));

    constexpr int longestName = 12;
    searchField->setLimit(longestName);
    // Typing goes through this edit box; the text field of the layout shows a copy of what was
    // entered, so both have the same limit.
    searchEditBox = engine::EditBox::create();
    searchEditBox->setLimit(longestName);
    searchEditBox->onReturn([this](engine::EditBox* sender) { editBoxReturn(sender); });
    root->add(searchEditBox);

    for (const auto& [dot, tab] : {std::pair{&applyDot, TAB_APPLY}, std::pair{&pkDot, TAB_PK}}) {
        dot->figure = engine::Skeleton::create("fla_HongDian");
        dot->figure->setScale(0.5f);
        // The dot hangs on the same parent as the tab button, set off a little to its upper right.
        dot->figure->setPosition(tabs[tab].button->position() + engine::Vec2{35, 20});
        dot->figure->play("play", -1, 1);
        dot->figure->setVisible(false);
        side->add(dot->figure, 1);
    }
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void FriendDialog::onShow() {
    // The tab comes first, because drawTab passes over a list whose tab isn't current. The friends
    // already known are shown at once, and the answer to the request redraws them.
    changeTab(TAB_MINE);
    updateFriendList();
    control().getProxy()->sendFriendListRequest();  // who is online changes by the minute
    schedule(dotTimer, 1, [this](float seconds) { update(seconds); });
}

void FriendDialog::onClose() {
    // The text is held in three places, and all are emptied so that the next opening starts
    // without an old search.
    searchText.clear();
    searchField->setText("");
    searchEditBox->setText("");
    unschedule(dotTimer);
}

// ---- tabs

// The list of an empty tab is drawn as well: what it showed before is out of date.
void FriendDialog::openTab(eTab tab, const FriendControl::PlayerList& players, void (FriendProxy::*ask)()) {
    changeTab(tab);
    drawTab(tab, players);
    // A list with entries is asked for on the fifth, tenth and so on visit, an empty one on each
    // visit. The increment stands on the left of the condition, so visits count in either case.
    if (++tabs[tab].visits % visitsPerRequest == 0 || players.empty()) (control().getProxy()->*ask)();
}

void FriendDialog::changeTab(int index) {
    currentTab = index;
    for (int i = 0; i < TAB_COUNT; ++i) {
        const bool isCurrent = i == index;
        // The current tab's button is dimmed and can't be tapped, so a tab isn't reopened over
        // itself.
        tabs[i].button->setTouchable(!isCurrent);
        tabs[i].button->setBright(!isCurrent);
        tabs[i].panel->setVisible(isCurrent);
    }
    selectBg->setY(parts[index].markHeight);
    // The two batch buttons belong to the applications alone and go away on a change to another
    // tab.
    enableBatchButton(index == TAB_APPLY && !control().getApplicationList().empty());
}

void FriendDialog::changeFriendCount(int count) {
    // Until the friends have been listed, a count of 0 would be misleading, so a question mark
    // stands in.
    friendCount->setText(control().isListed() ? std::to_string(count) : "?");
}

void FriendDialog::enableBatchButton(bool enable) {
    batchAccept->setVisible(enable);
    batchReject->setVisible(enable);
}

void FriendDialog::showDot(Dot& dot, bool show) {
    dot.isShown = show;
    dot.figure->setVisible(show);
}

void FriendDialog::update(float) {
    // The timer only switches dots on; they go out in the methods that find their list empty.
    if (!applyDot.isShown && !control().getApplicationList().empty()) showDot(applyDot, true);
    if (!pkDot.isShown && !control().getPkList().empty()) showDot(pkDot, true);
}

// ---- rows

void FriendDialog::drawTab(eTab tab, const FriendControl::PlayerList& players) {
    // News can arrive for a tab that isn't open. It is skipped here, since openTab or onShow draws
    // the list from the control later.
    if (currentTab != tab) return;
    engine::ListView* const list = tabs[tab].list;
    list->removeAll();
    const int count = static_cast<int>(players.size());
    for (int i = 0; i < count; ++i) {
        // With three applications the rows show positions 2, 1 and 0 from the top, and each row
        // keeps its own position for its tags.
        const int position = parts[tab].newestFirst ? count - 1 - i : i;
        if (const auto row = createRow(tab, *players[position], position)) list->append(row);
    }
    list->layOut();
    // These rows didn't exist when init located the callbacks, so it has to be done again for the
    // list.
    onLocateClickCallback(list);
    // Before the first friend list has arrived, an empty list may just mean that nothing is known
    // yet. The search doesn't depend on that list, so its note may show regardless.
    tabs[tab].emptyNote->setVisible(players.empty() && (control().isListed() || tab == TAB_SEARCH));
}

engine::Ptr<engine::Widget> FriendDialog::createRow(eTab tab, const FriendControl::PlayerData& player,
                                                    int position) {
    const engine::Ptr<engine::Node> layout = engine::loadLayout(parts[tab].row);
    const engine::Ptr<engine::Widget> row = engine::find<engine::Widget>(layout, "Button_1");
    if (!row) return nullptr;
    // The row is taken out of its layout, which is dropped at the end of this method, and lives on
    // through its own pointer until the list takes it.
    row->removeFromParent(false);
    row->setTag(parts[tab].rowTag + position);

    const auto write = [&](const char* part, const std::string& value) {
        // The four layouts differ in their parts; a label that a row doesn't have is passed over,
        // so one method serves all tabs.
        if (auto* const label = dynamic_cast<engine::Text*>(row->findName(part))) label->setText(value);
    };
    const bool isRequest = tab == TAB_APPLY || tab == TAB_PK;
    write("Text_name", player.nickname);
    write("Text_rank", FriendSystem::GetRankText(player.group, player.rank));
    write("Text_winRate", formatText("%.1f%%", player.winrate));
    // For a request the time is when it was made, for other players when they were last online.
    write("Text_time", isRequest ? time2Chinese(player.time) : lastSeen(player));
    if (auto* const head = engine::findBelow<engine::Sprite>(row, "Sprite_head")) {
        head->setPicture(FriendSystem::GetPlayerIconNameFromId(player.icon));
    }

    const auto number = [&](const char* button, int tag) {
        if (engine::Node* const found = row->findName(button)) found->setTag(tag + position);
    };
    number("Button_add", TAG_ADD);
    // Applications and invitations use the same button names, so the tab decides which base the
    // tag gets.
    number("Button_no", tab == TAB_PK ? TAG_PK_NO : TAG_APPLY_NO);
    number("Button_yes", tab == TAB_PK ? TAG_PK_YES : TAG_APPLY_YES);
    return row;
}

void FriendDialog::updateFriendList() {
    const auto friends = control().getFriendList();
    drawTab(TAB_MINE, friends);
    changeFriendCount(static_cast<int>(friends.size()));
}

void FriendDialog::updateSearchList() {
    // The remembered position belonged to the old results and could point at a different player
    // among the new ones.
    searchCellIndex = -1;
    drawTab(TAB_SEARCH, control().getSearchList());
}

void FriendDialog::updateApplicationList() {
    const auto applications = control().getApplicationList();
    drawTab(TAB_APPLY, applications);
    // The dot is handled whichever tab is open, but the batch buttons only on this one, where they
    // would otherwise cover another tab.
    if (currentTab == TAB_APPLY) enableBatchButton(!applications.empty());
    if (applications.empty()) showDot(applyDot, false);
}

void FriendDialog::updatePkList() {
    const auto invitations = control().getPkList();
    drawTab(TAB_PK, invitations);
    if (invitations.empty()) showDot(pkDot, false);
}

void FriendDialog::showDetail(const FriendControl::PlayerData& player, eInfoPanelType type) {
    showPlayerCard(player, type);
}

// ---- buttons

void FriendDialog::onMenuItemAction(std::string name, engine::Widget* sender) {
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onBack" ? EFFECT_BACK : EFFECT_CLICK, false);
    // Rows are told apart by this number: an add button with tag 3002 belongs to position 2 of the
    // search results.
    const int tag = sender ? sender->tag() : 0;

    if (name == "onBack") setShow(false);
    if (name == "onInput") searchEditBox->openKeyboard();
    if (name == "onSearch") {
        if (searchEditBox->hasKeyboard()) {  // the button does what Return does
            searchEditBox->closeKeyboard();
            editBoxReturn(searchEditBox);
        } else {
            // With nothing searched for yet the button opens the keyboard; otherwise it repeats
            // the last search.
            searchText.empty() ? searchEditBox->openKeyboard() : onSearch();
        }
    }

    if (name == "onFriendList") {
        openTab(TAB_MINE, control().getFriendList(), &FriendProxy::sendFriendListRequest);
    }
    if (name == "onSearchList") {
        changeTab(TAB_SEARCH);
        control().clearSearchList();
    }
    if (name == "onApplyList") {
        openTab(TAB_APPLY, control().getApplicationList(), &FriendProxy::sendApplicationListRequest);
    }
    if (name == "onPkList") openTab(TAB_PK, control().getPkList(), &FriendProxy::sendPKListRequest);

    if (name == "onAdd") addFriend(tag - TAG_ADD, sender);
    if (name == "onBatchAccept") onBatchEvent(true);
    if (name == "onBatchReject") onBatchEvent(false);
    if (name == "onApplyYes") accept(tag - TAG_APPLY_YES);
    if (name == "onApplyNo") answerApplication(false, tag - TAG_APPLY_NO);
    if (name == "onPkYes") answerInvitation(tag - TAG_PK_YES, true);
    if (name == "onPkNo") answerInvitation(tag - TAG_PK_NO, false);

    if (name == "onFriendItem") {
        const auto player = playerAt(control().getFriendList(), tag - TAG_FRIEND);
        if (player) showDetail(*player, INFO_OF_FRIEND);
    }
    if (name == "onSearchItem") {
        // Kept for REQUEST_SENT, which greys the add button of this row. Results are drawn in list
        // order, so the position is also the row's number.
        searchCellIndex = tag - TAG_FOUND;
        const auto player = playerAt(control().getSearchList(), searchCellIndex);
        if (player) showDetail(*player, INFO_OF_PLAYER);
    }
    if (name == "onApplyItem") {
        const auto player = playerAt(control().getApplicationList(), tag - TAG_APPLICATION);
        if (player) showDetail(*player, INFO_OF_PLAYER);
    }
}

// ---- finding players

void FriendDialog::editBoxReturn(engine::EditBox* sender) {
    searchText = sender->text();
    searchField->setText(searchText);
    onSearch();
}

void FriendDialog::onSearch() {
    if (searchText.empty()) return;
    const int uin = readUin(searchText);
    // A name reads as 0, so 0 must not be compared with the player's own id.
    const bool isOwnUin = uin != 0 && uin == static_cast<int>(player().getUin());
    // A search for himself is answered here with the notice that nobody was found, and no request
    // goes out.
    if (isOwnUin || searchText == player().getPlayerName()) return GenerlDialog::tell(text(textNobody));
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    // Id and text are both sent; an id of 0 goes with a text that isn't a number.
    control().getProxy()->sendSearchRequest(uin, searchText);
}

void FriendDialog::addFriend(int position, engine::Widget* button) {
    const auto player = playerAt(control().getSearchList(), position);
    if (!player) return;
    if (control().getFriendList().size() >= mostFriends) return GenerlDialog::tell(text(textListFull));
    if (control().isFriend(player->uin)) return GenerlDialog::tell(text(textFriendsAlready));
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    // Greyed without waiting for the answer, so a second tap can't send the same request again.
    greyAddButton(button);
    control().sendAddFriendRequest(position);
}

void FriendDialog::greyAddButton(engine::Node* button) {
    // The button may be null when it was looked up by name in a row; the cast then gives null,
    // too, and nothing happens.
    auto* const widget = dynamic_cast<engine::Widget*>(button);
    if (!widget) return;
    widget->setTouchable(false);
    widget->setBright(false);
    if (auto* const sign = engine::find<engine::Sprite>(widget, "Sprite_add")) {
        sign->setPicture("ui/Friend/btn_g_1.png");
    }
}

// ---- requests of others

void FriendDialog::accept(int position) {
    const auto player = playerAt(control().getApplicationList(), position);
    if (!player) return;
    if (control().getFriendList().size() >= mostFriends) return GenerlDialog::tell(text(textListFull));
    const bool isFriend = control().isFriend(player->uin);
    // An application from someone who is a friend already is declined, which clears it from the
    // list, and the player is told why.
    answerApplication(!isFriend, position);
    if (isFriend) GenerlDialog::tell(text(textFriendsAlready));
}

void FriendDialog::answerApplication(bool agree, int position) {
    // Without a connection the application stays in the list and can be answered later.
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    control().sendAddConfirmRequest(agree, position);
    // This has to come after the request, which finds the applicant by the same position; once he
    // is deleted, it would mean somebody else.
    deleteApplicationItem(position);
}

void FriendDialog::deleteApplicationItem(int position) {
    control().deleteApplicationItem(position);
    if (control().getApplicationList().empty()) showEmptyApplications();
}

void FriendDialog::showEmptyApplications() {
    showDot(applyDot, false);
    enableBatchButton(false);
    tabs[TAB_APPLY].emptyNote->setVisible(true);
}

void FriendDialog::onBatchEvent(bool accept) {
    const auto applications = control().getApplicationList();
    // With 40 friends, 5 applications still fit, while 6 would make 46 and none is accepted.
    // Rejecting needs no room and skips the check.
    if (accept && control().getFriendList().size() + applications.size() > mostFriends) {
        return GenerlDialog::tell(text(textListFull));
    }
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    if (!applications.empty()) {
        std::vector<int> uins;
        // The ids are gathered before the control's list is cleared and go out in one request for
        // all applicants.
        for (const auto& player : applications) uins.push_back(player->uin);
        control().getProxy()->sendAddConfirmRequest(accept, uins);
        control().clearApplicationList();
        tabs[TAB_APPLY].list->removeAll();
        postMessage(MSG_FRIEND, NO_APPLICATIONS);  // the hub's mark goes, too
    }
    // Runs even if there were no applications left, so dot, buttons and note agree with the empty
    // list.
    showEmptyApplications();
}

// ---- invitations

void FriendDialog::answerInvitation(int position, bool accept) {
    const auto invitation = playerAt(control().getPkList(), position);
    if (!invitation) return;
    // The invitation is stored with the control because the answer comes later from a dialog, when
    // the list may have changed and the position may mean another player.
    control().setPkPlayerData(*invitation);
    if (accept) {
        GeneralDialogOther::offer(formatText(text(textInvited), invitation->nickname),
                                  [this](engine::Widget* sender) { acceptPvpInviteCallback(sender); });
    } else {
        GeneralDialogOther::ask(text(textDecline),
                                [this](engine::Widget* sender) { rejcectPvpInviteCallback(sender); });
    }
}

void FriendDialog::acceptPvpInviteCallback(engine::Widget*) {
    // A lack of energy or connection returns before the offer is hidden and before anything is
    // sent, so the invitation remains open.
    if (!hasEnergyForMatch()) return offerEnergy();
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GeneralDialogOther::hide();
    const FriendControl::PlayerData& host = *control().getPkPlayerData();
    // The window stays open after this; it closes when INVITATION_ACCEPTED comes in.
    control().getProxy()->sendPkConfirmRequest(true, host.roomId, host.uin);
}

void FriendDialog::rejcectPvpInviteCallback(engine::Widget*) {
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GeneralDialogOther::hide();
    // Taken as a copy, so the ids stay the same while the item is being deleted, whatever the
    // control does with its own record.
    const FriendControl::PlayerData host = *control().getPkPlayerData();
    control().getProxy()->sendPkConfirmRequest(false, host.roomId, host.uin);
    deletePkItem(host.uin, host.roomId);
    // Redrawn so that the remaining rows get tags that match their new positions.
    updatePkList();
}

void FriendDialog::deletePkItem(int uin, int roomId) {
    // Found by player and room rather than by position, which may have shifted while the question
    // was open.
    control().deletePkItem(uin, roomId);
    if (!control().getPkList().empty()) return;
    showDot(pkDot, false);
    tabs[TAB_PK].emptyNote->setVisible(true);
}

// ---- news

void FriendDialog::onReceiveMassage(GameMessage* message) {
    const auto* const news = dynamic_cast<MessageFriend*>(message);
    // The handler takes a general message; one that isn't about friends is ignored.
    if (!news) return;
    switch (news->getListId()) {
        case FRIENDS_LISTED:
        case FRIENDS_ADDED:
        case FRIEND_REMOVED:
            return updateFriendList();
        case APPLICATIONS_CHANGED:
            return updateApplicationList();
        case INVITATIONS_CHANGED:
            return updatePkList();
        case PLAYERS_FOUND:
            // Results bring the search tab to the front first, since they wouldn't be drawn behind
            // another tab.
            changeTab(TAB_SEARCH);
            return updateSearchList();
        case REQUEST_SENT:
            // This greys the row whose card was opened last, for a request sent from that card and
            // not from the row's own button.
            if (engine::Node* const row = tabs[TAB_SEARCH].list->item(searchCellIndex)) {
                greyAddButton(row->findName("Button_add"));
            }
            return;
        case NOBODY_FOUND:
            // The redraw empties the rows of an earlier search before the notice appears.
            updateSearchList();
            if (Singleton<GamePrecedure>::Get()->getEnterGame()) return;  // he has gone on
            return GenerlDialog::tell(text(textNobody));
        case INVITATION_ACCEPTED:
            control().reomovePvpInviteTip();
            return setShow(false);
        default:
            return;
    }
}
