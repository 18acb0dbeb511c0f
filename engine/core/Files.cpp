/*
 * Finds files by name and reads them whole. A name passes through fullPath, which tries the search
 * paths in order; readWhole then fetches the bytes, and the decode hook may replace them. Root,
 * writable directory, paths and hook sit in one State behind a lock, which is not held while files
 * are looked up or read.
 */
#include "engine/core/Files.h"

#include <sys/stat.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <mutex>

namespace engine {

namespace {

namespace fs = std::filesystem;

struct State {
    std::mutex lock;
    std::string root, writable;
    // The one empty entry stands for the root itself. Entries are resolved at each lookup, so a
    // new root moves the relative ones too.
    std::vector<std::string> paths = {""};  // as given: relative ones follow the root
    Files::DecodeHook decode = nullptr;
};

State& state() {
    static State& state = *new State;  // read before main, and by what dies at exit
    return state;
}

bool isAbsolute(const std::string& path) {
    return !path.empty() && path[0] == '/';
}

std::string withSlash(std::string path) {
    if (path.empty() || path.back() != '/') path += '/';
    return path;
}

// With the working directory /home/game, "data" becomes "/home/game/data/" and an empty path
// "/home/game/".
std::string asDirectory(const std::string& path) {
    std::error_code failed;
    return withSlash(fs::current_path(failed) / path);  // an absolute path stays as it is
}

// The root has to end in "/", as asDirectory leaves it: "/app/" and "ui" give "/app/ui/".
std::string resolve(const std::string& root, const std::string& path) {
    if (path.empty()) return root;
    return withSlash(isAbsolute(path) ? path : root + path);
}

bool isFile(const std::string& path) {
    struct stat entry;
    return stat(path.c_str(), &entry) == 0 && !S_ISDIR(entry.st_mode);
}

// Takes only regular files. The size is asked of the open file, not of its path, so both belong to
// the same file; if it shrinks meanwhile, the text is cut to what fread delivered.
std::string readWhole(const std::string& path) {
    const std::unique_ptr<std::FILE, decltype(&std::fclose)> file(std::fopen(path.c_str(), "rb"),
                                                                  &std::fclose);
    struct stat entry;
    if (!file || fstat(fileno(file.get()), &entry) != 0 || !S_ISREG(entry.st_mode)) return {};
    std::string bytes(entry.st_size, '\0');
    bytes.resize(std::fread(bytes.data(), 1, bytes.size(), file.get()));
    return bytes;
}

}  // namespace

std::string Files::read(const std::string& name) {
    std::string bytes = readWhole(fullPath(name));
    DecodeHook decode;
    {
        // The hook is copied out and called without the lock, so it may use Files itself; this
        // mutex can't be taken twice by one thread.
        const std::lock_guard guard(state().lock);
        decode = state().decode;
    }
    // The hook takes its length in 32 bits, so anything longer is returned undecoded.
    if (!decode || bytes.empty() || bytes.size() > UINT32_MAX) return bytes;

    unsigned char* output = nullptr;
    uint32_t length = 0;
    if (!decode(reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<uint32_t>(bytes.size()),
                &output, &length)) {
        return bytes;
    }
    const std::unique_ptr<unsigned char, decltype(&std::free)> owner(output, &std::free);
    return output ? std::string(reinterpret_cast<const char*>(output), length) : std::string();
}

bool Files::exists(const std::string& name) {
    return isFile(fullPath(name));
}

// Nothing is remembered: a lookup is some microseconds, and what an update has just written is found at once.
std::string Files::fullPath(const std::string& name) {
    // An absolute name comes back unchecked, even if there is no such file.
    if (name.empty() || isAbsolute(name)) return name;
    for (const std::string& directory : searchPaths()) {
        if (std::string path = directory + name; isFile(path)) return path;
    }
    return {};
}

std::vector<std::string> Files::searchPaths() {
    // Has to come before the guard, since resourceRoot takes the same lock.
    const std::string root = resourceRoot();
    const std::lock_guard guard(state().lock);
    std::vector<std::string> resolved;
    for (const std::string& path : state().paths) resolved.push_back(resolve(root, path));
    return resolved;
}

void Files::setSearchPaths(std::vector<std::string> paths) {
    const std::lock_guard guard(state().lock);
    state().paths = std::move(paths);
}

void Files::addSearchPath(const std::string& path) {
    const std::lock_guard guard(state().lock);
    state().paths.push_back(path);
}

void Files::addSearchPathInFront(const std::string& path) {
    const std::lock_guard guard(state().lock);
    state().paths.insert(state().paths.begin(), path);
}

std::string Files::writableDirectory() {
    const std::lock_guard guard(state().lock);
    std::string& directory = state().writable;
    // Until a directory is set, the first request settles on "game" in the system's temporary
    // directory. A failure to create it isn't reported.
    if (directory.empty()) {
        std::error_code failed;
        directory = asDirectory(fs::temp_directory_path(failed) / "game");
        fs::create_directories(directory, failed);
    }
    return directory;
}

void Files::setWritableDirectory(const std::string& path) {
    const std::string directory = asDirectory(path);
    std::error_code failed;
    fs::create_directories(directory, failed);
    const std::lock_guard guard(state().lock);
    state().writable = directory;
}

std::string Files::resourceRoot() {
    const std::lock_guard guard(state().lock);
    // The working directory at the first request becomes the root and stays so, even if the
    // program changes directory later.
    if (state().root.empty()) state().root = asDirectory("");
    return state().root;
}

void Files::setResourceRoot(const std::string& path) {
    const std::lock_guard guard(state().lock);
    state().root = asDirectory(path);
}

void Files::setDecodeHook(DecodeHook hook) {
    const std::lock_guard guard(state().lock);
    state().decode = hook;
}

}  // namespace engine
