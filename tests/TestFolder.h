/*
 * Makes a fresh folder under /tmp, writes files into it and removes it with its contents in the
 * destructor.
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
        // mkdtemp() replaces the six X at the end of the path in place, so the slash has to come
        // after it.
        mkdtemp(path.data());
        path += '/';
    }
    ~TestFolder() { std::filesystem::remove_all(path); }

    std::string write(const std::string& name, const std::string& bytes) const {
        const std::filesystem::path file = path + name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary) << bytes;
        return file;
    }

    std::string path = "/tmp/game-test-XXXXXX";
};
