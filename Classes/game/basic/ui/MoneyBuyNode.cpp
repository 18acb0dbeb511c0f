/*
 * Shows the gold coin count of UserObj in a small layout node. The constructor registers for
 * MSG_MONEY_CHANGE, and init() posts that message once itself, so the first count takes the same
 * path through onReceiveMassage() as later ones. A click on the button asks PageFunction for the
 * shop, unless a match is being sought or the guide holds its lock.
 */
#include "game/basic/ui/MoneyBuyNode.h"

#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/guide/GuideManager.h"
#include "game/pvp/PvpControl.h"
#include "game/user/UserObj.h"

MoneyBuyNode::MoneyBuyNode() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_MONEY_CHANGE, this);
}

bool MoneyBuyNode::init() {
    const auto root = engine::loadLayout("MoneyBuyNode.csb");
    if (!root) {
        engine::log("[error]MoneyBuyNode::init no layout MoneyBuyNode.csb");
        return false;
    }
    root->setAnchor({0.5f, 0.5f});
    const engine::Size window = engine::Stage::get().windowSize();
    // The anchor is the middle of the layout, so in a window of 1000 by 600 its centre comes to
    // (890, 564).
    root->setPosition(0.89f * window.width, 0.94f * window.height);
    add(root);

    mCountText = engine::find<engine::Text>(root, "Text_1");
    postMessage(MSG_MONEY_CHANGE);

    if (auto* buy = engine::find<engine::Widget>(root, "Button_3")) {
        buy->onClick([this](engine::Widget*) { onBuy(); });
        const auto glitter = engine::Skeleton::create("fla_ZuanShitx");
        buy->add(glitter);
        glitter->play("play");
    }
    return true;
}

void MoneyBuyNode::onReceiveMassage(GameMessage* message) {
    // The label is null until init() has found it, and stays so if the layout has no such text.
    if (!dynamic_cast<MessageMoneyChange*>(message) || !mCountText) return;
    mCountText->setText(std::to_string(Singleton<UserObj>::Get()->getGoldCoin()));
}

void MoneyBuyNode::onBuy() {
    const bool isSearching = Singleton<PvpControl>::Get()->getIsWaiing();  // for a match
    if (isSearching || Singleton<GuideManager>::Get()->getGuideLock()) return;
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
    postMessage(MSG_SHOP_BUY_ITEM, 1);  // its diamonds
}
