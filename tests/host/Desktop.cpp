#include "host/Desktop.h"

#include <SDL.h>
#include <SDL_image.h>
#include <gmock/gmock.h>

#include <cstring>

#include "TestFolder.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/media/VideoPlayer.h"
#include "engine/stage/Layer.h"
#include "engine/stage/Scheduler.h"
#include "engine/stage/Stage.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Widgets.h"

using engine::Stage;
using engine::Touch;
using testing::ElementsAre;

namespace {

// Red in its left half; notes touches with the number of the frame.
class Field : public engine::Layer {
public:
    bool init() override {
        engine::Scheduler::get().everyFrame(this);
        return Layer::init();
    }
    void update(float) override {
        if (inFrame) inFrame(++frame);
    }
    bool onTouchBegan(const Touch& touch) override { return note("began", touch); }
    void onTouchMoved(const Touch& touch) override { note("moved", touch); }
    void onTouchEnded(const Touch& touch) override { note("ended", touch); }
    void onTouchCancelled(const Touch&) override { notes.emplace_back("cancelled"); }
    void onKeyReleased(int key) override {
        notes.push_back("key " + std::to_string(key));
        engine::Clock::advance(secondsOfAKey);
    }
    void draw(engine::Painter& painter, const engine::Transform&, float) override {
        ++drawn;
        const engine::Colour red{255, 0, 0, 255};
        const engine::Corner corners[] = {
            {{0, 0}, {}, red}, {{640, 0}, {}, red}, {{640, 720}, {}, red}, {{0, 720}, {}, red}};
        const int order[] = {0, 1, 2, 0, 2, 3};
        painter.triangles(nullptr, corners, 4, order, 6);
    }
    bool note(const char* phase, const Touch& touch) {
        notes.push_back(std::to_string(frame) + " " + phase + " " +
                        std::to_string(static_cast<int>(touch.position.x + 0.5f)) + " " +
                        std::to_string(static_cast<int>(touch.position.y + 0.5f)));
        return true;
    }

    int frame = 0, drawn = 0;
    std::function<void(int)> inFrame;
    double secondsOfAKey = 0;  // go by between two frames
    std::vector<std::string> notes;
};

class TestApplication : public engine::Application {
public:
    bool launched() override {
        const auto scene = engine::Scene::create();
        scene->add(field);
        field->setTouchable(true);
        field->setKeysEnabled(true);
        Stage::get().show(scene);
        return true;
    }
    void focusLost() override { field->notes.emplace_back("focus lost"); }
    void toBackground() override {
        Stage::get().stopFrames();
        field->notes.emplace_back("background");
    }
    void toForeground() override {
        Stage::get().startFrames();
        field->notes.emplace_back("foreground");
    }

    engine::Ptr<Field> field = engine::make<Field>();
};

class DesktopTest : public testing::Test {
protected:
    DesktopTest() {
        options.headless = options.fixedStep = true;
        engine::Clock::takeOver(0);
    }
    bool run() {
        Desktop desktop(application, java, options);
        return desktop.open() && desktop.launch() && desktop.play();
    }
    static uint32_t pixel(const std::string& file, int x, int y) {
        SDL_Surface* picture = IMG_Load(file.c_str());
        if (!picture) return 0;
        const auto* bytes = static_cast<const uint8_t*>(picture->pixels) + y * picture->pitch +
                            x * picture->format->BytesPerPixel;
        const uint32_t colour = bytes[0] << 16 | bytes[1] << 8 | bytes[2];
        SDL_FreeSurface(picture);
        return colour;
    }

