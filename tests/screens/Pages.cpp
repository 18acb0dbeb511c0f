/*
 * Follows the navigator from page to page and checks the order in which pages are left, loaded,
 * shown and entered. Leaf pages write each of these calls into one shared list, and take() hands
 * the list over and empties it, so a check sees only what came since the last one. The later tests
 * watch what lies over the pages through such changes: dialogs, the diamond panel, the tip about
 * the connection and the spinner.
 */
#include <gmock/gmock.h>

#include "GameScreen.h"
#include "engine/ui/Text.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/net/NetManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Global because the pages write it and the tests read it. It outlives a single test, so the
// fixture empties it once the hub is open.
std::vector<std::string> story;

// Writes down what the navigator does with it.
class Leaf : public GameScene {
public:
    void unload() override { tell("unload"); }
    void onClose() override { tell("close"); }
    bool loadAsync(const std::function<void()>& loaded) override {
        // Tells whether windows of the former page were still registered when this one began to
        // load.
        tell(Window::ALL_WINDOWS.empty() ? "load" : "load under a dialog");
        if (!isSlow) return GameScene::loadAsync(loaded);
        // A slow page keeps the callback instead of calling it, and the test ends the loading by
        // calling later itself.
        later = loaded;
        return true;
    }
    // Again means that the scene of this page is already on the stage, as after a restart.
    void onShow() override { tell(engine::Stage::get().scene() == getScene() ? "show again" : "show"); }
    void loadOver() override { tell("enter"); }

    std::string title;
    bool isSlow = false;
    std::function<void()> later;

private:
    void tell(const std::string& what) const { story.push_back(title + " " + what); }
};

class Pages : public GameScreen {
protected:
    // Every test begins on the hub, with the entries of getting there thrown away.
    Pages() {
        hub = addPage<Leaf>("SelectWorldPage.csb");
        hub->title = "hub";
        battle = addPage<Leaf>("GamePage.csb");
        battle->title = "battle";
        go(PAGE_SELECT_WORLD);
        take();
    }
    static std::vector<std::string> take() { return std::exchange(story, {}); }

    Leaf *hub, *battle;
};

TEST_F(Pages, TakeTurns) {
    go(PAGE_GAME);
    EXPECT_THAT(take(), ElementsAre("hub unload", "hub close", "battle load", "battle show", "battle enter"));
    EXPECT_EQ(GameScene::CurGameScene, battle);
    EXPECT_EQ(GameScene::PerGameScene, hub);

    go(PAGE_GAME);  // it is the present page
    EXPECT_THAT(take(), IsEmpty());
    // The navigator ignores a request for the page it believes to be on. Naming another page makes
    // it open the battle once more, though its scene never left the stage.
    navigator().setCurrentUIType(PAGE_SELECT_LEVEL);
    go(PAGE_GAME);  // a restart
    EXPECT_THAT(take(), ElementsAre("battle unload", "battle close", "battle load", "battle show again",
                                    "battle enter"));

    hub->isSlow = true;
    go(PAGE_SELECT_WORLD);
    EXPECT_THAT(take(), ElementsAre("battle unload", "battle close", "hub load"));
    // The battle is closed, but its scene stays on the stage until the hub has loaded, so there is
    // always something to see.
    EXPECT_EQ(engine::Stage::get().scene(), battle->getScene());
    hub->later();
    step();
    EXPECT_THAT(take(), ElementsAre("hub show", "hub enter"));
}

// "Start" is tapped in a level as an invitation lets the player in.
TEST_F(Pages, AreLeftEvenIfNobodyHasSeenThem) {
    // No step follows here, so the second request arrives before the battle's scene has come on
    // stage. The battle still gets its unload and close, and the hub is shown again because its
    // scene was never replaced.
    navigator().gotoFunction(PAGE_GAME);
    go(PAGE_SELECT_WORLD);
    EXPECT_THAT(take(), ElementsAre("hub unload", "hub close", "battle load", "battle show", "battle unload",
                                    "battle close", "hub load", "hub show again", "hub enter"));
}

TEST_F(Pages, CloseTheDialogsOfTheOneBefore) {
    GenerlDialog::show("a", "b", false);
    const Window* dialog = Window::Create("GenerlDialog.csb");
    run(1);
    go(PAGE_GAME);
    EXPECT_TRUE(dialog->isShow());  // its board is still on its way out, over the new page
    EXPECT_TRUE(dialog->isOnStage());
    run(0.5f);
    EXPECT_FALSE(dialog->isShow());
    EXPECT_THAT(take(), testing::Contains("battle load under a dialog"));
}

// As when the server refuses the player before there is a page.
TEST_F(Pages, ShowWhatTheStartHadToSay) {
    // A bare scene replaces the hub's, so the dialog opens over no page. Unlike in the test
    // before, it has to outlast the change of page and still take a tap.
    engine::Stage::get().show(engine::Scene::create());
    step();
    GenerlDialog::show("a", "refused", false);
    run(1);
    go(PAGE_GAME);
    run(1);
    const Window* dialog = Window::find("GenerlDialog.csb");
    EXPECT_TRUE(dialog->isOnStage());
    tap(find(dialog, "m_sure"));
    run(1);
    EXPECT_FALSE(dialog->isShow());
}

