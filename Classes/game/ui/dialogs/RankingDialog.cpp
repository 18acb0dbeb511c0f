/*
 * Shows ranked players behind tabs. Selecting a tab empties the list, starts a delayed note that
 * nobody is listed and asks the server for that tab's group. A list handed to updateRankingList is
 * dropped if it doesn't fit the selected tab; otherwise it fills rows, reused from a pool where
 * possible. selectedTab ties this together: it decides which answers are accepted and what is
 * asked for again after a login. init has to succeed first, since the other methods use listView
 * without a check.
 */
#include "game/ui/dialogs/RankingDialog.h"

#include <cstdlib>
#include <utility>

#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"

namespace {

constexpr int listLength = 50;
constexpr int rankingClosed = 3004;  // an error code

// By league; the first stands for the player's own while it isn't known.
constexpr const char* leagueIcons[] = {
    "ui/ranking/ranking_qingt-small.png", "ui/ranking/ranking_qingt-small.png",
    "ui/ranking/ranking_baiy-1.png",      "ui/ranking/ranking_hj-small.png",
    "ui/ranking/ranking_zuanshi.png",
};

// Both ends are included. The value also serves as the index into leagueIcons, so a league added
// to the range needs a picture there.
bool isLeague(eRankingGroupType group) {
    return group >= RANKING_OWN_LEAGUE && group <= RANKING_LAST_LEAGUE;
}

// The tab's property holds the group's number as text. Empty text gives 0, so code that must tell
// "no group" from group 0 tests the property first.
eRankingGroupType groupOf(const engine::Widget* tab) {
    return static_cast<eRankingGroupType>(std::atoi(tab->property().c_str()));
}

// More digits get a smaller font so that the number fits: place 9 is written in 36, 10 in 26, 100
// in 18 and 1000 in 12.
float sizeOfPlace(int place) {
    if (place < 10) return 36;
    if (place < 100) return 26;
    return place < 1000 ? 18 : 12;
}

}  // namespace

RankingDialog::RankingDialog() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHANGE_NAME, this);
}

