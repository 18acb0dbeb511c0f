/*
 * Checks three things about the game's flow: in which frame a posted message arrives, what a pause
 * stops and for how long, and how a level is chosen and started. The tests work on the game's
 * singletons and let time pass with step(), so each check says how many frames or seconds lie
 * behind it. One fixture puts a moving node on a page together with a running countdown, so that a
 * pause shows in both. Another writes the table of levels, which must be on disk before
 * loadTables() reads it.
 */
#include "game/app/GamePrecedure.h"

#include <gmock/gmock.h>

#include "TestGame.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Scheduler.h"
#include "game/app/GameApp.h"
#include "game/app/StartLevel.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/ui/GameScene.h"
#include "game/battle/BattleControl.h"
#include "game/ui/BattleView.h"
#include "game/user/UserObj.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Posts a message in every frame.
struct Poster {
    // Priorities place the post within the frame: with -2 update() runs before the bus delivers,
    // with 0 after it. The first test depends on this difference.
    Poster(eMessageType id, int priority) : id(id) { engine::Scheduler::get().everyFrame(this, priority); }
    // The scheduler calls update() on this object, so the registration has to end before the
    // object does.
    ~Poster() { engine::Scheduler::get().cancelAll(this); }
    void update(float) { Listener::bus().sendMessage(id, ""); }
    eMessageType id;
};

class Flow : public TestGame {
protected:
    GamePrecedure& game = *Singleton<GamePrecedure>::Get();
};

TEST_F(Flow, WhatIsPostedBeforeTheDeliveryArrivesInTheSameFrame) {
    Listener listener({MSG_MOVE, MSG_FIGHT, MSG_POWER_CHANGED});
    const Poster before(MSG_MOVE, -2), after(MSG_FIGHT, 0);
    step();
    EXPECT_THAT(listener.received, ElementsAre(MSG_MOVE));
    // The MSG_FIGHT left over from the first frame comes before the new MSG_MOVE, because the bus
    // delivers in the order of posting. The second MSG_FIGHT is posted after the delivery and is
    // still waiting at the end.
    step();
    EXPECT_THAT(listener.received, ElementsAre(MSG_MOVE, MSG_FIGHT, MSG_MOVE));
}

// The player record comes after the delivery, and sees the timers of this very frame.
TEST_F(Flow, EnergyThatRecoversIsToldInTheNextFrame) {
    UserObj& user = *Singleton<UserObj>::Get();
    user.initUserObj();
    user.setSaveDataOffLine(true);
    user.setPvePower(10);
    // Whatever the setup has posted is delivered in this frame, before the listener subscribes, so
    // it can't be taken for the recovery.
    step();
    Listener listener({MSG_POWER_CHANGED});
    // This is one single frame of 301 seconds, not many short ones. The energy rises from 10 to 11
    // in it, after the delivery, so the message stays in the queue until the next step().
    step(301);
    EXPECT_EQ(user.getPvePower(), 11);
    EXPECT_THAT(listener.received, IsEmpty());
    step();
    EXPECT_THAT(listener.received, ElementsAre(MSG_POWER_CHANGED));
}

class Pausing : public Flow {
protected:
    Pausing() {
        page->setScene(scene);
        GameScene::CurGameScene = page.get();
        engine::Stage::get().show(scene);
        page->add(soldier);
        game.preEnterGame();
        step();
        // The move covers 100 units in 100 seconds, so x is the number of seconds in which the
        // soldier was free to move. It starts after the first frame, like the countdown, so that
        // the tests count from 0 and from 60.
        soldier->run(engine::moveBy(100, {100, 0}));
        countdowns().createTimeCalcultor("cp_time", 60);
    }

    // Nodes on the page stand still during a pause, while nodes that are added to the scene itself
    // go on.
    const engine::Ptr<GameScene> page = engine::make<GameScene>();
    const engine::Ptr<engine::Scene> scene = engine::Scene::create();
    const engine::Ptr<engine::Node> soldier = engine::Node::create();
};

