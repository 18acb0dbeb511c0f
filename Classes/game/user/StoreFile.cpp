/*
 * Reads and replaces small files as a whole, and frames list records so that a file that breaks
 * off can be told. A save goes from pack to write, which fills a temporary file and then renames
 * it; a load goes from read to unpack. If read gives nothing, recover can bring in the temporary
 * file, after which the caller has to read again.
 */
#include "game/user/StoreFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdint>
#include <cstdio>
#include <cstring>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace {

constexpr size_t headSize = 5;
constexpr size_t blockSize = 16;

// False: errno tells why.
bool readAll(const std::string& path, std::string& bytes) {
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) return false;
    char block[16384];
    while (const size_t length = std::fread(block, 1, sizeof block, file)) bytes.append(block, length);
    // Taken before fclose, which may change errno; read needs the reason to tell a missing file
    // from one that fails.
    const int error = std::ferror(file) ? errno : 0;
    std::fclose(file);
    errno = error;
    return error == 0;
}

bool writeAll(int file, const std::string& bytes) {
    size_t done = 0;
    while (done < bytes.size()) {
        const ssize_t written = ::write(file, bytes.data() + done, bytes.size() - done);
        // A signal came before any byte was written, so the same piece is tried again.
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        done += static_cast<size_t>(written);
    }
    return true;
}

std::string asideName(const std::string& name) {
    return "damaged_" + name;
}

// A rename is a change of the directory: without this it can still be lost.
void flushDirectory(const std::string& directory) {
    const int handle = ::open(directory.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    ::fsync(handle);
    ::close(handle);
}

}  // namespace

namespace StoreFile {

std::string path(const std::string& name) {
    return engine::Files::writableDirectory() + name;
}

std::string temporaryPath(const std::string& name) {
    return path("temp_" + name);
}

std::string read(const std::string& name) {
    std::string bytes;
    if (readAll(path(name), bytes) || errno == ENOENT) return bytes;
    const std::string aside = asideName(name);
    engine::log("[error]StoreFile::read %s: %s: kept as %s", path(name).c_str(), std::strerror(errno),
                aside.c_str());
    std::rename(path(name).c_str(), path(aside).c_str());
    return "";
}

bool recover(const std::string& name) {
    return std::rename(temporaryPath(name).c_str(), path(name).c_str()) == 0;
}

bool write(const std::string& name, const std::string& bytes) {
    const std::string temporary = temporaryPath(name);
    const int file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    bool whole = file >= 0 && writeAll(file, bytes) && ::fsync(file) == 0;
    // The file is closed after a failure too, and an error on closing also counts: the rename
    // below must not put a doubtful file in the old one's place.
    if (file >= 0) whole = ::close(file) == 0 && whole;
    whole = whole && std::rename(temporary.c_str(), path(name).c_str()) == 0;
    if (!whole) {
        engine::log("[error]StoreFile::write %s: %s", name.c_str(), std::strerror(errno));
        return false;
    }
    flushDirectory(engine::Files::writableDirectory());
    return true;
}

void keepDamaged(const std::string& name, const std::string& bytes) {
    const std::string aside = asideName(name);
    engine::log("[error]StoreFile %s is damaged: kept as %s", path(name).c_str(), aside.c_str());
    write(aside, bytes);
}

std::string pack(const std::string& record) {
    // Between 1 and 16, never 0: a record of 20 bytes gives 25 with the head, so 7 fill bytes and
    // 32 in all; one of 11 gives exactly 16 and gets 16 more.
    const size_t fill = blockSize - (record.size() + headSize) % blockSize;
    const size_t total = headSize + record.size() + fill;
    std::string file;
    file.reserve(total);
    // Lowest byte first, whatever the machine's own order: a size of 300 is stored as 44, 1, 0, 0.
    for (int shift = 0; shift < 32; shift += 8) file += static_cast<char>(total >> shift & 0xff);
    file += static_cast<char>(fill);
    file += record;
    file.resize(total);
    return file;
}

bool unpack(const std::string& file, std::string& record) {
    record.clear();
    if (file.size() < headSize) return false;
    const auto byte = [&file](size_t index) {
        return static_cast<uint64_t>(static_cast<unsigned char>(file[index]));
    };
    const uint64_t total = byte(0) | byte(1) << 8 | byte(2) << 16 | byte(3) << 24;
    const uint64_t withoutRecord = headSize + byte(4);
    if (total < withoutRecord) return false;
    // With a size of 32 and 7 fill bytes, 32 - 12 leaves a record of 20. If the file ends early,
    // substr gives the shorter rest, and the comparison below reports it. Lost fill bytes alone do
    // no harm.
    record = file.substr(headSize, total - withoutRecord);
    return record.size() == total - withoutRecord;
}

}  // namespace StoreFile
