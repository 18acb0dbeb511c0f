/*
 * Opens the dialogs that lie over a level, taps their buttons and checks which page follows, what
 * was paid and whether the level is running. The fixture puts two bare pages under the keys of the
 * battle and the map and begins a level, so page changes run without the real screens. pageAfter
 * carries a dialog from opening through the tap to the page that follows. Level, player and rules
 * live in singletons, so a test sets power, diamonds and flags before it opens the dialog that
 * depends on them.
 */
#include "GameScreen.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Text.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/NoticeDialog.h"
#include "game/meta/ShopDetailed.h"
#include "game/meta/eDayMission.h"
#include "game/ui/dialogs/GiftAwardDialog.h"

namespace {

// The dialogs of a level: won, lost, paused.
class LevelEnds : public GameScreen {
protected:
    // The level is chosen and its rules are begun before the page opens, and both pages are
    // entered before the navigator looks for them. The flags come last and by hand, because a bare
    // GameScene has no level of its own to set going.
    LevelEnds() {
        game.selectLevel(firstLevel);
        Singleton<BalanceControl>::Get()->startCheckPoint(firstLevel);
        battle = addPage<GameScene>("GamePage.csb");
        map = addPage<GameScene>("SelectLevelPage.csb");
        go(PAGE_GAME);
        game.preEnterGame();
        game.setIncheckPoint(true);
        game.setGameIng(true);
    }
    // What a button of a page's dialog leads to.
    int pageAfter(ePageType dialog, const char* key, const char* button) {
        // The dialog gets a second before the tap and the change of page another one after it.
        // Without them the finger could come while things still move, and the old page would be
        // reported.
        go(dialog);
        run(1);
        Window* const window = Window::Create(key);
        EXPECT_TRUE(window->isShow());
        // Buttons are known by the name of their callback, and only direct children of the root
        // are looked at. A name that fits none of them taps nothing.
        for (const auto& child : window->getUIRoot()->childrenInOrder()) {
            const auto* widget = dynamic_cast<engine::Widget*>(child.get());
            if (widget && widget->callbackName() == button) tap(widget);
        }
        run(1);
        return navigator().getCurrentUIType();
    }

