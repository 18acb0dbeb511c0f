#pragma once

#include "engine/stage/Scene.h"
#include "game/basic/MessageHandler.h"
#include "game/basic/ui/ActionGain.h"
#include "game/basic/ui/GameScene.h"
#include "game/basic/ui/MoneyBuyNode.h"
#include "game/basic/ui/ePageType.h"

struct Screen;

// The navigator: opens every page and dialog by its number. A request travels over the bus and takes effect
// at its next delivery. It also keeps what lies over the pages: the diamond panel, the tip for a lost
// connection, and the layers on which gained things fly.
class PageFunction : public MessageHandler {
public:
    PageFunction();

    void onReceiveMassage(GameMessage* message) override;
    virtual bool gotoFunction(ePageType page);  // false: there is no such page

    // The page that counts as shown: a request for it is dropped. Changed without opening it, so that a
    // restart can ask for the same page again.
    virtual ePageType getCurrentUIType() const { return mCurrentPage; }
    virtual void setCurrentUIType(ePageType page) { mCurrentPage = page; }

    bool checkMassage(ePageType page) const;  // is it the number of a page?
    bool isSence(ePageType page) const;       // the numbers of full-screen pages
    void showPage(engine::Scene* scene);      // of a GameScene

    MoneyBuyNode* getDiamondPanel();                   // null when its layout is missing
    void setDiamondPanel(bool show, GameScene* page);  // null: it stays where it is
    void showNoNetWorkTip(int kind);  // 0, or the command of a request: only some of them tell
    ActionGain* getActionPowerLayer();
    ActionGain* getActionDiamondLayer();
    ActionGain* getActionPackageLayer();  // props
    void enableOptionButton(bool) {}

private:
    void openPage(ePageType page);
    bool openScene(const Screen& screen, bool withDiamonds);  // false: there is no such page
    void openDialog(const Screen& screen);

    engine::Ptr<MoneyBuyNode> mDiamondPanel;
    engine::Ptr<engine::Node> mNoNetworkTip;
    engine::Ptr<ActionGain> mPowerLayer, mDiamondLayer, mPackageLayer;
    ePageType mCurrentPage = PAGE_NONE;
};
