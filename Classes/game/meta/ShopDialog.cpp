/*
 * Builds two pages from the shop and item tables, starts purchases and credits payments. A tapped
 * product goes to the channel; when the payment notice comes, EarlyPayments is given credit as its
 * callback, which records the purchase, grants the goods, saves, syncs and announces the diamonds.
 * After the announcement MSG_AFTER_BUY_DIAMOND can lead to buyChosenProp, which tries to buy the
 * prop remembered in mChosenProp. The page code shares mPages and mShowsProps, where the flag
 * serves as the index of the visible page.
 */
#include "game/meta/ShopDialog.h"

#include <algorithm>

#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Widgets.h"
#include "game/app/ChannelApi.h"
#include "game/app/FormatText.h"
#include "game/app/GamePrecedure.h"
#include "game/app/shortcuts.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/Screen.h"
#include "game/login/LoginProxy.h"
#include "game/meta/EarlyPayments.h"
#include "game/meta/PropOffer.h"
#include "game/meta/ShopDetailed.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

namespace {

constexpr int monthCard = 1;  // a product
constexpr int operatorWithAccount = 1;
constexpr int textLimitReached = 418, textDiamonds = 909;
constexpr int cellsInView = 3;

// What comes with the first purchases of a product.
enum eBonus { BONUS_POWER_LIMIT = 2, BONUS_FLAGS = 3, BONUS_ENERGY_LIMIT = 4, BONUS_DIAMONDS = 5 };
enum eShopPage { DIAMONDS = 1, PROPS = 2 };  // in the notice that asks for a page

MessageManager& bus() {
    return *Singleton<MessageManager>::Get();
}

void write(const engine::Node* cell, const char* name, const std::string& text) {
    if (auto* const label = engine::find<engine::Text>(cell, name)) label->setText(text);
}

}  // namespace

ShopDialog::ShopDialog() {
    // These two are registered from the constructor on, while MSG_AFTER_BUY_DIAMOND is taken only
    // once a prop has been tapped.
    bus().regisiterMessageHandler(MSG_SHOP_PAY_COMPLENT, this);
    bus().regisiterMessageHandler(MSG_SHOP_BUY_ITEM, this);
}

// ---- Building the window

bool ShopDialog::init() {
    engine::Node* const root = loadUI("ui/ShopPage.csb");
    // Every part of both pages is required, because fill, refreshBtn and turnOver use them without
    // null checks.
    if (!root || !findPage(mPages[0], "Button_2", "Panel_3", "mScrollView") ||
        !findPage(mPages[1], "Button_2_0", "Panel_3_0", "mScrollViewProp")) {
        return false;
    }
    onLocateClickCallback(root);
    fill(mPages[0], "Shop_Node.csb", tables().getShopList());
    fill(mPages[1], "ItemBuy_Node.csb", tables().getItemBuyList());
    refreshBtn();
    Singleton<EarlyPayments>::Get()->openShop();
    return true;
}

bool ShopDialog::findPage(Page& page, const char* tab, const char* tabArea, const char* view) {
    page.tab = engine::find<engine::Widget>(getUIRoot(), tab);
    page.tabArea = engine::find<engine::Node>(getUIRoot(), tabArea);
    page.view = engine::find<engine::ScrollView>(getUIRoot(), view);
    if (page.view) page.viewWidth = page.view->size().width;
    return page.tab && page.tabArea && page.view;
}

// The id is the place in the row. One that lies behind the end has none.
template <class Goods>
void ShopDialog::fill(const Page& page, const char* cellLayout,
                      const std::map<unsigned, const Goods*>& rows) {
    constexpr double cellPart = 0.334;
    const float height = page.view->size().height, width = page.viewWidth / cellsInView;
    // With a view 900 wide and 6 rows the container becomes 900 * 0.334 * 6 = 1803.6 wide. The
    // places are 300 wide each, so the last one ends at 1800, just inside.
    page.view->container()->setSize(
        {static_cast<float>(page.viewWidth * cellPart * static_cast<double>(rows.size())), height});
    for (const auto& [id, goods] : rows) {
        if (id < 1 || id > rows.size()) continue;
        const auto cell = engine::loadLayout(cellLayout);
        if (!cell) return;
        // Ids count from 1, so half a place is taken off to reach the centre: id 2 with a width of
        // 300 lies at 450.
        cell->setPosition((static_cast<float>(id) - 0.5f) * width, height / 2);
        initCell(cell, *goods);
        page.view->add(cell);
    }
}

void ShopDialog::initCell(const engine::Node* cell, const ShopInfo& product) {
    if (auto* const board = engine::find<engine::Node>(cell, "mLevelBg")) {
        const auto picture = engine::Sprite::create(product.image);
        picture->setPosition(board->size().width / 2, board->size().height / 2);
        board->add(picture);
    }
    if (auto* const buy = engine::find<engine::Widget>(cell, "mBuyBtn")) {
        // The tag carries the row id to the click handler, which looks the product up again.
        buy->setTag(product.id);
        buy->onClick([this](engine::Widget* sender) { onBuyLevel(sender); });
    }
    write(cell, "mPropNum", formatText(text(textDiamonds), product.diamond));
    write(cell, "mMoney", product.priceText);
    write(cell, "Text_3", product.desc);
}