TEST_F(Pages, KeepTheirDialogsWhenTheyAreEmptied) {
    const auto child = engine::Node::create();
    child->setName("child");
    // 5 is the order and 7 the tag, as the search by tag below confirms.
    hub->add(child, 5, 7);
    EXPECT_EQ(hub->findTag(7), child);
    EXPECT_EQ(hub->findName("child"), child);
    EXPECT_EQ(hub->childCount(), 1);
    hub->removeAll();
    // The layer of the dialogs isn't counted among the children and isn't removed with them.
    EXPECT_EQ(hub->childCount(), 0);
    EXPECT_TRUE(Window::LAYER_UIMANAGER_LAYER->isOnStage());
}

TEST_F(Pages, AreAnnouncedEvenWhenNothingIsShown) {
    // Lets the announcement of the fixture's own page arrive before the list is cleared.
    step();
    opened.clear();
    for (const int page : {0, 1, 5, 9, 9999}) go(page);  // 5 is shown, 0 and 9999 don't exist
    step();
    EXPECT_THAT(opened, ElementsAre(1, 9));
    EXPECT_THAT(Window::ALL_WINDOWS, IsEmpty());
}

TEST_F(Pages, ShowTheDiamondsWhereTheyBelong) {
    const MoneyBuyNode* panel = navigator().getDiamondPanel();
    const auto* count = dynamic_cast<engine::Text*>(panel->childrenInOrder()[0]->findName("Text_1"));
    EXPECT_TRUE(panel->isVisible());
    Singleton<UserObj>::Get()->setGoldCoin(77, false);
    // The panel learns of the new amount through this message, which needs a step to be delivered.
    bus().sendMessage(MSG_MONEY_CHANGE, "");
    step();
    EXPECT_EQ(count->text(), "77");
    go(PAGE_GAME);
    EXPECT_FALSE(panel->isVisible());
    // Leaving the hub hides the panel but doesn't move it to the new page.
    EXPECT_EQ(panel->parent(), hub->getScene());
    go(PAGE_SELECT_WORLD);
    EXPECT_TRUE(panel->isVisible());
}

TEST_F(Pages, TellOfALostConnection) {
    const engine::Node* overlay = engine::Stage::get().overlay();
    // This kind gives no tip, while the three below do.
    navigator().showNoNetWorkTip(8201);
    EXPECT_EQ(overlay->childCount(), 0);
    for (const int kind : {0, 8002, 8203}) {
        navigator().showNoNetWorkTip(kind);
        // A new tip takes the place of the old one, so the count stays at 1. It slides down by 45,
        // from 720 to 675, within 0.6 seconds.
        ASSERT_EQ(overlay->childCount(), 1);
        const auto tip = overlay->childrenInOrder()[0];
        EXPECT_EQ(tip->position(), (engine::Vec2{1120, 720}));
        run(0.6f);
        EXPECT_EQ(tip->position(), (engine::Vec2{1120, 675}));
        EXPECT_EQ(tip->opacity(), 255);
    }
    run(2);
    // The tip has faded out but is still a child of the overlay.
    EXPECT_EQ(overlay->childrenInOrder()[0]->opacity(), 0);
}

// The spinner while the network waits

TEST_F(Pages, WaitForTheNetworkNeitherTooShortNorForEver) {
    ConnectingEvent& event = *Singleton<NetManager>::Get()->getConnectingEvent();
    go(PAGE_CONNECTING);
    const Window* spinner = Window::Create("ConnectingNode.csb");
    run(0.2f);
    // The answer comes after 0.2 seconds, yet the spinner is still there after 1.0 and gone after
    // 1.2, so a quick answer doesn't make it flicker.
    event.setIsAccepted(1);
    run(0.8f);
    EXPECT_TRUE(spinner->isShow());
    EXPECT_FALSE(spinner->parent()->findName("mShade")->isVisible());
    run(0.2f);
    EXPECT_FALSE(spinner->isShow());
    // Closing takes the answer back, or the next wait would end at once.
    EXPECT_EQ(event.getIsAccepted(), 0);

    go(PAGE_CONNECTING);
    // Without an answer the wait ends by itself between 6.9 and 7.1 seconds.
    run(6.9f);
    EXPECT_TRUE(spinner->isShow());
    run(0.2f);
    EXPECT_FALSE(spinner->isShow());
}

TEST_F(Pages, StartTheWaitAnewAfterAPageHasClosedIt) {
    go(PAGE_CONNECTING);
    const Window* spinner = Window::Create("ConnectingNode.csb");
    const engine::Node* wheel = find(spinner, "juhua");
    run(5);
    go(PAGE_GAME);
    EXPECT_FALSE(spinner->isShow());
    go(PAGE_CONNECTING);
    // The wheel may still be hidden at first, but it must not be seen standing still.
    EXPECT_FALSE(wheel->isVisible() && wheel->actionCount() == 0);
    // 5 seconds before the change and 4 after it make 9, more than one wait lasts. The spinner is
    // only still there if the time was counted anew.
    run(4);
    EXPECT_TRUE(spinner->isShow());
    EXPECT_TRUE(wheel->isVisible());
    // A second action would mean that the turning of the first wait was never stopped.
    EXPECT_EQ(wheel->actionCount(), 1);
}

}  // namespace
