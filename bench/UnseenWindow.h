#pragma once

#include <SDL.h>

// The window that --headless plays in: 1280 x 720 on the software GL driver.
struct UnseenWindow {
    SDL_Window* window;
    SDL_Renderer* renderer;

    UnseenWindow() {
        SDL_setenv("SDL_VIDEODRIVER", "offscreen", 0);
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
        SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
        SDL_Init(SDL_INIT_VIDEO);
        window = SDL_CreateWindow("", 0, 0, 1280, 720, SDL_WINDOW_OPENGL);
        renderer = SDL_CreateRenderer(window, -1, 0);
    }
    ~UnseenWindow() {
        SDL_DestroyRenderer(renderer);
        SDL_DestroyWindow(window);
        SDL_Quit();
    }
    UnseenWindow(const UnseenWindow&) = delete;
    UnseenWindow& operator=(const UnseenWindow&) = delete;

    void finishFrame() const {  // the driver puts its work off until somebody asks for a pixel
        const SDL_Rect corner = {0, 0, 1, 1};
        uint32_t pixel = 0;
        SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
    }
};
