/*
 * Loads fonts and turns their characters into glyphs, in two stages. Font::glyph measures a
 * character once per font size, at a large fixed height, and keeps the result, so that layout
 * doesn't depend on the window. Font::makePicture later renders it for the scale at which it is
 * drawn. Both set the size of the same face, so each calls setPixels before it asks the face for
 * anything.
 */
#include "engine/draw/Font.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <filesystem>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/PictureFile.h"

namespace engine {
namespace {

constexpr float measuringHeight = 1000;  // pixels: fine enough to take every size from it
constexpr float tallestLetter = 1000;
constexpr const char* systemFonts = "/usr/share/fonts";

std::string readSystemFont(const char* name) {
    std::error_code failure;
    std::filesystem::recursive_directory_iterator file(systemFonts, failure), end;
    // The forms with an error code don't throw: a folder that is missing or can't be read ends the
    // search.
    for (; !failure && file != end; file.increment(failure)) {
        if (file->path().filename() == name) return Files::read(file->path());
    }
    log("[warn]The system's font %s is missing: texts look different or can't be seen", name);
    return "";
}

// The part that is not empty: its rectangle in the image.
SDL_Rect inkOf(const Image& image) {
    // Right and bottom lie one past the last visible pixel. If nothing is visible, they stay 0 and
    // the width comes out as 0, which makePicture tests.
    int left = image.width(), right = 0, top = image.height(), bottom = 0;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (image.pixels()[4 * (y * image.width() + x) + 3] == 0) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = std::max(bottom, y + 1);
        }
    }
    return {left, top, std::max(0, right - left), std::max(0, bottom - top)};
}

Ptr<Image> cutOut(const Image& image, const SDL_Rect& part) {
    std::vector<unsigned char> pixels;
    pixels.reserve(size_t{4} * part.w * part.h);
    for (int y = part.y; y < part.y + part.h; ++y) {
        const auto row = image.pixels().begin() + 4 * (y * image.width() + part.x);
        pixels.insert(pixels.end(), row, row + 4 * part.w);
    }
    return Image::create(part.w, part.h, std::move(pixels));
}

}  // namespace

Font& Font::find(const std::string& name) {
    static auto* fonts = new std::unordered_map<std::string, std::unique_ptr<Font>>;
    static auto* everyScript = new Font(readSystemFont("wqy-microhei.ttc"), nullptr);
    static auto* standard = new Font(readSystemFont("Dosis-Bold.otf"), everyScript);
    if (name.empty()) return *standard;

    const auto known = fonts->find(name);
    if (known != fonts->end()) return known->second ? *known->second : *standard;
    std::unique_ptr<Font> font(new Font(Files::read(name), everyScript));
    if (!font->face) {
        logOnce("[trace]There is no font \"" + name + "\", the standard one stands in");
        font = nullptr;
    }
    // A failure is kept as null, so that the next search for this name doesn't read the file
    // again.
    const auto& kept = (*fonts)[name] = std::move(font);
    return kept ? *kept : *standard;
}

Font::Font(std::string file, Font* standIn) : bytes(std::move(file)), standIn(standIn) {
    if (bytes.empty() || (!TTF_WasInit() && TTF_Init() != 0)) return;
    face = TTF_OpenFontRW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, 20);
    if (!face) return;
    TTF_SetFontHinting(face, TTF_HINTING_LIGHT);
    setPixels(measuringHeight);
    above = standIn ? standIn->above : TTF_FontAscent(face) / measuringHeight;
    below = standIn ? standIn->below : -TTF_FontDescent(face) / measuringHeight;
}

// SDL takes whole points only; the resolution makes up for it.
bool Font::setPixels(float height) {
    // At one point, the height in pixels is the resolution divided by 72: for 15.5 pixels it is
    // 1116.
    const auto wanted = static_cast<unsigned>(std::lround(72 * std::clamp(height, 1.0f, tallestLetter)));
    if (wanted == resolution) return true;
    resolution = wanted;
    return TTF_SetFontSizeDPI(face, 1, wanted, wanted) == 0;
}

Glyph& Font::glyph(char32_t character, float fontSize) {
    // The bits of the size fill the upper half and the character the lower one, so 12 and 12.5
    // have glyphs of their own. The map keeps its elements in place when it grows.
    const uint64_t key = uint64_t{std::bit_cast<uint32_t>(fontSize)} << 32 | character;
    const auto known = glyphs.find(key);
    if (known != glyphs.end()) return known->second;
    if (standIn && !(face && TTF_GlyphIsProvided32(face, character)))
        return standIn->glyph(character, fontSize);

    // Half the font size, if the face can't be measured. Otherwise an advance of 560 at 1000
    // pixels becomes 11.2 units at size 20.
    int advance = static_cast<int>(measuringHeight / 2);
    if (face && setPixels(measuringHeight)) {
        TTF_GlyphMetrics32(face, character, nullptr, nullptr, nullptr, nullptr, &advance);
    }
    return glyphs.emplace(key, Glyph{*this, character, fontSize, fontSize * advance / measuringHeight})
        .first->second;
}

void Font::makePicture(Glyph& glyph, float scale) {
    // Noted even if no picture comes of it; the label compares it and would otherwise try again at
    // each draw.
    glyph.scale = scale;
    glyph.frame = nullptr;
    if (!face || glyph.fontSize <= 0 || !setPixels(glyph.fontSize * scale)) return;
    const Ptr<Image> line = imageFrom(TTF_RenderGlyph32_Blended(face, glyph.character, {255, 255, 255, 255}));
    if (!line) return;
    const SDL_Rect ink = inkOf(*line);
    if (ink.w == 0) return;

    // SDL's picture is a line high; it begins at the pen, or further left if the letter does.
    int left = 0;
    TTF_GlyphMetrics32(face, glyph.character, &left, nullptr, nullptr, nullptr, nullptr);
    // Height of the lower edge over the baseline. With an ascent of 30 and ink from row 8 on, 22
    // rows end on the baseline, 28 rows reach down to -6.
    const float bottom = static_cast<float>(TTF_FontAscent(face) - ink.y - ink.h);
    const Size size = {ink.w / scale, ink.h / scale};
    glyph.corner = {(std::min(0, left) + ink.x) / scale, bottom / scale};
    glyph.frame = SpriteFrame::create(Texture::create("", size, cutOut(*line, ink)));
}

}  // namespace engine
