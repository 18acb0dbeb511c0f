/*
 * Unpacks a zip package below a folder, through minizip. Both walks over the package go through
 * forEachEntry, since minizip has one current entry that moves along the directory; extractEntry
 * chooses the path for it and writeEntry fills the file. The archive must be open before either
 * walk, so callers ask IsOpen first. The progress counter belongs to the caller and must outlive
 * the unpacking.
 */
#include "game/update/FZipFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "engine/core/Log.h"
#include "game/update/UpdateHelper.h"

namespace {

constexpr const char* libraryMark = ".so";

// What follows may count on it that the unpacked files are on the disk.
bool flushDisk(const std::string& folder) {
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return false;
    // syncfs takes any handle on the file system, so one call covers all the files written,
    // instead of an fsync for each.
    const bool flushed = syncfs(handle) == 0;
    close(handle);
    return flushed;
}

}  // namespace

FZipFile::FZipFile(const std::string& path, std::atomic<int>* percent)
    : mArchive(unzOpen(path.c_str())), mPercent(percent) {
    *mPercent = 0;
}

FZipFile::~FZipFile() {
    if (mArchive) unzClose(mArchive);
}

bool FZipFile::forEachEntry(const std::function<bool(const std::string&)>& visit) {
    unz_global_info archive{};
    unzGetGlobalInfo(mArchive, &archive);
    int result = unzGoToFirstFile(mArchive);
    if (result != UNZ_OK) return archive.number_entry == 0;  // an empty one
    while (result == UNZ_OK) {
        char name[1024];
        unz_file_info entry{};
        if (unzGetCurrentFileInfo(mArchive, &entry, name, sizeof name, nullptr, 0, nullptr, 0) != UNZ_OK) {
            return false;
        }
        // A name of 1024 bytes or more doesn't fit with its closing zero; an empty one stands for
        // it, which extractEntry refuses.
        if (!visit(entry.size_filename < sizeof name ? name : "")) return false;
        result = unzGoToNextFile(mArchive);
    }
    return result == UNZ_END_OF_LIST_OF_FILE;
}

bool FZipFile::holdsNativeCode() {
    bool found = false;
    forEachEntry([&found](const std::string& name) {
        // Each entry overwrites the answer, but the walk ends at the first hit, so a true one
        // stays.
        found = name.ends_with(libraryMark);
        return !found;
    });
    return found;
}

int FZipFile::ExtractTo(const std::string& root) {
    engine::log("[trace]ExtractTo, root %s", root.c_str());
    unz_global_info archive{};
    unzGetGlobalInfo(mArchive, &archive);
    // At least 1, as it divides below. With 3 entries the percent goes 33, 66, 100; more entries
    // than announced stay at 100.
    const uLong count = std::max<uLong>(archive.number_entry, 1);  // as the archive says
    uLong number = 0;
    bool whole = true;
    mHaveSo = false;
    const bool ended = forEachEntry([&](const std::string& name) {
        *mPercent = static_cast<int>(std::min<uLong>(++number * 100 / count, 100));
        const eResult result = extractEntry(root, name);
        // A failed entry doesn't stop the others, though the result is then -1; only a broken one
        // ends the walk.
        whole &= result == WRITTEN;
        return result != BROKEN;
    });
    return whole && ended && flushDisk(root) ? 0 : -1;
}

FZipFile::eResult FZipFile::extractEntry(const std::string& root, std::string name) {
    std::string path = root + "/" + name;
    // Checked before anything is created: a name such as "../../x" would lead out of the root.
    if (name.empty() || !UpdateHelper::IsBelow(root, path)) {
        engine::log("[error]ExtractTo, refused entry \"%s\"", name.c_str());
        return FAILED;
    }
    // With lib/libgame.so already there, the new one is written as lib/libgame1.so.
    if (const size_t mark = name.find(libraryMark); mark != std::string::npos) {
        engine::log("[trace]ExtractTo ,Exist so");
        mHaveSo = true;
        // The old library may be running, and its path be known: the new one stands beside it.
        if (access(path.c_str(), F_OK) == 0) path = root + "/" + name.insert(mark, "1");
    }
    if (UpdateHelper::MakeDirs(UpdateHelper::GetPath(path)) != 0) return FAILED;
    // A name with a slash at its end is a folder, and MakeDirs has just made it.
    if (name.ends_with('/')) return WRITTEN;
    return writeEntry(path);
}

// Beside the target, and renamed once it is whole: whoever kills us leaves the old file or the new one.
FZipFile::eResult FZipFile::writeEntry(const std::string& path) {
    if (unzOpenCurrentFile(mArchive) != UNZ_OK) {
        engine::log("[error]ZipFile::ExtraceTo,Fail to open current file");
        return FAILED;
    }
    const std::string part = path + ".part";
    std::FILE* const file = std::fopen(part.c_str(), "wb");
    if (!file) {
        engine::log("[error]ExtractTo, Fail to open file %s", part.c_str());
        unzCloseCurrentFile(mArchive);
        return FAILED;
    }
    char block[16384];
    int length = 0;
    bool written = true;
    while (written && (length = unzReadCurrentFile(mArchive, block, sizeof block)) > 0) {
        written = std::fwrite(block, 1, length, file) == static_cast<size_t>(length);
    }
    // These use &= and not &&, so that both closes happen whatever failed before. The mode needs
    // the open handle, so it comes first.
    written &= fchmod(fileno(file), 0755) == 0;
    written &= std::fclose(file) == 0;
    written &= unzCloseCurrentFile(mArchive) == UNZ_OK;  // only here a wrong sum is told
    if (length < 0 || !written || std::rename(part.c_str(), path.c_str()) != 0) {
        engine::log("[error]ExtractTo, Fail to write file %s", path.c_str());
        unlink(part.c_str());
        return length < 0 ? BROKEN : FAILED;
    }
    engine::log("[trace]ExtractTo, finish extract file %s", path.c_str());
    return WRITTEN;
}
