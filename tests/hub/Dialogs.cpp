/*
 * Opens the dialogs of the world selection page in a running game and works them by taps,
 * callbacks and messages. Effects show up only as the game steps, so the helpers run it for a
 * while after opening a window or passing on a reply. The player, the controls and the message bus
 * are shared with the dialogs: tests prepare them before opening one and read the outcome there.
 * Replies of the server are mostly put on the bus by hand.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/draw/Skeleton.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "game/act/PowerGiftControl.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/checkCharacter.h"
#include "game/ui/PropsControl.h"
#include "game/ui/dialogs/BackPropInfoNode.h"
#include "game/ui/dialogs/GiftAwardDialog.h"
#include "game/ui/dialogs/PowerDialog.h"
#include "game/ui/dialogs/SetNameDialog.h"
#include "login/OnlineGame.h"

using testing::ElementsAre;

namespace {

class HubDialogs : public OnlineGame {
protected:
    HubDialogs() {
        go(PAGE_SELECT_WORLD);
        step();
    }
    // Runs half a second after showing the window, so that tests meet it in its settled state.
    // Gives null if there is no window for the key.
    Window* open(const std::string& key) {
        Window* const window = Window::Create(key);
        if (window) window->setShow(true);
        run(0.5f);
        return window;
    }
    // Gives an empty text also when the root is null or the label is missing or of another type,
    // so an expected "" doesn't prove that the label exists.
    static std::string textOf(const engine::Node* root, const std::string& label) {
        const auto* const text = root ? dynamic_cast<engine::Text*>(root->findDeep(label)) : nullptr;
        return text ? text->text() : "";
    }
};

TEST_F(HubDialogs, SwitchMusicAndSounds) {
    SoundManager& sounds = *Singleton<SoundManager>::Get();
    // Above 2147483647, the largest signed 32-bit number, so a signed conversion on the way to the
    // label would show.
    player().setUin(4000000000);
    Window* const settings = open("SetDialog.csb");
    EXPECT_EQ(textOf(settings->getUIRoot(), "mIdLabel"), "4000000000");

    const engine::Node* const button = find(settings, "Button_1_2_0");
    const engine::Node* const knob = find(settings, "uiAtlas_Login_music_6");
    // The knob stands 80 to the right of the button for on and 90 to its left for off.
    EXPECT_EQ(knob->position().x, button->position().x + 80);
    tap(button);
    EXPECT_FALSE(sounds.getIsPlayMusicBg());
    EXPECT_EQ(knob->position().x, button->position().x - 90);
    tap(find(settings, "Button_1_2"));
    EXPECT_FALSE(sounds.getIsPlayMusicEffect());

    settings->setShow(false);
    run(0.5f);
    // Changed behind the hidden dialog's back: it has to read the state anew when it is shown. The
    // node pointers from above are still used, as the window is shown again rather than rebuilt.
    sounds.setIsPlayMusicBg(true);
    open("SetDialog.csb");
    EXPECT_EQ(knob->position().x, button->position().x + 80);
}

// ---- name and face

TEST_F(HubDialogs, ChangeTheFace) {
    enter();
    Window* const faces = open("SetHeadDialog.csb");
    tap(find(faces, "ListView_bg")->findTag(1)->findTag(7));  // in the second row
    EXPECT_EQ(player().getPlayerIconID(), 7);
    // The request takes its time to reach the server, and exactly one may arrive.
    EXPECT_TRUE(await([this] { return server.count(pelko::CMD_CHANGEPLAYERICON) == 1; }));
    run(0.5f);
    EXPECT_FALSE(faces->isShow());
}

// The rename dialog, open over a live connection, for a player named Bun with 98 diamonds. That is
// one less than the 99 that a second change of name costs.
class Renaming : public HubDialogs {
protected:
    Renaming() {
        connect();
        player().setPlayerName("Bun");
        player().setGoldCoin(98, false);
        dialog = open("SetNameDialog.csb");
        field = dynamic_cast<engine::TextField*>(find(dialog, "TextField_1"));
    }
    // Types the name and calls the button's callback directly. An empty result means that the
    // dialog had no objection.
    std::string ask(const std::string& name) {  // what the dialog says to it
        field->setText(name);
        dialog->onMenuItemAction("onRename", nullptr);
        return said();
    }
    // Stands for the server's answer: 0 accepts the name, another code refuses it. The half second
    // lets the dialog close.
    void reply(int code) {
        bus().sendMessage(MSG_CHANGE_NAME, std::to_string(code));
        run(0.5f);
    }
    std::string said() const { return textOf(dialog->getUIRoot(), "Text_Tip"); }

    Window* dialog;
    engine::TextField* field;
};

TEST_F(Renaming, TellsWhatIsWrongWithAName) {
    EXPECT_EQ(ask("a,b"), "A name cannot hold the character ,");
    // This has 13 characters and is refused, while the 12 of "twelve_chars" below are accepted.
    EXPECT_EQ(ask("thirteen_char"), text(825));
    EXPECT_LT(find(dialog, "Text_Tip")->size().width, 560) << "it would stick out of the board";
    EXPECT_EQ(ask("Bun"), text(824));
    EXPECT_EQ(ask("twelve_chars"), "");  // sent: the server has the say now
    // Both refusals leave the dialog open and the old name in place.
    for (const auto& [refusal, word] : {std::pair(2014, 825), {2003, 823}}) {
        reply(refusal);
        EXPECT_EQ(said(), text(word));
    }
    EXPECT_TRUE(dialog->isShow());
    EXPECT_EQ(player().getPlayerName(), "Bun");
}

TEST_F(Renaming, SendsNothingWithoutAConnection) {
    net().DisConnect();
    ask("Noodle");
    // Nothing was sent, so even an accepting answer must not change the name. The typed text stays
    // for another try.
    reply(0);
    EXPECT_EQ(player().getPlayerName(), "Bun");
    EXPECT_EQ(field->text(), "Noodle");
}

TEST_F(Renaming, AppliesTheNameThatWasSent) {
    ask("Noodle");
    // The answer belongs to the name that was sent, so "Noodle" must be applied and not what the
    // field holds by then.
    field->setText("Nood");  // the player types on
    reply(0);
    EXPECT_EQ(player().getPlayerName(), "Noodle");
    EXPECT_FALSE(dialog->isShow());
    EXPECT_EQ(player().getGoldCoin(), 98);  // the first time is free

    open("SetNameDialog.csb");
    opened.clear();
    // The second change costs 99 and the player has 98, so he is told so and led to the shop.
    EXPECT_EQ(ask("Waffle"), text(822));
    step();
    step();
    EXPECT_THAT(opened, ElementsAre(PAGE_SHOP));
    // 98 and 2 make 100, and the change leaves 1.
    player().addGoldCoin(2);
    run(7);                   // the first answer didn't come over the connection
    login().setSendStart(0);  // though the line is good
    ask("Waffle");
    reply(0);
    EXPECT_EQ(player().getPlayerName(), "Waffle");
    EXPECT_EQ(player().getGoldCoin(), 1);
}

TEST_F(Renaming, PaysOnceForADoubleTap) {
    player().setGoldCoin(300, false);
    ask("Noodle");
    ask("Noodle");
    reply(0);
    // The second answer finds no request left to apply. If it did, it would count as a second
    // change and leave 201 of the 300 diamonds.
    reply(0);
    EXPECT_EQ(player().getPlayerName(), "Noodle");
    EXPECT_EQ(player().getGoldCoin(), 300);  // the first time is free
}

TEST_F(Renaming, TellsThePriceAsSoonAsTheServerDoesAndTakesTheOneThatWasRead) {
    EXPECT_EQ(textOf(dialog->getUIRoot(), "Text_7"), text(826));
    // Asked for while the dialog still showed the first change as free.
    ask("Noodle");
    NetPack pack;
    pelko::CSSycPlayerInfoResp& info = *pack.getS2CMsg().mutable_sycplayerinfo_resp();
    info.set_playertitle(0);
    info.set_energy(50);
    // The server now reports one change already made, so the dialog shows the price at once. The
    // request under way keeps the terms that were read before, and the diamonds stay at 98.
    info.set_changenamecount(1);
    control().getSyncProxy()->DoRsp(pack);
    step();
    EXPECT_EQ(textOf(dialog->getUIRoot(), "Text_7"), text(821));
    reply(0);
    EXPECT_EQ(player().getPlayerName(), "Noodle");
    EXPECT_EQ(player().getGoldCoin(), 98);
}

TEST_F(Renaming, SuggestsNamesThatAreAllowed) {
    // Draws names at fifty different clock times, and each must pass the same check as a typed
    // one.
    for (int second = 0; second < 50; ++second) {
        engine::Clock::advance(1);
        std::string forbidden;
        const std::string name = SetNameDialog::getRandName();
        EXPECT_TRUE(checkCharacter(name, forbidden)) << name;
    }
    std::ofstream(saves.path + "/man_first_name.plist") << "<plist><dict></dict></plist>";
    // The folder is searched first, so the empty list hides the game's own. Drawing from no names
    // must give an empty text.
    engine::Files::addSearchPathInFront(saves.path);
    EXPECT_EQ(SetNameDialog::randomStrFromPlist("man_first_name.plist"), "");
}

// ---- rewards

std::vector<std::string> countsOf(const Window* award) {
    // Reads the numbers from the dialog's list in the order shown.
    std::vector<std::string> counts;
    const auto* const list = dynamic_cast<engine::ListView*>(award->getUIRoot()->findDeep("ListView_1"));
    for (int i = 0; i < list->itemCount(); ++i) {
        counts.push_back(dynamic_cast<engine::Text*>(list->item(i)->findDeep("Text_1"))->text());
    }
    return counts;
}

TEST_F(HubDialogs, ListRewardsInOrder) {
    GiftAwardDialog::showDialogByGiftId(1);  // there is no such gift
    EXPECT_FALSE(Window::isOpen("GiftAwardNode.csb"));

    GiftAwardDialog::showDialogByGiftId(1005);  // 120 diamonds, 50 power, 50 energy, 2 x 6, 2 x 7, 2 x 10001
    const Window* const award = Window::find("GiftAwardNode.csb");
    ASSERT_TRUE(award);
    EXPECT_THAT(countsOf(award), ElementsAre("120", "50", "50", "2", "2", "2"));
    // Fills the same window anew: the six old entries must be gone, and prop 7 stands first
    // although it is given second.
    GiftAwardDialog::showDialogByAward({{20002, 10}, {7, 3}});
    EXPECT_THAT(countsOf(award), ElementsAre("3", "10"));
}

TEST_F(HubDialogs, FloatRewardsOnlyOnOk) {
    const engine::Node* const overlay = engine::Stage::get().overlay();
    for (const auto& [callback, texts] : {std::pair("onClose", 0), {"onOk", 2}}) {
        GiftAwardDialog::showDialogByAward({{20001, 10}, {7, 3}});
        // Floating texts hang on the overlay, so the growth in children counts them: one for each
        // of the two rewards on OK, none on closing.
        const int before = overlay->childCount();
        Window::find("GiftAwardNode.csb")->onMenuItemAction(callback, nullptr);
        EXPECT_EQ(overlay->childCount() - before, texts) << callback;
        EXPECT_FALSE(Window::isOpen("GiftAwardNode.csb"));
    }
}

// ---- props

TEST_F(HubDialogs, DescribeTheChosenProp) {
    player().setProp(7, 3, false);
    // The dialog learns from this control which prop to describe, so it must be set before
    // opening.
    Singleton<PropsControl>::Get()->setProp(7, true);
    Window* const detail = open("ProDialog.csb");
    EXPECT_EQ(textOf(detail->getUIRoot(), "Text_num"), "+3");
    EXPECT_EQ(textOf(detail->getUIRoot(), "Text_Name"), "Ice Box");
    // Showing the dialog again must not put a second icon over the first.
    detail->onShow();
    EXPECT_EQ(find(detail, "node_icon")->childCount(), 1);
}

class Backpack : public HubDialogs {
protected:
    Backpack() {
        player().setProp(7, 3, false);
        dialog = open("backpackDialog.csb");
    }
    // Gives null for a prop without a cell, so choose() may only be called for one that is shown.
    BackPropInfoNode* cell(int propId) const {
        for (const auto& child : find(dialog, "ItemPanel")->childrenInOrder()) {
            auto* const cell = dynamic_cast<BackPropInfoNode*>(child.get());
            if (cell && cell->getPropID() == propId) return cell;
        }
        return nullptr;
    }
    void choose(int propId) const { tap(cell(propId)->findDeep("Panel_1")); }
    // Adds the diamonds first and then announces them, since the announcement is what makes the
    // dialog try a pending purchase. The steps let it take effect.
    void receiveDiamonds(int count) {
        player().addGoldCoin(count);
        bus().sendMessage(MSG_AFTER_BUY_DIAMOND, "");
        step();
        step();
    }
    std::string chosen() const { return textOf(dialog->getUIRoot(), "ItemName"); }

    Window* dialog;
};

// With four cells to a row, prop 6 is the fifth and begins the second row. Cells lie their width
// plus 90 apart, and rows their height plus 30.
TEST_F(Backpack, ShowsAllPropsInRowsOfFour) {
    const engine::Size size = cell(1)->getNodeSize();
    EXPECT_EQ(cell(1)->position(), (engine::Vec2{170, 265}));
    EXPECT_EQ(cell(6)->position(), (engine::Vec2{170, 265 - size.height - 30}));
    EXPECT_EQ(cell(7)->position(), (engine::Vec2{170 + size.width + 90, 265 - size.height - 30}));
    EXPECT_EQ(textOf(cell(7), "ItemCount"), "3");
    // Nothing has been tapped yet: a prop is chosen as soon as the dialog opens.
    EXPECT_EQ(chosen(), "Bun House Kit");

    choose(7);
    choose(6);
    EXPECT_EQ(chosen(), "Flying Wok");
    EXPECT_TRUE(cell(6)->findDeep("ImageSelect")->isVisible());
    EXPECT_FALSE(cell(7)->findDeep("ImageSelect")->isVisible());
}

TEST_F(Backpack, BuysWhatThePlayerLacksOnceHeHasTheDiamonds) {
    player().setGoldCoin(0, false);
    // Choosing a prop that the player lacks leaves a purchase pending. 53 diamonds are too few;
    // with 2 more he has 55, pays 54 for ten pieces and keeps 1.
    choose(6);
    receiveDiamonds(53);
    EXPECT_EQ(player().getProp(6), 0);
    receiveDiamonds(2);
    EXPECT_EQ(player().getProp(6), 10);
    EXPECT_EQ(player().getGoldCoin(), 1);
    EXPECT_EQ(textOf(cell(6), "ItemCount"), "10");
    // The purchase is done, so further diamonds must not repeat it.
    receiveDiamonds(100);
    EXPECT_EQ(player().getProp(6), 10);

    choose(5);
    // Going back drops the pending purchase, however many diamonds come later.
    dialog->onMenuItemAction("onBack", nullptr);
    receiveDiamonds(100);
    EXPECT_EQ(player().getProp(5), 0);
}

// ---- the free snack

TEST_F(HubDialogs, TellWhenTheSnackIsServed) {
    PowerGiftControl& gift = *Singleton<PowerGiftControl>::Get();
    // The snack starts in 6000 seconds, which the label shows as 100 minutes, "100:00".
    gift.setActStartTime(6000);
    auto* const dialog = dynamic_cast<PowerDialog*>(open("PowerDialog.csb"));
    const auto* const button = dynamic_cast<engine::Widget*>(find(dialog, "BtnPower"));
    // In this order: the countdown is visible, the button is bright, Sprite_1 is visible, Sprite_2
    // is visible.
    const auto state = [&] {
        return std::vector<bool>{button->findName("mTimeLabel")->isVisible(), button->isBright(),
                                 button->findName("Sprite_1")->isVisible(),
                                 button->findName("Sprite_2")->isVisible()};
    };
    EXPECT_THAT(state(), ElementsAre(true, false, false, false));
    EXPECT_EQ(textOf(button, "mTimeLabel"), "100:00");
    EXPECT_EQ(gift.getPowerDialogPtr(), dialog);

    // Now the time lies within the serving hours, and with the control's flag at 1 the button
    // lights up and the countdown goes.
    gift.setActStartTime(0);
    gift.setActEndTime(60);
    gift.setIsGet(1);
    dialog->onShow();
    EXPECT_THAT(state(), ElementsAre(false, true, true, false));

    // Looked up anew at each call, so the checks don't rely on the dialog keeping the same figure.
    const auto figure = [&] {
        return dynamic_cast<engine::Skeleton*>(find(dialog, "Node_5")->childrenInOrder().front().get());
    };
    gift.setIsGet(0);
    dialog->setIsGet(1);  // eaten just now
    dialog->onShow();
    EXPECT_THAT(state(), ElementsAre(false, false, false, true));
    EXPECT_TRUE(figure()->isPlaying());
    // The eating is played once; shown again, the figure stands still at frame 74.
    dialog->onShow();
    EXPECT_FALSE(figure()->isPlaying());
    EXPECT_EQ(figure()->frame(), 74);

    dialog->setShow(false);
    run(0.5f);
    // The control must let go of the dialog when it closes, or it would keep a pointer to a window
    // that is no longer shown.
    EXPECT_FALSE(gift.getPowerDialogPtr());
}

}  // namespace
