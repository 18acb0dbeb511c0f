/*
 * Draws small scenes into a hidden window and reads single pixels back to check colours, blending,
 * batching, clipping, dimming and scaling. The Drawing tests run twice, with OpenGL and with SDL's
 * software renderer; the Window tests make canvases of their own. Nodes count y from the bottom
 * but pixels are counted from the top, so at 1280 by 720, where a unit is a pixel, row 715 lies
 * about 5 units above the lower edge. A frame has to be begun, visited and ended before its pixels
 * are read.
 */
#include "Canvas.h"
#include "engine/draw/DimmedScreen.h"
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Skin.h"

using namespace engine;

// The graphics driver leaves memory behind when it is unloaded.
extern "C" const char* __asan_default_options() {
    return "detect_leaks=0";
}

namespace {

constexpr uint32_t red = 0xFF0000FF, green = 0x00FF00FF, blue = 0x0000FFFF;

// On the graphics card (or Mesa in its place) and on SDL's own software renderer.
class Drawing : public testing::TestWithParam<bool> {
protected:
    void SetUp() override { ASSERT_TRUE(canvas.painter) << SDL_GetError(); }

    Ptr<Sprite> sprite(const Ptr<Texture>& texture, Vec2 at, Vec2 anchor = {}) {
        auto sprite = Sprite::create();
        sprite->setTexture(texture);
        sprite->setAnchor(anchor);
        sprite->setPosition(at);
        root->add(sprite);
        return sprite;
    }