void ShopDialog::initCell(const engine::Node* cell, const ItemBuyInfo& offer) {
    if (auto* const picture = engine::find<engine::Picture>(cell, "Image_2"))
        picture->setPicture(offer.image);
    if (auto* const buy = engine::find<engine::Widget>(cell, "mBuyBtn")) {
        buy->setTag(offer.id);
        buy->onClick([this](engine::Widget* sender) { onBuyProp(sender); });
    }
    const PropInfo* const prop = tables().getPropInfoById(offer.propId);
    // An offer whose prop is unknown still gets its cell, with an empty name.
    write(cell, "item_name", prop ? prop->propName : "");
    write(cell, "item_count", "x" + std::to_string(offer.count));
    write(cell, "mMoney", std::to_string(offer.price));
    write(cell, "Text_3", offer.desc);
}

// ---- Its pages

void ShopDialog::onShow() {
    onMenuItemAction("onCharge", nullptr);
}

// The chosen tab lies in front of the board and of its own touch area, the other one behind both.
void ShopDialog::refreshBtn() {
    constexpr int inFront = 10;
    for (const Page& page : mPages) {
        // The flag converts to index 0 for diamonds and 1 for props.
        const bool chosen = &page == &mPages[mShowsProps];
        page.tab->setBright(!chosen);
        page.tab->setOrder(chosen ? inFront : 0);
        page.tabArea->setOrder(chosen ? 0 : inFront);
        page.view->setVisible(chosen);
    }
}

void ShopDialog::turnOver(bool forwards) {
    const Page& page = mPages[mShowsProps];
    // With a container 1803.6 wide and a view of 900 the range is 903.6. A turn forwards from the
    // start wants 900, which is about 99.6 percent.
    const float range = page.view->container()->size().width - page.viewWidth;
    // Everything fits into the view then, and the division below would give infinity or turn the
    // sign of the percentage.
    if (range <= 0) return;
    // The container moves left as the view scrolls, so its x is negated to get the distance.
    const float present = -page.view->container()->position().x;
    const float wanted = forwards ? present + page.viewWidth : std::max(present - page.viewWidth, 0.0f);
    page.view->scrollToPercentHorizontal(wanted / range * 100);
}

void ShopDialog::onMenuItemAction(std::string name, engine::Widget*) {
    // The sound also comes when onShow or a notice calls this method, not just for a press.
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onBack" ? EFFECT_BACK : EFFECT_CLICK, false);
    if (name == "onBack") close();
    if (name == "onRight" || name == "onLeft") turnOver(name == "onRight");
    if (name == "onProp" || name == "onCharge") {
        mShowsProps = name == "onProp";
        refreshBtn();
    }
}

void ShopDialog::close() {
    setShow(false);
    // With the window goes the wish: a later payment no longer buys the remembered prop.
    bus().removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
    if (isOpen("GenerlDialog.csb")) GenerlDialog::hide();

    const Screen* const below = findScreen(Singleton<PageFunction>::Get()->getCurrentUIType());
    const int level = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    // A screen without music of its own gets that of the current level, whose number is used
    // directly as the music type.
    Singleton<SoundManager>::Get()->playMusicBg(below && below->music ? below->music : eMusicType(level));
}

// ---- Buying

void ShopDialog::onBuyLevel(const engine::Widget* sender) {
    if (!sender) return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    // Runs before the checks, so a refused tap also leaves a hidden figure behind, ready for the
    // next payment.
    addDiamondAnimation();
    const ShopInfo* const product = tables().getShopInfoById(sender->tag());
    if (!product || isDoubleTap(product)) return;
    ChannelApi& channel = *Singleton<ChannelApi>::Get();
    // The limit applies only without the online channel, which matches grant, where only such
    // payments add to the money spent.
    if (!channel.isOnlineSdk() && player().isCostMax(product->price)) {
        return GenerlDialog::tell(text(textLimitReached));
    }
    std::string account = std::to_string(player().getUin());
    if (channel.getOperatorId() == operatorWithAccount) {
        if (!Singleton<LoginProxy>::Get()->checkLogin(true)) return;
        // With 500 diamonds and the uin 77 the channel receives 500#77# followed by the player's
        // name.
        account = formatText("%d#%s#%s", player().getGoldCoin(), account, player().getPlayerName());
    }
    channel.channelPay(product->id, std::to_string(product->diamond), static_cast<float>(product->price),
                       account);
}

void ShopDialog::onBuyProp(const engine::Widget* sender) {
    const ItemBuyInfo* const offer = sender ? tables().getItemBuyById(sender->tag()) : nullptr;
    if (!offer) return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    mChosenProp = offer->propId;
    // Removed first, so that repeated taps don't register this window a second time.
    bus().removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
    bus().regisiterMessageHandler(MSG_AFTER_BUY_DIAMOND, this);
    ShopDetailed::show(offer->propId);
}

