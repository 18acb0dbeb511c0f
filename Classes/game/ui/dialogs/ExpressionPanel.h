#pragma once

#include "game/basic/ui/Window.h"

// The faces that a player can send instead of a text.
class ExpressionPanel : public Window {
public:
    static engine::Ptr<ExpressionPanel> create() { return engine::make<ExpressionPanel>(); }
    bool init() override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    static void onCreateExpression(engine::Node* holder);
};
