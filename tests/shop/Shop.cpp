/*
 * Plays the shop as a player would: a finger taps through the windows, the Java side answers for
 * the channel, and the tests compare diamonds, props and purchase counts with what was paid.
 * Nothing moves on by itself: answers and frames come only while a test waits or steps, so a
 * purchase needs a wait before its result can be checked. Some tests skip the buttons and hand in
 * a payment or a server reply directly, to reach cases that taps can't time.
 */
#include <SDL_filesystem.h>
#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include <fstream>

#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/app/ChannelApi.h"
#include "game/app/shortcuts.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/battle/BattleControl.h"
#include "game/meta/EarlyPayments.h"
#include "game/meta/ShopDetailed.h"
#include "game/net/NetPack.h"
#include "game/ui/PropsControl.h"
#include "game/user/SyncControl.h"
#include "host/Finger.h"
#include "host/JavaMachine.h"
#include "host/JavaSide.h"
#include "screens/GameScreen.h"

namespace {

constexpr int steamBasket = 10001, freezer = 7;  // props
constexpr int basketPrice = 36, basketsInPack = 10;

// The player's finger, and the channel behind the shop, as they are on a desktop.
class Shop : public GameScreen {
protected:
    // Members are built before this body runs, so the Java side is there when the channel is
    // initialised.
    Shop() {
        Singleton<ChannelApi>::Get()->init();
        Singleton<SyncControl>::Get()->init();
    }
    void openHub() {
        go(PAGE_SELECT_WORLD);
        wait(0.5f);
    }
    // Lets the Java side answer before each frame. A plain step would leave its answers
    // undelivered.
    void wait(float seconds) {
        for (; seconds > 0; seconds -= engine::frameInterval) {
            java.answer();
            step();
        }
    }
    // Tries again frame by frame, since a window may still be opening, and gives up after 300. The
    // ASSERT leaves only this function; the test itself goes on with its next line.
    void tapOn(const std::string& what) {
        for (int frames = 0; !finger.tap(what); ++frames) {
            ASSERT_LT(frames, 300) << what << " of " << Finger::whatCanBeTouched();
            wait(engine::frameInterval);
        }
        wait(0.1f);
    }
    // Credits a product without any tap. The order has the same text each time, yet the tests
    // expect every call with a known product to count.
    void pay(int product) {
        Singleton<EarlyPayments>::Get()->add(product, "order");
        wait(0.1f);
    }
    static void startAgain() { player().initUserObj(); }  // what the next start finds

    static JavaVM* machine() {
        char* const folder = SDL_GetBasePath();
        JavaVM* const started = startJavaMachine(folder);
        // SDL hands the string over to the caller, and it is needed until the machine has started.
        SDL_free(folder);
        return started;
    }
    static std::string shown(const char* key, const char* label) {
        const auto* text = dynamic_cast<engine::Text*>(Window::find(key)->getUIRoot()->findName(label));
        return text ? text->text() : "";
    }

