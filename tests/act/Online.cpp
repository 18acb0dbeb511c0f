#include "engine/ui/Find.h"
#include "engine/ui/ListView.h"
#include "engine/ui/TableView.h"
#include "engine/ui/TextField.h"
#include "game/act/ActControl.h"
#include "game/act/ActPanel.h"
#include "game/act/PowerGiftControl.h"
#include "game/ui/dialogs/PowerDialog.h"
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
    const auto button = [&] { return table->cell(0)->findDeep("Button_3"); };
    tap(button());
    ASSERT_TRUE(stepUntil([&] { return !button()->isVisible(); }));
    EXPECT_EQ(player().getPvePower(), power + 20);
    EXPECT_EQ(player().getGoldCoin(), diamonds + 10);
    EXPECT_FALSE(control().checkActCanGetByType(ACT_SIGN_IN));

    control().getActPanel()->setTypeIdx(ACT_MAIL);
    const auto* const mails =
        engine::findBelow<engine::ListView>(window.getActLayout(ACT_MAIL), "ListView_1");
    tap(mails->item(0));
    step();
    tap(mails->item(0)->findDeep("Button_7"));
    ASSERT_TRUE(stepUntil([&] { return mails->itemCount() == 0; }));
    EXPECT_EQ(player().getGoldCoin(), diamonds + 10 + 30);
    EXPECT_EQ(player().getProp(10001), 2);
}

// It would be answered as often as it is asked.
TEST_F(GiftsOnline, TheServerIsAskedOnceHoweverOftenAButtonIsTapped) {
    bus().sendMessage(MSG_DAY_MISSION, "5");
    go(PAGE_DAY_TASK);
    run(1);
    const int diamonds = player().getGoldCoin();
    for (int i = 0; i < 2; ++i) tap(Window::find("DayTaskNode.csb")->findDeep("GetButton"));
    ASSERT_TRUE(stepUntil([&] { return player().getGoldCoin() > diamonds; }));

    Window::setAllWindowHide();
    go(PAGE_SET_NAME);
    run(1);
    for (const char* name : {"Waffle", "Muffin"}) {
        engine::findBelow<engine::TextField>(Window::find("SetNameDialog.csb"), "TextField_1")->setText(name);
        tap(Window::find("SetNameDialog.csb")->findDeep("mRename"));
    }
    ASSERT_TRUE(stepUntil([] { return player().getPlayerName() == "Waffle"; }));
    EXPECT_EQ(player().getGoldCoin(), diamonds + 5);
    EXPECT_EQ(server.count(pelko::CMD_MISSIONCOMPLETE), 1);
    EXPECT_EQ(server.count(pelko::CMD_CHANGENAME), 1);
}

TEST_F(GiftsOnline, TheSnackIsAskedForWhenItsTimesRunOut) {
    ASSERT_TRUE(stepUntil([] { return snack().getIsGet() == 1; }));
    const int power = player().getPvePower();
    snack().sendReceivePowerEnergyRqst();
    ASSERT_TRUE(stepUntil([] { return snack().getIsGet() == 0; }));
    EXPECT_EQ(player().getPvePower(), power + 50);

    Window::Create("PowerDialog.csb")->setShow(true);
    server.add({.command = pelko::CMD_GETPOWERENERGYACTIVITY, .isSilent = true});
    for (const float tick : {1.0f, 2.7f}) {
        SCOPED_TRACE(tick);
        const int before = server.count(pelko::CMD_GETPOWERENERGYACTIVITY);
        snack().setActStartTime(4);
        snack().setActEndTime(6);
        step(tick);
        EXPECT_EQ(snack().getActStartTime(), 4 - static_cast<int>(tick));
        EXPECT_EQ(snack().getActEndTime(), 6 - static_cast<int>(tick));
        EXPECT_EQ(snack().getPowerDialogPtr()->getTimeLabel()->text(), tick > 2 ? "00:02" : "00:03");
        for (int i = 0; i < 8; ++i) step(tick);
        const auto asked = [&] { return server.count(pelko::CMD_GETPOWERENERGYACTIVITY) - before; };
        EXPECT_TRUE(stepUntil([&] { return asked() == 2; }));
        stepUntil([] { return false; }, 0.001f, 50);
        EXPECT_EQ(asked(), 2);
    }
}

}  // namespace
