#pragma once

#include "game/basic/ui/Window.h"

// Asked before a level when a place for props stays empty: set one, or start anyway.
class PropNoSetDilog : public Window {
public:
    static engine::Ptr<PropNoSetDilog> create() { return engine::make<PropNoSetDilog>(); }
    bool init() override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    void startLevel();
};
