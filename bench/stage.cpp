/*
 * Times one frame of the stage, a step and then a draw, under different loads. Apart from
 * makingAndEnding, the cases fill a scene through nodesOnStage, give its nodes their work and
 * leave the loop to measure, which also reports how often operator new ran meanwhile.
 * makingAndEnding times the building and taking down of such scenes instead.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "engine/draw/Painter.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Scheduler.h"
#include "engine/stage/Stage.h"

using namespace engine;

namespace {

// Raised by the operator new below, which replaces the global one, so allocations outside the
// engine count too.
size_t allocations = 0;

// Draws nothing, so the times hold only the stage's own work; isVisible answers true so that
// nothing is skipped as out of sight.
struct NoPainter : Painter {
    void picture(const SpriteFrame&, Size, const Transform&, Colour, Blend, bool, bool) override {}
    void triangles(const Texture*, const Corner*, int, const int*, int, Blend, bool) override {}
    void dim(Colour, const std::vector<std::vector<Vec2>>&) override {}
    void pushClip(const Rect&) override {}
    void popClip() override {}
    bool isVisible(const Rect&) const override { return true; }
};

// A fresh scene with that many nodes, already shown.
std::vector<Ptr<Node>> nodesOnStage(int count) {
    const Ptr<Scene> scene = Scene::create();
    std::vector<Ptr<Node>> nodes;
    for (int i = 0; i < count; ++i) {
        nodes.push_back(Node::create());
        scene->add(nodes.back());
    }
    Stage::get().show(scene);
    Stage::get().step(frameInterval);
    return nodes;
}

void measure(benchmark::State& state) {
    NoPainter painter;
    // One frame runs before the count is taken, so what only the first frame allocates stays out
    // of it.
    Stage::get().step(frameInterval);
    Stage::get().draw(painter);
    const size_t before = allocations;
    for (auto _ : state) {
        Stage::get().step(frameInterval);
        Stage::get().draw(painter);
    }
    // A total over all iterations, not per frame: 3 allocations in each of 1000 frames show as
    // 3000.
    state.counters["allocations"] = static_cast<double>(allocations - before);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void bareNodes(benchmark::State& state) {
    const auto nodes = nodesOnStage(state.range(0));
    measure(state);
}

void timers(benchmark::State& state) {
    const auto nodes = nodesOnStage(state.range(0));
    float sum = 0;
    for (const Ptr<Node>& node : nodes)
        node->schedule("tick", 0.5f, [&sum](float seconds) { sum += seconds; });
    measure(state);
    benchmark::DoNotOptimize(sum);
}

void updates(benchmark::State& state) {
    const auto nodes = nodesOnStage(state.range(0));
    for (const Ptr<Node>& node : nodes) node->scheduleUpdate();
    measure(state);
}

void moves(benchmark::State& state) {
    const auto nodes = nodesOnStage(state.range(0));
    for (const Ptr<Node>& node : nodes) node->run(moveBy(1e9f, {1e9f, 0}));
    measure(state);
}

// What icons, spinners and marching soldiers do for ever.
void loops(benchmark::State& state) {
    const auto nodes = nodesOnStage(state.range(0));
    for (const Ptr<Node>& node : nodes) {
        const Ptr<Action> grow = scaleBy(0.5f, 1.1f);
        node->run(repeat(sequence({grow, call([] {}), grow->reverse()})));
    }
    measure(state);
}

// Soldiers are drawn by their height on the map.
void changingOrder(benchmark::State& state) {
    const auto nodes = nodesOnStage(state.range(0));
    int frame = 0;
    Scheduler::get().every(&frame, "order", 0, [&](float) {
        ++frame;
        // 7919 leaves 719 when divided by 720, so neighbours differ by one: in frame 1 the nodes
        // 0, 1 and 2 get 1, 0 and 719. Each frame raises every order by one, and 719 wraps to 0.
        for (size_t i = 0; i < nodes.size(); ++i)
            nodes[i]->setOrder(static_cast<int>((i * 7919 + frame) % 720));
    });
    measure(state);
    // The callback refers to frame and nodes, which end with this function, so it has to be
    // cancelled here.
    Scheduler::get().cancelAll(&frame);
}

void makingAndEnding(benchmark::State& state) {
    for (auto _ : state) {
        const auto nodes = nodesOnStage(state.range(0));
        for (const Ptr<Node>& node : nodes) {
            node->scheduleUpdate();
            node->schedule("tick", 0.5f, [](float) {});
            node->run(wait(1));
        }
        // The list still holds a reference to each node, so none dies before the loop is through.
        for (const Ptr<Node>& node : nodes) node->removeFromParent();
    }
}

}  // namespace

[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    // malloc may answer null for 0 bytes, which would pass for a lack of memory; hence at least 1.
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

BENCHMARK(bareNodes)->Arg(10000);
BENCHMARK(timers)->Arg(10000);
BENCHMARK(updates)->Arg(10000);
BENCHMARK(moves)->Arg(10000);
BENCHMARK(loops)->Arg(10000);
BENCHMARK(changingOrder)->Arg(1000);
BENCHMARK(makingAndEnding)->Arg(1000)->Arg(10000);
BENCHMARK_MAIN();
