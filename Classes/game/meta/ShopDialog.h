#pragma once

#include <array>
#include <map>
#include <string>

#include "engine/draw/Skeleton.h"
#include "engine/ui/ScrollView.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/Window.h"

struct ItemBuyInfo;
struct ShopInfo;

// The shop: diamonds for money on one page, props for diamonds on the other. Shown or not, it also credits
// what was paid, so it is made together with the hub.
//
// A prop that the player can't afford is remembered: once he has bought enough diamonds it is bought as well.
class ShopDialog : public Window, public MessageHandler {
public:
    static engine::Ptr<ShopDialog> create() { return engine::make<ShopDialog>(); }
    ShopDialog();
    bool init() override;
    void onShow() override;  // always with the diamonds
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;
    void onReceiveMassage(GameMessage* message) override;

    void onBuyLevel(const engine::Widget* sender);  // asks the channel for the money; the answer is a notice
    void onBuyProp(const engine::Widget* sender);

private:
    struct Page {
        engine::Widget* tab = nullptr;
        engine::Node* tabArea = nullptr;  // takes the touches of the tab
        engine::ScrollView* view = nullptr;
        float viewWidth = 0;
    };

    bool findPage(Page& page, const char* tab, const char* tabArea, const char* view);
    template <class Goods>
    void fill(const Page& page, const char* cellLayout, const std::map<unsigned, const Goods*>& rows);
    void initCell(const engine::Node* cell, const ShopInfo& product);
    void initCell(const engine::Node* cell, const ItemBuyInfo& offer);
    void refreshBtn();
    void turnOver(bool forwards);
    void close();

    bool credit(int productId);          // false: there is no such product
    int grant(const ShopInfo& product);  // answers the diamonds
    void addDiamondAnimation();
    void announce(int diamonds);  // with the animation, if there is one
    void tellOfDiamonds(int diamonds);
    void buyChosenProp();

    std::array<Page, 2> mPages;  // diamonds, props
    bool mShowsProps = false;
    int mChosenProp = 0;
    engine::Ptr<engine::Skeleton> mDiamonds;
};
