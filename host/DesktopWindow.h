#pragma once

#include <memory>
#include <string>

#include "engine/draw/Renderer.h"
#include "engine/stage/Application.h"
#include "host/Options.h"

// The window and what draws in it. Headless there is none to be seen, but the same picture.
class DesktopWindow {
public:
    static std::unique_ptr<DesktopWindow> open(const engine::GraphicsAttributes& wish,
                                               const Options& options);
    ~DesktopWindow();

    void draw();  // the stage as it stands
    engine::Renderer& renderer() { return *painter; }

private:
    DesktopWindow() = default;
    void finishFrames();

    SDL_Window* window = nullptr;
    SDL_Renderer* device = nullptr;
    std::unique_ptr<engine::Renderer> painter;
    unsigned unseenFrames = 0;  // drawn without a window to be seen
    bool headless = false;
};