bool RankingDialog::init() {
    engine::Node* const root = loadUI("ui/RankingDialog.csb");
    if (!root) return false;
    frame = engine::find<engine::Node>(root, "MainFrame");
    note = engine::find<engine::Node>(frame, "Note");
    listView = engine::find<engine::ListView>(frame, "RankListView");
    // The list is required, while the note is optional and is tested before each use.
    if (!listView) return false;
    Singleton<RankingControl>::Get()->setDialog(this);
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void RankingDialog::onShow() {
    if (auto* const tab = engine::find<engine::Widget>(frame, "DefaultListBtn")) {
        onGetListReq(tab, RANKING_OWN_LEAGUE);
    }
}

void RankingDialog::onClose() {
    // Forgetting the tab matters for the next showing: if it were still selected, onGetListReq
    // would return early and the list emptied here would stay empty.
    SelectLabel(std::exchange(selectedTab, nullptr), false);
    clearRankingList();
}

void RankingDialog::onMenuItemAction(std::string name, engine::Widget* sender) {
    if (name == "onListBtn") onGetListReq(sender, groupOf(sender));
    if (name == "onReturn") {
        setShow(false);
        Singleton<PageFunction>::Get()->enableOptionButton(true);
    }
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onReturn" ? EFFECT_BACK : EFFECT_CLICK, false);
}

// The server tells the player's data after each login: a list that was asked for before it didn't come.
void RankingDialog::onReceiveMassage(GameMessage*) {
    // Without a selected tab there is nothing to ask for, and rows that are already there need no
    // second request.
    if (!selectedTab || listView->itemCount() > 0) return;
    // Sent directly, because onGetListReq ignores the tab that is already selected.
    Singleton<RankingControl>::Get()->getProxy()->sendListReq(groupOf(selectedTab), listLength);
}

// ---- tabs

void RankingDialog::onGetListReq(engine::Widget* tab, eRankingGroupType group) {
    if (tab == selectedTab) return;
    SelectLabel(selectedTab, false);
    selectedTab = tab;
    SelectLabel(selectedTab, true);
    // The old rows go at once, so they don't stand under the new tab while its list is on the way.
    clearRankingList();
    startNote();
    Singleton<RankingControl>::Get()->getProxy()->sendListReq(group, listLength);
}

// It says that nobody is listed: not before the list has had the time to come.
void RankingDialog::startNote() {
    if (!note) return;
    note->setVisible(true);
    // A fade left from the previous tab would go on beside the new one. A tab chosen 0.6 seconds
    // after another therefore waits the full second again.
    note->stopActions();
    note->setOpacity(0);
    note->run(engine::sequence({engine::wait(1), engine::fadeIn(0.3f)}));
}

void RankingDialog::SelectLabel(engine::Widget* tab, bool selected) {
    constexpr float wide = 149, narrow = 106;
    if (!tab) return;
    tab->setWidth(selected ? wide : narrow);
    if (engine::Node* const title = tab->findName("Title")) title->setScale(selected ? 1.2f : 1);
}

// The first tab is for the player's league, whichever it is.
bool RankingDialog::isWanted(eRankingGroupType group) const {
    // With no tab, or one without a group, any list is accepted. Otherwise all leagues count as
    // RANKING_OWN_LEAGUE: a list for RANKING_LAST_LEAGUE fits the first tab, but not a tab of
    // another kind.
    if (!selectedTab || selectedTab->property().empty()) return true;
    return groupOf(selectedTab) == (isLeague(group) ? RANKING_OWN_LEAGUE : group);
}

// ---- the list

void RankingDialog::updateRankingList(eRankingGroupType group, const RankingControl::List& list,
                                      int errorCode) {
    // This comes before the check of the tab, so the message appears whichever tab is selected.
    // Other error codes aren't treated apart: the list that came with them is shown as it is.
    if (errorCode == rankingClosed) return GenerlDialog::show("Ranking", "Ranking is not open!", false);
    if (!isWanted(group)) return;
    if (selectedTab && !selectedTab->property().empty() && isLeague(group)) {
        if (auto* const title = dynamic_cast<engine::Sprite*>(selectedTab->findName("Title"))) {
            title->setPicture(leagueIcons[group]);
        }
    }
    clearRankingList();  // a list asked for twice comes twice
    // Only the visibility changes here. The fade from startNote works on the opacity and may still
    // be running, so an empty list doesn't bring the note up early.
    if (note) note->setVisible(list.empty());
    for (const auto& [place, player] : list) {
        const engine::Ptr<engine::Picture> row = fetchRowNode();
        if (!row) return;
        initRowNode(row.get(), player);
        listView->append(row);
    }
    listView->jumpToTop();
}

void RankingDialog::clearRankingList() {
    while (engine::Node* const row = listView->item(0)) {
        // The pool takes its reference before the list gives the row up, so the row outlives its
        // removal.
        if (auto* const picture = dynamic_cast<engine::Picture*>(row)) recycleRowNode(picture);
        listView->remove(row, false);
    }
}

engine::Ptr<engine::Picture> RankingDialog::fetchRowNode() {
    if (!recycledRows.empty()) {
        const engine::Ptr<engine::Picture> row = recycledRows.front();
        recycledRows.erase(recycledRows.begin());
        return row;
    }
    const auto layout = engine::loadLayout("ui/RankingRowNode.csb");
    const engine::Ptr<engine::Picture> row = engine::find<engine::Picture>(layout.get(), "Frame");
    // The frame is cut out of its layout so that it can be appended to the list. The pointer keeps
    // it when the layout goes at the end of this method.
    if (row) row->removeFromParent(false);
    return row;
}

void RankingDialog::recycleRowNode(const engine::Ptr<engine::Picture>& row) {
    recycledRows.push_back(row);
}

// A row from the pool still shows its last player, so whatever differs between players has to be
// set here both ways, including the visibility of the medal parts.
void RankingDialog::initRowNode(engine::Picture* row, const RankingControl::PlayerData& player) {
    constexpr engine::Colour good{45, 205, 13, 255}, bad{226, 74, 39, 255};
    constexpr int medals = 3;
    const int place = player.order;
    row->setPicture(player.isSelf ? "ui/ranking/ranking_bg-5.png" : "ui/ranking/ranking_bg-1.png");

    const auto decorate = [&](const char* part, const char* picture, int number) {
        auto* const sprite = dynamic_cast<engine::Picture*>(row->findName(part));
        if (!sprite) return;
        // Places 1 to 3 have medal pictures: place 2 gets ranking_bg-7.png as its outline and
        // ranking_2.png as its icon. Place 4 hides both parts.
        sprite->setVisible(place <= medals);
        if (place <= medals) sprite->setPicture(formatText(picture, number));
    };
    decorate("Outline", "ui/ranking/ranking_bg-%d.png", place + 5);
    decorate("OrderIcon", "ui/ranking/ranking_%d.png", place);

    const auto write = [&](const char* part, const std::string& text) {
        auto* const label = dynamic_cast<engine::Text*>(row->findName(part));
        if (label) label->setText(text);
        return label;
    };
    if (engine::Text* const number = write("OrderNum", std::to_string(place))) {
        number->setFontSize(sizeOfPlace(place));
    }
    write("Name", player.name);
    write("Score", std::to_string(player.score));
    if (engine::Text* const rate = write("WinRate", formatText("%.2f%%", player.winRate))) {
        // Exactly 50 percent still counts as good.
        rate->setTextColour(player.winRate < 50 ? bad : good);
    }
    if (engine::Node* const challenge = row->findName("ChallengeBtn")) challenge->setVisible(false);
}