    static constexpr int firstLevel = 1010, secondLevel = 1020;
    GamePrecedure& game = *Singleton<GamePrecedure>::Get();
    UserObj& user = *Singleton<UserObj>::Get();
    GameScene *battle, *map;
};

TEST_F(LevelEnds, AWinLeadsToTheNextLevel) {
    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    // The win is recorded before the dialog opens, as the mission and the next level are checked
    // against it.
    user.updateCheckPoint(firstLevel, 2, 2);
    EXPECT_EQ(pageAfter(PAGE_RESULT, "ResultDialog.csb", "onResultNext"), PAGE_SELECT_LEVEL);
    EXPECT_TRUE(missions.getMissionById(MISSION_LEVEL)->isClaimable());
    // The player stands on the map, yet the chosen level has already moved on from 1010 to 1020.
    EXPECT_EQ(game.getCurMapInfo()->checkPointId, secondLevel);
    EXPECT_FALSE(Window::Create("ResultDialog.csb")->isShow());
}

TEST_F(LevelEnds, ADefeatLeadsBackToTheMap) {
    EXPECT_EQ(pageAfter(PAGE_FAIL, "FailDialog.csb", "onResultBack"), PAGE_SELECT_LEVEL);
}

TEST_F(LevelEnds, TheGoalsShowWhichWereMet) {
    BalanceControl& rules = *Singleton<BalanceControl>::Get();
    ASSERT_EQ(rules.getStarList().size(), 2u);
    // One of the two goals is met and the other stays undecided, so both marks can be seen in one
    // dialog.
    rules.getStarList().begin()->second->setEndTag(BaseStar::achieved);
    go(PAGE_FAIL);
    const Window* dialog = Window::Create("FailDialog.csb");
    const auto visible = [&](const std::string& name) { return dialog->findDeep(name)->isVisible(); };
    EXPECT_TRUE(visible("mLevelLabel1") && visible("Sprite_2"));
    // The dialog has places for three goals. With two in the list the third label and its mark
    // must both be hidden.
    EXPECT_FALSE(visible("mLevelLabel3") || visible("Sprite_3"));
    const auto mark = [&](const char* name) {
        return dynamic_cast<engine::Sprite*>(dialog->findDeep(name))->frame()->name();
    };
    EXPECT_EQ(mark("Sprite_1"), "ui/Result/Pve_get.png");
    EXPECT_EQ(mark("Sprite_2"), "ui/Result/Pve_Notget.png") << "undecided to the end";
    EXPECT_EQ(dynamic_cast<engine::Text*>(dialog->findDeep("mLevelLabel1"))->text(),
              rules.getStarList().begin()->second->getStarText());
}

TEST_F(LevelEnds, TryingAgainCostsPower) {
    const int cost =
        static_cast<int>(Singleton<TableManager>::Get()->getCheckPointByID(firstLevel)->powerCost);
    // With a cost of 0, the power of cost - 1 below would be negative and nothing would need
    // buying.
    ASSERT_GT(cost, 0);
    // Create gives the same window for the same key, so this pointer can be fetched early and
    // still shows what the game does with the offer later.
    const Window* offer = Window::Create("GenerlDialog.csb");
    user.setPvePower(cost - 1);
    user.setGoldCoin(50, false);
    pageAfter(PAGE_FAIL, "FailDialog.csb", "onResult");
    EXPECT_TRUE(offer->isShow());
    EXPECT_TRUE(Window::Create("FailDialog.csb")->isShow());
    tap(find(offer, "m_sure"));  // buys 50 for 50 diamonds, and begins
    // The 50 are added in full: at a cost of 6 the player goes from 5 to 55, and nothing has been
    // taken for the new attempt yet.
    EXPECT_EQ(user.getPvePower(), cost - 1 + 50);
    EXPECT_EQ(user.getGoldCoin(), 0);
    step();
    // The battle follows itself, so it is the previous page as well as the present one.
    EXPECT_EQ(GameScene::PerGameScene, battle);
    run(1);
    EXPECT_FALSE(offer->isShow());

    // Power that just equals the cost is enough, and no offer comes between.
    user.setPvePower(cost);
    // Cleared so that finding the battle here again proves a real page change, not a leftover of
    // the first attempt.
    GameScene::PerGameScene = nullptr;
    EXPECT_EQ(pageAfter(PAGE_FAIL, "FailDialog.csb", "onResult"), PAGE_GAME);
    EXPECT_EQ(GameScene::PerGameScene, battle);  // opened anew
}

TEST_F(LevelEnds, APauseEndsWithItsDialog) {
    SoundManager& sounds = *Singleton<SoundManager>::Get();
    game.setGameIng(false);
    // The first tap turns the music off and the second turns it on again. The button is
    // highlighted while the music is off, and neither tap ends the pause.
    for (const bool on : {false, true}) {
        pageAfter(PAGE_PAUSE, "PauseDialog.csb", "onStopMusic_Bg");
        EXPECT_EQ(sounds.getIsPlayMusicBg(), on);
        const auto* button =
            dynamic_cast<engine::Widget*>(find(Window::Create("PauseDialog.csb"), "Button_1"));
        EXPECT_EQ(button->isHighlighted(), !on);
        EXPECT_FALSE(game.getGameIng());
    }
    EXPECT_EQ(pageAfter(PAGE_PAUSE, "PauseDialog.csb", "onResume"), PAGE_GAME);
    EXPECT_TRUE(game.getGameIng());
    EXPECT_EQ(pageAfter(PAGE_PAUSE, "PauseDialog.csb", "onMenu"), PAGE_SELECT_LEVEL);
}

// A call comes while the player looks at a prop: the pause lies over the offer.
TEST_F(LevelEnds, TheLastDialogOverABattleLetsItGoOn) {
    constexpr int steamBasket = 10001;
    // The pairs give the order of closing, not of opening. Whichever dialog goes first, the level
    // has to stay stopped until the other is gone too.
    for (const auto& [first, last] : {std::pair{"PauseDialog.csb", "ShopDetailed.csb"},
                                      std::pair{"ShopDetailed.csb", "PauseDialog.csb"}}) {
        SCOPED_TRACE(first);
        ShopDetailed::show(steamBasket);
        app.toBackground();
        EXPECT_FALSE(game.getGameIng());
        app.toForeground();
        run(1);
        for (const char* dialog : {first, last}) {
            ASSERT_TRUE(Window::isOpen(dialog));
            // Checked before each closing, so the second round shows that one closed dialog isn't
            // enough to set the level going.
            EXPECT_FALSE(game.getGameIng());
            Window::find(dialog)->setShow(false);
        }
        EXPECT_TRUE(game.getGameIng());
    }
}

// Not a match, and not one that is decided already.
TEST_F(LevelEnds, ALevelWaitsBehindWhateverOpensOverIt) {
    // Each key stands beside a function that opens the window of that key in the game's own way.
    // The lambdas capture nothing, which lets them be plain function pointers.
    const std::pair<const char*, void (*)()> answers[] = {
        {"GiftAwardNode.csb",
         [] {
             GiftAwardDialog::showDialogByAward({{10001, 1}});
         }},
        {"GenerlDialog.csb", [] { GenerlDialog::tell("This was taken already."); }},
        {"NoticeDialog.csb", [] { NoticeDialog::show("Notice", "The kitchen closes."); }},
        {"ShopDialog.csb", [] { Window::Create("ShopDialog.csb")->setShow(true); }},
        {"AchieveNode.csb", [] { Window::Create("AchieveNode.csb")->setShow(true); }},
        {"ChattingDialog.csb", [] { Window::Create("ChattingDialog.csb")->setShow(true); }},
        {"GenerlDialog2.csb", [] { GeneralDialogOther::tell("Ann invites you."); }},
    };
    for (const auto& [key, show] : answers) {
        // The same dialog stops the game in a level and leaves it running outside one, hence the
        // expected value of !isLevel.
        for (const bool isLevel : {true, false}) {
            SCOPED_TRACE(std::string(key) + (isLevel ? " in a level" : ""));
            game.setIncheckPoint(isLevel);
            show();
            run(1);
            EXPECT_EQ(game.getGameIng(), !isLevel);
            // After closing, the game must run in both cases, which also gives the next round its
            // starting state.
            Window::find(key)->setShow(false);
            run(1);
            EXPECT_TRUE(game.getGameIng());
        }
    }
}

}  // namespace
