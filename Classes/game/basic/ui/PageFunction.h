#pragma once

#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ePageType.h"

// The navigator: opens every page and dialog by its number. A request travels over the bus and takes effect
// at its next delivery.
class PageFunction : public MessageHandler {
public:
    PageFunction();
    ~PageFunction() override;

    void onReceiveMassage(GameMessage* message) override;
    virtual bool gotoFunction(ePageType page);  // false: there is no such page
    virtual ePageType getCurrentUIType() const { return mCurrentPage; }
    virtual void setCurrentUIType(ePageType page) { mCurrentPage = page; }  // without opening it

    bool checkMassage(ePageType page) const;  // is it the number of a page?

private:
    ePageType mCurrentPage = PAGE_NONE;
};
