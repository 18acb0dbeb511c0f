#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <vector>

#include "TestFolder.h"

using testing::HasSubstr;
using testing::Not;

namespace {

// The built program, played as somebody would from a terminal.
class Program : public testing::Test {
protected:
    void start(std::vector<std::string> arguments) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        child = fork();
        if (child == 0) {
            dup2(ends[1], STDERR_FILENO);
            close(ends[0]);
            close(ends[1]);
            std::vector<char*> pointers{const_cast<char*>(PROGRAM)};
            for (std::string& argument : arguments) pointers.push_back(argument.data());
            pointers.push_back(nullptr);
            execv(PROGRAM, pointers.data());
            _exit(127);
        }
        close(ends[1]);
        output = ends[0];
    }
    bool logFile(const std::string& text) const {  // whether it is there
        std::ifstream file(folder.path() + "log.txt");
        const std::string all{std::istreambuf_iterator<char>(file), {}};
        return all.find(text) != std::string::npos;
    }
    int end() {  // its exit code; below 0: a signal killed it
        while (readSome()) {
        }
        close(output);
        int status = 0;
        waitpid(child, &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
    }
    bool readSome() {
        char bytes[4096];
        const ssize_t length = read(output, bytes, sizeof bytes);
        if (length > 0) log.append(bytes, length);
        return length > 0;
    }

    TestFolder folder;
    pid_t child = 0;
    int output = -1;
    std::string log;
};

TEST_F(Program, EndsByASignalLikeByItsWindow) {
    for (const int number : {SIGINT, SIGTERM}) {
        log.clear();
        start({"--headless", "--level", "0", "--data", folder.path()});
        while (!logFile("PageFunction::onReceiveMassage")) usleep(10000);  // the first page comes in a frame
        kill(child, number);
        EXPECT_EQ(end(), 0) << log;
        EXPECT_TRUE(logFile("save the player record"));
        EXPECT_THAT(log, Not(HasSubstr("[trace")));
        std::filesystem::remove(folder.path() + "log.txt");
    }
}

TEST_F(Program, SaysWhatIsWrongWithItsOptions) {
    const std::vector<std::string> wrong[] = {
        {"--frames", "many"}, {"--frames", "-1"}, {"--seed", "1x"}, {"--speed", "0"},
        {"--level"},          {"--window"},       {"1010"},
    };
    for (const auto& arguments : wrong) {
        log.clear();
        start(arguments);
        EXPECT_EQ(end(), 2);
        EXPECT_THAT(log, HasSubstr("--fixed-step")) << arguments[0];
    }
    start({"--headless", "--data", folder.write("file", "")});
    EXPECT_EQ(end(), 1);
    EXPECT_THAT(log, HasSubstr("Nothing can be saved"));
}

}  // namespace
