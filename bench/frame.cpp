#include <benchmark/benchmark.h>

#include <chrono>

#include "SoftWindow.h"
#include "StressBattle.h"
#include "engine/draw/Renderer.h"

// Whole frames of a large battle at 1280 x 720, drawn by the processor alone, and where their time goes: the
// game's step, filling the vertices, and drawing them. The first two together should stay below 4 ms with
// 3,000 soldiers; with 600 all three should leave room for 60 frames a second.

namespace {

double now() {  // the game's clock is taken over
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void wholeFrame(benchmark::State& state) {
    static const SoftWindow screen;
    static const auto painter = Renderer::create(screen.window, screen.renderer);
    static StressBattle battle(true);
    battle.march(static_cast<int>(state.range(0)));

    double update = 0, vertices = 0, drawing = 0, soldiers = 0;
    for (auto _ : state) {
        const double start = now();
        battle.step();
        const double stepped = now();
        painter->begin();
        Stage::get().draw(*painter);
        const double filled = now();
        painter->end();
        update += stepped - start;
        vertices += filled - stepped;
        drawing += now() - filled;
        soldiers += battle.marching();
    }
    const auto perFrame = [&](double total) { return total / static_cast<double>(state.iterations()); };
    state.counters["soldiers"] = perFrame(soldiers);
    state.counters["update_ms"] = perFrame(update) * 1000;
    state.counters["vertices_ms"] = perFrame(vertices) * 1000;
    state.counters["drawing_ms"] = perFrame(drawing) * 1000;
    state.counters["calls"] = painter->drawCalls();
}
BENCHMARK(wholeFrame)->ArgName("formations")->Arg(manyFormations)->Arg(16)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
