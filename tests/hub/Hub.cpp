/*
 * Tests the hub page as the rest of the game drives it. Messages go onto the bus and button
 * callbacks go straight into the scene. The results are read from the hub's nodes, from the open
 * dialogs and from the list of opened pages. The helpers step the game after whatever they send,
 * because the hub answers in a later step and an expectation checked at once would see the old
 * state. Tests that depend on a controller or on the player set that singleton first and then send
 * the message or callback that makes the hub look at it.
 */
#include <gmock/gmock.h>

#include "engine/ui/Text.h"
#include "game/act/PowerGiftControl.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/guide/GuideManager.h"
#include "game/pvp/WinnerControl.h"
#include "game/ui/SelectWorldPage.h"
#include "screens/GameScreen.h"

using testing::ElementsAre;

namespace {

class Hub : public GameScreen {
protected:
    // The scene is fetched after the step, so that CurGameScene is the page just asked for. The
    // list is emptied last, so that it holds just the pages a test opens itself.
    Hub() {
        go(PAGE_SELECT_WORLD);
        step();
        hub = GameScene::CurGameScene;
        opened.clear();
    }
    // Callers use the result unchecked, so the name has to exist in the hub's layout.
    engine::Node* part(const char* name) const { return hub->getUIRoot()->findName(name); }
    bool hasDot(const char* name) const { return part(name)->findTag(100); }
    void tell(eMessageType message, const std::string& payload) {
        bus().sendMessage(message, payload);
        step();
    }
    // Calls the handler with no sender instead of touching the button, so it covers what a
    // callback does and not how the layout binds it.
    void press(const std::string& callback) {
        hub->onMenuItemAction(callback, nullptr);
        step();  // the request travels
        step();  // and the navigator tells that it was done
    }
    // A closed dialog, a missing label and a node that is no text all give "", so a comparison
    // with the expected words fails instead of crashing.
    static std::string textOf(const std::string& dialog, const std::string& label) {
        if (!Window::isOpen(dialog)) return "";
        auto* const text = dynamic_cast<engine::Text*>(Window::find(dialog)->getUIRoot()->findName(label));
        return text ? text->text() : "";
    }
    static std::string row(int text) { return Singleton<TableManager>::Get()->getText(text); }

