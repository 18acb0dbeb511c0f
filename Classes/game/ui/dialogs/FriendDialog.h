#pragma once

#include <array>
#include <string>

#include "engine/draw/Skeleton.h"
#include "engine/ui/EditBox.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Widgets.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/social/FriendControl.h"
#include "game/ui/dialogs/InfoPanel.h"

// The friends window: four tabs over the lists of FriendControl. A change of a list draws its tab if that one
// is open; the others are drawn when they are opened. The tags of a row's buttons tell its position.
class FriendDialog : public ActionWindow, public MessageHandler {
public:
    static engine::Ptr<FriendDialog> create() { return engine::make<FriendDialog>(); }
    FriendDialog();
    bool init() override;
    void onShow() override;
    void onClose() override;
    void update(float seconds) override;  // once a second: are there new requests?

    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;
    virtual void editBoxReturn(engine::EditBox* sender);

    virtual void changeTab(int index);
    virtual void changeFriendCount(int count);
    virtual void enableBatchButton(bool enable);

    // Draw a tab, if it is the current one.
    virtual void updateFriendList();
    virtual void updateSearchList();
    virtual void updateApplicationList();
    virtual void updatePkList();

    virtual void deleteApplicationItem(int position);
    virtual void deletePkItem(int uin, int roomId);
    virtual void showDetail(const FriendControl::PlayerData& player, eInfoPanelType type);
    virtual void onBatchEvent(bool accept);
    virtual void acceptPvpInviteCallback(engine::Widget* sender);
    virtual void rejcectPvpInviteCallback(engine::Widget* sender);
    virtual void onSearch();

private:
    enum eTab { TAB_MINE, TAB_SEARCH, TAB_APPLY, TAB_PK, TAB_COUNT };
    struct Tab {
        engine::Widget *button = nullptr, *panel = nullptr;
        engine::ListView* list = nullptr;
        engine::Node* emptyNote = nullptr;
        int visits = 0;
    };
    struct Dot {
        engine::Ptr<engine::Skeleton> figure;
        bool isShown = false;
    };

    void openTab(eTab tab, const FriendControl::PlayerList& players, void (FriendProxy::*ask)());
    void drawTab(eTab tab, const FriendControl::PlayerList& players);
    engine::Ptr<engine::Widget> createRow(eTab tab, const FriendControl::PlayerData& player, int position);
    void showDot(Dot& dot, bool show);
    void showEmptyApplications();
    void addFriend(int position, engine::Widget* button);
    static void greyAddButton(engine::Node* button);
    void accept(int position);
    void answerApplication(bool agree, int position);
    void answerInvitation(int position, bool accept);

    std::array<Tab, TAB_COUNT> tabs;
    engine::Node* selectBg = nullptr;
    engine::Widget *batchAccept = nullptr, *batchReject = nullptr;
    engine::Text* friendCount = nullptr;
    engine::TextField* searchField = nullptr;
    engine::Ptr<engine::EditBox> searchEditBox;  // brings up the keyboard
    std::string searchText;
    Dot applyDot, pkDot;
    int currentTab = TAB_MINE;
    int searchCellIndex = -1;  // the player found whose card was opened last
};
