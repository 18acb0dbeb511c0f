#pragma once

#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"

// All props of the game in a grid, and what the chosen one does.
class BackPackDialog : public ActionWindow, public MessageHandler {
public:
    static engine::Ptr<BackPackDialog> create() { return engine::make<BackPackDialog>(); }
    BackPackDialog();
    bool init() override;
    void onEnter() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;  // the player has more or less of a prop

    void refreshUI();
    void onShowPropDescCallback(int propId);
    void closeOhterSelectFrame(int propId);

private:
    engine::Node *mItemPanel = nullptr, *mDescription = nullptr;
};
