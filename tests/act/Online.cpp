/*
 * Plays gifts, missions, claims and purchases through against a local server. The fixture logs in
 * at its start; a test then taps a button or calls a proxy, steps the game until the answer has
 * had its effect, and compares the player's goods with the number of requests that the server
 * counted. Faults added to the server make it stay silent or answer with an error, and some tests
 * pass in a reply by hand to choose its moment. Clocks on both sides can be moved to reach the
 * next day.
 */
#include <algorithm>

#include "engine/ui/Find.h"
#include "engine/ui/ListView.h"
#include "engine/ui/TableView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "game/act/ActControl.h"
#include "game/act/ActPanel.h"
#include "game/act/PowerGiftControl.h"
#include "game/app/ChannelApi.h"
#include "game/app/shortcuts.h"
#include "game/basic/ui/FriendSystem.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/ShopDetailed.h"
#include "game/meta/eDayMission.h"
#include "game/net/NetPack.h"
#include "game/pvp/WinnerControl.h"
#include "game/ui/PropsControl.h"
#include "game/ui/dialogs/FailDialog.h"
#include "game/ui/dialogs/LevelDialog.h"
#include "game/ui/dialogs/PowerDialog.h"
#include "game/ui/dialogs/WinnerDialog.h"
#include "game/ui/dialogs/matchEnergy.h"
#include "game/user/MailData.h"
#include "login/OnlineGame.h"

