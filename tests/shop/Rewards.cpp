/*
 * Tests what a player sees and gets when he buys diamonds. The first tests set the counts, tables
 * or states by hand and look at the pages alone. The later ones enter the server and use stepUntil
 * to wait for its answers before they check the player. The activities, tables and player are
 * shared objects, so a test sets them before it creates a page or calls updateInfo.
 */
#include <gmock/gmock.h>

#include "engine/ui/Find.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Text.h"
#include "game/act/ActControl.h"
#include "game/act/ActDailyCharge.h"
#include "game/act/ActFirstCharge.h"
#include "game/act/ActPanel.h"
#include "game/act/ActRecharge.h"
#include "game/app/ChannelApi.h"
#include "game/app/shortcuts.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/meta/ShopDetailed.h"
#include "login/OnlineGame.h"

namespace {

constexpr int steamBasket = 10001;  // a prop
constexpr int packPrice = 60, diamondsInPack = 100;

// What buying diamonds brings, with the server that keeps count.
class Rewards : public OnlineGame {
protected:
    static ActControl& activities() { return *Singleton<ActControl>::Get(); }

    // Puts a table of two heading lines and the given rows into the data folder of this test. The
    // stream is a temporary that closes at the end of its statement, so the file is complete when
    // the tables are loaded again.
    static void replaceTable(const std::string& data, const std::string& name, const std::string& rows) {
        std::ofstream(data + "/data/Resources/" + name) << "names\nremarks\n" << rows;
        tables().loadAllTablesNow();
    }
    // A label that is missing gives the same empty string as one without text.
    static std::string textOf(const engine::Node* root, const char* label) {
        const auto* const text = dynamic_cast<engine::Text*>(root->findDeep(label));
        return text ? text->text() : "";
    }
    static float percentOf(const engine::Node* root) {
        return engine::findBelow<engine::LoadingBar>(root, "LoadingBar_1")->percent();
    }
    static bool isSeen(const engine::Node* root, const char* part) {
        return root->findDeep(part)->isVisible();
    }
    // Counts the visible slots 0 to 6. All seven must exist in the page, whether they are shown or
    // not.
    static int slotsOf(const engine::Node* page, const std::string& slot) {
        int shown = 0;
        for (int i = 0; i < 7; ++i) shown += page->findDeep(slot + std::to_string(i))->isVisible();
        return shown;
    }
    static void press(const char* window, const char* button) {
        Window::find(window)->onMenuItemAction(button, nullptr);
    }
};

TEST_F(Rewards, ShowHowFarThePlayerIs) {
    activities().setDailyId(12);  // 300 diamonds within a day
    activities().setDailyCount(120);
    const auto daily = ActDailyCharge::create();
    EXPECT_EQ(textOf(daily, "GoldNum_1"), "120");
    // What is still lacking: 300 - 120 = 180, and 120 of 300 fill 40 percent of the bar.
    EXPECT_EQ(textOf(daily, "GoldNum_2"), "180");
    EXPECT_EQ(percentOf(daily), 40);
    EXPECT_EQ(slotsOf(daily, "Node_"), 2);

    activities().setDailyId(1);  // with seven things in it
    daily->updateInfo();
    EXPECT_EQ(slotsOf(daily, "Node_"), 7);
    activities().setDailyId(13);
    // More than the goal asks for: the rest stays at 0 and the bar at 100 instead of running past
    // them.
    activities().setDailyCount(630);
    daily->updateInfo();
    EXPECT_EQ(slotsOf(daily, "Node_"), 2);
    EXPECT_EQ(textOf(daily, "GoldNum_2"), "0");
    EXPECT_EQ(percentOf(daily), 100);

    activities().setRechargeCount(90);
    const auto recharge = ActRecharge::create();  // 300 in all
    // The two labels have changed roles against the daily page: here the second one holds what was
    // paid and the first what is lacking, 300 - 90 = 210.
    EXPECT_EQ(textOf(recharge, "GoldNum_2"), "90");
    EXPECT_EQ(textOf(recharge, "GoldNum_1"), "210");
    EXPECT_EQ(percentOf(recharge), 30);
    EXPECT_EQ(textOf(recharge, "TextOpenTime"), "2020-01-01 to 2099-12-31");
}

TEST_F(Rewards, BearTimesAndGoalsThatSayNothing) {
    // The goal in the sixth column is 0, which has to show as a full bar and not end in a division
    // by zero. Times that are no dates appear as they are written.
    replaceTable(saves.path, "RechargeActivity.csv", "2,1,0#2020,soon,3,0,3021\n");
    const auto recharge = ActRecharge::create();
    EXPECT_EQ(textOf(recharge, "TextOpenTime"), "0#2020 to soon");
    EXPECT_EQ(percentOf(recharge), 100);
}

TEST_F(Rewards, AreFoundInTheTableBeforeTheServerTellsThem) {
    // No daily id is set and no server entered, so the page has to find this row by itself.
    // Nothing is paid yet, so the whole goal of 90 is lacking.
    replaceTable(saves.path, "RechargeActivity.csv", "5,1,0,0,2,90,3011\n");
    ActPanel& window = *activities().getActPanel();
    window.setTypeIdx(ACT_DAILY_CHARGE);
    EXPECT_EQ(textOf(&window, "GoldNum_2"), "90");
}

TEST_F(Rewards, OfferTheButtonThatHelps) {
    const auto page = ActFirstCharge::create();
    const struct {
        int status;
        bool claim, shop, taken;
    } cases[] = {{1, true, false, false}, {2, false, true, false}, {0, false, false, true}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.status);
        tables().getRechargeData(1)->setIsGet(expected.status);
        page->updateInfo();
        EXPECT_EQ(isSeen(page, "GetBtn"), expected.claim);
        EXPECT_EQ(isSeen(page, "ChargeBtn"), !expected.claim);
        // With a reward to claim, the other button is hidden, and what its two pictures show or
        // whether it can be touched no longer matters.
        if (expected.claim) continue;
        EXPECT_EQ(isSeen(page, "BtnSprite_0"), expected.shop);
        EXPECT_EQ(isSeen(page, "BtnSprite_1"), expected.taken);
        // Once the reward is taken the button stays visible but can't be touched.
        EXPECT_EQ(engine::findBelow<engine::Widget>(page, "ChargeBtn")->isTouchable(), expected.shop);
    }
}

