/*
 * Checks the named countdowns on a clock that the tests move themselves. A countdown follows the
 * time of the last update(), not the clock directly. A pause is made up for at resume(), and
 * cleanData() removes those that belong to a battle.
 */
#include "game/basic/TimeCalculator.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"

namespace {

class Countdowns : public testing::Test {
protected:
    static void pass(double seconds) { engine::Clock::advance(seconds); }

    // The clock stands before the timers because members are built in this order, and the timers
    // shall start on the test's time.
    struct TakenOver {
        TakenOver() { engine::Clock::takeOver(1000.5); }
    } clock;
    TimeCalculator timers;
};

TEST_F(Countdowns, RunByTheTimeOfTheFrame) {
    timers.createTimeCalcultor("a", 5);
    pass(2);
    EXPECT_EQ(timers.getTimeLeft("a"), 5);
    timers.update();
    EXPECT_EQ(timers.getTimeLeft("a"), 3);
    timers.addTimeByKey("a", 4);
    EXPECT_EQ(timers.getTimeLeft("a"), 7);
    pass(10);
    timers.update();
    EXPECT_EQ(timers.getTimeLeft("a"), 0);
    float left = 0;
    EXPECT_TRUE(timers.getTimeLeft("a", left));
    // This overload also tells by how much the time is exceeded: 5 - 2 + 4 - 10 = -3. The other
    // one stops at 0.
    EXPECT_EQ(left, -3);
    timers.resetTimeCalcultor("a");
    // A reset returns to the full length including what was added, 5 + 4 = 9.
    EXPECT_EQ(timers.getTimeLeft("a"), 9);
    timers.createTimeCalcultor("a", 1);
    EXPECT_EQ(timers.getTimeLeft("a"), 1);

    timers.removeTimeCalcultor("a");
    timers.resetTimeCalcultor("a");
    timers.addTimeByKey("a", 1);
    EXPECT_FALSE(timers.hasKey("a"));
    EXPECT_EQ(timers.getTimeLeft("a"), -1);
    EXPECT_FALSE(timers.getTimeLeft("a", left));
    // 1000.5 + 2 + 10 seconds, in milliseconds.
    EXPECT_EQ(TimeCalculator::getCurrentTime(), 1012500u);
}

TEST_F(Countdowns, GetThePausedTimeBack) {
    timers.createTimeCalcultor("battle", 15);
    pass(10);
    timers.update();
    timers.pause();
    pass(600);
    timers.update();
    // The time goes on during the pause and is given back at resume(), so the battle seems to be
    // over until then.
    EXPECT_EQ(timers.getTimeLeft("battle"), 0);
    timers.createTimeCalcultor("save_power", 300);  // one that starts while the pause dialog is open
    pass(3000);
    timers.resume();
    EXPECT_EQ(timers.getTimeLeft("battle"), 5);
    // This one started 600 seconds into the pause, so it gets back just the 3000 that followed.
    // With the whole 3600 it would show too much.
    EXPECT_EQ(timers.getTimeLeft("save_power"), 300);

    pass(1);
    timers.resume();  // not paused
    timers.update();
    EXPECT_EQ(timers.getTimeLeft("battle"), 4);
}

TEST_F(Countdowns, OfABattleEndWithIt) {
    constexpr const char* others[] = {"pvp_ping", "save_energy", "save_power", "sync_syncDataOT"};
    // pvp_ping2 begins like the surviving pvp_ping, so a comparison of the beginning would wrongly
    // keep it.
    for (const char* key : {"cp_time", "pvp_ping2"}) timers.createTimeCalcultor(key, 1);
    for (const char* key : others) timers.createTimeCalcultor(key, 1);
    timers.cleanData();
    EXPECT_FALSE(timers.hasKey("cp_time") || timers.hasKey("pvp_ping2"));
    for (const char* key : others) EXPECT_TRUE(timers.hasKey(key)) << key;
}

}  // namespace
