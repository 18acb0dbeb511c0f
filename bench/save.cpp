#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "engine/core/Files.h"
#include "game/user/StoreFile.h"
#include "game/user/UserObj.h"

// A full save of a player who has seen everything, beside the disk's own time for as many bytes.

namespace {

struct Directory {
    Directory() {
        char name[] = "/tmp/game-save-XXXXXX";
        path = std::string(mkdtemp(name)) + "/";
        engine::Files::setWritableDirectory(path);
    }
    ~Directory() { std::filesystem::remove_all(path); }
    std::string path;
};

void fullSave(benchmark::State& state) {
    const Directory directory;
    UserObj user;
    user.setSaveDataOffLine(true);
    for (int level = 0; level < 500; ++level) user.updateCheckPoint(1010 + level * 10, 2, 3);
    for (int id = 1; id <= 200; ++id) {
        user.setGuideFinish(id);
        user.setAchieveTip(id);
        user.setProp(id, id, false);
        user.setBuyHisData(id, id);
    }
    for (auto _ : state) user.saveToFile();
    state.counters["bytes"] = static_cast<double>(StoreFile::read("userdata.db").size());
}

void plainWriteAndFlush(benchmark::State& state) {
    const Directory directory;
    const std::string bytes(12000, 'x');
    for (auto _ : state) {
        const int file = open((directory.path + "plain").c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        if (write(file, bytes.data(), bytes.size()) < 0 || fsync(file) != 0) state.SkipWithError("no disk");
        close(file);
    }
}

}  // namespace

BENCHMARK(fullSave)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(plainWriteAndFlush)->Unit(benchmark::kMillisecond)->UseRealTime();

BENCHMARK_MAIN();
