#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Reading the game's files: names are looked up along the search paths, and everything read passes the decode
// hook. Works from the first line of the program and from two threads at once. Names are case-sensitive and
// may hold folders and blanks; absolute paths are taken as they are.
class Files {
public:
    using DecodeHook = bool (*)(const unsigned char* input, uint32_t length, unsigned char** output,
                                uint32_t* outputLength);

    static std::string read(const std::string& name);  // missing, unreadable or empty: an empty text
    static bool exists(const std::string& name);
    static std::string fullPath(const std::string& name);  // the first hit, empty when there is none

    // Searched first to last. Relative paths get the resource root in front, a missing final "/" is added; a
    // directory that does not exist yet is searched once it does.
    static std::vector<std::string> searchPaths();
    static void setSearchPaths(std::vector<std::string> paths);
    static void addSearchPath(const std::string& path);  // at the end
    static void addSearchPathInFront(const std::string& path);

    static std::string writableDirectory();  // absolute, ends in "/"
    static void setWritableDirectory(const std::string& path);
    static std::string resourceRoot();
    static void setResourceRoot(const std::string& path);

    // True: the output was made with malloc and is freed here. False: the bytes are used as read.
    static void setDecodeHook(DecodeHook hook);
};

}  // namespace engine