    TestFolder folder;
    Options options;
    TestApplication application;
    Field& field = *application.field;
    JavaSide java{nullptr, {}};
};

TEST_F(DesktopTest, PlaysTouchesAndLeavesAPictureOfTheLastFrame) {
    options.frames = 60;
    options.touches =
        folder.write("touches", "0.099 100 200 began\n0.5 110.4 210 moved\n0.5 120 220 ended\n");
    options.picture = folder.path + "last.png";
    field.inFrame = [](int) {};
    ASSERT_TRUE(run());
    // A frame's touches come before its updates; the scene begins in the second frame.
    EXPECT_THAT(field.notes, ElementsAre("4 began 100 200", "28 moved 110 210", "28 ended 120 220"));
    EXPECT_EQ(field.frame, 59);
    EXPECT_NEAR(engine::Clock::now(), 1, 1e-6);
    EXPECT_EQ(pixel(options.picture, 600, 30), 0xff0000u);
    EXPECT_EQ(pixel(options.picture, 700, 30), 0x000000u);
}

TEST_F(DesktopTest, TouchesWaitUntilTheyCanBeDone) {
    const auto addButton = [&](const char* name, const char* title, engine::Vec2 place) {
        const auto button = engine::Button::create();
        button->setName(name);
        button->setTitle(title);
        button->setSize({200, 60});
        button->setPosition(place);
        button->onClick([&, title](engine::Widget*) { field.notes.emplace_back(title); });
        field.add(button);
        return button;
    };
    const auto cover = engine::Panel::create();
    cover->setName("cover");
    cover->setAnchor({0, 0});
    cover->setSize({1280, 720});
    cover->setTouchable(true);
    field.setTouchable(false);
    addButton("buy", "lower", {300, 200});
    addButton("buy", "upper", {300, 500});
    addButton("buy", "below the cover", {900, 500});
    const auto last = addButton("close", "Good bye", {900, 200});
    last->setCallbackName("onClose");
    field.add(cover);
    field.inFrame = [&](int frame) {
        if (frame < 30) last->setX(900 + 5 * frame);
        if (frame == 100) field.notes.emplace_back("uncovered");
        if (frame == 100) cover->setPosition(700, 300);
        if (frame != 200) return;
        field.notes.emplace_back("greeting");
        field.add(engine::Text::create("Hello"));
    };

    options.touches =
        folder.write("touches",
                     "# a remark\n\ntap buy\ntap buy #2\nwait 1\nsee Hello\ntap Good bye\ntap onClose\n"
                     "picture " +
                         folder.path + "seen.png\n");
    ASSERT_TRUE(run()) << "ends by itself";
    EXPECT_THAT(field.notes, ElementsAre("uncovered", "upper", "lower", "greeting", "Good bye", "Good bye"));
    EXPECT_EQ(pixel(folder.path + "seen.png", 600, 30), 0xff0000u);
}

TEST_F(DesktopTest, NamesTheTouchThatCantBeDone) {
    std::string lines;
    engine::setLogListener([&](const std::string& line) { lines += line; });
    options.touches = folder.write("touches", "wait 20\ntap onNothing\n");
    field.inFrame = [](int) { engine::Clock::advance(0.1); };  // not so many frames to draw
    EXPECT_FALSE(run());
    engine::setLogListener(nullptr);
    EXPECT_THAT(lines, testing::HasSubstr("touches:2: tap onNothing"));
    EXPECT_NEAR(engine::Clock::running(), 30, 0.3);
}

// Another button may lead out of a trap: it stays one.
TEST_F(DesktopTest, TellsWhoseWayHomeIsADeadButton) {
    std::string lines;
    engine::setLogListener([&](const std::string& line) { lines += line; });
    const auto addButton = [&](const char* name, engine::Vec2 place) {
        const auto button = engine::Button::create();
        button->setCallbackName(name);
        button->setSize({200, 60});
        button->setPosition(place);
        button->onClick([&, name](engine::Widget*) { field.notes.emplace_back(name); });
        field.add(button);
    };
    field.setTouchable(false);
    addButton("onShop", {900, 500});
    addButton("onBack", {300, 200});
    field.inFrame = [](int) { engine::Clock::advance(0.5); };  // he has a minute
    options.touches = folder.write("touches", "wait 1\nhome\n");
    EXPECT_FALSE(run());
    engine::setLogListener(nullptr);
    EXPECT_THAT(lines,
                testing::HasSubstr("touches:2: home: can't be done after onBack of no page at 300,200."));
    EXPECT_THAT(field.notes, testing::Each("onBack"));
}

TEST_F(DesktopTest, ForwardsMouseFingersKeysSizeAndAbsence) {
    const auto push = [](uint32_t type, int x = 0, int y = 0) {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x, event.motion.y = y;
        } else {
            event.button.x = x, event.button.y = y;
        }
        SDL_PushEvent(&event);
    };
    const auto pushFinger = [](uint32_t type, int finger) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.windowID = 1;
        event.tfinger.fingerId = finger;
        event.tfinger.x = event.tfinger.y = 0.5f + 0.25f * static_cast<float>(finger);
        SDL_PushEvent(&event);
    };
    const auto pushWindow = [](uint8_t change) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = change;
        SDL_PushEvent(&event);
    };
    const auto video = engine::VideoPlayer::create();
    video->onEvent([this](auto*, engine::VideoEvent event) {
        field.notes.push_back("video " + std::to_string(static_cast<int>(event)));
    });
    field.add(video);
    field.inFrame = [&](int frame) {
        if (frame == 1) SDL_SetWindowSize(SDL_GetWindowFromID(1), 640, 640);  // bands above and below
        if (frame == 2) push(SDL_MOUSEMOTION, 5, 5);                          // no finger yet
        if (frame == 2) push(SDL_MOUSEBUTTONDOWN, 0, 140);
        if (frame == 3) push(SDL_MOUSEMOTION, 320, 320);
        if (frame == 3) {
            for (const uint32_t type : {SDL_FINGERDOWN, SDL_FINGERMOTION, SDL_FINGERUP}) {
                for (const int finger : {0, 1}) pushFinger(type, finger);
            }
        }
        if (frame == 4) {
            pushWindow(SDL_WINDOWEVENT_FOCUS_LOST);
            push(SDL_MOUSEMOTION, 1, 1);
            pushWindow(SDL_WINDOWEVENT_MINIMIZED);
            push(SDL_MOUSEBUTTONDOWN, 1, 1);
            pushWindow(SDL_WINDOWEVENT_RESTORED);
        }
        if (frame == 5) {
            SDL_Event event{};
            event.type = SDL_KEYUP;
            event.key.keysym.sym = SDLK_ESCAPE;
            SDL_PushEvent(&event);
        }
        if (frame == 6) video->play();
        if (frame == 6) pushWindow(SDL_WINDOWEVENT_MINIMIZED), push(SDL_QUIT);
    };
    ASSERT_TRUE(run());
    EXPECT_THAT(field.notes, ElementsAre("2 began 0 720", "3 moved 640 360", "3 began 640 360",
                                         "3 began 960 40", "3 moved 640 360", "3 moved 960 40",
                                         "3 ended 640 360", "3 ended 960 40", "cancelled", "focus lost",
                                         "background", "foreground", "key 6", "background", "video 1"));
}

