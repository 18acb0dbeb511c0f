/*
 * Lays the pieces of a PowerString out in lines and draws them. setPowerString() walks the pieces;
 * the add functions make a node for each letter, chunk or picture, and place() puts it at penX on
 * the last line. nextLine() opens lines up to the limit lineNum, where 0 means no limit. Only at
 * the end does resetSizeAndShow() stack the lines and add them to the label, and visit() shifts
 * the whole to full pixels when it is drawn.
 */
#include "game/basic/ui/StringLabel.h"

#include <algorithm>
#include <cmath>

#include "Gif/GifAnimation.h"
#include "engine/core/Files.h"
#include "engine/draw/Label.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Actions.h"
#include "game/app/Singleton.h"

namespace {

constexpr int lineGap = 7;  // above every line

// The characters of a UTF-8 text; one that is cut off at the end counts as well.
std::vector<std::string> charactersOf(const std::string& text) {
    std::vector<std::string> characters;
    for (size_t at = 0; at < text.size();) {
        const auto lead = static_cast<unsigned char>(text[at]);
        // The first byte tells the length: 0xe4 begins a character of three bytes. A byte that
        // can't begin one counts as a character by itself, so the loop always moves on.
        const size_t length = lead < 0xc0 || lead >= 0xfe ? 1
                              : lead < 0xe0               ? 2
                              : lead < 0xf0               ? 3
                              : lead < 0xf8               ? 4
                              : lead < 0xfc               ? 5
                                                          : 6;
        characters.push_back(text.substr(at, length));
        at += length;
    }
    return characters;
}

// What a line is not to cut, character by character: Chinese and its neighbours break anywhere, other scripts
// at blanks.
std::vector<std::vector<std::string>> wordsOf(const std::string& text) {
    std::vector<std::vector<std::string>> words;
    bool goesOn = false;
    for (const std::string& character : charactersOf(text)) {
        // Strings compare byte by byte, which for UTF-8 is the order of the code points. "Hi 中文"
        // becomes four words: "Hi", the blank, "中" and "文".
        const bool isInWord = character != " " && character < "\u2e80";
        if (!goesOn || !isInWord) words.emplace_back();
        words.back().push_back(character);
        goesOn = isInWord;
    }
    return words;
}

// Chat lines come from other players: they choose among the game's pictures, not a path on this device.
bool isOurs(const std::string& name) {
    // The added slashes let one search find ".." as a whole part of the path at its start, middle
    // or end, while a name such as "a..b" passes.
    return !name.empty() && name[0] != '/' && ("/" + name + "/").find("/../") == std::string::npos;
}

}  // namespace

engine::Ptr<StringLabel> StringLabel::create() {
    return engine::make<StringLabel>();
}

void StringLabel::setPowerString(const PowerString& text, bool autoWrap) {
    for (const auto& line : lines) remove(line);
    lines.clear();
    penX = lineCount = realyWidth = 0;
    // The label's size has to hold the width to wrap at when this is called. resetSizeAndShow()
    // replaces it with the measured size, so a label used again needs its width set again first.
    wrapWidth = size().width;
    for (const PowerString::Piece& piece : text.getTypes()) {
        const bool takesPlace = piece.type != PS_COLOR && piece.type != PS_NEXTLINE;
        if (takesPlace && lines.empty()) nextLine();
        // lineCount gets above lineNum only when nextLine() has refused a line. Colours are still
        // read after that, but they place nothing.
        if (takesPlace && lineNum != 0 && lineCount > lineNum) continue;  // nothing follows what was dropped
        switch (piece.type) {
            case PS_NORMALTEXT:
                autoWrap ? addAutoNormalText(piece.text) : addNormalText(piece.text);
                break;
            case PS_COLOR:
                // The casts keep the lowest eight bits: 0xff8000 gives 255, 128 and 0.
                textColor = {static_cast<uint8_t>(piece.color >> 16), static_cast<uint8_t>(piece.color >> 8),
                             static_cast<uint8_t>(piece.color), 255};
                break;
            case PS_IMAGE:
                addImage(piece.text);
                break;
            case PS_ANI:
                addAni(piece.text);
                break;
            case PS_NEXTLINE:
                nextLine();
                break;
        }
    }
    resetSizeAndShow();
}