    JavaSide java{machine(), Settings()};
    Finger finger;
};

TEST_F(Shop, SellsDiamondsAndWithThemTheChosenProp) {
    openHub();
    tapOn("PanelShop");
    tapOn("onProp");
    tapOn("mBuyBtn");  // the steam basket
    tapOn("onBuy");    // without a diamond
    tapOn("onSure");
    wait(1);
    // Agreeing to get diamonds sells nothing yet; the prop has to wait for the payment.
    EXPECT_EQ(player().getProp(steamBasket), 0);

    tapOn("mBuyBtn #2");  // the small pack, the first one of which has twice as much in it
    EXPECT_TRUE(engine::Stage::get().overlay()->findName("fla_zhuanshi"));
    wait(4);
    // The pack brings 60 and another 60 as the first of its kind. The chosen basket is then paid
    // from that without a further tap: 120 - 36 = 84.
    EXPECT_EQ(player().getGoldCoin(), 60 + 60 - basketPrice);
    EXPECT_EQ(player().getProp(steamBasket), basketsInPack);

    tapOn("mBuyBtn #2");
    wait(4);
    // The second pack brings only its 60, which makes 144. The basket was delivered with the first
    // one and must not be sold again.
    EXPECT_EQ(player().getGoldCoin(), 60 + 60 - basketPrice + 60);
    EXPECT_EQ(player().getProp(steamBasket), basketsInPack);
}

TEST_F(Shop, ClosesAfterAPurchaseForTheBag) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    openHub();
    tapOn("BtnBag");
    wait(2);
    // The length of the music stands for the piece that is playing: after the shop has closed it
    // must be that of the bag again.
    const double music = Mix_MusicDuration(nullptr);
    for (const bool isSoldByServer : {false, true}) {
        SCOPED_TRACE(isSoldByServer);
        // The first round buys by taps, by way of a diamond pack. The second opens the shop itself
        // and hands in the server's reply, as if the sale had happened there.
        if (isSoldByServer) {
            go(PAGE_SHOP);
            wait(2);
            pelko::CSBuyItemResp reply;
            reply.set_ret(0);
            reply.set_itemid(1);
            reply.set_count(10);
            reply.set_price(27);
            Singleton<PropsControl>::Get()->doBuyPropRsp(reply);
        } else {
            for (const char* button : {"Panel_1", "onBuy", "onSure", "mBuyBtn #2"}) tapOn(button);
        }
        wait(6);
        // The rounds add up: 10 from the first, and 10 more from the reply.
        EXPECT_EQ(player().getProp(1), isSoldByServer ? 20 : 10);
        EXPECT_FALSE(Window::isOpen("ShopDialog.csb"));
        EXPECT_TRUE(Window::isOpen("backpackDialog.csb"));
        EXPECT_EQ(Mix_MusicDuration(nullptr), music);
    }
}

TEST_F(Shop, SellsAPropOnceThatThePlayerCanAfford) {
    player().setGoldCoin(100, false);
    openHub();
    tapOn("PanelShop");
    tapOn("onProp");
    tapOn("mBuyBtn");
    tapOn("onBuy");
    tapOn("onClose");
    EXPECT_EQ(player().getProp(steamBasket), basketsInPack);
    // The prop was paid at once from the 100. This later payment must not be taken for the one it
    // was waiting for, so the balance is 100 - 36 + 130 = 194.
    pay(3);
    wait(4);
    EXPECT_EQ(player().getProp(steamBasket), basketsInPack);
    EXPECT_EQ(player().getGoldCoin(), 100 - basketPrice + 130);
}

TEST_F(Shop, LeadsIntoTheLevelThatThePlayerLackedPowerFor) {
    player().setPvePower(0);
    go(PAGE_SELECT_LEVEL);
    go(PAGE_LEVEL);
    // One chain from the level to the payment: start, agree twice, buy the small pack. The rest
    // has to follow by itself.
    for (const char* button : {"onGame", "onSure", "onSure", "mBuyBtn #2"}) tapOn(button);
    wait(4);
    // The doubled pack brings 120, and 50 of them go at once for the power that was lacking.
    EXPECT_EQ(player().getGoldCoin(), 60 + 60 - 50);
    EXPECT_TRUE(Singleton<GamePrecedure>::Get()->getEnterGame());
}

// With an X at the prop, or at the question whether he wants diamonds for it.
TEST_F(Shop, SellsNoPropThatThePlayerHasDeclined) {
    openHub();
    for (const bool triesToBuy : {false, true}) {
        SCOPED_TRACE(triesToBuy);
        // The first round leaves 130 behind. With them the second would buy the prop at once and
        // never reach the question.
        player().setGoldCoin(0, false);
        tapOn("PanelShop");
        tapOn("onProp");
        tapOn("mBuyBtn");
        if (triesToBuy) tapOn("onBuy");
        tapOn("onClose");
        pay(3);
        // As long as a real sale is given elsewhere, so that a prop still missing means that none
        // is coming.
        wait(4);
        EXPECT_EQ(player().getProp(steamBasket), 0);
        EXPECT_EQ(player().getGoldCoin(), 130);
        tapOn("onBack");
        wait(1);
    }
}