    // Declared before root, so the scene is destroyed while the window and its renderer still
    // exist.
    Canvas canvas{1280, 720, GetParam()};
    Ptr<Node> root = Node::create();
};

std::vector<uint32_t> plain(int count, uint32_t colour) {
    return std::vector<uint32_t>(count, colour);
}

TEST_P(Drawing, ColoursFadesAddsGreysAndMirrors) {
    const auto square = pixels(10, 10, plain(100, 0xC86432FF));
    const auto clear = pixels(10, 10, plain(100, 0xC8643280));
    std::vector<uint32_t> halves;
    for (int i = 0; i < 200; ++i) halves.push_back(i % 20 < 10 ? red : blue);

    sprite(square, {0, 0});
    sprite(square, {20, 0})->setColour({255, 0, 255, 255});
    const auto half = sprite(square, {40, 0});
    half->setOpacity(128);
    sprite(clear, {60, 0});
    // Two layers add up to (400, 200, 100), and red stops at 255, which gives 0xFFC864.
    for (int i = 0; i < 2; ++i) sprite(square, {80, 0})->setBlend(Blend::additive);
    const auto grey = sprite(clear, {100, 0});
    grey->setColour({255, 0, 0, 255});
    grey->setOpacity(10);
    // Grey takes neither the node's red colour nor its opacity of 10, just the pixels' own alpha
    // of 0x80. That halves the 89.2 of the formula below to about 45, or 0x2D.
    drawGrey(grey);
    sprite(pixels(20, 10, halves), {120, 0})->setFlippedX(true);
    // Null and a node that is no sprite have to be accepted without effect. If grey spread from
    // root to its children, the other colours below would be wrong.
    drawGrey(nullptr);
    drawGrey(root);
    canvas.draw(*root);

    const struct {
        const char* what;
        int x;
        uint32_t colour;
    } cases[] = {{"as it is", 5, 0xC86432},
                 {"coloured", 25, 0xC80032},
                 {"faded by the node", 45, 0x643219},
                 {"faded by its pixels", 65, 0x643219},
                 {"added twice", 85, 0xFFC864},
                 {"grey", 105, 0x2D2D2D},  // (0.199 * 200 + 0.487 * 100 + 0.014 * 50) / 2
                 {"right half on the left", 125, 0x0000FF},
                 {"left half on the right", 135, 0xFF0000}};
    for (const auto& c : cases) {
        const uint32_t seen = canvas.at(c.x, 715);
        for (int shift = 0; shift < 24; shift += 8) {
            EXPECT_NEAR(seen >> shift & 255, c.colour >> shift & 255, 2) << c.what << std::hex << " " << seen;
        }
    }
}

TEST_P(Drawing, NeighboursOfSharedTexturesGoOutTogetherInOrder) {
    const auto one = pixels(10, 10, plain(100, red)), two = pixels(10, 10, plain(100, green));
    // The pictures overlap, each one unit further right. Number 48 is green and on top at x 48,
    // number 49 is red and on top at x 49, so a batch that mixed up the order would show.
    for (int i = 0; i < 50; ++i) sprite(i % 2 ? one : two, {static_cast<float>(i), 0});
    canvas.draw(*root);
    EXPECT_EQ(canvas.painter->drawCalls(), 1);
    EXPECT_EQ(canvas.at(48, 715), 0x00FF00u);
    EXPECT_EQ(canvas.at(49, 715), 0xFF0000u);

    const auto between = sprite(one, {30, 0});
    between->setBlend(Blend::additive);
    between->setOrder(-1);
    sprite(two, {40, 0})->setOrder(-2);
    canvas.draw(*root);
    // Lower orders are drawn first: green at -2, the additive red at -1, then the fifty. The blend
    // mode changes twice, which makes three batches.
    EXPECT_EQ(canvas.painter->drawCalls(), 3);
    EXPECT_EQ(canvas.at(58, 715), 0xFF0000u);
}

TEST_P(Drawing, PlacesOfDroppedPicturesAreUsedAgain) {
    // Several times what a shared texture holds, in changing sizes; one picture stays through it all.
    sprite(pixels(40, 40, plain(1600, blue)), {0, 0});
    for (int round = 0; round < 20; ++round) {
        std::vector<Ptr<Sprite>> shown;
        for (int i = 0; i < 30; ++i) {
            const int width = 100 + (round * 37 + i * 53) % 200, height = 100 + (round * 71 + i * 29) % 200;
            const auto texture = pixels(width, height, plain(width * height, i == 29 ? green : red));
            shown.push_back(sprite(texture, {100, 0}));
            // Once this pass ends, just the sprite keeps the texture alive, so its place can come
            // free when the round's sprites are dropped.
            Textures::get().remove(texture->key());
        }
        canvas.draw(*root);
        ASSERT_EQ(canvas.painter->drawCalls(), 1) << "in round " << round;
        // Number 29 is green and lies on top. The point is 50 units into it, and every picture of
        // the round is at least 100 wide and high.
        ASSERT_EQ(canvas.at(150, 700), 0x00FF00u) << "in round " << round;
        ASSERT_EQ(canvas.at(20, 700), 0x0000FFu) << "in round " << round;
        for (const auto& old : shown) old->removeFromParent();
    }
}

struct Clipped : Node {
    Rect area;
    void visit(Painter& painter, const Transform& toWorld, float opacity) override {
        // The area goes to the painter as it is, not through toWorld. Each push needs its pop, or
        // the clip would stay on for the nodes that follow.
        painter.pushClip(area);
        Node::visit(painter, toWorld, opacity);
        painter.popClip();
    }
};

TEST_P(Drawing, ClipsCutEachOther) {
    const auto outer = make<Clipped>(), inner = make<Clipped>();
    outer->area = {{10, 10}, {100, 100}};
    // Outer spans 10 to 110 and inner 50 to 150, which leaves 50 to 110 on both axes: 109 is still
    // red, 110 is not.
    inner->area = {{50, 50}, {100, 100}};
    const auto cover = pixels(10, 10, plain(100, red));
    const auto wide = sprite(cover, {0, 0}), after = sprite(cover, {300, 0});
    wide->setScale(20);
    after->setScale(1);
    inner->add(wide);
    outer->add(inner);
    root->add(outer);
    root->add(after);
    canvas.draw(*root);
    const auto seen = [&](int x, int y) { return canvas.at(x, 719 - y); };
    EXPECT_EQ(seen(50, 50), 0xFF0000u);
    EXPECT_EQ(seen(109, 109), 0xFF0000u);
    EXPECT_EQ(seen(49, 60), 0u);
    EXPECT_EQ(seen(110, 60), 0u);
    EXPECT_EQ(seen(60, 110), 0u);
    EXPECT_EQ(seen(305, 5), 0xFF0000u);  // no clip is left behind

    // These numbers are beyond the range of int, so they have to be limited before they become
    // pixels. Together with inner, x from 50 to 150 and y from 60 to 150 remain.
    outer->area = {{-3e9f, 60}, {6e9f, 3e38f}};  // from a damaged layout
    canvas.draw(*root);
    EXPECT_EQ(seen(60, 60), 0xFF0000u);
    EXPECT_EQ(seen(60, 55), 0u);
}

// The tutorial leaves what it speaks of in the light.
TEST_P(Drawing, ADimmedScreenHasHolesThatMayOverlap) {
    sprite(pixels(10, 10, plain(100, 0xC86432FF)), {0, 0})->setScale(72);
    // Black at 128 of 255 halves the light below, so the red of 200 turns to about 100.
    const auto screen = DimmedScreen::create({0, 0, 0, 128});
    const auto square = [](float left, float low) {
        return std::vector<Vec2>{{left, low}, {left, low + 40}, {left + 40, low + 40}, {left + 40, low}};
    };
    screen->setHole(0, square(100, 100));
    screen->setHole(2, square(120, 120));
    root->add(screen);
    // Hole 0 now spans x from 110 to 150 and hole 2 from 130 to 170, which is why 105 is dark, 115
    // light and 175 dark again.
    screen->setX(10);  // holes move with their node, the colour always fills the window
    const auto look = [this] {
        std::string light;
        canvas.draw(*root);
        for (const Vec2 at : {Vec2{5, 5}, {105, 105}, {115, 105}, {145, 145}, {165, 155}, {175, 155}}) {
            const int height = canvas.height();
            const float scale = height / 720.0f;
            // At 640 by 360 the scale is 0.5, and the point (115, 105) is read at x 57, y 306.
            const uint32_t seen = canvas.at(at.x * scale, height - 1 - at.y * scale);
            EXPECT_TRUE(seen == 0xC86432 || std::abs(int(seen >> 16) - 100) < 2) << std::hex << seen;
            light += seen == 0xC86432 ? '*' : '.';
        }
        return light;
    };
    EXPECT_EQ(look(), "..***.");
    SDL_SetWindowSize(canvas.window, 640, 360);
    canvas.painter->resized();
    EXPECT_EQ(look(), "..***.");
    // An empty outline takes the hole away, while number 0 stays.
    screen->setHole(2, {});
    EXPECT_EQ(look(), "..*...");
    screen->clearHoles();
    EXPECT_EQ(look(), "......");
    screen->setOpacity(0);
    EXPECT_EQ(look(), "******");
}

TEST_P(Drawing, AStretchedPictureHasNoGapsBetweenItsPartsAtAnyScale) {
    const auto frame = SpriteFrame::create(pixels(60, 60, plain(3600, red)));
    for (const float scale : {0.75f, 0.86f, 1.1f}) {
        // The uneven offset and scales put seams inside pixels: at 0.86, the point 26 units in
        // falls at 10.3 + 22.36 = 32.66. If two parts each covered just a share of such a pixel,
        // the background would come through.
        const Transform place = {scale, 0, 0, scale, 10.3f, 10.7f};
        canvas.painter->begin();
        drawSliced(*canvas.painter, *frame, {{26, 18}, {8, 24}}, {200, 100}, place, {});
        canvas.painter->end();
        const int right = static_cast<int>(10.3f + 200 * scale), top = static_cast<int>(10.7f + 100 * scale);
        for (int x = 12; x < right - 1; ++x) ASSERT_EQ(canvas.at(x, 690), 0xFF0000u) << scale << " " << x;
        for (int y = 12; y < top - 1; ++y) ASSERT_EQ(canvas.at(40, 720 - y), 0xFF0000u) << scale << " " << y;
    }
}

TEST_P(Drawing, PlainTrianglesJoinThePicturesAroundThem) {
    sprite(pixels(10, 10, plain(100, red)), {0, 0});
    canvas.painter->begin();
    root->visit(*canvas.painter, {}, 1);
    const Corner corners[] = {
        {{20, 0}, {}, {0, 255, 0, 255}}, {{60, 0}, {}, {0, 255, 0, 255}}, {{20, 40}, {}, {0, 255, 0, 255}}};
    const int indices[] = {0, 1, 2};
    canvas.painter->triangles(nullptr, corners, 3, indices, 3);
    canvas.painter->end();
    EXPECT_EQ(canvas.painter->drawCalls(), 1);
    // This point lies 5 right of and about 10 above the triangle's corner, well inside its legs of
    // 40. The next one, 38 and 30 away, is beyond the slanted side.
    EXPECT_EQ(canvas.at(25, 710), 0x00FF00u);
    EXPECT_EQ(canvas.at(58, 690), 0u);
}

INSTANTIATE_TEST_SUITE_P(, Drawing, testing::Values(false, true),
                         [](const auto& info) { return info.param ? "Software" : "OpenGl"; });

TEST(Window, ShowsTheWholeDesignAreaWithBands) {
    FilesOfATest files;
    files.write("edge.svg", svg(1280, 720, "<rect width='1280' height='720' fill='#0000ff'/>"));
    // The smaller ratio of window to design decides. For the first case that is 2560 / 1280 = 2
    // and not 1600 / 720 = 2.2, so the picture takes 1440 rows and the other 160 become two bands
    // of 80.
    const struct {
        int width, height, left, top;
        float scale;
    } cases[] = {{2560, 1600, 0, 80, 2}, {1600, 720, 160, 0, 1}, {640, 360, 0, 0, 0.5f}};
    for (const auto& c : cases) {
        Canvas canvas(c.width, c.height);
        ASSERT_TRUE(canvas.painter);
        const auto sprite = Sprite::create("edge.png");
        EXPECT_EQ(sprite->size(), (Size{1280, 720}));
        sprite->setScale(2);  // nothing may reach into the bands
        canvas.draw(*sprite);
        EXPECT_EQ(canvas.painter->scale(), c.scale);
        EXPECT_EQ(canvas.at(c.left, c.top), 0x0000FFu);
        EXPECT_EQ(canvas.at(c.width - c.left - 1, c.height - c.top - 1), 0x0000FFu);
        EXPECT_TRUE(c.left == 0 || canvas.at(c.left - 1, 10) + canvas.at(c.width - c.left, 10) == 0);
        EXPECT_TRUE(c.top == 0 || canvas.at(10, c.top - 1) + canvas.at(10, c.height - c.top) == 0);
        const Vec2 corner = canvas.painter->toDesign(c.left, c.top);
        EXPECT_EQ(corner, (Vec2{0, 720}));
    }
}

TEST(Window, PicturesAndLettersFollowItsScale) {
    FilesOfATest files;
    // Stripes of half a unit can only be seen in a large window.
    std::string stripes;
    for (int i = 0; i < 10; ++i) {
        stripes += "<rect x='" + std::to_string(i) + "' width='0.5' height='10' fill='#fff'/>";
    }
    files.write("fine.svg", svg(10, 10, stripes));
    Canvas canvas(1280, 720);
    ASSERT_TRUE(canvas.painter);
    const auto sprite = Sprite::create("fine.png");
    sprite->setPosition(5, 5);
    canvas.draw(*sprite);
    // At scale 1 a stripe covers half a pixel, which gives about half of 255. At scale 2 it fills
    // a whole pixel, but only if the picture is made anew from its SVG and not just enlarged.
    EXPECT_NEAR(canvas.at(5, 715) & 255, 128, 10);
    SDL_SetWindowSize(canvas.window, 2560, 1440);
    canvas.painter->resized();
    canvas.draw(*sprite);
    EXPECT_EQ(canvas.at(10, 1430), 0xFFFFFFu);
    EXPECT_EQ(canvas.at(11, 1430), 0u);
}

TEST(Window, SavesTheFrameThatWasShown) {
    FilesOfATest files;
    Canvas canvas(1280, 720);
    ASSERT_TRUE(canvas.painter);
    const auto label = Label::create("Sizzle! 大饼", "", 60);
    label->setPosition(640, 360);
    label->setShadow({255, 0, 0, 255}, {3, -3});
    const auto read = [](const std::string& file) {
        std::ifstream stream(file, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(stream), {});
    };
    canvas.draw(*label);
    EXPECT_TRUE(canvas.painter->savePicture(files.path + "one.png"));
    canvas.draw(*label);
    EXPECT_TRUE(canvas.painter->savePicture(files.path + "two.png"));
    EXPECT_GT(read(files.path + "one.png").size(), 1000u);
    // Equal files mean that nothing of the first frame shows through in the second.
    EXPECT_EQ(read(files.path + "one.png"), read(files.path + "two.png"));
    EXPECT_FALSE(canvas.painter->savePicture(files.path + "missing/folder.png"));
}

}  // namespace
