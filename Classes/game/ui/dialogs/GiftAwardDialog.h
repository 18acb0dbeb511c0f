#pragma once

#include <map>

#include "engine/ui/ListView.h"
#include "game/basic/ui/Window.h"

// Shows what the player has just received. Whoever opens it has granted the things already.
class GiftAwardDialog : public Window {
public:
    static void showDialogByGiftId(int giftId);                              // a row of the gift table
    static void showDialogByAward(const std::map<int32_t, int32_t>& award);  // item ids and counts
    static void tellRefusal();              // the server gives nothing: an answer was lost, or it is over
    static std::string iconOf(int itemId);  // a prop's, or that of diamonds, power and energy

    static engine::Ptr<GiftAwardDialog> create() { return engine::make<GiftAwardDialog>(); }
    bool init() override;
    void pushBackItem(int itemId, int count);
    void removeAllItems();
    using Window::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    void showAllInTheMiddle();

    engine::Ptr<engine::ListView> mList;
    float mRoom = 0;  // as wide as the layout lets the list be
    std::map<int32_t, int32_t> mAward;
};
