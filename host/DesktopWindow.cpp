/*
 * Sets up SDL's window with its renderer and draws the stage into it. The order in open() matters:
 * the hints come before SDL_Init, the wishes for the surface before the window, the window before
 * what draws in it. The caller gets a complete window or null, with the reason in the log.
 */
#include "host/DesktopWindow.h"

#include <SDL.h>

#include <cstring>

#include "engine/core/Log.h"
#include "engine/stage/Stage.h"

std::unique_ptr<DesktopWindow> DesktopWindow::open(const engine::GraphicsAttributes& wish,
                                                   const Options& options) {
    const bool headless = options.headless;
    if (headless) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    }
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");  // also when the user names a driver
    // SDL would otherwise make mouse events out of touches and the reverse, and Desktop::handle()
    // would dispatch one press twice, under two finger numbers.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a click from another window counts at once
    if (SDL_Init(SDL_INIT_VIDEO) != 0) {
        engine::log("[error]No window: %s", SDL_GetError());
        return nullptr;
    }
    // Without a display SDL takes a driver that shows nothing.
    if (!headless && std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") == 0) {
        engine::log("[error]There is no display; --headless plays without one");
        return nullptr;
    }
    SDL_GL_SetAttribute(SDL_GL_RED_SIZE, wish.red);
    SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, wish.green);
    SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, wish.blue);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, wish.alpha);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, wish.depth);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, wish.stencil);

    std::unique_ptr<DesktopWindow> result(new DesktopWindow);
    result->headless = headless;
    result->window =
        SDL_CreateWindow("Food Camps", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                         options.height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (result->window) {
        // Headless nothing waits for a screen, so the frames can run as fast as they are computed.
        result->device = SDL_CreateRenderer(result->window, -1, headless ? 0 : SDL_RENDERER_PRESENTVSYNC);
    }
    result->painter = engine::Renderer::create(result->window, result->device);
    // On failure the destructor destroys whichever of window and device had been made.
    if (!result->painter) {
        engine::log("[error]No window: %s", SDL_GetError());
        return nullptr;
    }
    return result;
}

DesktopWindow::~DesktopWindow() {
    // In reverse order of creation: the painter works with the device, and the device belongs to
    // the window.
    painter.reset();
    if (device) SDL_DestroyRenderer(device);
    if (window) SDL_DestroyWindow(window);
}

void DesktopWindow::draw() {
    painter->begin();
    engine::Stage::get().draw(*painter);
    painter->end();
    // Once in 60 pictures is enough to keep the pile small, and spares the others the cost of
    // reading back.
    if (headless && ++unseenFrames % 60 == 0) finishFrames();
}

// The driver keeps the frames that nobody sees until somebody asks for their pixels.
void DesktopWindow::finishFrames() {
    const SDL_Rect corner = {0, 0, 1, 1};
    uint32_t pixel = 0;
    // Reading even one pixel forces all drawing before it to be carried out. The last argument is
    // the length of a row: one pixel of four bytes.
    SDL_RenderReadPixels(device, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
}