// He only reads about it while his diamonds fly in, or has gone on, as when a match was found.
TEST_F(Shop, SellsNoPropBehindThePlayersBack) {
    openHub();
    tapOn("PanelShop");
    tapOn("mBuyBtn #2");
    tapOn("onProp");
    tapOn("mBuyBtn");
    wait(4);
    // All 120 are still there: having the prop's window open is no order, although they would be
    // enough for it.
    EXPECT_EQ(player().getGoldCoin(), 60 + 60);
    go(PAGE_SELECT_LEVEL);
    // Now the shop has been left as well, and a payment that comes later must not revive the prop.
    pay(3);
    wait(4);
    EXPECT_EQ(player().getProp(steamBasket), 0);
}

TEST_F(Shop, SellsOnceForADoubleTap) {
    player().setGoldCoin(100, false);
    openHub();
    // Three taps that have to count as one: the second after a single step of 1.5 seconds, the
    // third a few frames later.
    const auto tapTwice = [this](const engine::Node* button) {
        tap(button);
        step(1.5f);  // a slow phone saves the purchase
        tap(button);
        wait(0.1f);
        tap(button);
    };
    tapOn("PanelShop");
    wait(1);
    tapTwice(find(Window::find("ShopDialog.csb"), "mScrollView")->findDeep("mBuyBtn"));
    tapOn("onProp");  // at once: another thing is another purchase
    tapOn("mBuyBtn");
    for (const int packs : {1, 2}) {
        // Exactly one price, whatever the pack has credited. A tap too many would find no diamonds
        // and bring up the dialog that is checked below.
        player().setGoldCoin(basketPrice, false);
        tapTwice(find(Window::find("ShopDetailed.csb"), "mBuy"));
        EXPECT_EQ(player().getProp(steamBasket), packs * basketsInPack);
        EXPECT_FALSE(Window::isOpen("GenerlDialog.csb")) << "there were enough diamonds";
        // After this pause the same button counts again, so the second round ends with 20 baskets.
        wait(4);
    }
    EXPECT_EQ(player().getBuyHisCountByID(1), 1);
}

TEST_F(Shop, KeepsAllOfACredit) {
    std::filesystem::create_directories(saves.path + "/data/Resources");
    // Only products 1 and 2 are in this table. The 9 that is paid for below is missing on purpose.
    std::ofstream(saves.path + "/data/Resources/shop.csv")
        << "names\nremarks\n1,30,a,300,a,0,0,0,0,a,1#1#1\n2,6,a,60,a,0,3,7,1,a,1#1#1\n";
    Singleton<ResManager>::Get()->setUpdateResPath();
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 3);  // it has limits: 200 a day
    openHub();
    // Running totals, not single amounts: 60, 120, then 300 more make 420. The unknown product 9
    // changes nothing.
    const struct {
        int product, diamonds, flags, spent, cardDays;
    } credits[] = {{2, 60, 7, 6, 0}, {2, 120, 7, 12, 0}, {1, 420, 7, 42, 30}, {9, 420, 7, 42, 30}};
    for (const auto& credit : credits) {
        SCOPED_TRACE(credit.product);
        pay(credit.product);
        // Loads the player again, so that the checks see what was saved and not what was only in
        // memory.
        startAgain();
        EXPECT_EQ(player().getGoldCoin(), credit.diamonds);
        EXPECT_EQ(player().getPvpFlag(), credit.flags);
        EXPECT_EQ(player().getMonthCardLeft(), credit.cardDays);
        // Both sides of the limit: with 6 spent, another 194 reach 200 exactly and are allowed,
        // 195 are too many.
        EXPECT_FALSE(player().isCostMax(200 - credit.spent));
        EXPECT_TRUE(player().isCostMax(200 - credit.spent + 1));
    }
    EXPECT_EQ(player().getBuyHisCountByID(2), 2);
    EXPECT_EQ(player().getBuyHisCountByID(9), 0);

    // The next update has it again.
    std::ofstream(saves.path + "/data/Resources/shop.csv") << "names\nremarks\n9,1,a,10,a,0,0,0,0,a,1#1#1\n";
    Singleton<TableManager>::Get()->loadAllTablesNow();
    // The payment for product 9 was kept while the table lacked it. Now it brings its 10 diamonds,
    // 420 + 10 = 430, and the second round shows that it is credited only once.
    for (int start = 0; start < 2; ++start) {
        Singleton<EarlyPayments>::Get()->openShop();
        wait(0.1f);
        EXPECT_EQ(player().getGoldCoin(), 430);
    }
}

