#include <benchmark/benchmark.h>

#include "StressBattle.h"

namespace {

constexpr int soldiers = 3000;

// Real time per soldier and frame, and how much faster than a player sees it.
void report(benchmark::State& state, double count) {
    using benchmark::Counter;
    const double frames = static_cast<double>(state.iterations());
    state.counters["soldiers"] = count / frames;
    state.counters["per_soldier"] = Counter(count, Counter::kIsRate | Counter::kInvert);
    state.counters["x_real_time"] = Counter(frames * frameInterval, Counter::kIsRate);
}

void stressBattle(benchmark::State& state) {
    static StressBattle battle;
    double count = 0;
    for (auto _ : state) {
        battle.step();
        count += battle.marching();
    }
    report(state, count);
}
BENCHMARK(stressBattle)->Unit(benchmark::kMicrosecond);

// What no battle can be faster than: as many points that walk on.
void movePoints(benchmark::State& state) {
    std::vector<Vec2> points(soldiers), ways(soldiers, Vec2{30, 40});
    for (auto _ : state) {
        for (int i = 0; i < soldiers; ++i) points[i] += ways[i] * frameInterval;
        benchmark::DoNotOptimize(points.data());
        benchmark::ClobberMemory();
    }
    report(state, static_cast<double>(soldiers) * static_cast<double>(state.iterations()));
}
BENCHMARK(movePoints)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
