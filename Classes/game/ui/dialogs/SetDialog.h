#pragma once

#include "engine/ui/Widgets.h"
#include "game/basic/ui/ActionWindow.h"

// The settings: music and sounds, who the player is, logging out, gift codes and the way to "about".
class SetDialog : public ActionWindow {
public:
    static engine::Ptr<SetDialog> create() { return engine::make<SetDialog>(); }
    bool init() override;
    void onShow() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    // A button with a knob that slides over it.
    struct Switch {
        engine::Button* button = nullptr;
        engine::Node* knob = nullptr;
        void show(bool on) const;
    };

    void switchMusic();
    void switchEffects();

    Switch mEffects, mMusic;
    engine::Text *mNameLabel = nullptr, *mIdLabel = nullptr;
};