TEST_F(Pausing, TwiceIsUndoneByOneResume) {
    game.setGameIng(false);  // the pause dialog opens
    step(20);
    const auto late = engine::Node::create();
    page->add(late);
    // An action that starts during the pause has to wait as well, so it isn't enough to stop what
    // was moving when the pause began.
    late->run(engine::moveBy(100, {100, 0}));
    game.setGameIng(false);  // the app goes to the background
    step(20);
    EXPECT_EQ(soldier->position().x, 0);
    EXPECT_EQ(late->position().x, 0);

    // setGameIng() sets a state and doesn't count its calls, so one true ends the pause that two
    // calls asked for. The 40 seconds in between are given back to the countdown, which still
    // shows 60.
    game.setGameIng(true);
    EXPECT_TRUE(game.getGameIng());
    EXPECT_EQ(countdowns().getTimeLeft("cp_time"), 60);
    step(10);
    EXPECT_NEAR(soldier->position().x, 10, 0.01);
    EXPECT_NEAR(late->position().x, 10, 0.01);
    EXPECT_EQ(countdowns().getTimeLeft("cp_time"), 50);
}

// The tutorial's hand, or a tip: it would stand still on a dialog's buttons.
TEST_F(Pausing, WhatFloatsOverThePageMovesOn) {
    const auto hand = engine::Node::create();
    scene->add(hand);
    hand->run(engine::moveBy(100, {100, 0}));
    // This pause is kept apart from the one of setGameIng(): either of them stops the page, and
    // neither can end the other.
    game.enableGameRunning(false);
    step(10);
    EXPECT_NEAR(hand->position().x, 10, 0.01);
    EXPECT_EQ(soldier->position().x, 0);
    game.setGameIng(true);  // not this one's pause
    step(10);
    EXPECT_EQ(soldier->position().x, 0);
    game.enableGameRunning(true);
    step(10);
    // 30 seconds have passed since run(), but the soldier has moved in the last 10 of them.
    EXPECT_NEAR(soldier->position().x, 10, 0.01);
}

// A box comes while a lesson holds the battle, and either of them may go first.
TEST_F(Pausing, LastsUntilBothPausesAreOver) {
    BattleView& view = *Singleton<BattleControl>::Get()->getBattleView();
    page->add(engine::Ptr<engine::Node>(&view));
    // The soldier now hangs below the battle view and no longer directly on the page, so the pause
    // has to reach further down the tree.
    view.add(soldier);
    const auto run = [this](bool byDialog, bool running) {
        byDialog ? game.setGameIng(running) : game.enableGameRunning(running);
    };
    // With true, the lesson pauses, the box pauses and resumes, and the battle must stand until
    // the lesson resumes too. With false the two change places: the box pauses first and resumes
    // last.
    for (const bool boxGoesFirst : {true, false}) {
        run(!boxGoesFirst, false);
        step(10);
        run(boxGoesFirst, false);
        step(10);
        run(boxGoesFirst, true);
        step(10);
        EXPECT_FALSE(game.getGameIng());
        EXPECT_EQ(soldier->position().x, 0);
        run(!boxGoesFirst, true);
        EXPECT_TRUE(game.getGameIng());
        // A round holds the battle for 30 seconds and lets no time pass between its end and the
        // next round, so 60 is right after both.
        EXPECT_EQ(countdowns().getTimeLeft("cp_time"), 60);
    }
    step(10);
    EXPECT_NEAR(soldier->position().x, 10, 0.01);
}

TEST_F(Pausing, EndsWithTheBattle) {
    countdowns().createTimeCalcultor("pvp_ping", 300);
    game.setGameIng(false);
    step(100);
    // The end of the battle lifts the pause as well. pvp_ping gets its 100 seconds back and loses
    // just the 10 of the next step: 300 - 10 = 290. cp_time belongs to the battle and goes with
    // it.
    game.preEndGame();
    step(10);
    EXPECT_NEAR(soldier->position().x, 10, 0.01);
    EXPECT_EQ(countdowns().getTimeLeft("pvp_ping"), 290);
    EXPECT_FALSE(countdowns().hasKey("cp_time"));

    game.setGameIng(true);  // the dialog closes after its battle
    EXPECT_FALSE(game.getGameIng());
}