TEST_F(DesktopTest, WhatHoldsItUpCountsAsBackground) {
    options.frames = 20;
    field.inFrame = [&](int frame) {
        field.secondsOfAKey = frame < 9 ? 1.9 : 2.1;
        SDL_Event event{};
        event.type = SDL_KEYUP;
        if (frame == 5 || frame == 10) SDL_PushEvent(&event);
    };
    ASSERT_TRUE(run());
    EXPECT_THAT(field.notes, ElementsAre("key 0", "key 0", "background", "foreground"));
}

TEST_F(DesktopTest, DrawsOneFrameInSoMany) {
    options.frames = 100;
    options.speed = 10;
    field.inFrame = [](int) {};
    ASSERT_TRUE(run());
    EXPECT_EQ(field.frame, 99);
    EXPECT_EQ(field.drawn, 10);
}

TEST_F(DesktopTest, TypesIntoTheTextThatIsOpen) {
    const auto name = engine::TextField::create();
    const auto push = [](uint32_t type, int key, const char* text = "") {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_TEXTINPUT) {
            std::strcpy(event.text.text, text);
        } else {
            event.key.keysym.sym = key;
        }
        SDL_PushEvent(&event);
    };
    field.inFrame = [&](int frame) {
        if (frame != 1) return;
        name->openKeyboard();
        push(SDL_TEXTINPUT, 0, "包子!");
        push(SDL_KEYDOWN, SDLK_BACKSPACE);
        push(SDL_KEYDOWN, SDLK_RETURN);
        push(SDL_TEXTINPUT, 0, "x");
    };
    options.frames = 5;
    ASSERT_TRUE(run());
    EXPECT_EQ(name->text(), "包子");
    EXPECT_FALSE(name->hasKeyboard());
}

TEST_F(DesktopTest, RefusesWhatItCannotPlay) {
    options.touches = folder.path + "nowhere";
    EXPECT_FALSE(run());
    for (const char* line : {"1 2 began", "0 1 2 held", "now 1 2 ended", "tap", "drag 1010"}) {
        options.touches = folder.write("touches", line);
        EXPECT_FALSE(run()) << line;
    }
    options.touches.clear();
    options.frames = 1;
    options.picture = folder.path + "nowhere/last.png";
    EXPECT_FALSE(run());
}

}  // namespace
