/*
 * Makes a folder with a unique name under /tmp and removes it with all its contents on
 * destruction.
 */
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <string>

// A folder of the test's own, gone with it.
class TestFolder {
public:
    TestFolder() {
        // mkdtemp writes the final name over the X's, so this must be a writable array.
        char name[] = "/tmp/game-host-XXXXXX";
        folder = std::string(mkdtemp(name)) + "/";
    }
    ~TestFolder() { std::filesystem::remove_all(folder); }

    const std::string& path() const { return folder; }
    std::string write(const std::string& name, const std::string& bytes) const {
        std::ofstream(folder + name, std::ios::binary) << bytes;
        return folder + name;
    }

private:
    std::string folder;
};