namespace {

class GiftsOnline : public OnlineGame {
protected:
    GiftsOnline() {
        go(PAGE_SELECT_WORLD);
        Window::setAllWindowHide();
        enter();
    }
    // Tests that set the coins themselves wait for this first, as the server's answer would
    // otherwise overwrite them. It looks for the text in the log and so hangs on the wording of
    // that line.
    bool hasHeardOfDiamonds() const {  // from then on they are the player's own matter
        return std::ranges::any_of(logged, [](const std::string& line) {
            return line.find("recv packet. cmd:801!") != std::string::npos;
        });
    }
    static std::string question() {  // or what else the player is told
        return engine::findBelow<engine::Text>(Window::find("GenerlDialog.csb"), "mContentLabel")->text();
    }
    // Looks at the last child of the overlay alone, the newest tip; an older refusal below another
    // tip isn't found. Without an argument it is text 842.
    static bool isRefusalTold(const std::string& reason = text(842)) {
        const auto tips = engine::Stage::get().overlay()->childrenInOrder();
        const auto* const tip = tips.empty() ? nullptr : dynamic_cast<engine::Text*>(tips.back().get());
        return tip && tip->text() == reason;
    }
    static ActControl& control() { return *Singleton<ActControl>::Get(); }
    static PowerGiftControl& snack() { return *Singleton<PowerGiftControl>::Get(); }
};

TEST_F(GiftsOnline, ADaySignedInAndAMailClaimed) {
    ASSERT_TRUE(stepUntil([] { return Singleton<MailData>::Get()->getMailSize() == 1; }));
    Window::Create("ActNode.csb")->setShow(true);
    const ActPanel& window = *control().getActPanel();
    ASSERT_TRUE(stepUntil([] { return control().checkActCanGetByType(ACT_SIGN_IN); }));

    const int power = player().getPvePower(), diamonds = player().getGoldCoin();
    const engine::Node* const days = window.getActLayout(ACT_SIGN_IN)->findDeep("Panel_1");
    const auto* const table = dynamic_cast<engine::TableView*>(days->childrenInOrder().front().get());
    // Looked up anew at each call, so it stays right if the table replaces its cell after the
    // answer.
    const auto button = [&] { return table->cell(0)->findDeep("Button_3"); };
    tap(button());
    ASSERT_TRUE(stepUntil([&] { return !button()->isVisible(); }));
    // The first day brings 20 power and 10 diamonds.
    EXPECT_EQ(player().getPvePower(), power + 20);
    EXPECT_EQ(player().getGoldCoin(), diamonds + 10);
    EXPECT_FALSE(control().checkActCanGetByType(ACT_SIGN_IN));
    const int before = server.count(pelko::CMD_SEVENDAYSIGNLIST);
    // A day that is already taken has the list asked for again, without a refusal on the screen.
    control().sendGetActLogin();  // a quick second tap
    ASSERT_TRUE(stepUntil([&] { return server.count(pelko::CMD_SEVENDAYSIGNLIST) > before; }));
    EXPECT_FALSE(isRefusalTold());

    control().getActPanel()->setTypeIdx(ACT_MAIL);
    const auto* const mails =
        engine::findBelow<engine::ListView>(window.getActLayout(ACT_MAIL), "ListView_1");
    // The first tap unfolds the mail; its button is looked for a step later.
    tap(mails->item(0));
    step();
    tap(mails->item(0)->findDeep("Button_7"));
    ASSERT_TRUE(stepUntil([&] { return mails->itemCount() == 0; }));
    // The 10 are those of the sign-in, the 30 come from the mail, together with two of prop 10001.
    EXPECT_EQ(player().getGoldCoin(), diamonds + 10 + 30);
    EXPECT_EQ(player().getProp(10001), 2);
}

TEST_F(GiftsOnline, AGiftCodeCountsOnce) {
    const int diamonds = player().getGoldCoin();
    Window* const window = Window::Create("ActivationDialog.csb");
    // Calls the window's action by its name instead of tapping the button.
    const auto use = [=](const char* code) {
        engine::findBelow<engine::TextField>(window, "TextFieldCode")->setText(code);
        window->onMenuItemAction("onGet", nullptr);
    };
    use("ICECREAM");
    EXPECT_TRUE(await([] { return isRefusalTold("Nobody knows this gift code."); }));
    use("FOODCAMPS");
    EXPECT_TRUE(await([=] { return player().getGoldCoin() == diamonds + 20; }));
    // The same code again gets its own refusal, and the coins below stay at the 20 of the first
    // use.
    use("FOODCAMPS");
    EXPECT_TRUE(await([] { return isRefusalTold("You have used this gift code before."); }));
    EXPECT_EQ(player().getGoldCoin(), diamonds + 20);
}

TEST_F(GiftsOnline, AwardsCountAsTheirCardsSay) {
    AchieveControl& awards = *Singleton<AchieveControl>::Get();
    // Ten wins of one and the same level, a second apart, are enough for both awards below.
    for (int win = 0; win < 10; ++win) {
        Singleton<SyncControl>::Get()->addSyncCheckPointData(1080, 3, 60);
        engine::Clock::advance(1);
    }
    const auto claimable = [] { return tables().getAchievementAwardCount(ACHIEVE_Claimable); };
    awards.sendQueryAchievementStatus();
    ASSERT_TRUE(await([&] { return claimable() == 2; })) << "the Cake King, and ten levels";
    awards.sendGetAchievementAward(1003);
    ASSERT_TRUE(await([&] { return claimable() == 1; }));
    // Awards and levels are claimed separately: the claim above leaves one award open, and this
    // one raises the level from its points.
    awards.sendReceiveAchievementRewardReq(1);
    EXPECT_TRUE(await([&] { return awards.getAchieveLv() == 2; })) << "for 30 points";
}

// It would be answered as often as it is asked.
TEST_F(GiftsOnline, TheServerIsAskedOnceHoweverOftenAButtonIsTapped) {
    ASSERT_TRUE(stepUntil([] { return player().getMissionUpdateTime() != 0; })) << "the day has begun";
    bus().sendMessage(MSG_DAY_MISSION, "3");
    go(PAGE_DAY_TASK);
    run(1);
    const int diamonds = player().getGoldCoin();
    // Both taps come before an answer can be worked off; the count of CMD_MISSIONCOMPLETE below
    // shows that one request went out.
    for (int i = 0; i < 2; ++i) tap(Window::find("DayTaskNode.csb")->findDeep("GetButton"));
    ASSERT_TRUE(stepUntil([&] { return player().getGoldCoin() > diamonds; }));

    Window::setAllWindowHide();
    go(PAGE_SET_NAME);
    run(1);
    // The second name is typed while the first is still under way, so "Waffle" has to win.
    for (const char* name : {"Waffle", "Muffin"}) {
        engine::findBelow<engine::TextField>(Window::find("SetNameDialog.csb"), "TextField_1")->setText(name);
        tap(Window::find("SetNameDialog.csb")->findDeep("mRename"));
    }
    ASSERT_TRUE(stepUntil([] { return player().getPlayerName() == "Waffle"; }));
    // The 5 are the mission's, paid once; this change of name costs nothing.
    EXPECT_EQ(player().getGoldCoin(), diamonds + 5);
    EXPECT_EQ(server.count(pelko::CMD_MISSIONCOMPLETE), 1);
    EXPECT_EQ(server.count(pelko::CMD_CHANGENAME), 1);

    constexpr int steamBasket = 10001;
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 0);  // it sells props over the server
    player().setGoldCoin(200, false);
    ShopDetailed::show(steamBasket);
    run(1);
    // One purchase brings ten. The second tap follows the answer closely and is swallowed, but two
    // seconds later the next round may buy again, so the server counts one purchase and then two.
    for (const int packs : {1, 2}) {
        const auto buy = [] { tap(Window::find("ShopDetailed.csb")->findDeep("mBuy")); };
        buy();
        ASSERT_TRUE(await([=] { return player().getProp(steamBasket) == packs * 10; }));
        buy();  // a quick second tap, after the answer
        run(2);
        EXPECT_EQ(server.count(pelko::CMD_BUYITEM), packs);
    }
}

