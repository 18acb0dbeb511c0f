#pragma once

#include "game/basic/ui/Window.h"

struct ItemBuyInfo;

// Sells one prop, as many as its offer says. A battle against the computer waits meanwhile.
class ShopDetailed : public Window {
public:
    static void show(int propId);  // a prop that isn't sold: the offer from before

    static engine::Ptr<ShopDetailed> create() { return engine::make<ShopDetailed>(); }
    bool init() override;
    void onShow() override;
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    void refresh(const ItemBuyInfo& offer);
    bool onBuy();  // true: the server has the say now
    void buyAtOnce(const ItemBuyInfo& offer);
    void tellOfMissingDiamonds();

    int mOffer = 1;  // a row of the offers
};
