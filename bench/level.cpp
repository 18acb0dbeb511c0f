/*
 * Measures two loads on the battle code: sixty game seconds of one level, and the turns of the
 * computer camps on a crowded map. A Battle puts the game's singletons into a started level, and
 * Battle::frame() then moves game time forward without waiting for a real clock. Battles share
 * those singletons, so one has to end before the next is built. main calls Battle::prepare()
 * first, because building a Battle needs the resource paths.
 */
#include <benchmark/benchmark.h>
#include <stdlib.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/stage/Stage.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/ResManager.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"
#include "game/ui/BattleView.h"

using namespace engine;

namespace {

// The shipped game without window and log. A battle may bring tables and a map of its own.
class Battle {
public:
    // The extra folder goes in front of the search path before the tables load, so that its files
    // are found ahead of the shipped ones.
    explicit Battle(int level, const std::string& files = "") {
        if (!files.empty()) Files::addSearchPathInFront(files);
        Singleton<TableManager>::Get()->loadAllTablesNow();
        // Time and seed are set anew for each Battle, so that each pass of playLevel draws the
        // same targets.
        Clock::takeOver(1577880000);
        Random::seed(1);
        Stage::get().show(scene);
        frame();
        scene->add(Ptr<Node>(battle.getBattleView()));
        game.selectLevel(level);
        game.preEnterGame();
        game.enterGame();
        battle.setBorning();
    }
    // The view comes from a singleton that outlives this object. It leaves the scene here, so that
    // the next Battle can add it to its own.
    ~Battle() {
        game.preEndGame();
        scene->removeAll(false);
    }

    static void prepare() {
        if (!std::freopen("/dev/null", "w", stderr)) return;
        // Resources are looked for beside the running binary, whatever the working directory is.
        // The /proc path exists on Linux only.
        Files::setResourceRoot(std::filesystem::canonical("/proc/self/exe").parent_path() / "Resources");
        Files::setSearchPaths({""});
        Singleton<ResManager>::Get()->setResourcePath();
    }
    static void frame() {
        // The clock moves before the stage, so that code run by the step already reads the new
        // time.
        Clock::advance(frameInterval);
        Stage::get().step(frameInterval);
    }

    // Public because thinkOnFullMap walks the camps through it. As a reference it stays usable for
    // changes even from a const Battle.
    BattleControl& battle = *Singleton<BattleControl>::Get();

private:
    GamePrecedure& game = *Singleton<GamePrecedure>::Get();
    const Ptr<Scene> scene = Scene::create();
};

// A minute of the sixth level. The player sends half of a building's soldiers somewhere in every second.
void playLevel(benchmark::State& state) {
    constexpr int seconds = 60, framesPerSecond = 60;
    for (auto _ : state) {
        state.PauseTiming();
        auto level = std::make_unique<Battle>(1060);
        state.ResumeTiming();
        for (int i = 0; i < seconds; ++i) {
            // The sender alternates between 106001 and 106002. If the draw hits the sender itself,
            // that second passes without an order.
            const int from = 106001 + i % 2, to = Random::integer(106001, 106006);
            if (from != to) postMessage(MSG_MOVE, from, to, FormationV2::NewId(), 0, 50);
            for (int frame = 0; frame < framesPerSecond; ++frame) Battle::frame();
        }
        state.PauseTiming();
        // Reset by hand while the timer stands still; at the end of the scope the timer would be
        // running again and count the clean-up.
        level.reset();
        state.ResumeTiming();
    }
    // kIsRate divides by the measured time: 10 passes in 2 seconds give 600 / 2, or 300 times real
    // time.
    state.counters["x_real_time"] =
        benchmark::Counter(static_cast<double>(state.iterations()) * seconds, benchmark::Counter::kIsRate);
}
BENCHMARK(playLevel)->Unit(benchmark::kMillisecond);

// A full map: 60 buildings, every third one the player's, with 40 formations on their way.
std::string writeFullMap() {
    // mkdtemp writes the folder's final name over the Xs, so this has to be a writable array.
    char name[] = "/tmp/bench-level-XXXXXX";
    const std::string folder = std::string(mkdtemp(name)) + "/";
    std::string rows = "\n\n", objects;
    for (int key = 1; key <= 60; ++key) {
        // Keys 1, 2, 3 give camps 2, 3, 1, so each camp gets 20 buildings and the multiples of
        // three are camp 1.
        const std::string id = std::to_string(key), camp = std::to_string(key % 3 + 1);
        rows += id + ",1010,1001,1,20," + camp + "," + camp + ",201+301+103+104+107+105+101,0,0,0,0\n";
        // Ten columns 120 apart and rows 110 apart: key 27 stands at x 840, y 220. No two keys
        // share a place.
        objects += "<object id='" + id + "' type='BD' x='" + std::to_string(key % 10 * 120) + "' y='" +
                   std::to_string(key / 10 * 110) + "' width='60' height='40'><properties>" +
                   "<property name='ObjUid' value='" + id + "'/><property name='BuildId' value='" + id +
                   "'/></properties></object>";
    }
    std::ofstream(folder + "BuildIns.csv") << rows;
    std::ofstream(folder + "map_0_3.tmx")
        << "<map orientation='orthogonal' width='128' height='72' tilewidth='10' tileheight='10'><properties>"
           "<property name='AutoPath' value='true'/></properties><objectgroup name='objects'>" +
               objects + "</objectgroup></map>";
    return folder;
}

// What the frame pays in which the computers have their turn. Their orders are not carried out, so that all
// turns are alike.
void thinkOnFullMap(benchmark::State& state) {
    const std::string files = writeFullMap();
    const Battle full(1010, files);
    std::filesystem::remove_all(files);
    for (int i = 0; i < 40; ++i) {
        // The senders are 3, 6, up to 60, all of them the player's, and each one sends twice.
        postMessage(MSG_MOVE, 3 + i % 20 * 3, Random::integer(1, 60), FormationV2::NewId(), 1, 6);
    }
    // This frame delivers the orders while their handlers are still registered. Removing the
    // handlers first would leave the map without marching formations.
    Battle::frame();
    MessageManager& bus = *Singleton<MessageManager>::Get();
    for (const eMessageType order : {MSG_MOVE, MSG_UPGRADE}) bus.removeMessageHandler(order);
    for (auto _ : state) {
        for (const eCampType type : {ECAMP_TYPE_Computer1, ECAMP_TYPE_Computer2}) {
            for (const auto& [key, build] : full.battle.getTargetCamp(type)->getBuildList()) {
                build->doAIState();
            }
        }
        // Clears out what the turns have posted, so that messages don't pile up from pass to pass.
        bus.update();
    }
    state.counters["buildings"] = 40;
}
BENCHMARK(thinkOnFullMap)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int count, char** arguments) {
    Battle::prepare();
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
