// 5,000 moving soldiers of one sheet: through the node tree, and in a bare loop that fills the same vertices
// and calls SDL itself. The tree should take no more than 1.5 times as long. Times end when SDL has
// everything; what the graphics card makes of it is the same for both.

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>
#include <new>

#include "UnseenWindow.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Stage.h"

namespace {

using namespace engine;

// Raised by the operator new at the end of the file, which replaces the global one for the whole
// program. measure compares it before and after a frame.
size_t allocations = 0;

constexpr int soldiers = 5000, pictures = 8, side = 32;

struct Walker {
    Vec2 position, speed;

    // Turns the speed round only after an edge has been crossed. The next step leads back by the
    // same amount, so a walker doesn't get stuck outside: at -0.5 with speed -1.5 it turns and
    // stands at 1 next.
    void walk() {
        position += speed;
        if (position.x < 0 || position.x > designSize.width) speed.x = -speed.x;
        if (position.y < 0 || position.y > designSize.height) speed.y = -speed.y;
    }
};

std::vector<Walker> army() {
    std::vector<Walker> walkers;
    for (int i = 0; i < soldiers; ++i) {
        // Places and speeds follow from the index alone, so both benchmarks move the same army.
        // Soldier 100 starts at 1140, 460 with speed 1.5, 1.
        walkers.push_back({{static_cast<float>(i * 37 % 1280), static_cast<float>(i * 91 % 720)},
                           {1 + i % 7 * 0.25f, 1 + i % 5 * 0.25f}});
    }
    return walkers;
}

double threadTime() {  // other programs and the card's own threads don't count
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    // In seconds, as SetIterationTime expects them.
    return time.tv_sec + time.tv_nsec * 1e-9;
}

// Runs frames whose time counts, each shown outside of it.
template <class Frame, class Show>
void measure(benchmark::State& state, const Frame& frame, const Show& show) {
    // Three frames beforehand, so that buffers which grow on first use have their size before
    // allocations are counted.
    for (int i = 0; i < 3; ++i) frame(), show();
    size_t during = 0;
    for (auto _ : state) {
        const size_t before = allocations;
        const double start = threadTime();
        frame();
        state.SetIterationTime(threadTime() - start);
        during += allocations - before;
        show();
    }
    // A single allocation within the timed frames fails the benchmark, for the tree and the bare
    // loop alike.
    if (during > 0) state.SkipWithError("a frame allocates memory");
}

void throughTheTree(benchmark::State& state) {
    const UnseenWindow window;
    const auto painter = Renderer::create(window.window, window.renderer);
    std::vector<Ptr<SpriteFrame>> frames;
    for (int i = 0; i < pictures; ++i) {
        // Four bytes per pixel, all 200, which makes the pictures translucent. The bare loop fills
        // its sheet with the same value.
        const auto image = Image::create(side, side, std::vector<unsigned char>(4 * side * side, 200));
        const Ptr<Texture> texture = Textures::get().add("soldier " + std::to_string(i), image);
        frames.push_back(SpriteFrame::create(texture));
    }
    auto walkers = army();
    const auto scene = Scene::create();
    // Plain pointers for quick access; they rely on the scene to keep the sprites alive.
    std::vector<Sprite*> sprites;
    for (int i = 0; i < soldiers; ++i) {
        const auto sprite = Sprite::create(frames[i % pictures]);
        scene->add(sprite);
        sprites.push_back(sprite);
    }
    Stage::get().show(scene);

    measure(
        state,
        [&] {
            for (int i = 0; i < soldiers; ++i) {
                walkers[i].walk();
                sprites[i]->setPosition(walkers[i].position);
            }
            Stage::get().step(frameInterval);
            painter->begin();
            Stage::get().draw(*painter);
            // Hands the vertices over within the timed part, while presenting them is left to the
            // show function.
            painter->send();
        },
        [&] { SDL_RenderPresent(window.renderer); });
    // Neighbouring soldiers wear different pictures, so this number stays low only if the pictures
    // share a texture.
    state.counters["calls"] = painter->drawCalls();
    // The stage would otherwise still hold the soldiers when the painter and window go. The step
    // of zero length lets the change take effect without time passing.
    Stage::get().show(Scene::create());
    Stage::get().step(0);
}

void bareLoop(benchmark::State& state) {
    const UnseenWindow window;
    // The eight pictures lie side by side, 256 by 32 pixels.
    SDL_Texture* sheet = SDL_CreateTexture(window.renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                           pictures * side, side);
    const std::vector<unsigned char> pixels(4 * pictures * side * side, 200);
    // The last argument is the length of a row in bytes: 4 * 8 * 32 = 1,024.
    SDL_UpdateTexture(sheet, nullptr, pixels.data(), 4 * pictures * side);
    SDL_SetTextureBlendMode(sheet, SDL_BLENDMODE_BLEND);
    auto walkers = army();
    // Sized once for 20,000 corners and 30,000 indices, since a frame must not allocate.
    std::vector<SDL_Vertex> corners(4 * soldiers);
    std::vector<int> indices(6 * soldiers);

    measure(
        state,
        [&] {
            SDL_SetRenderDrawColor(window.renderer, 0, 0, 0, 255);
            SDL_RenderClear(window.renderer);
            for (int i = 0; i < soldiers; ++i) {
                walkers[i].walk();
                const float left = walkers[i].position.x - side / 2.0f;
                // The position is the soldier's centre with y pointing up, while SDL counts y
                // downwards from the top. With a height of 720, y = 100 gives a top of 604.
                const float top = designSize.height - walkers[i].position.y - side / 2.0f;
                // Each picture covers an eighth of the sheet's width: soldier 11 has picture 3 and
                // reaches from 0.375 to 0.5.
                const float u = static_cast<float>(i % pictures) / pictures, right = u + 1.0f / pictures;
                const SDL_Color white = {255, 255, 255, 255};
                SDL_Vertex* corner = &corners[4 * i];
                corner[0] = {{left, top}, white, {u, 0}};
                corner[1] = {{left + side, top}, white, {right, 0}};
                corner[2] = {{left + side, top + side}, white, {right, 1}};
                corner[3] = {{left, top + side}, white, {u, 1}};
                // Two triangles that share the diagonal from corner 0 to corner 2. Soldier 2 gets
                // the indices 8, 9, 10, 8, 10, 11.
                const int order[] = {0, 1, 2, 0, 2, 3};
                for (int k = 0; k < 6; ++k) indices[6 * i + k] = 4 * i + order[k];
            }
            // One call draws the whole army, the least that the tree can be compared with.
            SDL_RenderGeometry(window.renderer, sheet, corners.data(), 4 * soldiers, indices.data(),
                               6 * soldiers);
        },
        [&] { SDL_RenderPresent(window.renderer); });
    // Has to come before the window goes, as the texture belongs to its renderer.
    SDL_DestroyTexture(sheet);
}

// A fixed number of iterations takes both armies through the same positions. Manual time makes the
// benchmark use the figures that measure reports.
BENCHMARK(bareLoop)->UseManualTime()->Iterations(300)->Unit(benchmark::kMicrosecond);
BENCHMARK(throughTheTree)->UseManualTime()->Iterations(300)->Unit(benchmark::kMicrosecond);

}  // namespace

// Not inlined, or the compiler misses the other half of a pair.
__attribute__((noinline)) void* operator new(size_t size) {
    // The standard array form calls this one by default, so arrays are counted too.
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// The memory comes from malloc, so the matching delete must use free.
__attribute__((noinline)) void operator delete(void* memory) noexcept {
    std::free(memory);
}
// The form with a size is the one the compiler may call when it knows the type, so it needs
// replacing as well.
__attribute__((noinline)) void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

BENCHMARK_MAIN();