// From whatever window the player asks, and however often he comes back to it. In the queue of a full server
// he isn't heard, and has to know.
TEST_F(GiftsOnline, WhatIsUnderWayIsntAskedForAgain) {
    // Pairs the command that the server counts with a call that leads to it.
    const struct {
        int command;
        std::function<void()> ask;
    } cases[] = {
        {pelko::CMD_MISSIONCOMPLETE,
         [] { Singleton<DayTaskControl>::Get()->getProxy()->sendMissionComplete(5); }},
        {pelko::CMD_RECEIVEACTIVITYREWARD,
         [] { control().getActProxy()->sendReceiveActivityReward(ACT_RECHARGE); }},
        {pelko::CMD_BUYNEWBIEGIFT, [] { control().getActProxy()->sendBuyActNewerGift(1); }},
        {pelko::CMD_SEVENDAYSIGN, [] { control().sendGetActLogin(); }},
        {pelko::CMD_RECEIVEPOWERENERGY, [] { snack().sendReceivePowerEnergyRqst(); }},
        {pelko::CMD_RECEIVEACHIEVEMENT,
         [] { Singleton<AchieveControl>::Get()->sendGetAchievementAward(1001); }},
        {pelko::CMD_STREAKWINGET, [] { Singleton<WinnerControl>::Get()->sendGetRqst(); }},
        {pelko::CMD_DELMAIL, [] { control().sendDelMail({1}); }},
        {pelko::CMD_BUYITEM, [] { player().setGoldCoin(20, false), buyEnergy(); }},
    };
    for (const auto& [command, ask] : cases) {
        SCOPED_TRACE(command);
        const auto hears = [&, command = command](int times) {
            // Steps of a thousandth give the server time to answer while the game's own timers
            // hardly move.
            return stepUntil([&] { return server.count(command) >= times; }, 0.001f);
        };
        // Any number but 0 puts the player in the queue. The command doubles as his place, so the
        // dialog's text can be checked against a number that differs from case to case.
        player().setWaitNum(static_cast<uint32_t>(command));
        ask();
        run(0.5f);
        // Asking from the queue opens a dialog with the place. Nothing is sent, or the count
        // further down would be 2 and not 1.
        EXPECT_TRUE(Window::isOpen("GenerlDialog.csb"));
        EXPECT_NE(question().find("you: " + std::to_string(command)), std::string::npos) << question();
        GenerlDialog::hide();
        run(0.5f);
        player().setWaitNum(0);
        // The faults are used up in this order: the first request gets no answer, the second gets
        // an error, and the third is answered as usual.
        server.add({.command = command, .times = 1, .isSilent = true});
        server.add({.command = command, .times = 1, .error = 10001});
        ask();
        EXPECT_TRUE(Singleton<AchieveControl>::Get()->isCanTouch()) << "he may look around meanwhile";
        // The first request is still open, so this one is held back.
        ask();
        EXPECT_TRUE(hears(1));
        // After 6 seconds without an answer a repeat is still held back. After another 1.5 the
        // open heartbeat, SendStart 1, is what holds it back, since the same call goes out as soon
        // as that is 0.
        step(6);
        ask();
        step(1.5f);
        login().setSendStart(1);
        ask();  // without an answer to the heartbeat the first one may still be on its way
        // The condition never holds, so this just waits for a request that shouldn't have been
        // sent to reach the server.
        stepUntil([] { return false; }, 0.001f, 20);
        EXPECT_EQ(server.count(command), 1);
        login().setSendStart(0);
        ask();  // nobody will answer any more
        EXPECT_TRUE(hears(2));
        EXPECT_EQ(server.count(command), 2);
        // It isn't known in which step the error arrives, so the question is put in each step
        // until a third request gets through.
        EXPECT_TRUE(
            stepUntil([&, command = command, ask = ask] { return ask(), server.count(command) > 2; }, 0.001f))
            << "after an error";
        // What is left of the faults would otherwise meet the purchases below.
        server.clearFaults();
    }
    const int before = server.count(pelko::CMD_BUYITEM);
    for (const int times : {1, 2}) {
        net().DisConnect();  // what the last line still had doesn't arrive
        enter();
        server.add({.command = pelko::CMD_BUYITEM, .isSilent = true});
        // The server doesn't answer these purchases. That the second round can buy nevertheless
        // shows that a new connection ends the wait for an old answer.
        buyEnergy();
        EXPECT_TRUE(stepUntil([&] { return server.count(pelko::CMD_BUYITEM) == before + times; }, 0.001f));
    }
}

