/*
 * Lays out and draws texts, from font glyphs in Label and from the cells of one picture in
 * DigitLabel. Whatever changes the places of a Label's letters runs layOut, which breaks the
 * lines, aligns them and sets the node's size; colours and shadow are read at drawing. Label::draw
 * then finds whole pixels for the letters when layout or scale has changed, and has glyph pictures
 * made as needed. Heights count upwards, so later lines have smaller ones.
 */
#include "engine/draw/Label.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Font.h"
#include "engine/draw/Renderer.h"

namespace engine {
namespace {

constexpr Vec2 middle = {0.5f, 0.5f};

float share(Align align) {
    return align == Align::start ? 0 : align == Align::centre ? 0.5f : 1;
}

// Texts come from other players, too: broken bytes become question marks.
char32_t nextCharacter(const std::string& text, size_t& at) {
    const auto lead = static_cast<unsigned char>(text[at++]);
    if (lead < 0x80) return lead;
    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC2 || lead > 0xF4) return '?';
    // The mask leaves the payload of the first byte: C3 A9 gives 3, then 3 << 6 | 0x29 = E9. A
    // byte that doesn't continue the character is not consumed and is read again as the start of
    // the next.
    char32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if (at == text.size() || (text[at] & 0xC0) != 0x80) return '?';
        character = character << 6 | (text[at++] & 0x3F);
    }
    return character;
}

// Chinese and its neighbours break between any two characters, other scripts at blanks.
bool breaksAnywhere(char32_t character) {
    return character >= 0x2E80;
}

}  // namespace

Ptr<Label> Label::create(const std::string& text, const std::string& font, float fontSize) {
    auto label = make<Label>();
    if (!label) return nullptr;
    // Set directly rather than through the setters, so that the text is laid out once.
    label->look.font = font;
    label->look.fontSize = fontSize;
    label->setText(text);
    return label;
}

Label::Label() {
    setAnchor(middle);
}

void Label::setText(const std::string& text) {
    content = text;
    layOut();
}

void Label::setStyle(const TextStyle& style) {
    // Compared before look is replaced. New colours alone need no new layout.
    const bool sameLetters = style.font == look.font && style.fontSize == look.fontSize;
    look = style;
    if (!sameLetters) layOut();
}

void Label::setFont(const std::string& font) {
    look.font = font;
    layOut();
}

void Label::setFontSize(float size) {
    look.fontSize = size;
    layOut();
}

void Label::setTextColour(Colour colour) {
    look.colour = colour;
}

void Label::setShadow(Colour colour, Vec2 offset) {
    look.shadow = true;
    look.shadowColour = colour;
    look.shadowOffset = offset;
}

void Label::setArea(Size area) {
    // A width or height of zero or less is accepted and means: as large as the text.
    if (!area.isFinite()) return;
    fixed = area;
    layOut();
}

void Label::setAlignment(Align horizontal, Align vertical) {
    this->horizontal = horizontal;
    this->vertical = vertical;
    layOut();
}

// Letters are first put into lines from (0, 0) downwards, then moved to where the lines belong.
void Label::layOut() {
    struct Line {
        size_t begin, end;
        float width;
    };
    letters.clear();
    // Makes the next draw call findPixels, as the letters get new places.
    pixelScale = 0;
    std::vector<Line> lines;
    if (!std::isfinite(look.fontSize)) look.fontSize = 0;
    Font& font = Font::find(look.font);
    const float lineHeight = font.lineHeight(look.fontSize);
    // The small allowance keeps rounding from breaking a text whose area is just as wide as the
    // text itself.
    const float limit = fixed.width > 0 ? fixed.width + 0.01f * look.fontSize : INFINITY;

    size_t begin = 0, breakAt = 0;  // letters: first of the line, first after the last place to break
    float pen = 0, breakWidth = 0;  // width of the line up to that place, without its blank
    const auto endLine = [&](size_t end, float width) {
        lines.push_back({begin, end, width});
        begin = breakAt = end;
    };
    for (size_t at = 0; at < content.size();) {
        const char32_t character = nextCharacter(content, at);
        if (character == '\n') {
            endLine(letters.size(), pen);
            pen = 0;
            continue;
        }
        if (character < ' ') continue;
        Glyph& glyph = font.glyph(character, look.fontSize);
        if (letters.size() > begin &&
            (breaksAnywhere(character) || breaksAnywhere(letters.back().glyph->character))) {
            breakAt = letters.size();
            breakWidth = pen;
        }
        // With a limit of 50 and letters 10 wide, "ab cdef" overflows at the e: the line ends
        // after the blank with width 20, c and d move left by 30, and e follows at 20. What moved
        // down may still be too wide, hence a loop. It stops at an empty line, so a letter wider
        // than the limit gets in. Blanks may stick out.
        while (pen + glyph.advance > limit && character != ' ' && letters.size() > begin) {
            // No place to break in this line: it breaks right before the new letter.
            if (breakAt == begin) breakAt = letters.size(), breakWidth = pen;
            const float moved = breakAt < letters.size() ? letters[breakAt].pen.x : pen;
            endLine(breakAt, breakWidth);
            for (size_t i = begin; i < letters.size(); ++i) letters[i].pen.x -= moved;
            pen -= moved;
        }
        letters.push_back({&glyph, {pen, 0}});
        if (character == ' ') breakAt = letters.size(), breakWidth = pen;
        pen += glyph.advance;
    }
    // A line break at the end thus adds an empty line, while an empty text has no lines and no
    // height.
    if (!content.empty()) endLine(letters.size(), pen);

    Size size = fixed;
    const float height = lineHeight * lines.size();
    if (fixed.width <= 0) {
        size.width = 0;
        for (const Line& line : lines) size.width = std::max(size.width, line.width);
    }
    if (fixed.height <= 0) size.height = height;
    // The first baseline lies one ascent below the top of the text. In an area 100 high, 40 of
    // text centred begin at 100 - 30.
    float baseline = size.height - (size.height - height) * share(vertical) - font.ascent(look.fontSize);
    for (const Line& line : lines) {
        const float left = (size.width - line.width) * share(horizontal);
        for (size_t i = line.begin; i < line.end; ++i) letters[i].pen += Vec2{left, baseline};
        baseline -= lineHeight;
    }
    setSize(size);
}

