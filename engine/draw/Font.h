#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/draw/SpriteFrame.h"

struct _TTF_Font;

namespace engine {

class Font;

// A character of a font in one size.
struct Glyph {
    Font& font;
    char32_t character;
    float fontSize;
    float advance;  // to the next letter, in design units

    // Made for the scale of the window when it is drawn.
    float scale = 0;
    Ptr<SpriteFrame> frame = {};  // null: nothing to see, as with a blank
    Vec2 corner = {};             // lower-left one of the frame, from the pen on the baseline
};

// The letters of one font file. Widths grow evenly with the font size and don't depend on the window.
// Characters that the file lacks come from the font of every script, whose lines are those of all fonts.
class Font {
public:
    // Along the search paths. Empty or unknown: the default font, bold and round.
    static Font& find(const std::string& name);

    float ascent(float fontSize) const { return fontSize * above; }
    float lineHeight(float fontSize) const { return fontSize * (above + below); }
    Glyph& glyph(char32_t character, float fontSize);  // stays in its place for good
    void makePicture(Glyph& glyph, float scale);       // pixels per design unit

private:
    Font(std::string file, Font* standIn);
    bool setPixels(float height);

    std::string bytes;  // SDL reads from them for as long as the font lives
    _TTF_Font* face = nullptr;
    Font* standIn;  // null: this is the one of every script
    unsigned resolution = 0;
    float above = 0.94f, below = 0.24f;  // of the font size
    std::unordered_map<uint64_t, Glyph> glyphs;
};

}  // namespace engine
