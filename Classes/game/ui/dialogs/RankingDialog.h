/*
 * Declares a window that is also a message handler: choosing a tab sends a request, the answer
 * becomes rows, and rows that leave the list wait in a pool for the next one.
 */
#pragma once

#include <vector>

#include "engine/ui/ListView.h"
#include "engine/ui/Picture.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/pvp/RankingControl.h"

// The ranking lists, one behind each tab. Each showing begins with the player's own league.
class RankingDialog : public ActionWindow, public MessageHandler {
public:
    static engine::Ptr<RankingDialog> create() { return engine::make<RankingDialog>(); }
    RankingDialog();
    bool init() override;
    void onShow() override;
    void onClose() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;

    void onGetListReq(engine::Widget* tab, eRankingGroupType group);
    void SelectLabel(engine::Widget* tab, bool selected);
    // Replaces the rows with the given list, unless the list belongs to another tab or the code
    // says that the ranking is closed.
    void updateRankingList(eRankingGroupType group, const RankingControl::List& list, int errorCode);
    void clearRankingList();

    // Rows are kept from list to list.
    engine::Ptr<engine::Picture> fetchRowNode();
    void recycleRowNode(const engine::Ptr<engine::Picture>& row);
    void initRowNode(engine::Picture* row, const RankingControl::PlayerData& player);

private:
    bool isWanted(eRankingGroupType group) const;
    void startNote();

    engine::Node *frame = nullptr, *note = nullptr;
    engine::ListView* listView = nullptr;
    // Null until the first showing and again after closing; in between, the widened tab.
    engine::Widget* selectedTab = nullptr;
    // Holds the rows that aren't in the list now and keeps them alive.
    std::vector<engine::Ptr<engine::Picture>> recycledRows;
};