// What was claimed when its answer was lost can be claimed no more.
TEST_F(GiftsOnline, ARefusalIsToldAndEndsTheOffer) {
    // Names beside the claim the list that has to be fetched again once it is refused.
    const struct {
        int command, list;
        std::function<void()> claim;
    } cases[] = {
        {pelko::CMD_BUYNEWBIEGIFT, pelko::CMD_GETOPENACTIVITY,
         [] { control().getActProxy()->sendBuyActNewerGift(1); }},
        {pelko::CMD_RECEIVEACTIVITYREWARD, pelko::CMD_GETACTIVITYDATA,
         [] { control().getActProxy()->sendReceiveActivityReward(ACT_RECHARGE); }},
        {pelko::CMD_SEVENDAYSIGN, pelko::CMD_SEVENDAYSIGNLIST, [] { control().sendGetActLogin(); }},
        {pelko::CMD_RECEIVEPOWERENERGY, pelko::CMD_GETPOWERENERGYACTIVITY,
         [] { snack().sendReceivePowerEnergyRqst(); }},
        {pelko::CMD_STREAKWINGET, pelko::CMD_STREAKWINVALUE,
         [] { Singleton<WinnerControl>::Get()->sendGetRqst(); }},
    };
    Window::Create("ActNode.csb")->setShow(true);
    for (const auto& [command, list, claim] : cases) {
        SCOPED_TRACE(command);
        // The server carries the claim out but its answer is lost, so the repeat below is refused
        // as already done.
        server.add({.command = command, .times = 1, .isSilent = true});
        claim();
        ASSERT_TRUE(await([&, asked = command] { return server.count(asked) == 1; }));
        // Long enough for the request to count as lost; up to here silence isn't told as a
        // refusal.
        step(8);
        login().setSendStart(0);  // the line is good
        EXPECT_FALSE(isRefusalTold());
        const int before = server.count(list);
        // The repeat has to do both: tell the refusal and ask for the list, from which the window
        // learns that the offer is over.
        claim();
        EXPECT_TRUE(await([&, asked = list] { return isRefusalTold() && server.count(asked) > before; }));
    }
    // After the refusals the pack is off sale and the snack counts as taken.
    EXPECT_TRUE(await([] { return !control().getIsNewerGiftOpened() && snack().getIsGet() == 0; }));
}