void ShopDialog::onReceiveMassage(GameMessage* message) {
    if (dynamic_cast<MessageShopPayComplent*>(message)) {
        Singleton<EarlyPayments>::Get()->handOver([this](int product) { return credit(product); });
    } else if (const auto* page = dynamic_cast<MessageShopBuyItem*>(message)) {
        if (page->getItemType() == DIAMONDS) onMenuItemAction("onCharge", nullptr);
        if (page->getItemType() == PROPS) onMenuItemAction("onProp", nullptr);
    } else if (dynamic_cast<MessageAfterBuyDiamond*>(message)) {
        buyChosenProp();
    }
}

void ShopDialog::buyChosenProp() {
    const ItemBuyInfo* const offer = findPropOffer(mChosenProp);
    if (!offer || !tables().getPropInfoById(mChosenProp) || player().getGoldCoin() < offer->price) {
        // If the diamonds are still too few, the shop turns to its diamond page. The handler isn't
        // removed here, so the next announced payment tries again.
        return postMessage(MSG_SHOP_BUY_ITEM, DIAMONDS);
    }
    if (Singleton<ChannelApi>::Get()->isOnlineSdk()) {
        Singleton<PropsControl>::Get()->sendBuyPropRqst(offer->propId, offer->price, offer->count);
    } else {
        buyPropOffline(*offer, "ShopDialog::onReceiveMassage");
    }
}

// ---- Crediting what was paid

// An update may have dropped the product while the payment waited: it waits on until a table has it again.
bool ShopDialog::credit(int productId) {
    const ShopInfo* const product = tables().getShopInfoById(productId);
    if (!product) return false;
    const UserObj::OneSave save(player());
    // Must come before grant, which expects the count to include this purchase.
    player().addBuyHisData(productId, 1);
    const int diamonds = grant(*product);
    player().saveToFile();  // not all that a payment changes asks for it
    Singleton<SyncControl>::Get()->sendSyncPlayerInfoRqst();
    announce(diamonds);
    return true;
}

int ShopDialog::grant(const ShopInfo& product) {
    player().addGoldCoin(product.diamond);
    if (!Singleton<ChannelApi>::Get()->isOnlineSdk()) player().addCostMoney(product.price);
    // The card returns before the bonus check, so a bonus in its row has no effect.
    if (product.id == monthCard) {
        player().buyMonthCard();
        return product.diamond;
    }
    // With bonusTimes at 1 the first purchase has the count 1 and gets the bonus; the second has 2
    // and gets the plain diamonds.
    if (player().getBuyHisCountByID(product.id) > product.bonusTimes) return product.diamond;
    switch (product.bonusType) {
        case BONUS_POWER_LIMIT:
            player().addPvePowerLimit(product.bonusValue);
            break;
        case BONUS_FLAGS:
            player().addPvpFlag(product.bonusValue);
            break;
        case BONUS_ENERGY_LIMIT:
            player().addPvpPowerLimit(product.bonusValue);
            break;
        case BONUS_DIAMONDS:
            player().addGoldCoin(product.bonusValue);
            // Only this bonus raises the number that is announced: 100 diamonds with a bonus of 20
            // answer 120.
            return product.diamond + product.bonusValue;
    }
    return product.diamond;
}

// Made when the player asks for diamonds, it hides until they come.
void ShopDialog::addDiamondAnimation() {
    constexpr int aboveAll = 2147483647;
    engine::Node* const overlay = engine::Stage::get().overlay();
    // There is one figure at a time: one that still waits or plays is kept.
    if (mDiamonds || !overlay) return;
    const engine::Size screen = engine::Stage::get().windowSize();
    mDiamonds = engine::Skeleton::create("fla_zhuanshi");
    mDiamonds->setPosition(screen.width / 2 + 20, screen.height / 2 + 10);
    mDiamonds->setVisible(false);
    overlay->add(mDiamonds, aboveAll);
}

void ShopDialog::announce(int diamonds) {
    // A payment credited without a tap before it finds no figure, so the player is told at once.
    if (!mDiamonds) return tellOfDiamonds(diamonds);
    mDiamonds->setVisible(true);
    mDiamonds->play("born");
    // Each movement, once past its start event, leads to the next: born, stand, end. After the
    // last one the figure leaves the stage and the pointer is cleared, so that the next tap makes
    // a new one; only then is the player told.
    mDiamonds->onMovement(
        [this, diamonds](engine::Skeleton* figure, engine::MovementEvent event, const std::string& movement) {
            if (event == engine::MovementEvent::start) return;
            if (movement == "born") figure->play("stand");
            if (movement == "stand") figure->play("end");
            if (movement != "end") return;
            figure->removeFromParent();
            mDiamonds = nullptr;
            tellOfDiamonds(diamonds);
        });
}

void ShopDialog::tellOfDiamonds(int diamonds) {
    tellDiamondChange(diamonds, "ShopDialog::onDiamondMovement");
    // Posted after the change was told, so a prop bought through it follows the news of the
    // diamonds.
    if (!isOpen("ShopDetailed.csb")) postMessage(MSG_AFTER_BUY_DIAMOND);  // there he decides himself
}