TEST_F(Shop, CreditsOnceWhatWasPaidBeforeItWasThere) {
    // The result is dropped; the call is there so that the object exists before the payment
    // arrives.
    Singleton<EarlyPayments>::Get();
    NetPack pack;
    auto& payment = *pack.getS2CMsg().mutable_rechargecallback_resp();
    payment.set_ret(0);
    payment.set_id(3);
    payment.set_orderid("a");
    Singleton<SyncControl>::Get()->getSyncProxy()->DoRsp(pack);
    step();
    // Set between the payment and its credit: the 130 must be added to this balance when the hub
    // opens, not be lost under it.
    player().setGoldCoin(500, false);  // as the server has it
    openHub();
    EXPECT_EQ(player().getGoldCoin(), 630);
    pay(3);
    EXPECT_EQ(player().getGoldCoin(), 760);
    // Both payments are for product 3, but the limit rises by 5 only once.
    EXPECT_EQ(player().getPvePowerLimit(), 50 + 5) << "by the first one";
}

TEST_F(Shop, TurnsItsPages) {
    openHub();
    tapOn("PanelShop");
    const auto* const list =
        dynamic_cast<engine::ScrollView*>(find(Window::find("ShopDialog.csb"), "mScrollView"));
    for (const bool forwards : {true, false}) {
        tapOn(forwards ? "onRight" : "onLeft");
        wait(1);
        // A page forwards moves the contents to the left, below 0; a page back brings them to the
        // start again.
        EXPECT_EQ(list->container()->position().x < 0, forwards);
    }
}

TEST_F(Shop, AsksNobodyForMoneyBeyondTheLimit) {
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 3);
    // Leaves 10 of the 200 a day: the first pack still fits, the next one doesn't.
    player().addCostMoney(190);
    openHub();
    tapOn("PanelShop");
    // Two quick taps are one purchase, so the limit isn't met yet. Only the tap after the pause
    // gets the notice, and the balance stays at that of one doubled pack.
    for (int taps = 0; taps < 2; ++taps) tapOn("mBuyBtn #2");
    EXPECT_FALSE(Window::isOpen("GenerlDialog.csb"));
    wait(3);
    tapOn("mBuyBtn #2");
    EXPECT_EQ(shown("GenerlDialog.csb", "mContentLabel"), tables().getText(418));
    wait(3);
    EXPECT_EQ(player().getGoldCoin(), 60 + 60);
}

// A prop that isn't for sale leaves the last offer, and that is what is sold.
TEST_F(Shop, SellsWhatItShows) {
    player().setGoldCoin(basketPrice, false);
    openHub();
    // Prop 4 comes last, but the heading and the sale must both stay with the basket before it.
    // The balance is exactly one price, so 0 is left after a single sale.
    for (const int prop : {freezer, steamBasket, 4}) ShopDetailed::show(prop);
    EXPECT_EQ(shown("ShopDetailed.csb", "mHead"), "Steam Basket");
    tapOn("onBuy");
    EXPECT_EQ(player().getProp(4), 0);
    EXPECT_EQ(player().getProp(steamBasket), basketsInPack);
    EXPECT_EQ(player().getGoldCoin(), 0);
}

TEST_F(Shop, HoldsUpTheBattleThatItIsOpenedFrom) {
    openHub();
    GamePrecedure& game = *Singleton<GamePrecedure>::Get();
    // The shop stops a running battle and closing it lets the battle go on. In the second round
    // none was running, and closing must not start one.
    for (const bool inBattle : {true, false}) {
        SCOPED_TRACE(inBattle);
        game.setEnterGame(inBattle);
        game.setIncheckPoint(inBattle);
        game.setGameIng(inBattle);
        ShopDetailed::show(steamBasket);
        EXPECT_FALSE(game.getGameIng());
        tapOn("onClose");
        EXPECT_EQ(game.getGameIng(), inBattle);
    }
}

}  // namespace