    GameScene* hub;
};

TEST_F(Hub, ClosesTheGapThatTheNewcomersPackLeaves) {
    // Lists the x of the visible entries in the order of the names, not from left to right. A
    // hidden entry shifts the indices of those after it.
    const auto places = [this] {
        std::vector<float> places;
        for (const char* entry : {"PanelShop", "PanelWinner", "PanelNewerGift", "BtnPower"}) {
            if (part(entry)->isVisible()) places.push_back(part(entry)->position().x);
        }
        return places;
    };
    const std::vector<float> closed = places();
    ASSERT_EQ(closed.size(), 3u);
    tell(MSG_BTN_CONTROL, "35 1");
    const std::vector<float> all = places();
    ASSERT_EQ(all.size(), 4u);
    // Without the pack the list is shop, winner, BtnPower; with it, index 2 is the pack. So the
    // shop moves to where the winner stood, the winner to the pack's place and BtnPower to the
    // shop's.
    EXPECT_THAT(closed, ElementsAre(all[1], all[2], all[0]));  // the snack comes first
    tell(MSG_BTN_CONTROL, "35 0");
    EXPECT_EQ(places(), closed);
}

TEST_F(Hub, MarksWhereSomethingWaits) {
    for (const auto& [kind, entry] :
         {std::pair("22", "BtnAchieve"), {"33", "BtnDaily"}, {"34", "BtnPower"}}) {
        const std::string type = kind;
        // Sent twice because a second dot laid over the first would survive the single removal
        // below.
        tell(MSG_ACHIEVE_TIP, type + " 1");
        tell(MSG_ACHIEVE_TIP, type + " 1");
        EXPECT_TRUE(hasDot(entry));
        tell(MSG_ACHIEVE_TIP, type + " 0");
        EXPECT_FALSE(hasDot(entry)) << entry;  // there was a single one
    }

    // The flags are the reverse of what the controller holds: "1" with no winner gives no dot, "0"
    // with a count of 1 gives one. The message just prompts the hub to look.
    tell(MSG_ACHIEVE_TIP, "23 1");  // the controller knows better
    EXPECT_FALSE(hasDot("PanelWinner"));
    Singleton<WinnerControl>::Get()->setWinnerCount(1);
    tell(MSG_ACHIEVE_TIP, "23 0");
    EXPECT_TRUE(hasDot("PanelWinner"));

    // While the invitation stands, its icon takes precedence and the friend request leaves no dot.
    // After "9" and another "6" the icon is gone and the dot is there.
    tell(MSG_FRIEND, "10");  // an invitation, then somebody who wants to become a friend
    tell(MSG_FRIEND, "6");
    EXPECT_TRUE(part("Image_PkIcon")->isVisible());
    EXPECT_FALSE(hasDot("BtnFriend"));
    tell(MSG_FRIEND, "9");
    tell(MSG_FRIEND, "6");
    EXPECT_FALSE(part("Image_PkIcon")->isVisible());
    EXPECT_TRUE(hasDot("BtnFriend"));
}

TEST_F(Hub, LeadsEverywhere) {
    for (const auto& [callback, page] : {std::pair("onBag", PAGE_BACKPACK),
                                         {"onSet", PAGE_SET},
                                         {"onShop", PAGE_SHOP},
                                         {"onWinner", PAGE_WINNER},
                                         {"onAchieve", PAGE_ACHIEVE},
                                         {"onDaily", PAGE_DAY_TASK},
                                         {"onGift", PAGE_ACT},
                                         {"onFriend", PAGE_FRIEND},
                                         {"onRanking", PAGE_RANKING},
                                         {"onMorvant", PAGE_PVP},
                                         {"onBaoZiFight", PAGE_SELECT_LEVEL}}) {
        // Emptied in each round, so that a callback which opens no page, or two, fails under its
        // own name.
        opened.clear();
        press(callback);
        EXPECT_THAT(opened, ElementsAre(page)) << callback;
    }
}

TEST_F(Hub, StandsStillWhileTheTutorialShows) {
    Singleton<GuideManager>::Get()->initGuideData();
    tell(MSG_CLOSE_PAGE, "");  // the hub reports again where the player is
    press("onBag");
    // Outside the tutorial the first callback opens a page and this one a dialog, so both kinds of
    // answer are checked for silence.
    press("onTaoTieFeast");
    EXPECT_THAT(opened, testing::IsEmpty());
    EXPECT_FALSE(Window::isOpen("GenerlDialog.csb"));
}

TEST_F(Hub, SaysWhatIsNotReadyYet) {
    press("onTaoTieFeast");
    EXPECT_EQ(textOf("GenerlDialog.csb", "mContentLabel"), row(402));
    GenerlDialog::hide();
    // Gives the dialog time to close, since the next check is that none is open.
    run(1);
    press("onPower");
    EXPECT_FALSE(Window::isOpen("GenerlDialog.csb")) << "only the server knows when";
    EXPECT_TRUE(engine::Stage::get().overlay()->findDeep("TipsLabel"));

    tell(MSG_FRIEND, "10");
    press("onPk");  // it was withdrawn meanwhile
    EXPECT_EQ(textOf("GenerlDialog.csb", "mContentLabel"), row(1029));
    EXPECT_FALSE(part("Image_PkIcon")->isVisible());

    // The same button that gave a mere tip above now opens its dialog; the controller's state
    // decides.
    Singleton<PowerGiftControl>::Get()->setIsOpen(1);
    press("onPower");
    EXPECT_TRUE(Window::isOpen("PowerDialog.csb"));
}

TEST_F(Hub, ShowsThePlayerAsHeIs) {
    Singleton<UserObj>::Get()->setPlayerName("Dumpling");
    tell(MSG_CHANGE_NAME, "0");  // the dialog has yet to apply it
    EXPECT_EQ(dynamic_cast<engine::Text*>(part("TextName"))->text(), "");
    tell(MSG_CHANGE_NAME, "1");
    EXPECT_EQ(dynamic_cast<engine::Text*>(part("TextName"))->text(), "Dumpling");

    // Shown twice, the icon must still run one action; a second would pile up with each return to
    // the page.
    hub->onShow();
    hub->onShow();
    EXPECT_EQ(part("Image_PkIcon")->actionCount(), 1);
}

}  // namespace
