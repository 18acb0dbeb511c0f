/*
 * Checks how markup in a text becomes pieces, how a StringLabel breaks them into lines, how GIF
 * frames turn into textures and animations, and which player names pass. The label tests go
 * through heightOf, which parses the markup, lays it out and leaves the label ready to be asked
 * for its width or its letters. The GIF tests build their files in memory with makeGif, register
 * them as resources and read the textures back as one letter per pixel. Line widths mostly come
 * from measuring a sample text first, so the wrapping cases need no font metrics.
 */
#include <gif_lib.h>

#include "Gif/GifAnimation.h"
#include "app/TestGame.h"
#include "engine/draw/Label.h"
#include "engine/draw/Texture.h"
#include "engine_draw/Canvas.h"
#include "game/basic/ui/StringLabel.h"
#include "game/basic/ui/checkCharacter.h"

namespace {

class RichText : public TestGame {};

TEST_F(RichText, MarkupFallsIntoPieces) {
    struct Case {
        const char* markup;
        const char* pieces;  // one letter each, with its text
    };
    // A backslash followed by n breaks the line just as a real newline does. Colour digits are
    // read leniently: ff gives ffffff and zzzzzz gives 000000, even without a closing bracket. If
    // the opening bracket is missing, the character in its place is lost, so \cff0000] leaves the
    // text f0000]. An unknown escape loses just its backslash, and \c or \a[ at the very end
    // yields no piece.
    const Case cases[] = {
        {"ab\nc", "T:ab N: T:c "},
        {"ab\\nc", "T:ab N: T:c "},
        {"\\c[ff0080]x", "C:ff0080 T:x "},
        {"\\c[ff]x", "C:ffffff T:x "},
        {"\\c[zzzzzz", "C:000000 "},
        {"\\cff0000]", "T:f0000] "},
        {"\\p[a b.png]\\a[c.gif]", "P:a b.png A:c.gif "},
        {"\\x\\", "T:x "},
        {"\\c", ""},
        {"\\a[", ""},
        {"", ""},
    };
    for (const Case& c : cases) {
        PowerString text;
        text.init(c.markup);
        std::string pieces;
        for (const PowerString::Piece& piece : text.getTypes()) {
            char color[8];
            std::snprintf(color, sizeof color, "%06x", piece.color);
            // The type's number picks the letter, with ? at 4, which no case expects. A colour has
            // its value in piece.color, so its hex digits are shown instead of the text.
            pieces += std::string(1, "TCPA?N"[piece.type]) + ":" +
                      (piece.type == PS_COLOR ? color : piece.text) + " ";
        }
        EXPECT_EQ(pieces, c.pieces) << c.markup;
    }
}

// The label keeps this layout, so callers can ask it for getRealyWidth or its children afterwards.
// Line limits set before the call stay in force.
int heightOf(StringLabel& label, const std::string& markup, float width) {
    PowerString text;
    text.init(markup);
    label.setWidth(width);
    label.setPowerString(text);
    return label.getRealyHight();
}

TEST_F(RichText, LabelWrapsAndStopsAtItsLastLine) {
    const auto label = StringLabel::create();
    const int oneLine = heightOf(*label, "abc", 500);
    EXPECT_GT(oneLine, 20);
    // The measured width of "abc" plus 2 has room for one "abc" but not for two, so "abcabc" must
    // take exactly two lines. A lone newline is 7 high, less than a line with letters.
    const auto width = static_cast<float>(label->getRealyWidth());
    EXPECT_EQ(heightOf(*label, "abcabc", width + 2), 2 * oneLine);
    EXPECT_EQ(heightOf(*label, "\n", width), 7);
    label->setLineNum(2);
    EXPECT_EQ(heightOf(*label, "a\nb\nc\nd", 500), 2 * oneLine);
    // The limit of two lines is taken back, so that the next height comes from the single-line
    // mode alone.
    label->setLineNum(0);
    label->setSingleLine(true);
    EXPECT_EQ(heightOf(*label, "abcabcabcabc", 10), oneLine);
    EXPECT_EQ(heightOf(*label, "", 10), 0);
}

TEST_F(RichText, LabelCutsNoWordsThatFitOnALine) {
    const auto label = StringLabel::create();
    // Lays out the widest sample first, with ample room, to learn its width, then the text in that
    // width plus 2. The result is what each line shows, from top to bottom.
    const auto linesOf = [&](const std::string& text, const std::string& widest) {
        heightOf(*label, widest, 1000);
        heightOf(*label, text, static_cast<float>(label->getRealyWidth() + 2));
        std::vector<std::string> lines;  // the last one was added first
        for (const auto& line : label->childrenInOrder()) {
            std::string& shown = *lines.emplace(lines.begin());
            // The cast to a reference throws if a line holds something other than a Label, so a
            // stray child fails the test instead of being skipped.
            for (const auto& letter : line->childrenInOrder())
                shown += dynamic_cast<engine::Label&>(*letter).text();
        }
        return lines;
    };
    using Lines = std::vector<std::string>;
    // "pl" would still fit, but the word moves down whole and the gap stays at the end of the
    // first line. In the next case the gap itself has no room and vanishes.
    EXPECT_EQ(linesOf("thanks for playing", "thanks for pl"), (Lines{"thanks for ", "playing"}));
    EXPECT_EQ(linesOf("thanks for playing", "thanks for"), (Lines{"thanks for", "playing"}));
    EXPECT_EQ(linesOf("a mmmmmmmm", "a mmmm"), (Lines{"a mmmm", "mmmm"})) << "longer than a line";
    // These characters may be parted anywhere, so the line is filled up before it breaks.
    EXPECT_EQ(linesOf("ok \u98df\u98df\u98df", "ok \u98df\u98df"), (Lines{"ok \u98df\u98df", "\u98df"}));
    label->setLineNum(1);
    EXPECT_EQ(linesOf("for playing", "for play"), Lines{"for "});
    // The short "on" would fit where "playing" did not, but showing it would join words that don't
    // belong together. Once a word is left out, later pieces must stay out too.
    EXPECT_EQ(linesOf("for playing\\c[ff0000]on", "for play"), Lines{"for "}) << "nothing follows a gap";
}

TEST_F(RichText, LabelStopsAtItsLastLineWithPicturesToo) {
    resource("face.svg", svg(24, 24, "<rect width='24' height='24'/>"));
    const auto label = StringLabel::create();
    label->setLineNum(2);
    std::string faces;
    for (int i = 0; i < 20; ++i) faces += "\\p[face.png]";
    heightOf(*label, faces, 100);
    // Four pictures of 24 fit into 100, which makes 96. The twenty of them would need five lines,
    // but the limit is two.
    EXPECT_EQ(label->getRealyWidth(), 96);
}

TEST_F(RichText, LabelKeepsItsLettersTogetherWhileItSlides) {
    const Canvas canvas(1792, 1008);
    const auto label = StringLabel::create();
    heightOf(*label, "noodles and rice, and more of them", 500);
    EXPECT_TRUE(slidesAsOne(*label));
}

// A GIF of frames with a palette of black, red, green, blue.
struct Frame {
    int left, top, width, height;
    // Palette indices row by row from the top, for interlaced frames as well, because giflib
    // reorders the rows when it writes them.
    std::vector<GifByteType> pixels;
    // A disposal of 2 clears the frame's area before the next frame, and 3 brings back what was
    // there before it. A transparent index of -1 means that no colour is transparent.
    int disposal = 0, transparent = -1;
    bool interlaced = false;
};

// Collects the frames in giflib's own structures and lets EGifSpew write them in one go. The
// callback appends to the string given as user data, and must return the full length, since giflib
// takes any other count for a failed write.
std::string makeGif(int width, int height, std::vector<Frame> frames) {
    std::string bytes;
    GifFileType* file = EGifOpen(
        &bytes,
        [](GifFileType* gif, const GifByteType* data, int length) {
            static_cast<std::string*>(gif->UserData)->append(reinterpret_cast<const char*>(data), length);
            return length;
        },
        nullptr);
    const GifColorType colours[] = {{0, 0, 0}, {255, 0, 0}, {0, 255, 0}, {0, 0, 255}};
    file->SWidth = width;
    file->SHeight = height;
    file->SColorResolution = 8;
    file->SColorMap = GifMakeMapObject(4, colours);
    for (Frame& frame : frames) {
        // Appends an empty image and raises ImageCount, which is why the control block below goes
        // to ImageCount - 1. A later call may move the array, so the pointer is good for this turn
        // only.
        SavedImage* image = GifMakeSavedImage(file, nullptr);
        image->ImageDesc = {frame.left, frame.top, frame.width, frame.height, frame.interlaced, nullptr};
        // From malloc, because GifFreeSavedImages releases it with free.
        image->RasterBits = static_cast<GifByteType*>(malloc(frame.pixels.size()));
        std::copy(frame.pixels.begin(), frame.pixels.end(), image->RasterBits);
        GraphicsControlBlock control{frame.disposal, false, 5, frame.transparent};
        EGifGCBToSavedExtension(&control, file, file->ImageCount - 1);
    }
    // Writing closes the file, but leaves what was put into it.
    GifFileType parts{};
    // The pointers must be taken before EGifSpew, which frees the GifFileType they are in. The
    // blank one carries just the two fields that GifFreeSavedImages works on.
    parts.SavedImages = file->SavedImages;
    parts.ImageCount = file->ImageCount;
    ColorMapObject* const map = file->SColorMap;
    EXPECT_EQ(EGifSpew(file), GIF_OK);
    GifFreeSavedImages(&parts);
    GifFreeMapObject(map);
    return bytes;
}

class GifFiles : public TestGame {
protected:
    // The colours of each frame's texture, row by row: "." nothing, K, R, G, B.
    std::vector<std::string> decode(const std::string& bytes) {
        const std::string name = std::to_string(++count) + ".gif";
        resource(name, bytes);
        std::vector<engine::Texture*> textures;
        gif.getTextureList(name, textures);
        std::vector<std::string> frames;
        for (const engine::Texture* texture : textures) {
            std::string frame;
            const std::vector<unsigned char>& rgba = texture->image()->pixels();
            for (size_t i = 0; i < rgba.size(); i += 4) {
                // Alpha decides first, then the first channel that isn't zero. That is enough
                // because the palette has no mixed colours.
                frame += !rgba[i + 3] ? '.' : rgba[i] ? 'R' : rgba[i + 1] ? 'G' : rgba[i + 2] ? 'B' : 'K';
            }
            frames.push_back(frame);
        }
        return frames;
    }