TEST_F(GiftsOnline, AQuestionClosesWhenTheServerIsAsked) {
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 0);  // it sells power as well
    Singleton<GamePrecedure>::Get()->selectLevel(1010);
    // The coins are set in the loop below, so the server's own number has to be in before.
    ASSERT_TRUE(stepUntil([this] { return hasHeardOfDiamonds(); }));
    const auto streak = WinnerDialog::create();
    const auto lost = FailDialog::create();
    // Pairs the command that a confirmed question sends with the way to get the question.
    const std::pair<int, std::function<void()>> questions[] = {
        {pelko::CMD_BUYITEM, offerEnergy},
        {pelko::CMD_BUYITEM, [&] { lost->onMenuItemAction("onResult", nullptr); }},
        {pelko::CMD_STREAKWINGET, [&] { streak->onMenuItemAction("onGet", nullptr); }},
    };
    for (const bool online : {true, false}) {
        if (!online) {
            server.setDoor(LocalServer::isClosed);  // or the heartbeat leads back in
            net().DisConnect();
        }
        for (const auto& [command, ask] : questions) {
            SCOPED_TRACE(std::to_string(command) + (online ? " online" : " offline"));
            const int before = server.count(command);
            // Enough diamonds to pay and no power left, set anew since the round before may have
            // changed both.
            player().setGoldCoin(100, false);
            player().setPvePower(0);
            ask();
            run(1);
            const Window* const box = Window::find("GenerlDialog.csb");
            ASSERT_TRUE(box->isShow());
            tap(GameScreen::find(box, "m_sure"));
            run(1);
            // Without a connection the question stays open after the tap, so the player can try
            // again; online it closes and the request goes out.
            EXPECT_EQ(box->isShow(), !online);
            EXPECT_TRUE(!online ||
                        stepUntil([&, command = command] { return server.count(command) > before; }));
            GenerlDialog::hide();
            run(1);
        }
    }
}

TEST_F(GiftsOnline, PowerStartsTheLevelForWhichItWasBought) {
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 0);
    ASSERT_TRUE(stepUntil([this] { return hasHeardOfDiamonds(); }));
    // The server keeps silent so that the answer made by hand below arrives just when the other
    // window is open.
    server.add({.command = pelko::CMD_BUYITEM, .isSilent = true});
    pelko::CSBuyItemResp answer;
    // 50 of item 1002 for 50 diamonds, which is how 100 become 50 further down.
    answer.set_ret(0);
    answer.set_itemid(1002);
    answer.set_count(50);
    answer.set_price(50);
    // Power is bought in the window of level 1010. With 1020 open when the answer comes, it is
    // paid for but no level starts; with 1010 open the game begins. That case comes last, as it
    // leaves the hub's pages.
    for (const int levelOfTheAnswer : {1020, 1010}) {
        SCOPED_TRACE(levelOfTheAnswer);
        const auto openLevel = [](int level) {
            Window::setAllWindowHide();
            run(1);
            Singleton<GamePrecedure>::Get()->selectLevel(level);
            go(PAGE_LEVEL);
            run(1);
        };
        go(PAGE_SELECT_LEVEL);
        player().setGoldCoin(100, false);
        player().setPvePower(0);
        openLevel(1010);
        dynamic_cast<LevelDialog*>(Window::find("LevelDialog.csb"))->onCallBackBuyPower(nullptr);
        openLevel(levelOfTheAnswer);
        Singleton<PropsControl>::Get()->doBuyPropRsp(answer);
        step();
        EXPECT_EQ(player().getGoldCoin(), 50);
        EXPECT_EQ(navigator().getCurrentUIType() == PAGE_GAME, levelOfTheAnswer == 1010);
    }
}

