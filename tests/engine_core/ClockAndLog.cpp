/*
 * Checks that the clock can be stopped and moved by hand, and that log lines reach the terminal, a
 * file or a listener unchanged. Clock and log are shared by the whole program, so tests that take
 * them over hand them back.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <ctime>
#include <fstream>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/LogFile.h"

using namespace engine;

TEST(Clock, StandsStillUntilItIsSteppedByHand) {
    EXPECT_NEAR(Clock::now(), std::time(nullptr), 2);
    Clock::takeOver(1577880000.25);
    EXPECT_EQ(Clock::now(), 1577880000.25);
    for (int i = 0; i < 60; ++i) Clock::advance(1.0 / 60);
    // Near this time doubles lie about 2.4e-7 apart. Adding 1/60 to it directly would end about
    // 1e-6 short after sixty steps, so the steps have to be summed apart from the start time.
    EXPECT_EQ(Clock::now(), 1577880001.25) << "a second of frames is a second";
    EXPECT_EQ(Clock::seconds(), 1577880001);
    EXPECT_EQ(Clock::milliseconds(), 1577880001250u);
    EXPECT_NEAR(Clock::running(), 1, 1e-9);
    Clock::giveBack();
    EXPECT_NEAR(Clock::now(), std::time(nullptr), 2);
    Clock::followDevice();
    EXPECT_NEAR(Clock::now(), std::time(nullptr), 2);
}

TEST(Clock, ReadsTheCalendarInTheDevicesZone) {
    setenv("TZ", "UTC-8", 1);  // eight hours ahead
    tzset();
    // This is 19:59:59 UTC on the last day of 2019, hence 03:59:59 of the next year in this zone.
    // Months count from 1.
    const Calendar day = Clock::calendar(1577822399);
    EXPECT_EQ(day.year, 2020);
    EXPECT_EQ(day.month, 1);
    EXPECT_EQ(day.day, 1);
    EXPECT_EQ(day.hour, 3);
    EXPECT_EQ(day.minute, 59);
}

TEST(Log, ItsFileTakesAllAndTheTerminalWhatIsWrong) {
    char name[] = "/tmp/game-log-XXXXXX";
    // mkstemp() writes the real name into the array, so it can't be a constant string.
    close(mkstemp(name));
    EXPECT_FALSE(writeLogTo("/nowhere/log.txt"));
    testing::internal::CaptureStderr();
    log("[trace]before");
    ASSERT_TRUE(writeLogTo(name));
    for (const char* line : {"[trace]step", "coins 3", "[warn] odd", "[error]bad"}) log("%s", line);
    logOnce("no picture");
    logOnce("[trace]no font");
    reportFault("impossible");
    // Without a file the terminal gets even traces. Afterwards it gets warnings, errors, faults
    // and untagged logOnce() lines, but not "coins 3".
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "[trace]before\n[warn] odd\n[error]bad\nno picture\nimpossible\n");
    std::ifstream file(name);
    // Nothing closes the log before this, so each line must already have been flushed.
    const std::string all{std::istreambuf_iterator<char>(file), {}};
    EXPECT_EQ(all, "[trace]step\ncoins 3\n[warn] odd\n[error]bad\nno picture\n[trace]no font\nimpossible\n");
    unlink(name);
}

TEST(Log, KeepsLinesAsTheyAre) {
    std::vector<std::string> lines;
    setLogListener([&](const std::string& line) { lines.push_back(line); });
    const std::string lengthy(100000, 'x');
    log("[trace]%s %d  ", "step", 3);
    log("%s", lengthy.c_str());
    logOnce("no picture \"a\"");
    logOnce("no picture \"a\"");
    reportFault("%d%% is wrong", 120);
    // The listener refers to the local lines and must go before they do.
    setLogListener(nullptr);
    log("unheard");
    EXPECT_THAT(lines, testing::ElementsAre("[trace]step 3  ", lengthy, "no picture \"a\"", "120% is wrong"));
}
