#pragma once

#include <memory>
#include <string>

#include "engine/draw/Painter.h"

struct SDL_Window;
struct SDL_Renderer;

namespace engine {

// The painter that draws with SDL: batches, shared textures, grey copies, the design area always whole in the
// window with bands on the longer side. At most one exists; without it everything but the drawing works.
class Renderer : public Painter {
public:
    static std::unique_ptr<Renderer> create(SDL_Window* window, SDL_Renderer* renderer);
    static Renderer* current();  // null without a window

    virtual void resized() = 0;  // pictures and glyphs are rasterised anew at the window's scale
    virtual void begin() = 0;    // clears; in design units from here on
    virtual void send() = 0;     // gives the frame's batches to SDL; end() does so for you
    virtual void end() = 0;      // sends and shows the frame
    virtual Vec2 toDesign(float windowX, float windowY) const = 0;  // for touches
    virtual bool savePicture(const std::string& file) = 0;          // the frame just drawn, as PNG
    virtual int drawCalls() const = 0;                              // of the last frame
    virtual float scale() const = 0;                                // pixels per design unit
};

}  // namespace engine
