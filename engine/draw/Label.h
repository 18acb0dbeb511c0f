#pragma once

#include <string>
#include <vector>

#include "engine/draw/Painter.h"
#include "engine/draw/SpriteFrame.h"
#include "engine/stage/Node.h"

namespace engine {

struct Glyph;

enum class Align { start, centre, end };  // left, middle, right; top, middle, bottom

struct TextStyle {
    std::string font;  // as Font::find takes it
    float fontSize = 20;
    Colour colour;
    bool shadow = false;
    Colour shadowColour = {0, 0, 0, 255};
    Vec2 shadowOffset = {1, -1};
    bool operator==(const TextStyle&) const = default;
};

// A line or more of text, UTF-8. Its size is right as soon as the text is set, with or without a window. With
// an area of its own it wraps and aligns, and cuts nothing off.
class Label : public Node {
public:
    static Ptr<Label> create(const std::string& text = "", const std::string& font = "", float fontSize = 20);
    Label();

    void setText(const std::string& text);
    const std::string& text() const { return content; }
    void setStyle(const TextStyle& style);
    const TextStyle& style() const { return look; }
    void setFont(const std::string& font);
    void setFontSize(float size);
    void setTextColour(Colour colour);
    void setShadow(Colour colour, Vec2 offset = {1, -1});
    void setArea(Size area);  // (0, 0): the size follows the text; a height of 0 grows with the lines
    Size area() const { return fixed; }
    void setAlignment(Align horizontal, Align vertical = Align::start);

    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

private:
    void layOut();
    void findPixels(float scale);

    std::string content;
    TextStyle look;
    Size fixed;
    Align horizontal = Align::start, vertical = Align::start;
    struct Letter {
        Glyph* glyph;
        Vec2 pen;         // on the baseline
        Vec2 pixel = {};  // of the window, from the first letter
    };
    std::vector<Letter> letters;
    float pixelScale = 0;  // that the pixels were found for
};

// Digits cut from one picture of equal cells. Characters without a cell are skipped.
class DigitLabel : public Node {
public:
    static Ptr<DigitLabel> create(const std::string& text, const std::string& picture, Size cell, char first);
    void setText(const std::string& text);
    const std::string& text() const { return content; }
    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

private:
    std::string content;
    std::vector<Ptr<SpriteFrame>> cells;
    std::vector<int> shown;  // indexes into cells
    Size cell;
    char first = '0';
};

}  // namespace engine
