#pragma once

#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"

// Takes a new name for the player, or suggests one. The server decides: its answer may come while the dialog
// is hidden, or holds another text by then.
class SetNameDialog : public ActionWindow, public MessageHandler {
public:
    static engine::Ptr<SetNameDialog> create() { return engine::make<SetNameDialog>(); }
    SetNameDialog();
    bool init() override;
    void onShow() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;

    static std::string getRandName();
    static std::string randomStrFromPlist(const std::string& file);  // empty: the list has no such entry

private:
    void rename();
    void applyName();
    void tell(const std::string& error);
    void showPrice();

    engine::TextField* mField = nullptr;
    engine::Text *mPrice = nullptr, *mTip = nullptr;
    std::string mSentName;  // one at a time: the answer doesn't say which name it is about
    bool mIsFree = false;   // that one, as the dialog said
};
