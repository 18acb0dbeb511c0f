/*
 * Starts the program as a child process, gathers its error output through a pipe and waits for its
 * end. A test calls start(), perhaps waitFor(), and then end(), which must come once for each
 * start. The log text keeps growing over several runs until the test clears it.
 */
#pragma once

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <iterator>
#include <string>
#include <vector>

#include "TestFolder.h"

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
            // execv wants pointers to writable characters, which is why the arguments are taken by
            // value.
            for (std::string& argument : arguments) pointers.push_back(argument.data());
            pointers.push_back(nullptr);
            execv(PROGRAM, pointers.data());
            // Reached only if execv fails. _exit leaves out the cleanup that belongs to the test
            // process.
            _exit(127);
        }
        // While the parent held this end open, reading would never come to an end.
        close(ends[1]);
        output = ends[0];
    }
    bool logFile(const std::string& text) const {  // whether it is there
        std::ifstream file(folder.path + "log.txt");
        const std::string all{std::istreambuf_iterator<char>(file), {}};
        return all.find(text) != std::string::npos;
    }
    void waitFor(const std::string& text) const {
        // Gives up silently after 6000 waits of 10 ms, about a minute; the checks that follow must
        // notice.
        for (int i = 0; i < 6000 && !logFile(text); ++i) usleep(10000);
    }
    int end() {  // its exit code; below 0: a signal killed it
        // Reads to the end before waiting, since a child blocked on a full pipe would never exit.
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