bool StringLabel::nextLine() {
    // Counts refused lines as well, which is how setPowerString() learns that the text is cut.
    // With lineNum 2 the third call leaves lineCount at 3 and adds no line.
    ++lineCount;
    if (lineNum != 0 && lineCount > lineNum) return false;
    lines.push_back(engine::Node::create());
    penX = 0;
    return true;
}

bool StringLabel::isFull(float width) const {
    // What just fits is not too much: with the pen at 80 and a wrapWidth of 100, a width of 20
    // still goes on the line.
    return !singleLine && static_cast<float>(penX) + width > wrapWidth;
}

engine::Ptr<engine::Node> StringLabel::makeText(const std::string& text) const {
    const auto label = engine::Label::create(text, fontName, static_cast<float>(textSize));
    label->setTextColour(textColor);
    label->setAnchor({0, 0});
    return label;
}

// Puts something on the current line and moves the pen on by whole pixels.
void StringLabel::place(engine::Node& node, engine::Vec2 at, int width, int height) {
    // There must be a line already; setPowerString() sees to that before the first piece that
    // takes place.
    engine::Node& line = *lines.back();
    node.setPosition(at);
    line.add(&node);
    penX += width;
    realyWidth = std::max(realyWidth, penX);
    line.setSize({static_cast<float>(penX), std::max(line.size().height, static_cast<float>(height))});
}

// Measures each word before placing it, so that a word which fits on a line of its own moves there
// whole. A longer one starts on the current line and is broken between letters.
void StringLabel::addNormalText(const std::string& run) {
    for (const std::vector<std::string>& word : wordsOf(run)) {
        std::vector<engine::Ptr<engine::Node>> letters;
        float width = 0;
        for (const std::string& character : word) {
            letters.push_back(makeText(character));
            // Rounds down as place() does with the pen. Two letters of 7.6 give 14.6 and not 15.2,
            // since the second starts at 7.
            width = std::floor(width) + letters.back()->size().width;
        }
        if (isFull(width) && width <= wrapWidth) {
            if (!nextLine()) return;
            // A blank that would begin the new line is left out.
            if (word.front() == " ") continue;
        }
        for (const auto& letter : letters) {
            const engine::Size size = letter->size();
            if (isFull(size.width) && !nextLine()) return;
            place(*letter, {static_cast<float>(penX), 0}, static_cast<int>(size.width),
                  static_cast<int>(size.height));
            // A line that is exactly full ends at once, so the next letter finds a fresh one.
            if (!singleLine && static_cast<float>(penX) >= wrapWidth && !nextLine()) return;
        }
    }
}

// Makes one label for each chunk instead of one for each letter. The chunks are cut by estimated
// widths, not measured ones, and may end in the middle of a word.
void StringLabel::addAutoNormalText(const std::string& run) {
    constexpr int narrow = 14, wide = 24;
    std::vector<std::string> chunks(1);
    int estimate = penX;
    for (const std::string& character : charactersOf(run)) {
        estimate += character.size() == 1 ? narrow : wide;
        // With a wrapWidth of 100 and the pen at 0, seven narrow characters come to 98 and the
        // eighth, at 112, starts a new chunk. When the pen is already near the edge, the first
        // chunk stays empty and the text begins after the line break that follows it.
        if (!singleLine && estimate >= static_cast<int>(wrapWidth)) {
            chunks.emplace_back();
            estimate = 0;
        }
        chunks.back() += character;
    }
    for (const std::string& chunk : chunks) {
        const auto text = makeText(chunk);
        const engine::Size size = text->size();
        place(*text, {static_cast<float>(penX), 0}, static_cast<int>(size.width),
              static_cast<int>(size.height));
        // After a split run the break comes behind the last chunk, too. A run in one chunk leaves
        // the pen right behind it, so the next piece can continue the line.
        if (chunks.size() > 1) nextLine();
    }
}

