/*
 * Folder work for the update. Failures are answered as codes and not as exceptions, which is why
 * the std::filesystem calls that touch the disk take an error_code.
 */
#include "game/update/UpdateHelper.h"

#include <unistd.h>

#include <filesystem>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

namespace UpdateHelper {

std::string GetPath(const std::string& path) {
    const size_t slash = path.rfind('/');
    // "a/b.png" gives "a", and "a/b/" gives "a/b".
    return slash == std::string::npos ? "" : path.substr(0, slash);
}

int MakeDirs(const std::string& path) {
    std::error_code error;
    // Folders that already exist are no error.
    fs::create_directories(fs::path(path).lexically_normal(), error);
    if (!error) return 0;
    engine::log("[error]MakeDirs,Fail to create directory %s: %s", path.c_str(), error.message().c_str());
    return -1;
}

int RemoveDir(const std::string& path) {
    engine::log("[trace]UpdateHelper::RemoveDir,[%s]", path.c_str());
    std::error_code error;
    // A folder that isn't there answers -1, too.
    if (!fs::is_directory(path, error)) return -1;
    fs::remove_all(path, error);
    return error ? -1 : 0;
}

void RemoveParts(const std::string& folder) {
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        if (entry->path().extension() == ".part") unlink(entry->path().c_str());
    }
}

bool IsBelow(const std::string& folder, const std::string& path) {
    // The slash at the end keeps "/data/resOld" from passing as below "/data/res".
    const std::string root = fs::path(folder + "/").lexically_normal();
    return fs::path(path).lexically_normal().string().starts_with(root);
}

}  // namespace UpdateHelper