TEST_F(Rewards, ComeFromTheServerForWhatWasPaid) {
    enter();
    // The client's own question has to be over first. The payment that follows can then reach the
    // activities only if news of it comes without another question.
    ASSERT_TRUE(stepUntil([this] { return server.count(pelko::CMD_GETOPENACTIVITY) == 1; }));
    // Both rounds report the same order, so the counts below must be 60 and not 120.
    for (int told = 0; told < 2; ++told) {
        control().addSyncGetDiamondData("order", 2, 1);  // 60 diamonds
        control().sendSyncGetDiamondRqst();
    }
    ASSERT_TRUE(stepUntil([] { return activities().getDailyCount() > 0; })) << "nobody has to ask";
    EXPECT_EQ(activities().getDailyCount(), 60);
    EXPECT_EQ(activities().getRechargeCount(), 60);
    EXPECT_TRUE(activities().checkActCanGetByType(ACT_FIRST_CHARGE));
    EXPECT_TRUE(activities().checkActCanGetByType(ACT_DAILY_CHARGE));
    // 60 diamonds are enough for the first two rewards, but the third asks for 300 in all.
    EXPECT_FALSE(activities().checkActCanGetByType(ACT_RECHARGE));

    // However often the player taps.
    const auto scene = engine::Scene::create();
    const auto page = ActFirstCharge::create();
    scene->add(page);
    engine::Stage::get().show(scene);
    step();
    const engine::Node* const claim = page->findDeep("GetBtn");
    tap(claim);
    tap(claim);
    ASSERT_TRUE(stepUntil([] { return player().getGoldCoin() > 0; }));
    // The wait above ends with the first reward. These frames give a second one, from the second
    // tap, time to arrive and spoil the numbers.
    for (int i = 0; i < 100; ++i) step();
    EXPECT_EQ(player().getGoldCoin(), 100);
    EXPECT_EQ(player().getProp(steamBasket), 2);
    EXPECT_FALSE(activities().checkActCanGetByType(ACT_FIRST_CHARGE));
}

TEST_F(Rewards, TheWelcomePackIsSoldOnce) {
    enter();
    go(PAGE_SELECT_WORLD);
    activities().getActProxy()->sendGetOpenActivity();
    const engine::Node* const entry = GameScene::CurGameScene->getUIRoot()->findName("PanelNewerGift");
    ASSERT_TRUE(stepUntil([&] { return entry->isVisible(); }));
    go(PAGE_NEWER_PACKS);
    // Looks the dialog up anew each time, since it is closed and opened again between the
    // questions.
    const auto question = [] {
        return textOf(Window::find("GenerlDialog.csb")->getUIRoot(), "mContentLabel");
    };

    // One diamond short: a notice has to come instead of the question whether to buy.
    player().setGoldCoin(packPrice - 1, false);
    press("ActNewerPacksDialog.csb", "onBuy");
    EXPECT_EQ(question(), tables().getText(904));
    GenerlDialog::hide();
    run(1);
    player().setGoldCoin(packPrice, false);
    press("ActNewerPacksDialog.csb", "onBuy");
    EXPECT_EQ(question(), "Buy this pack for 60 diamonds?");
    run(1);
    tap(find(Window::find("GenerlDialog.csb"), "m_sure"));
    ASSERT_TRUE(stepUntil([&] { return !entry->isVisible(); }));
    // The price is taken and the contents are added: 60 - 60 + 100 = 100.
    EXPECT_EQ(player().getGoldCoin(), diamondsInPack);
    run(1);
    EXPECT_FALSE(Window::isOpen("ActNewerPacksDialog.csb"));

    // Buys once more past the window, which is closed by now. The question sent after it shows
    // when the server has heard from the client again, and the extra frames leave room for a late
    // credit. The balance must stay at 100.
    const int before = server.count(pelko::CMD_GETOPENACTIVITY);
    activities().getActProxy()->sendBuyActNewerGift(1);
    activities().getActProxy()->sendGetOpenActivity();
    ASSERT_TRUE(stepUntil([&] { return server.count(pelko::CMD_GETOPENACTIVITY) > before; }));
    for (int i = 0; i < 100; ++i) step();
    EXPECT_FALSE(entry->isVisible());
    EXPECT_EQ(player().getGoldCoin(), diamondsInPack);
}

TEST_F(Rewards, WithAnAccountTheServerSellsTheProps) {
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 0);
    player().setGoldCoin(50, false);
    enter();
    ShopDetailed::show(steamBasket);
    press("ShopDetailed.csb", "onBuy");
    // The client must not hand out the prop by itself. Right after the tap there is none, and it
    // comes with the server's answer.
    EXPECT_EQ(player().getProp(steamBasket), 0);
    ASSERT_TRUE(stepUntil([] { return player().getProp(steamBasket) > 0; }));
    EXPECT_EQ(player().getProp(steamBasket), 10);
    EXPECT_EQ(player().getGoldCoin(), 50 - 36);
}

}  // namespace