class Levels : public Flow {
protected:
    // id, its map, the level whose win opens it
    void levels(const std::vector<std::tuple<int, std::string, int>>& rows) {
        // The records begin in the third line, so two empty ones go before them.
        std::string table = "\n\n";
        for (const auto& [id, map, previous] : rows) {
            table += std::to_string(id) + ",x,1,1,0,0,0,60,0,0,0,1,0,0,back," + map + "," +
                     std::to_string(previous) + ",0,5,0,0,0,0,0,x,x\n";
        }
        resource("CheckPoint.csv", table);
        // This is the one map file that exists, so a row with the map "here" can be selected and a
        // row with "gone" can't.
        resource("here.tmx", "<map/>");
    }
};

TEST_F(Levels, AreSelectedByTheirRow) {
    EXPECT_EQ(game.getCurMapInfo()->mapFile, "map/map_0_3.tmx");
    levels({{1010, "here", 0}, {1020, "gone", 1010}, {3, "pvp_1_2", 0}});
    loadTables();
    ASSERT_TRUE(game.selectLevel(1010));
    // The reference is kept across the selections below, which change this same object.
    const GameInfo& map = *game.getCurMapInfo();
    EXPECT_EQ(map.checkPointId, 1010);
    EXPECT_EQ(map.mapDataId, 1010);
    EXPECT_EQ(map.mapFile, "here.tmx");
    EXPECT_EQ(map.backgroundFile, "back.jpg");
    EXPECT_TRUE(map.canUpgrade);

    // There is no row 1030, so the selection stays as it was.
    EXPECT_FALSE(game.selectLevel(1030));
    EXPECT_EQ(map.checkPointId, 1010);
    EXPECT_FALSE(game.selectLevel(1020));
    EXPECT_EQ(map.checkPointId, 1020);  // without a map it stays selected

    // The two numbers lead to the row whose map is pvp_1_2. No row has pvp_1_1, and the failed
    // call must not turn the battle into a PvP one.
    EXPECT_FALSE(game.selectPvpMap(1, 1));
    EXPECT_FALSE(Singleton<BattleControl>::Get()->getIsPvp());
    EXPECT_TRUE(game.selectPvpMap(1, 2));
    EXPECT_TRUE(Singleton<BattleControl>::Get()->getIsPvp());
    EXPECT_TRUE(game.selectLevel(1010));
    EXPECT_FALSE(Singleton<BattleControl>::Get()->getIsPvp());
}

TEST_F(Levels, FollowEachOther) {
    levels({{1010, "here", 0},
            {1011, "here", 1010},
            {1020, "here", 1010},
            {1021, "here", 1020},
            {2990, "here", 1021},
            {3010, "here", 2990}});
    loadTables();
    game.selectLevel(1010);
    // Both 1011 and 1020 are opened by 1010. The side level 1011 is passed over although its row
    // comes first.
    EXPECT_TRUE(game.nextLevel());
    EXPECT_EQ(game.getCurMapInfo()->checkPointId, 1020);
    EXPECT_FALSE(game.nextLevel());  // only a side level
    game.selectLevel(2990);
    // 3010 has a row, a map and 2990 as its predecessor, and is refused all the same. The
    // selection must then stay on 2990.
    EXPECT_FALSE(game.nextLevel());  // a world that is not open yet
    EXPECT_EQ(game.getCurMapInfo()->checkPointId, 2990);
}

TEST_F(Levels, StartDirectly) {
    levels({{1010, "here", 0}});
    Listener pages({MSG_PAGE});
    ePageType page = {};
    // The listener itself notes just the message's id, so the page type has to be read here,
    // during the delivery.
    pages.react = [&](GameMessage* message) { page = dynamic_cast<MessagePage*>(message)->getPageType(); };
    UserObj& user = *Singleton<UserObj>::Get();
    user.setPvePower(3);
    EXPECT_FALSE(startLevel(1020));
    // A successful start fills the energy up from 3 to the limit.
    EXPECT_TRUE(startLevel(1010));
    EXPECT_FALSE(user.checkNoSavaData());
    EXPECT_EQ(user.getPvePower(), user.getPvePowerLimit());
    // startLevel() merely posts the change of page, so it takes a frame until the listener hears
    // of it.
    step();
    EXPECT_EQ(page, 8);
}

}  // namespace