TEST_F(GiftsOnline, EnergyCostsWhatTheQuestionSays) {
    player().setGoldCoin(100, false);
    offerEnergy();
    const std::string before = question();
    // The number of purchases changes while the question is open, which is what a purchase
    // elsewhere would do.
    for (const int next : {2, 3}) {  // bought from another window: the second costs as much, the third more
        run(1);
        player().setEnergyBuyCount(next);
        tap(GameScreen::find(Window::find("GenerlDialog.csb"), "m_sure"));
        stepUntil([] { return false; }, 0.001f, 100);
        // Confirming an outdated question buys nothing in either round, even at an unchanged
        // price. With 2 the question reads as before, with 3 it names the new price.
        EXPECT_EQ(server.count(pelko::CMD_BUYITEM), 0);
        EXPECT_EQ(question() == before, next == 2);
    }
}

TEST_F(GiftsOnline, TheSnackHasItsHours) {
    // The server's word has to be in first, or it would undo the closing below.
    ASSERT_TRUE(stepUntil([] { return snack().getIsOpen() == 1; }));
    snack().setIsOpen(0);
    // Outside of its hours open() tells a text that depends on the gift: 9001 for 1 and 9002 for
    // 2.
    for (const auto& [gift, answer] : {std::pair(1, 9001), {2, 9002}}) {
        snack().setActID(gift);
        snack().open();
        const Window* const box = Window::find("GenerlDialog.csb");
        EXPECT_EQ(engine::findBelow<engine::Text>(box, "mContentLabel")->text(), tables().getText(answer));
    }
}

// A game that stays open overnight has new missions in the morning, and new presents for diamonds.
TEST_F(GiftsOnline, WhatChangesWithTheDayIsAskedForAgain) {
    // Asks for equality, so one request too many fails as well as one too few.
    const auto hears = [this](int times) {
        return stepUntil([=, this] {
            return server.count(pelko::CMD_MISSIONLIST) == times &&
                   server.count(pelko::CMD_GETPOWERENERGYACTIVITY) == times &&
                   server.count(pelko::CMD_GETACTIVITYDATA) == times;
        });
    };
    EXPECT_TRUE(hears(1));
    ASSERT_TRUE(stepUntil([] { return snack().getIsGet() == 1; }));
    snack().setActStartTime(600);
    app.toBackground();
    engine::Clock::advance(500);
    app.toForeground();
    // The countdown goes on in the background: 600 less 500 leaves 100. It is read before a step,
    // so an answer from the server can't have replaced it yet.
    EXPECT_EQ(snack().getActStartTime(), 100);
    EXPECT_TRUE(hears(2));
    // A new login asks for the same three once more, the third time after the first login and the
    // return from the background.
    net().DisConnect();
    enter();
    EXPECT_TRUE(hears(3));
    for (const int news :
         {pelko::CMD_GETMAIL, pelko::CMD_GETACHIEVEMENT, pelko::CMD_FRIENDGETINFO, pelko::CMD_STREAKWINVALUE,
          pelko::CMD_GETOPENACTIVITY, pelko::CMD_PVPRANKINGPLAYERINFO}) {
        // Two logins make two requests: coming back to the foreground has not asked for these.
        EXPECT_TRUE(stepUntil([=, this] { return server.count(news) == 2; })) << news;
    }
}

// What he did before is over, what he does now counts.
TEST_F(GiftsOnline, MissionsBeginAnewForWhoPlaysOnAtTheServersMidnight) {
    constexpr int diamonds = 5;
    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    // Noon plus 11 hours and 59 minutes is 23:59, so the first round has a minute before the
    // server's day ends.
    server.setClockOffset(12 * 3600 - 60);  // the game begins at noon
    for (const int day : {1, 2}) {
        SCOPED_TRACE(day);
        // In the second round this waits over midnight, until yesterday's mission is open again.
        EXPECT_TRUE(stepUntil([&] { return !missions.getMissionById(MISSION_SNACK)->isGet; }, 0.1f, 1000));
        EXPECT_TRUE(stepUntil([] { return snack().getIsGet() == 1; }));
        snack().setActID(2);  // energy for matches
        snack().sendReceivePowerEnergyRqst();
        ASSERT_TRUE(stepUntil([&] { return missions.getMissionById(MISSION_SNACK)->isClaimable(); }));
        // A snack brings 50 on top of the 50 at the start: 100 on the first day, 150 on the
        // second.
        EXPECT_EQ(player().getPvpPower(), 50 + day * 50);
        missions.getProxy()->sendMissionComplete(MISSION_SNACK);
        // The same mission pays its 5 on both days, so 5 and then 10.
        ASSERT_TRUE(stepUntil([=] { return player().getGoldCoin() == day * diamonds; }));
    }
}

