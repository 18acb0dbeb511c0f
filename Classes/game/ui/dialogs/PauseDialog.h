#pragma once

#include "game/basic/ui/Window.h"
#include "game/ui/dialogs/LevelRestart.h"

// Over a paused level: music and sounds on and off, back to the battle, give up, or start again. The battle
// goes on whenever the dialog closes, in whatever way.
class PauseDialog : public Window, public LevelRestart {
public:
    static engine::Ptr<PauseDialog> create() { return engine::make<PauseDialog>(); }
    PauseDialog() : LevelRestart(static_cast<Window&>(*this)) {}
    bool init() override;

    void onShow() override;
    void onClose() override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    void switchMusic(engine::Widget* button);
    void switchEffects(engine::Widget* button);
    void giveUp();
    bool startAgain();  // false: the dialog asks for power first
};
