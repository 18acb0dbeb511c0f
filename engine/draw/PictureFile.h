#pragma once

#include <string>

#include "engine/draw/Texture.h"

struct SDL_Surface;

namespace engine {

// A picture as it lies in its file: PNG or JPEG with the pixels that it has, or an SVG drawn at any scale.
struct PictureFile {
    Size size;         // in design units; (0, 0): there is no such picture, or it is damaged
    Ptr<Image> image;  // at the scale asked for; null for an SVG read with scale 0

    // An SVG of the same name may stand in. Failures write one log line.
    static PictureFile read(const std::string& name, float scale);
};

Ptr<Image> imageFrom(SDL_Surface* surface);  // null for null; the surface is given back to SDL

}  // namespace engine