// The device's clock is a month ahead: the card seems over until the server has told the time. And the player
// sleeps in front of the open window.
TEST_F(GiftsOnline, EachDayOffersWhatIsDueWithoutARestart) {
    constexpr double day = 86400, ahead = 31 * day;
    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    // A reference to the proxy's own list, so it shows later replies too.
    const pelko::CSSevenDaySignListResp& days = control().getActProxy()->getSevenDaySiginList();
    net().DisConnect();
    server.setClockOffset(-ahead);
    // The card is bought by the server's time, 31 days behind the device. Setting that time back
    // to 0 below makes it unknown again, as at a start of the game.
    login().setServerTime(static_cast<uint64_t>(engine::Clock::now() - ahead));
    player().buyMonthCard();
    login().setServerTime(0);
    enter();
    // This turns true once enter() has brought the server's time, by which the card has just
    // begun.
    ASSERT_TRUE(await([&] { return !missions.getMissionById(MISSION_MONTH_CARD)->isComplete; }));

    go(PAGE_DAY_TASK);
    const auto isOffered = [] { return Window::find("DayTaskNode.csb")->findDeep("GetButton")->isVisible(); };
    EXPECT_TRUE(stepUntil(isOffered, 0.1f));
    missions.getProxy()->sendMissionComplete(MISSION_MONTH_CARD);
    EXPECT_TRUE(stepUntil([&] { return !isOffered(); }));
    control().sendGetActLogin();
    ASSERT_TRUE(stepUntil([&] { return days.getlist_size() > 0 && days.getlist(0).isget(); }));

    player().setPvePower(0);
    app.toBackground();
    engine::Clock::advance(day);
    app.toForeground();
    // Power comes back during the day in the background: from 0 it is at 50, before a step or an
    // answer.
    EXPECT_EQ(player().getPvePower(), 50);
    // The window was open all night; the button and the sign-in have to come back without it being
    // opened again.
    EXPECT_TRUE(stepUntil(isOffered));
    EXPECT_TRUE(stepUntil([] { return control().checkActCanGetByType(ACT_SIGN_IN); }));
}

