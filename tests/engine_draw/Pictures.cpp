/*
 * Checks how a picture name becomes a frame and a texture, and how frame animations run on a
 * sprite. Names are looked up in the sheets first and then as files, and a picture that fails is
 * reported once in the log, which the tests read through their file folder. The Walk fixture
 * enters its soldier by hand and lets time pass through the shared Stage, so its animations move
 * on when step() is called.
 */
#include <SDL_image.h>

#include "Canvas.h"
#include "engine/draw/FrameAnimation.h"
#include "engine/stage/Stage.h"

using namespace engine;

namespace {

const std::string square = "<rect width='8' height='8' fill='#fff'/>";

TEST(Pictures, AreFoundAsFrameThenAsFileThenAsSvg) {
    FilesOfATest files;
    files.write("ui/a b.svg", svg(30, 20, square));
    files.write(
        "sheet.plist",
        "<sheet folder='parts/'><frame name='ui/shown.png'/>"
        "<frame name='cut.png' picture='strip.png' part='10 0 10 20'/><frame name='gone.png'/></sheet>");
    files.write("ui/shown.svg", svg(1, 1, square));
    files.write("parts/ui/shown.svg", svg(40, 40, square));
    files.write("parts/strip.svg", svg(30, 20, square));

    auto& frames = SpriteFrames::get();
    EXPECT_EQ(frames.picture("ui/a b.png")->originalSize(), (Size{30, 20}));
    // Before the sheet is added the name leads to the 1 by 1 file, afterwards to the 40 by 40 one
    // in the sheet's folder, since frames come first.
    EXPECT_EQ(frames.picture("ui/shown.png")->originalSize(), (Size{1, 1}));
    frames.addSheet("sheet.plist");
    frames.addSheet("sheet.plist");
    EXPECT_EQ(frames.picture("ui/shown.png")->originalSize(), (Size{40, 40}));
    ASSERT_TRUE(frames.find("cut.png"));
    EXPECT_EQ(frames.find("cut.png")->part(), (Rect{{10, 0}, {10, 20}}));
    EXPECT_EQ(frames.find("unknown.png"), nullptr);
    // The sheet names a picture that does not exist, and still nothing was logged: it is looked
    // for when its frame is asked for.
    EXPECT_TRUE(files.log.empty());
    EXPECT_EQ(frames.find("gone.png"), nullptr);

    const auto sprite = Sprite::create("cut.png");
    frames.removeSheet("sheet.plist");
    EXPECT_EQ(frames.find("cut.png"), nullptr);
    // The sprite holds its frame and the frame its texture, so both outlive the sheet.
    EXPECT_EQ(sprite->size(), (Size{10, 20}));
    EXPECT_EQ(sprite->frame()->texture()->size(), (Size{30, 20}));
}

// An update may bring them.
TEST(Pictures, WholePngAndJpegFilesAreShown) {
    FilesOfATest files;
    SDL_Surface* const red = SDL_CreateRGBSurfaceWithFormat(0, 30, 20, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_FillRect(red, nullptr, SDL_MapRGB(red->format, 200, 0, 0));
    IMG_SavePNG(red, (files.path + "whole.png").c_str());
    IMG_SaveJPG(red, (files.path + "whole.jpg").c_str(), 100);
    SDL_FreeSurface(red);
    Canvas canvas(1280, 720);
    ASSERT_TRUE(canvas.painter);
    for (const char* name : {"whole.png", "whole.jpg"}) {
        const auto sprite = Sprite::create(name);
        EXPECT_EQ(sprite->size(), (Size{30, 20})) << name;
        canvas.draw(*sprite);
        // The colours are compared as one number, so 0x20000 stands for two steps of red, which
        // leaves room for what JPEG loses.
        EXPECT_NEAR(canvas.at(5, 715), 0xC80000, 0x20000) << name;
    }
}

TEST(Pictures, DamagedOnesAreNotThere) {
    FilesOfATest files;
    const std::string whole = svg(8, 8, square);
    const std::string png =
        "\x89PNG\r\n\x1a\n" + std::string("\0\0\0\rIHDR\0\0\0\x08\0\0\0\x08\x08\x06\0\0\0", 21);
    const struct {
        const char* name;
        std::string text;
    } pictures[] = {
        {"cut.svg", whole.substr(0, whole.size() / 2)},
        {"huge.svg", svg(2000000000, 5, square)},
        {"none.svg", svg(0, 0, square)},
        {"endless.svg", svg(9, 9, "<path d='M0 0h2e9' stroke='#000' stroke-dasharray='1 1'/>")},
        {"notes.png", "senseless"},
        {"gradient.svg", svg(9, 9, "<linearGradient id='a'><stop stop-color='#fff'/></linearGradient>")},
        {"cut.png", png},
        {"cut.jpg", "\xFF\xD8\xFF\xE0"}};
    for (const auto& picture : pictures) {
        files.write(picture.name, picture.text);
        files.log.clear();
        // The second request has to give null again without another line in the log, so the
        // failure must be remembered.
        for (int i = 0; i < 2; ++i) EXPECT_EQ(SpriteFrames::get().picture(picture.name), nullptr);
        EXPECT_EQ(files.log.size(), 1u) << picture.name;
    }
    const char* sheets[] = {"<sheet><frame name='a.png'", "<effect/>", "<sheet><frame/></sheet>",
                            "<sheet><frame name='a.png' part='1 2 x'/></sheet>"};
    for (const char* text : sheets) {
        const std::string name = "bad" + std::to_string(text - sheets[0]) + ".plist";
        files.write(name, text);
        files.log.clear();
        for (int i = 0; i < 2; ++i) SpriteFrames::get().addSheet(name);
        EXPECT_EQ(files.log.size(), 1u) << text;
        EXPECT_EQ(SpriteFrames::get().find("a.png"), nullptr);
    }
}

TEST(Pictures, ComeFromRawPixelsOnlyWhenTheyFit) {
    // Six pixels of 4 bytes need exactly 24. Two negative sides also multiply to 24, and 2^30 * 4
    // * 4 comes to 0 in 32 bits, so signs and overflow need checks of their own.
    const struct {
        int width, height;
        size_t bytes;
        bool fits;
    } cases[] = {{2, 3, 24, true}, {2, 3, 23, false},   {2, 3, 25, false},
                 {0, 0, 0, false}, {-2, -3, 24, false}, {1 << 30, 4, 0, false}};
    for (const auto& c : cases) {
        EXPECT_EQ(static_cast<bool>(Image::create(c.width, c.height, std::vector<unsigned char>(c.bytes))),
                  c.fits)
            << c.width << " x " << c.height;
    }
    auto& textures = Textures::get();
    const Ptr<Texture> first = pixels(2, 3, std::vector<uint32_t>(6));
    EXPECT_EQ(first->size(), (Size{2, 3}));
    // The key is taken, so the first texture stays and the new image is not used.
    EXPECT_EQ(textures.add(first->key(), Image::create(1, 1, std::vector<unsigned char>(4))), first.get());
    EXPECT_EQ(textures.add("nothing", nullptr), nullptr);
    textures.remove(first->key());
    textures.remove("nothing");
    EXPECT_EQ(textures.find("nothing"), nullptr);
}

TEST(Sprites, KeepTheirPictureWhenTheNewOneIsUnknown) {
    FilesOfATest files;
    files.write("camp.svg", svg(30, 20, square));
    const auto sprite = Sprite::create("missing.png");
    EXPECT_EQ(sprite->size(), Size{});
    sprite->setSize({45, 45});
    sprite->setPicture("missing.png");
    EXPECT_EQ(sprite->size(), (Size{45, 45}));
    sprite->setPicture("camp.png");
    sprite->setPicture("missing.png");
    EXPECT_EQ(sprite->size(), (Size{30, 20}));
    EXPECT_NE(sprite->frame(), nullptr);
    sprite->setPicture("");
    EXPECT_EQ(sprite->frame(), nullptr);
    EXPECT_EQ(files.log.size(), 1u);
}

struct Walk : testing::Test {
    std::vector<Ptr<SpriteFrame>> frames;
    Ptr<SpriteFrame> stand;
    Ptr<Sprite> soldier = Sprite::create();
    Walk() {
        // Picture i is 2 wide and 2 + i high, hence its 4 + 2i pixels. The last one becomes the
        // standing frame and is taken out of the list, so shown() gives -1 for it.
        for (int i = 0; i < 4; ++i)
            frames.push_back(SpriteFrame::create(pixels(2, 2 + i, std::vector<uint32_t>(4 + 2 * i))));
        stand = frames.back();
        frames.pop_back();
        soldier->setFrame(stand);
        soldier->onEnter();
    }
    int shown() const {
        for (size_t i = 0; i < frames.size(); ++i) {
            if (soldier->frame() == frames[i].get()) return static_cast<int>(i);
        }
        return -1;
    }
};

TEST_F(Walk, ShowsItsFramesInTimeAndEndsOnce) {
    const auto animation = FrameAnimation::create(frames, 0.1f, 2);
    animation->addFrame(nullptr);
    EXPECT_EQ(animation->frames().size(), 3u);
    animation->setRestoresFrame(true);
    float surplus = 0;
    soldier->run(sequence({animate(animation), call([&] { surplus = 1; })}));
    EXPECT_EQ(shown(), 0);
    std::vector<int> seen;
    for (int i = 0; i < 6; ++i) {
        // The half step at first puts each look into the middle of a frame, at 0.05, 0.15 and so
        // on up to 0.55 seconds, away from the borders where rounding would decide.
        Stage::get().step(i == 0 ? 0.05f : 0.1f);
        seen.push_back(shown());
    }
    EXPECT_EQ(seen, (std::vector{0, 1, 2, 0, 1, 2}));
    EXPECT_EQ(surplus, 0);
    // Now 0.65 seconds have passed, more than 3 frames * 0.1 * 2 rounds = 0.6, so the standing
    // frame is back and the sequence has gone on to its call.
    Stage::get().step(0.1f);
    EXPECT_EQ(soldier->frame(), stand.get());
    EXPECT_EQ(surplus, 1);
}

TEST_F(Walk, RunsForEverOrNotAtAll) {
    auto& animations = FrameAnimations::get();
    animations.add("walk", FrameAnimation::create(frames, 0.1f, -1));
    soldier->run(animate(Ptr<FrameAnimation>(animations.find("walk"))));
    // The running action holds the first animation, so adding another under the same name must not
    // disturb it.
    animations.add("walk", FrameAnimation::create());
    Stage::get().step(100.15f);  // 1001 frames and a half
    // 1001 = 3 * 333 + 2, so the third frame is showing.
    EXPECT_EQ(shown(), 1001 % 3);
    EXPECT_EQ(soldier->actionCount(), 1);
    soldier->stopActions();

    int ends = 0;
    animations.remove("walk");
    EXPECT_EQ(animations.find("walk"), nullptr);
    const Ptr<FrameAnimation> without[] = {nullptr, FrameAnimation::create(),
                                           FrameAnimation::create(frames, 0)};
    // Without an animation, without frames or with a frame time of 0 there is nothing to play.
    // Each has to end at once, or the call after it would not be reached in a single short step.
    for (const auto& animation : without) soldier->run(sequence({animate(animation), call([&] { ++ends; })}));
    Stage::get().step(0.01f);
    EXPECT_EQ(ends, 3);
}

}  // namespace
