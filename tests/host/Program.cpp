/*
 * Plays the built program in child processes and judges it by its exit code, its error output and
 * its log file. Code 0 stands for an orderly end, also after a signal, 1 for a run that can't use
 * its save folder, and 2 for wrong options.
 */
#include "Program.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>

using testing::HasSubstr;
using testing::Not;

namespace {

TEST_F(Program, EndsByASignalLikeByItsWindow) {
    for (const int number : {SIGINT, SIGTERM}) {
        log.clear();
        start({"--headless", "--level", "0", "--data", folder.path});
        waitFor("PageFunction::onReceiveMassage");  // the first page comes in a frame
        kill(child, number);
        EXPECT_EQ(end(), 0) << log;
        EXPECT_TRUE(logFile("save the player record"));
        EXPECT_THAT(log, Not(HasSubstr("[trace")));
        // Otherwise the next round's waitFor could find the old line at once and send the signal
        // before the program is ready for it.
        std::filesystem::remove(folder.path + "log.txt");
    }
}

TEST_F(Program, KeepsItsSavesToItself) {
    start({"--headless", "--data", folder.path});
    waitFor("PageFunction::onReceiveMassage");
    // start() overwrites child and output, so those of the first program are kept aside for its
    // end below.
    const auto [first, firstOutput] = std::pair(child, output);
    start({"--headless", "--frames", "1", "--data", folder.path});
    EXPECT_EQ(end(), 1);
    EXPECT_THAT(log, HasSubstr("already open"));
    EXPECT_TRUE(logFile("PageFunction::onReceiveMassage")) << "the log is the first one's";

    child = first, output = firstOutput;
    kill(child, SIGTERM);
    EXPECT_EQ(end(), 0) << log;
}

TEST_F(Program, FindsHomeAndBeginsALevel) {
    const std::string touches = folder.write("touches", "tap onPause\nhome\n");
    start({"--headless", "--fixed-step", "--speed", "30", "--level", "1010", "--touches", touches, "--data",
           folder.path});
    // Neither a number of frames nor a signal ends this run: the program has to finish by itself
    // once the touches are played.
    EXPECT_EQ(end(), 0) << log;
    EXPECT_TRUE(logFile("onBaoZiFight of SelectWorldPage"));
}

// A driver that shows its pictures to nobody would keep them all.
TEST_F(Program, ALongPlayWithoutAWindowStaysSmall) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "what the sanitizer keeps is several times as much";
#endif
    const auto megabytesAfter = [this](const char* frames) {
        start({"--headless", "--fixed-step", "--frames", frames, "--level", "1010", "--data", folder.path});
        EXPECT_EQ(end(), 0) << log;
        rusage used{};
        // Linux gives the peak in kilobytes, over all children waited for. The second result is
        // therefore never below the first, and it grows only if the longer run needed more.
        getrusage(RUSAGE_CHILDREN, &used);  // the largest so far
        return used.ru_maxrss / 1024;
    };
    const long begun = megabytesAfter("200");
    // A thousand more frames may cost less than 10 MB.
    EXPECT_LT(megabytesAfter("1200") - begun, 10);
}

TEST_F(Program, SaysWhatIsWrongWithItsOptions) {
    const std::vector<std::string> wrong[] = {
        {"--frames", "many"}, {"--frames", "-1"},  {"--seed", "1x"}, {"--speed", "0"},
        {"--level"},          {"--window", "960"}, {"1010"},
    };
    for (const auto& arguments : wrong) {
        log.clear();
        start(arguments);
        EXPECT_EQ(end(), 2);
        // None of the argument lists contains this option, so finding it shows that the program
        // has listed its options.
        EXPECT_THAT(log, HasSubstr("--fixed-step")) << arguments[0];
    }
    // A plain file stands where the folder should be.
    start({"--headless", "--data", folder.write("file", "")});
    EXPECT_EQ(end(), 1);
    EXPECT_THAT(log, HasSubstr("Nothing can be saved"));

    // The child inherits this environment, so it has no place from which to derive a default
    // folder.
    unsetenv("HOME");
    unsetenv("XDG_DATA_HOME");
    log.clear();
    start({"--headless", "--frames", "1"});
    EXPECT_EQ(end(), 1);
    EXPECT_THAT(log, HasSubstr("--data DIR"));
}

}  // namespace