// The sanitizers see what overflows.
TEST_F(GiftsOnline, NoNumberOfTheServerIsTooLarge) {
    // The windows are open so that the numbers aren't just stored but also shown.
    for (const char* window : {"WinnerDialog.csb", "AchieveNode.csb"}) Window::Create(window)->setShow(true);
    const auto page = control().getActPanel()->createActLayout(ACT_RECHARGE);
    // The largest int, the first number beyond it and the largest unsigned one, which as an int
    // would be -1.
    for (const uint32_t number : {0x7fffffffu, 0x80000000u, 0xffffffffu}) {
        SCOPED_TRACE(number);
        const auto tell = [](int command, const auto& fill) {
            NetPack pack;
            pack.getMsgHead().command = command;
            fill(pack.getS2CMsg());
            net().DoOneCmd(pack);
        };
        player().setGoldCoin(0, false);
        tell(pelko::CMD_STREAKWINVALUE, [=](auto& reply) {
            reply.mutable_streakwinvalue_resp()->set_ret(0);
            reply.mutable_streakwinvalue_resp()->set_streakwinvalue(number);
        });
        tell(pelko::CMD_STREAKWINGET, [=](auto& reply) {
            // In this reply 1 goes with a payment, as the check for more than 0 below shows.
            reply.mutable_streakwinget_resp()->set_ret(1);
            reply.mutable_streakwinget_resp()->set_diamondvalue(number);
        });
        const int paid = player().getGoldCoin();
        // A plain conversion to int would make the two larger numbers negative.
        EXPECT_GT(paid, 0);
        tell(pelko::CMD_MISSIONCOMPLETE, [=](auto& reply) {
            reply.mutable_missioncomplete_resp()->mutable_mission()->set_missionid(5);
            reply.mutable_missioncomplete_resp()->mutable_mission()->set_diamond(number);
        });
        // The second payment comes on top of one that may already be near the limit; the sum
        // mustn't wrap and take coins away.
        EXPECT_GE(player().getGoldCoin(), paid);
        tell(pelko::CMD_GETACTIVITYDATA, [=](auto& reply) {
            reply.mutable_getactivitydata_resp()->set_daycount(number);
            reply.mutable_getactivitydata_resp()->set_rechargecount(number);
        });
        // This page was made apart from the window, so it is told by hand to take over the new
        // numbers.
        page->updateInfo();
        tell(pelko::CMD_GETACHIEVEMENT, [=](auto& reply) {
            pelko::CSGetAchievementResp& status = *reply.mutable_getachievement_resp();
            status.set_achievementlevel(number);
            status.set_achievementpointcount(number);
            status.add_data()->set_id(1001);
            status.mutable_data(0)->set_status(1);
            status.mutable_data(0)->set_receiveplayercount(number);
        });
        tell(pelko::CMD_PVPRANKINGGETLIST, [=](auto& reply) {
            // One entry is the player himself in the first place, the other a stranger at the
            // place under test.
            for (const uint32_t place : {1u, number}) {
                pelko::CSPvpRankingPlayerInfo& info =
                    *reply.mutable_pvprankinggetlist_resp()->add_playerlist();
                info.set_order(place);
                info.set_id(place == 1 ? player().getUin() : 0);
                info.set_online(true);
            }
        });
        // For such a place, negative or not after the cast, the second argument is what gets told.
        EXPECT_EQ(FriendSystem::GetRankText(static_cast<int>(number), 3), "Place 3");
    }
}

TEST_F(GiftsOnline, TheSnackIsAskedForWhenItsTimesRunOut) {
    ASSERT_TRUE(stepUntil([] { return snack().getIsGet() == 1; }));
    const int power = player().getPvePower();
    snack().sendReceivePowerEnergyRqst();
    ASSERT_TRUE(stepUntil([] { return snack().getIsGet() == 0; }));
    // Taking the snack brings 50 power.
    EXPECT_EQ(player().getPvePower(), power + 50);

    Window::Create("PowerDialog.csb")->setShow(true);
    // Without answers the times aren't set anew, so the countdown below runs undisturbed through
    // both of its ends.
    server.add({.command = pelko::CMD_GETPOWERENERGYACTIVITY, .isSilent = true});
    // The second tick is longer than a second: one step has to take off 2 whole seconds, so 4 and
    // 6 become 2 and 4.
    for (const float tick : {1.0f, 2.7f}) {
        SCOPED_TRACE(tick);
        const int before = server.count(pelko::CMD_GETPOWERENERGYACTIVITY);
        snack().setActStartTime(4);
        snack().setActEndTime(6);
        step(tick);
        EXPECT_EQ(snack().getActStartTime(), 4 - static_cast<int>(tick));
        EXPECT_EQ(snack().getActEndTime(), 6 - static_cast<int>(tick));
        EXPECT_EQ(snack().getPowerDialogPtr()->getTimeLabel()->text(), tick > 2 ? "00:02" : "00:03");
        // Nine steps in all carry the game past both the 4 and the 6.
        for (int i = 0; i < 8; ++i) step(tick);
        const auto asked = [&] { return server.count(pelko::CMD_GETPOWERENERGYACTIVITY) - before; };
        // One request when the start runs out and one when the end does. Steps of 0 let them
        // arrive without moving the countdown.
        EXPECT_TRUE(stepUntil([&] { return asked() == 2; }, 0));
        // A wait for a third request, which must not come although the two got no answer.
        stepUntil([] { return false; }, 0.001f, 50);
        EXPECT_EQ(asked(), 2);
    }
}

}  // namespace
