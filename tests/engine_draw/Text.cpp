/*
 * Checks how labels measure, wrap, align and draw text. The measuring tests read a label's size
 * without a window, while the drawing tests pass a Seen to draw() and compare the letter positions
 * it collects. Expected values are relative where the font decides them, and exact for Chinese
 * characters, which are as wide as the font size.
 */
#include <cmath>

#include "Canvas.h"
#include "engine/draw/Label.h"

using namespace engine;

namespace {

float widthOf(const std::string& text, float size = 20) {
    return Label::create(text, "", size)->size().width;
}

TEST(Text, HasItsSizeAtOnceAndWithoutAWindow) {
    EXPECT_EQ(widthOf("中"), 20);
    EXPECT_EQ(widthOf("中文"), 40);
    EXPECT_GT(widthOf(" "), 0);
    EXPECT_NEAR(widthOf("Wok", 40), 2 * widthOf("Wok"), 0.01);
    EXPECT_NEAR(widthOf("ab"), widthOf("a") + widthOf("b"), 0.01);
    EXPECT_EQ(widthOf("wide\ni"), widthOf("wide"));
    EXPECT_EQ(Label::create("")->size(), Size{});
    const float line = Label::create("x")->size().height;
    EXPECT_EQ(Label::create("x\n\ny")->size().height, 3 * line);
    for (const char* font : {"arial", "font.TTF", "fonts/font.TTF"}) {
        EXPECT_EQ(Label::create("中文", font, 20)->size(), Label::create("中文")->size());
    }
    EXPECT_GT(widthOf("\xE4\xB8 \xFF\xC0\x80 \xF0\x9F"), 0);  // broken bytes of another player's text
}

TEST(Text, WrapsInItsAreaAndCutsNothingOff) {
    const float line = Label::create("x")->size().height;
    // An area of height 0 fixes the width and leaves the height to the text, so the height divided
    // by that of one line gives the number of lines.
    const auto lines = [&](const std::string& text, float width) {
        const auto label = Label::create(text);
        label->setArea({width, 0});
        EXPECT_EQ(label->size().width, width);
        return static_cast<int>(std::lround(label->size().height / line));
    };
    EXPECT_EQ(lines("rice and beans", widthOf("rice and")), 2);
    EXPECT_EQ(lines("rice and beans", widthOf("rice and beans")), 1);
    EXPECT_EQ(lines("rice and beans", widthOf("beans")), 3);
    // A word wider than the area is broken between letters: ten letters at three a line make 3 + 3
    // + 3 + 1.
    EXPECT_EQ(lines("aaaaaaaaaa", widthOf("aaa")), 4);
    EXPECT_EQ(lines("中文中文中文", 40), 3);
    // An area narrower than a character still takes one on each line, so wrapping has to move on
    // even when nothing fits.
    EXPECT_EQ(lines("中文", 1), 2);

    const auto label = Label::create("rice\nand\nbeans");
    label->setArea({400, 20});
    EXPECT_EQ(label->size(), (Size{400, 20}));
}

TEST(Text, AlignsItsLines) {
    const auto first = [](Align horizontal, Align vertical) {
        const auto label = Label::create("中");
        // The character is 20 wide, so an area of 220 leaves 200 to move in, and centring takes
        // half of that.
        label->setArea({220, 200});
        label->setAlignment(horizontal, vertical);
        Seen seen;
        label->draw(seen, {}, 1);
        return seen.letters.at(0);
    };
    const Vec2 start = first(Align::start, Align::start), end = first(Align::end, Align::end);
    const Vec2 centre = first(Align::centre, Align::centre);
    EXPECT_EQ(end.x - start.x, 200);
    EXPECT_EQ(centre.x - start.x, 100);
    EXPECT_NEAR(start.y - end.y, 200 - Label::create("x")->size().height, 1);
    EXPECT_NEAR(centre.y, (start.y + end.y) / 2, 1);
}

TEST(Text, ShadowsKeepToTheirLettersInASmallWindow) {
    const Canvas canvas(960, 720);
    const auto label = Label::create("noodles");
    label->setShadow({0, 0, 0, 255});
    Seen seen;
    label->draw(seen, {}, 1);
    // The seven shadows are drawn first, then the letters in the same order, so entry i is the
    // shadow of entry i + 7.
    ASSERT_EQ(seen.letters.size(), 14u);
    for (int i = 0; i < 7; ++i) {
        const Vec2 way = (seen.letters[i] - seen.letters[i + 7]) * canvas.painter->scale();
        EXPECT_NEAR(way.x, 1, 0.01) << i;
        EXPECT_NEAR(way.y, -1, 0.01) << i;
    }
}

TEST(Text, KeepsItsLettersTogetherWhileItSlides) {
    const Canvas canvas(960, 720);
    EXPECT_TRUE(slidesAsOne(*Label::create("noodles\nand rice")));
}

TEST(Text, DigitsSkipCharactersWithoutACell) {
    FilesOfATest files;
    files.write("digits.svg", svg(140, 20, "<rect width='14' height='20'/>"));
    // The picture holds ten cells of 14, beginning with '0'. The slash comes before '0' in the
    // character set and has no cell, so four digits are left: 4 * 14 = 56.
    const auto label = DigitLabel::create("12/30", "digits.png", {14, 20}, '0');
    EXPECT_EQ(label->size(), (Size{56, 20}));
    Seen seen;
    label->draw(seen, {}, 1);
    EXPECT_EQ(seen.letters.size(), 4u);
    label->setText("/");
    EXPECT_EQ(label->size(), Size{});
    EXPECT_EQ(DigitLabel::create("12", "missing.png", {14, 20}, '0')->size(), Size{});
}

}  // namespace
