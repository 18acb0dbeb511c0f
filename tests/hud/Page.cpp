/*
 * Tests the battle page from its countdown to the opening of the result. Most tests call show(),
 * check or touch something while the countdown runs, call begin() and then act by taps or posted
 * messages. The outcome is read from labels, from the state of the game and battle, and from
 * messages that a Listener collects.
 */
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"
#include "hud/BattleScreen.h"

namespace {

class Page : public BattleScreen {
protected:
    const std::vector<Place> places = {
        {.key = 1, .camp = ECAMP_TYPE_Player, .people = 30, .at = {300, 300}},
        {.key = 2, .camp = ECAMP_TYPE_Computer1, .people = 10, .at = {900, 300}},
    };
};

TEST_F(Page, CountsDownAndReleasesTheBattleOnce) {
    // Listens before the page exists, so that a start sent too early is counted as well.
    Listener started({MSG_GAME_START});
    show(places, "1,0,0,0,126");
    EXPECT_FALSE(battle.isBorning());
    // The limit of 126 is shown one second lower: 125 = 2 * 60 + 5.
    EXPECT_EQ(textOf("mLevelLabel3_0"), "02:05");
    begin();
    step(5);
    EXPECT_EQ(started.received.size(), 1u);
    // Comparing as text works because minutes and seconds have two digits each.
    EXPECT_LT(textOf("mLevelLabel3_0"), "02:05");
}

TEST_F(Page, HearsItsButtonsDuringTheCountdown) {
    show(places, "1,1#150,0,0,0");
    tap(find("mCheckBox"));
    EXPECT_TRUE(find("mLevelNode")->isVisible());
    tap(find("mPauseBtn"));
    EXPECT_FALSE(game.getGameIng());
    // As long as begin() would wait at most, so an unpaused countdown would be over.
    step(10);
    EXPECT_FALSE(battle.isBorning()) << "the countdown waits for the end of the pause";
    game.setGameIng(true);
    begin();
}

// A level is left during its countdown: what is left of it must not begin the match that follows.
TEST_F(Page, LeavesAnUnfinishedCountdownBehind) {
    const auto countdown = GameReady::create();
    ASSERT_TRUE(countdown);
    scene->add(countdown);
    putUp(places);
    countdown->onShow();
    step(1);
    // The first run is broken off after a second and the battle held again. The second run is
    // counted in frames, then a third, undisturbed one gives the full length. Equal counts mean
    // that nothing of the first run shortened the second.
    battle.setCurPause(true);
    battle.setIsPvp(true);
    countdown->onShow();
    int frames = 0;
    for (; !battle.isBorning() && frames < 600; ++frames) step();
    countdown->onShow();
    battle.setCurPause(true);
    int whole = 0;
    for (; !battle.isBorning() && whole < 600; ++whole) step();
    EXPECT_EQ(frames, whole);
}

// Whoever starts at "GO!" comes in time.
TEST_F(Page, SaysGoWhenItIsTimeToStart) {
    putUp(places);
    for (const char* name : {"fla_PVEdaoshu_fixed", "fla_daoshu_fixed"}) {
        const auto countdown = engine::Skeleton::create(name);
        scene->add(countdown);
        countdown->play("play");
        float seconds = 0;
        for (; countdown->isPlaying(); step()) {
            // Adds up the frames in which the bone "go" has any size, which is how long the word
            // can be seen.
            if (countdown->bone("go")->scaleX() > 0) seconds += engine::frameInterval;
        }
        EXPECT_GT(seconds, 0.2f) << name;
        EXPECT_LT(seconds, 0.31f) << name;
    }
}

TEST_F(Page, PausesOnlyBehindADialogThatCanEndThePause) {
    show(places);
    begin();
    // With no folder to load from, the dialog cannot be built. The game has to run on, since
    // nothing would be there to resume it.
    engine::Files::setResourceRoot("/nowhere/");
    engine::Files::setSearchPaths({""});
    tap(find("mPauseBtn"));
    EXPECT_TRUE(game.getGameIng());
    // The root alone is enough to find the dialog again; the search paths stay reduced to the
    // empty one.
    engine::Files::setResourceRoot(RESOURCES);
    tap(find("mPauseBtn"));
    EXPECT_FALSE(game.getGameIng());
}

TEST_F(Page, ShareButtonsSetWhatADragSends) {
    show(places);
    begin();
    page->showSoldierControl(true);  // the first levels do without
    tap(find("mSliderBtn_2"));
    EXPECT_EQ(battle.getOutputPercent(), 50);
    // The highlight is the reverse of what one expects: the chosen share is the button without it.
    EXPECT_TRUE(find<engine::Button>("mSliderBtn_3")->isHighlighted());
    EXPECT_FALSE(find<engine::Button>("mSliderBtn_2")->isHighlighted());
    open(PAGE_GAME);
    EXPECT_EQ(battle.getOutputPercent(), 100) << "in a new battle";
}

// The box comes after the change of pages, which closes all dialogs, and can be used.
TEST_F(Page, AsksForPowerBeforeALevelThatCostsMore) {
    show(places);
    // The row asks for 101 power, one more than the fixture gives the player, so the level is
    // refused and nothing is deducted.
    table("CheckPoint.csv", "1010,x,1,1,0,0,0,0,0,0,0,1,0,0,back,battle,0,0,101,0,0,0,0,0,x,x\n");
    loadTables();
    game.selectLevel(1010);
    open(PAGE_GAME);
    const Window* box = Window::Create("GenerlDialog.csb");
    ASSERT_TRUE(box);
    step(2);
    EXPECT_TRUE(box->isShow());
    EXPECT_FALSE(game.getEnterGame());
    EXPECT_EQ(player.getPvePower(), 100);

    player.setPvePower(101);
    open(PAGE_GAME);
    EXPECT_EQ(player.getPvePower(), 0) << "just enough: it begins";
}

TEST_F(Page, OpensTheResultOnceWithOrWithoutFireworks) {
    // The round without the effect comes second because the removed skeleton is not put back. Then
    // there is no animation whose end could open the result, and it must open all the same.
    for (const bool drawn : {true, false}) {
        SCOPED_TRACE(drawn);
        if (!drawn) engine::Skeletons::get().remove("fla_UIeffect2.xml");
        show(places);
        begin();
        Listener opened({MSG_PAGE});
        int results = 0;
        opened.react = [&](GameMessage* message) {
            // Adds 1 for a request for the result page and 0 for others. The cast relies on the
            // listener being registered for MSG_PAGE alone.
            results += static_cast<MessagePage*>(message)->getPageType() == PAGE_RESULT;
        };
        postMessage(MSG_CHECK_POINT_END, 1010, 1);
        step(0.1f);
        tap(find("mPauseBtn"));
        EXPECT_FALSE(Window::isOpen("PauseDialog.csb")) << "it is decided";
        // Long enough for a second request to show up in the count.
        step(6);
        EXPECT_EQ(results, 1);
        EXPECT_FALSE(battle.isBorning());
    }
}

// Its last fight would reach the next try.
TEST_F(Page, LetsALostLevelStandStill) {
    show(places);
    begin();
    postMessage(MSG_CHECK_POINT_END, 1010, 0);
    step(0.1f);
    EXPECT_FALSE(battle.isBorning());
}

TEST_F(Page, ShowsBothScoresInARaceOnly) {
    const auto plate = [this](const char* camp) { return find(camp)->findDeep("mName"); };
    const auto score = [&](const char* camp) { return dynamic_cast<engine::Text*>(plate(camp))->text(); };
    auto race = places;
    for (Place& place : race) place.modeTarget = 1;
    // With intervals of 1 and 100 seconds, the 1.5 seconds stepped below bring the player one
    // point, 122 + 1 = 123, and the opponent none.
    race[0].scoreInterval = 1;
    race[1].scoreInterval = 100;
    show(race, "3,0,0,0,0");
    EXPECT_TRUE(plate("mPlayer1")->isVisible() && plate("mPlayer2")->isVisible());
    EXPECT_EQ(score("mPlayer1"), "0/300");
    begin();
    camp(ECAMP_TYPE_Player).setResScore(122);
    step(1.5f);
    EXPECT_EQ(score("mPlayer1"), "123/300");
    EXPECT_EQ(score("mPlayer2"), "0/300");

    game.preEndGame();
    engine::Stage::get().show(scene);
    step();
    game.selectLevel(1010);
    battle.setIsPvp(true);
    open(PAGE_GAME);
    EXPECT_FALSE(find("mPlayer1")->isVisible()) << "a match that waits for its first ping";
    // An ordinary level hides the score plates too, although a race was shown before.
    show(places);
    EXPECT_FALSE(plate("mPlayer1")->isVisible() || plate("mPlayer2")->isVisible());
}

TEST_F(Page, ColoursTheGoals) {
    show(places, "1,1#150,13#3,0,0");  // win within 150 seconds, with three buildings
    begin();
    const auto* label = find<engine::Text>("mLevelLabel2");
    EXPECT_TRUE(label->isVisible());
    EXPECT_FALSE(find("mLevelLabel3")->isVisible());
    // Marks the goal with key 13, the one set as "13#3" above, as reached without capturing
    // anything. The page has to pick that up by itself and turn the label green.
    Singleton<BalanceControl>::Get()->getTargetStar(13)->setEndTag(BaseStar::achieved);
    step(0.1f);
    EXPECT_EQ(label->textColour(), (engine::Colour{0, 255, 0, 255}));
}

}  // namespace