    GifAnimation gif;
    static inline int count = 0;  // textures are kept by name
};

TEST_F(GifFiles, FramesBuildOnEachOther) {
    using Frames = std::vector<std::string>;
    EXPECT_EQ(decode(makeGif(2, 2, {{0, 0, 2, 2, {1, 1, 1, 1}}, {1, 1, 1, 1, {2}}})),
              (Frames{"RRRR", "RRRG"}));
    EXPECT_EQ(decode(makeGif(2, 1, {{0, 0, 2, 1, {1, 3}, 0, 3}})), Frames{"R."}) << "a transparent colour";
    EXPECT_EQ(decode(makeGif(2, 1, {{0, 0, 1, 1, {1}, 2, 0}, {1, 0, 1, 1, {2}, 0, 0}})), (Frames{"R.", ".G"}))
        << "cleared before the next one";
    EXPECT_EQ(
        decode(makeGif(2, 1, {{0, 0, 2, 1, {1, 1}, 0, 0}, {0, 0, 1, 1, {2}, 3, 0}, {1, 0, 1, 1, {3}, 0, 0}})),
        (Frames{"RR", "GR", "RB"}))
        << "taken back before the next one";
    // The file holds the rows in the order 0, 4, 2, 1, 3, and the decoder must put them back.
    EXPECT_EQ(decode(makeGif(1, 5, {{0, 0, 1, 5, {0, 1, 2, 3, 1}, 0, -1, true}})), Frames{"KRGBR"})
        << "interlaced";
}

TEST_F(GifFiles, NothingIsDrawnOutside) {
    using Frames = std::vector<std::string>;
    // The first frame starts at column 1 and is too large, so just its first pixel lands, giving
    // KR. The second lies wholly outside and shows the cleared picture. Without a transparent
    // colour, cleared pixels are black.
    EXPECT_EQ(
        decode(makeGif(2, 1, {{1, 0, 2, 2, {1, 2, 3, 3}, 2}, {5, 7, 1, 1, {2}, 2}, {0, 0, 1, 1, {3}, 0}})),
        (Frames{"KR", "KK", "BK"}));
    const std::string whole = makeGif(2, 2, {{0, 0, 2, 2, {1, 1, 1, 1}}});
    // Whatever a shortened file gives is ignored here: decoding it must merely not crash.
    for (size_t length = 0; length < whole.size() - 2; ++length) decode(whole.substr(0, length));
    EXPECT_EQ(decode(whole.substr(0, whole.size() / 2)), Frames{});
    EXPECT_EQ(decode(makeGif(2000, 1, {{0, 0, 1, 1, {1}}})), Frames{});
    std::string huge = whole;
    // The comma opens the image descriptor. Two bytes each for left and top follow it, so width
    // and height begin at offset 5.
    huge.replace(huge.find(',') + 5, 4, "\xff\xff\xff\xff");  // the frame's size: four gigabytes of pixels
    EXPECT_EQ(decode(huge), Frames{});
}

TEST_F(GifFiles, FirstRequestSettlesTheAnimation) {
    resource("smile.gif", makeGif(1, 1, {{0, 0, 1, 1, {1}}, {0, 0, 1, 1, {2}}}));
    engine::FrameAnimation* animation = gif.createAnimation({"smile.gif", -1, 0.08f, true});
    ASSERT_TRUE(animation);
    EXPECT_EQ(animation->frames().size(), 2u);
    // The second request differs in all its values, yet gets the same object with the first one's
    // 0.08 seconds per frame.
    EXPECT_EQ(gif.createAnimation({"smile.gif", 3, 1, false}), animation);
    EXPECT_FLOAT_EQ(animation->secondsPerFrame(), 0.08f);
    EXPECT_TRUE(engine::Textures::get().find("smile_002.gif"));
    gif.removeAllAnimation();
    EXPECT_FALSE(engine::Textures::get().find("smile_002.gif"));
    EXPECT_FALSE(gif.createAnimation({"smile.GIF"}));
}

// A chat line of another player shows the game's own pictures, and no other file of the device.
TEST_F(GifFiles, ChatLinesOpenNoPaths) {
    const std::string smile = makeGif(1, 1, {{0, 0, 1, 1, {1}}});
    resource("smile.gif", smile);
    std::ofstream(directory + "outside.gif", std::ios::binary) << smile;
    const auto label = StringLabel::create();
    // A line without a picture is 7 high, as in the tests below with paths. The file outside is a
    // valid GIF, so it isn't its contents that keep it from showing.
    EXPECT_GT(heightOf(*label, "\\a[smile.gif]", 100), 7);
    EXPECT_EQ(heightOf(*label, "\\a[" + directory + "outside.gif]", 100), 7);
    EXPECT_EQ(heightOf(*label, "\\a[../outside.gif]", 100), 7);
}

TEST(PlayerNames, AreTwelveLettersOrSixCharacters) {
    const std::string food = "\u98df";  // three bytes
    const auto times = [&](int count) {
        std::string name;
        while (count-- > 0) name += food;
        return name;
    };
    // Twelve plain letters pass, but one wide character lowers the limit: with five letters it
    // passes, with six it doesn't. It isn't a mere count of characters, as a letter before four
    // wide ones is refused. A space is refused without being reported, while the semicolon is
    // handed back.
    const std::tuple<std::string, bool, std::string> cases[] = {
        {"abcdefghijkl", true, ""},
        {"abcdefghijklm", false, ""},
        {"", false, ""},
        {"a b", false, ""},
        {"ab;c", false, ";"},
        {times(6), true, ""},
        {times(7), false, ""},
        {food + "abcde", true, ""},
        {food + "abcdef", false, ""},
        {"a" + times(4), false, ""},
        {"abcde" + food, true, ""},
        {"abcdef" + food, false, ""},
        {"abcdefg" + food, false, ""},
    };
    for (const auto& [name, good, forbidden] : cases) {
        std::string found;
        EXPECT_EQ(checkCharacter(name, found), good) << name;
        EXPECT_EQ(found, forbidden) << name;
    }
}

}  // namespace
