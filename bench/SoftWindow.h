#pragma once

#include <SDL.h>

// A window at 1280 x 720 that nobody sees, drawn by the processor alone.
struct SoftWindow {
    SDL_Window* window;
    SDL_Renderer* renderer;

    SoftWindow() {
        SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
        SDL_Init(SDL_INIT_VIDEO);
        window = SDL_CreateWindow("", 0, 0, 1280, 720, 0);
        renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
    }
};
