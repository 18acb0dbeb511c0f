#pragma once

#include "engine/ui/TextField.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionWindow.h"

// Where the player types a gift code.
class ActivationDialog : public ActionWindow, public MessageHandler {
public:
    static engine::Ptr<ActivationDialog> create() { return engine::make<ActivationDialog>(); }
    ActivationDialog();
    bool init() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;  // the server has refused a code

private:
    void showErrorTextTip(int textId);
    void showHint();  // while the field is empty
    void send();

    engine::TextField* mField = nullptr;
    engine::Node* mHint = nullptr;
};