void StringLabel::addImage(const std::string& name) {
    const auto sprite = engine::Sprite::create(isOurs(name) ? name : "");
    if (!sprite->frame()) return;
    const float width = sprite->size().width;
    if (isFull(width) && !nextLine()) return;
    sprite->setAnchor({0, 0.5f});
    // A picture makes no line of text higher; one without text becomes as high as if there were some.
    const float height = std::max(lines.back()->size().height, static_cast<float>(textSize));
    // The height passed on is textSize, whatever the picture measures. With a textSize of 20 its
    // middle lies at 10 on an empty line, and at 13 on a line already 26 high.
    place(*sprite, {static_cast<float>(penX), height / 2}, static_cast<int>(width), textSize);
}

void StringLabel::addAni(const std::string& name) {
    const std::string path = isOurs(name) ? engine::Files::fullPath(name) : "";
    if (path.empty()) return;
    engine::FrameAnimation* animation =
        Singleton<GifAnimation>::Get()->createAnimation({path, -1, 0.08f, true});
    if (!animation) return;
    const auto sprite = engine::Sprite::create();
    sprite->run(engine::repeat(engine::animate(animation)));
    sprite->setScale(0.6f);
    if (isFull(static_cast<float>(textSize)) && !nextLine()) return;
    sprite->setAnchor({0, 0.5f});
    const float half = static_cast<float>(textSize) / 2;
    // Reserves a square of textSize for the animation, whatever the size of its frames, and starts
    // it half of that to the right of the pen.
    place(*sprite, {static_cast<float>(penX) + half, half}, textSize, textSize);
    // With an animation the label counts as at least wrapWidth wide, even if its lines are
    // shorter.
    realyWidth = static_cast<int>(wrapWidth);
}

// Goes from the last line to the first, because y grows upwards and the last line stands at 0. Two
// lines of height 20 come to 0 and 27, and the label becomes 54 high.
void StringLabel::resetSizeAndShow() {
    int height = 0;
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        (*line)->setY(static_cast<float>(height));
        height = static_cast<int>(static_cast<float>(height) + (*line)->size().height + lineGap);
        add(*line);
    }
    setSize({static_cast<float>(realyWidth), static_cast<float>(height)});
}

// Each letter is a text of its own and goes to the nearest pixel. They keep their distances while the label
// slides, since it goes from pixel to pixel, too: a little beyond, or letters halfway could go either way.
void StringLabel::visit(engine::Painter& painter, const engine::Transform& parentToWorld,
                        float parentOpacity) {
    const engine::Renderer* const renderer = engine::Renderer::current();
    const float scale = renderer ? renderer->scale() : 1;
    // At scale 2 a position of 10.3 is 20.6 pixels; it is rounded to 21, and 21.03 / 2 gives
    // 10.515.
    const auto onPixel = [scale](float at) { return (std::round(at * scale) + 0.03f) / scale; };
    const engine::Transform world = toParent().then(parentToWorld);
    engine::Transform place = parentToWorld;
    // Only a label that is merely shifted is aligned; one that is scaled or turned is drawn where
    // it is.
    if (world == engine::Transform{.tx = world.tx, .ty = world.ty}) {
        // The correction goes into the parent's transform because Node::visit() gets that one, not
        // the combined transform in "world". Added last, it moves the whole label by the same
        // amount.
        place.tx += onPixel(world.tx) - world.tx;
        place.ty += onPixel(world.ty) - world.ty;
    }
    Node::visit(painter, place, parentOpacity);
}