// Letters are sharp when their pixels fall on those of the window. They are rounded from the first one on, so
// that they keep their distances while the text slides or grows. Each follows most of the way that the one
// before it was moved, which leaves the distances more even.
void Label::findPixels(float scale) {
    pixelScale = scale;
    float moved = 0;
    for (Letter& letter : letters) {
        const Vec2 exact = (letter.pen - letters.front().pen) * scale;
        // Exact places 10.4 and 20.7 become 10 and, with 0.6 * -0.4 added, 20. Rounded alone, the
        // second would be 21 and the gap a pixel wider than the letter before.
        letter.pixel = {std::round(exact.x + 0.6f * moved), std::round(exact.y)};
        moved = letter.pixel.x - exact.x;
    }
}

void Label::draw(Painter& painter, const Transform& toWorld, float opacity) {
    if (letters.empty()) return;
    const Renderer* renderer = Renderer::current();
    const float scale = renderer ? renderer->scale() : 1;
    if (pixelScale != scale) findPixels(scale);
    // Text that is turned or resized can't match the window's pixels and keeps its exact places.
    const bool upright = toWorld.a == 1 && toWorld.b == 0 && toWorld.c == 0 && toWorld.d == 1;
    const Vec2 first = toWorld.apply(letters.front().pen) * scale;
    const Vec2 firstPixel = {std::round(first.x), std::round(first.y)};
    // A shadow keeps to its letters: it lies whole pixels away, at least one.
    const auto wholePixels = [scale](float way) {
        // At two pixels per unit, 0.2 units are 0.4 pixels, which become one pixel or 0.5 units.
        // The sign is kept.
        return way == 0 ? 0 : std::copysign(std::max(1.0f, std::round(std::abs(way) * scale)) / scale, way);
    };
    const auto drawAll = [&](Vec2 offset, Colour colour) {
        for (const Letter& letter : letters) {
            Glyph& glyph = *letter.glyph;
            // Labels share glyphs, so the first one drawn at a new scale renews the picture for
            // the others.
            if (glyph.scale != scale) glyph.font.makePicture(glyph, scale);
            if (!glyph.frame) continue;
            const Vec2 corner =
                (upright ? (firstPixel + letter.pixel) / scale : toWorld.apply(letter.pen)) + offset;
            Transform place = toWorld;
            // The glyph's corner is measured from the pen in the label's own directions, so it
            // turns and grows with the label.
            place.tx = corner.x + toWorld.a * glyph.corner.x + toWorld.c * glyph.corner.y;
            place.ty = corner.y + toWorld.b * glyph.corner.x + toWorld.d * glyph.corner.y;
            painter.picture(*glyph.frame, glyph.frame->originalSize(), place, colour);
        }
    };
    if (look.shadow) {
        // Subtracting the moved origin leaves the offset turned and scaled, but not shifted.
        const Vec2 way = toWorld.apply(look.shadowOffset) - toWorld.apply({});
        // The whole shadow goes first, so that it doesn't cover neighbouring letters. It fades
        // with the text's own alpha.
        drawAll({wholePixels(way.x), wholePixels(way.y)},
                faded(look.shadowColour, opacity * look.colour.a / 255));
    }
    drawAll({}, faded(tinted(look.colour, colour()), opacity));
}

Ptr<DigitLabel> DigitLabel::create(const std::string& text, const std::string& picture, Size cell,
                                   char first) {
    auto label = make<DigitLabel>();
    if (!label) return nullptr;
    label->cell = cell;
    label->first = first;
    label->setAnchor(middle);
    const Ptr<SpriteFrame> whole = SpriteFrames::get().picture(picture);
    if (whole && cell.width > 0 && cell.height > 0) {
        const Rect part = whole->part();
        // Cells count from the lower left, row by row upwards; a strip too narrow for a whole cell
        // is left out.
        for (float y = part.bottom(); y + cell.height <= part.top(); y += cell.height) {
            for (float x = part.left(); x + cell.width <= part.right(); x += cell.width) {
                label->cells.push_back(SpriteFrame::create(Ptr<Texture>(whole->texture()), {{x, y}, cell}));
            }
        }
    }
    // Comes after the cells, because setText drops characters that have none.
    label->setText(text);
    return label;
}

void DigitLabel::setText(const std::string& text) {
    content = text;
    shown.clear();
    for (const char character : text) {
        // If first is '0', '7' shows cell 7.
        const int index = character - first;
        if (index >= 0 && index < static_cast<int>(cells.size())) shown.push_back(index);
    }
    setSize({cell.width * shown.size(), shown.empty() ? 0 : cell.height});
}

void DigitLabel::draw(Painter& painter, const Transform& toWorld, float opacity) {
    Transform place = toWorld;
    for (const int index : shown) {
        painter.picture(*cells[index], cell, place, faded(colour(), opacity));
        // The step follows the label's own x direction, so a turned row stays in line.
        place.tx += toWorld.a * cell.width;
        place.ty += toWorld.b * cell.width;
    }
}

}  // namespace engine
