/*
 * Measures what it costs to store the player's record, once directly and once through a gift,
 * against a plain write and fsync. Each benchmark first creates a Directory, which points the
 * game's writable folder at a fresh temporary one. The two that use the game then fill a
 * LatePlayer, whose constructor does its work before the timed loop starts.
 */
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/core/Files.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/table/TableManager.h"
#include "game/user/StoreFile.h"
#include "game/user/UserObj.h"

// A full save of a player who has seen everything, beside the disk's own time for as many bytes. A gift
// changes the record five times and saves it once.

namespace {

// Declared first in each benchmark and therefore destroyed last, so the folder outlives the player
// that saves into it.
struct Directory {
    Directory() {
        char name[] = "/tmp/game-save-XXXXXX";
        path = std::string(mkdtemp(name)) + "/";
        engine::Files::setWritableDirectory(path);
    }
    ~Directory() { std::filesystem::remove_all(path); }
    std::string path;
};

struct LatePlayer : UserObj {
    LatePlayer() {
        setSaveDataOffLine(true);
        // 500 levels in steps of ten, from 1010 to 6000.
        for (int level = 0; level < 500; ++level) updateCheckPoint(1010 + level * 10, 2, 3);
        for (int id = 1; id <= 200; ++id) {
            setGuideFinish(id);
            setAchieveTip(id);
            setProp(id, id, false);
            setBuyHisData(id, id);
        }
    }
};

void fullSave(benchmark::State& state) {
    const Directory directory;
    LatePlayer user;
    for (auto _ : state) user.saveToFile();
    // The size of the finished file, to be held against the 12,000 bytes of plainWriteAndFlush.
    state.counters["bytes"] = static_cast<double>(StoreFile::read("userdata.db").size());
}

void gift(benchmark::State& state) {
    const Directory directory;
    std::ofstream(directory.path + "Gift.csv") << "\n\n1,1,0,0,1+1,2+1,3+1\n";
    // The resource root moves to the temporary folder, so Gift.csv has to be written before the
    // tables load.
    engine::Files::setResourceRoot(directory.path);
    TableManager& tables = *Singleton<TableManager>::Get();
    tables.loadAllTables();
    // Loading proceeds with the updates, so they repeat until the tables report that they are
    // loaded.
    do {
        tables.update(0);
    } while (tables.getLoadState() != TableManager::loaded);
    LatePlayer user;
    for (auto _ : state) {
        if (!user.receveGift(1)) state.SkipWithError("no gift");
        // Inside the timed loop, so that work the gift leaves to messages is counted too.
        Singleton<MessageManager>::Get()->update();
    }
}

void plainWriteAndFlush(benchmark::State& state) {
    const Directory directory;
    const std::string bytes(12000, 'x');
    for (auto _ : state) {
        const int file = open((directory.path + "plain").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        // fsync returns only when the data has been handed to the disk; write alone may end in the
        // system's cache.
        if (write(file, bytes.data(), bytes.size()) < 0 || fsync(file) != 0) state.SkipWithError("no disk");
        close(file);
    }
}

}  // namespace

BENCHMARK(fullSave)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(gift)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(plainWriteAndFlush)->Unit(benchmark::kMillisecond)->UseRealTime();

BENCHMARK_MAIN();
