/*
 * Tools for tests that draw. Pictures come from SVG text, raw pixels or files in a test's folder;
 * a node is then drawn either into a hidden window, whose pixels can be read back, or into a
 * painter that just notes positions. A Canvas needs its painter before it can draw or be read, so
 * tests check that first: the constructor leaves it null when SDL's video does not start.
 */
#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "TestFolder.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Node.h"

// A folder of files for one test, searched first.
class FilesOfATest : public TestFolder {
public:
    FilesOfATest() {
        engine::Files::addSearchPathInFront(path);
        // The listener holds this object's address, so the destructor has to take it away again.
        engine::setLogListener([this](const std::string& line) { log.push_back(line); });
    }
    ~FilesOfATest() { engine::setLogListener(nullptr); }

    std::vector<std::string> log;
};

inline std::string svg(int width, int height, const std::string& shapes) {
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + std::to_string(width) + "\" height=\"" +
           std::to_string(height) + "\">" + shapes + "</svg>";
}

// A picture of the given pixels, written as 0xRRGGBBAA, rows from the top.
inline engine::Ptr<engine::Texture> pixels(int width, int height, const std::vector<uint32_t>& colours) {
    std::vector<unsigned char> bytes;
    for (const uint32_t c : colours) {
        // 0xC86432FF becomes the bytes C8, 64, 32, FF, whatever the byte order of the machine.
        for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(c >> shift & 255);
    }
    // Adding under a known key returns the texture that is already there, so each call needs a new
    // name.
    static int number = 0;
    return engine::Textures::get().add("pixels " + std::to_string(++number),
                                       engine::Image::create(width, height, bytes));
}

// Where pictures and letters were drawn.
struct Seen : engine::Painter {
    std::vector<engine::Vec2> letters;
    void picture(const engine::SpriteFrame&, engine::Size, const engine::Transform& t, engine::Colour,
                 engine::Blend, bool, bool) override {
        letters.push_back({t.tx, t.ty});
    }
    void triangles(const engine::Texture*, const engine::Corner*, int, const int*, int, engine::Blend,
                   bool) override {}
    void dim(engine::Colour, const std::vector<std::vector<engine::Vec2>>&) override {}
    void pushClip(const engine::Rect&) override {}
    void popClip() override {}
    bool isVisible(const engine::Rect&) const override { return true; }
};

inline bool slidesAsOne(engine::Node& text) {
    std::vector<engine::Vec2> first;
    for (float way = 0; way < 3; way += 0.07f) {
        text.setPosition(way, way);
        Seen seen;
        text.visit(seen, {}, 1);
        if (first.empty()) first = seen.letters;
        for (size_t i = 0; i < first.size(); ++i) {
            // Compares the way each letter has gone with that of the first. If letters were
            // rounded to whole pixels one by one, some would jump sooner than others and exceed
            // the 0.01 allowed.
            const engine::Vec2 moved = seen.letters[i] - first[i], together = seen.letters[0] - first[0];
            if (moved.distance(together) > 0.01f) return false;
        }
    }
    // Without a letter nothing was compared, which counts as a failure.
    return !first.empty();
}

// A window that nobody sees, and the colours that were drawn into it.
class Canvas {
public:
    Canvas(int width, int height, bool software = false) {
        // The driver and the hints have to be set first, because SDL looks at them when the video
        // system and the renderer are started.
        SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
        SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, software ? "software" : "opengl");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return;
        window = SDL_CreateWindow("", 0, 0, width, height, software ? 0 : SDL_WINDOW_OPENGL);
        sdl = SDL_CreateRenderer(window, -1, 0);
        painter = engine::Renderer::create(window, sdl);
    }
    ~Canvas() {
        // The painter was made from the window and the renderer, so it goes before them.
        painter = nullptr;
        SDL_DestroyRenderer(sdl);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    void draw(engine::Node& node) {
        painter->begin();
        node.visit(*painter, {}, 1);
        painter->end();
    }
    int height() const {
        int height = 0;
        SDL_GetRendererOutputSize(sdl, nullptr, &height);
        return height;
    }
    // 0xRRGGBB of a pixel, counted from the window's upper-left corner.
    uint32_t at(int x, int y) {
        // Batched drawing may still be waiting and would be missing from the pixels.
        painter->send();
        const SDL_Rect pixel = {x, y, 1, 1};
        unsigned char c[3] = {};
        SDL_RenderReadPixels(sdl, &pixel, SDL_PIXELFORMAT_RGB24, c, 3);
        return c[0] << 16 | c[1] << 8 | c[2];
    }

    SDL_Window* window = nullptr;
    SDL_Renderer* sdl = nullptr;
    std::unique_ptr<engine::Renderer> painter;
};
