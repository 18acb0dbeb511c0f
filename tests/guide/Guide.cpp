#include <gmock/gmock.h>

#include "../app/TestGame.h"
#include "engine/stage/Scene.h"
#include "engine/stage/Touches.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/app/GameApp.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/ui/Window.h"
#include "game/guide/GuideManager.h"
#include "game/user/UserObj.h"

using engine::Vec2;

namespace {

// A page with three buttons, and steps of its own that point at them.
class Guide : public TestGame {
protected:
    // A click is forced; a dark one has no hole, and waits for its hand.
    struct Row {
        int id, mode, target, next = 0, previous = 0, level = 0, panel = 0;
        bool dark = false;
    };

    void begin(const std::vector<Row>& rows) {
        std::string table = "names\nremarks\n";
        int number = 0;
        for (const Row& row : rows) {
            const auto text = [](int value) { return std::to_string(value) + ","; };
            ++number;
            table += text(number) + text(number) + text(row.id) + "0," + text(row.mode) + text(number) +
                     "2," + text(row.target) + "0#0," + text(row.panel) + "0#0,1," + text(row.next) +
                     text(row.previous) + text(row.level) + "1,1,0,1,0,60#40,0,0,0#0,0,0,1,0#0,0," +
                     (row.dark ? "1,0\n" : "0,1\n");
        }
        resource("Guide.csv", table);
        resource("TextHelper.csv", "names\nremarks\n1,one\n2,two\n3,three\n");
        resource(
            "GuideDescDialog.csb",
            "<node><text tag='455'/><text tag='289'/><button name='Button_3' size='50' position='600 600'/>"
            "<node tag='62'/></node>");
        loadTables();
        user.initUserObj();
        user.setSaveDataOffLine(true);

        for (const int tag : {1, 2, 3}) {
            const auto button = engine::Button::create();
            button->setSize({60, 40});
            button->setPosition(place(tag));
            button->setTag(tag);
            button->onClick([this, tag](engine::Widget*) { clicked.push_back(tag); });
            page->add(button);
        }
        show(scene);
        scene->add(page);
    }
    static Vec2 place(int tag) { return {static_cast<float>(200 * tag), 300}; }

    static void show(const engine::Ptr<engine::Scene>& next) {
        engine::Stage::get().show(next);
        step();
    }
    void report(int location = 300, int level = 1010) {
        guide.registGuideMessage(level, 1, eGuideSituation(location), page, page);
    }
    void go(int frames) {
        for (; frames > 0; --frames) {
            step();
            countdowns().update();
            Listener::bus().update();
            guide.update(engine::frameInterval);
        }
    }
    void tap(Vec2 point) {
        engine::Touches::get().dispatch(engine::TouchPhase::began, 0, point);
        engine::Touches::get().dispatch(engine::TouchPhase::ended, 0, point);
    }
    engine::Node* layer() const { return scene->findTag(321654); }

    GameApp app;
    GuideManager& guide = *Singleton<GuideManager>::Get();
    UserObj& user = *Singleton<UserObj>::Get();
    engine::Ptr<engine::Scene> scene = engine::Scene::create();
    engine::Ptr<engine::Node> page = engine::Node::create();
    std::vector<int> clicked;
};

TEST_F(Guide, LetsAForcedTouchThroughInItsHoleOnly) {
    begin({{301, GUIDE_CLICK, 1, 302}, {302, GUIDE_CLICK, 2, 0, 301}});
    report();
    EXPECT_TRUE(guide.getGuideLock());
    go(40);
    ASSERT_TRUE(layer());
    tap(place(2));
    EXPECT_FALSE(guide.getGuideLock());
    tap(place(1));
    EXPECT_EQ(clicked, std::vector{1});

    guide.unRegistGuideMessage(false);  // as the button's own handler reports
    go(1);
    ASSERT_TRUE(layer()) << "the next step follows at once";
    tap(place(1));
    tap(place(2));
    EXPECT_EQ(clicked, (std::vector{1, 2}));
    guide.unRegistGuideMessage(false);
    go(1);
    EXPECT_FALSE(layer());
    EXPECT_FALSE(guide.getIsRunning());
    EXPECT_TRUE(user.getGuideFinish(301) && user.getGuideFinish(302));
    report();
    EXPECT_FALSE(guide.getGuideLock()) << "all is done";
}

TEST_F(Guide, NeverStandsInTheWay) {
    begin({{301, GUIDE_CLICK, 1}, {351, GUIDE_CLICK, 99}, {401, GUIDE_CLICK, 2}});
    report();
    go(2);
    class Box : public Window {};
    const auto box = engine::make<Box>();
    box->_initWindow(Window::PRIORITY_NORMAL, nullptr);
    box->setShow(true);
    go(1);
    EXPECT_FALSE(layer()->isVisible()) << "a box must be answered first";
    box->setShow(false);
    go(1);
    EXPECT_TRUE(layer()->isVisible());
    page->removeFromParent();
    go(2);
    EXPECT_FALSE(layer()) << "what it points at was closed";
    guide.unRegistGuideMessage(false);
    EXPECT_FALSE(user.getGuideFinish(301)) << "what he does elsewhere doesn't end it";
    scene->add(page);
    report();
    go(2);
    EXPECT_TRUE(layer()) << "it comes again";

    const auto other = engine::Scene::create();
    report(400);
    show(other);  // the page is left, and the step with it
    go(2);
    EXPECT_FALSE(layer());
    EXPECT_FALSE(guide.getGuideLock());
    guide.unRegistGuideMessage(false);
    EXPECT_FALSE(user.getGuideFinish(301)) << "what he does elsewhere doesn't end it";
    show(scene);
    report();
    go(2);
    EXPECT_TRUE(layer()) << "it comes again with its page";
    guide.unRegistGuideMessage(false);
    report(400);
    go(2);
    EXPECT_TRUE(layer()) << "a later step still shows";

    user.setGuideFinish(401);  // a record from the server says that it is done
    guide.initGuideData();
    EXPECT_FALSE(layer());
    report(350);
    go(2);
    EXPECT_FALSE(layer()->isVisible());
    EXPECT_FALSE(guide.getGuideLock());
    tap(place(3));
    EXPECT_EQ(clicked, std::vector{3}) << "a step without its target lets everything pass";
}

TEST_F(Guide, AStepThatARecordTakesAwayComesAgain) {
    begin({{301, GUIDE_CLICK, 1}});
    report();
    go(2);
    guide.initGuideData();  // the server's record is late, and doesn't know the step
    guide.unRegistGuideMessage(false);
    EXPECT_FALSE(user.getGuideFinish(301));
    report();
    go(2);
    EXPECT_TRUE(layer());
}

TEST_F(Guide, AlwaysHasAWayOut) {
    begin({{301, GUIDE_DESCRIPTION, 0, 302},
           {302, GUIDE_CLICK, 1, 303, 0, 0, 0, true},
           {303, GUIDE_FOCUS, 1, 0, 351},
           {351, GUIDE_CLICK, 1}});
    report();
    go(2);
    countdowns().cleanData();  // a battle has ended
    go(2);
    tap(place(1));
    go(2);
    EXPECT_TRUE(user.getGuideFinish(301)) << "nothing to read and nothing to press";
    EXPECT_TRUE(clicked.empty());
    tap(place(1));
    EXPECT_EQ(clicked, std::vector{1}) << "no hand will tap that the player could wait for";
    guide.unRegistGuideMessage(false);
    go(2);
    EXPECT_FALSE(layer()) << "what comes after a later step could not end now";
    EXPECT_FALSE(guide.getIsRunning());
}

TEST_F(Guide, FocusEndsWithTheFirstTouchOnceItWasSeen) {
    begin({{301, GUIDE_FOCUS, 1}, {301, GUIDE_FOCUS, 99}, {301, GUIDE_FOCUS, 3}});
    report();
    go(5);
    tap(place(2));
    go(60);
    tap(place(2));
    go(60);
    ASSERT_TRUE(layer());
    tap(place(2));
    tap(place(2));
    EXPECT_TRUE(clicked.empty());
    go(2);
    EXPECT_FALSE(layer());
    EXPECT_TRUE(user.getGuideFinish(301));
}

TEST_F(Guide, DescriptionTurnsItsPagesBeforeItCloses) {
    begin(
        {{301, GUIDE_DESCRIPTION, 0, 0, 0, 0, 62}, {301, GUIDE_DESCRIPTION, 0}, {301, GUIDE_DESCRIPTION, 0}});
    report();
    go(10);
    tap(place(1));
    go(40);
    const engine::Node* dialog = nullptr;
    for (const auto& child : layer()->childrenInOrder()) {
        if (child->findTag(455)) dialog = child;
    }
    ASSERT_TRUE(dialog);
    const auto* text = dynamic_cast<engine::Text*>(dialog->findTag(455));
    for (const char* words : {"one", "two", "three"}) {
        EXPECT_EQ(text->text(), words);
        tap({600, 600});  // the button waits for the last page
        go(1);
    }
    ASSERT_TRUE(layer());
    tap({600, 600});
    go(2);
    EXPECT_FALSE(layer());
    EXPECT_TRUE(clicked.empty());
}

TEST_F(Guide, PropsAreExplainedWhenThereAreSomeOrNeverToWhoWinsWithout) {
    begin({{17, GUIDE_FOCUS, 1, 0, 0, levelOfPropGuide}});
    report(SITUATION_BATTLE, levelOfPropGuide);
    EXPECT_FALSE(guide.getGuideLock()) << "the bar is empty";
    EXPECT_FALSE(guide.knowsProps());
    user.setMaxOpenCheckPoint(levelOfPropGuide);
    EXPECT_TRUE(guide.knowsProps());
}

TEST_F(Guide, StepsBelongToTheirPlaces) {
    begin({{5, 1, 1, 0, 0, 1010},
           {110, 1, 1, 0, 0, 1020},
           {210, 1, 1, 0, 0, 1010},
           {310, 1, 1},
           {460, 1, 1, 0, 0, 7},
           {560, 1, 1, 0, 5, 1010},
           {5000, 1, 1, 0, 0, 1030}});
    const struct {
        int location, level;
        bool fits;
    } cases[] = {{1, 1010, true},    {1, 1020, false},   {100, 0, true},    {100, 1010, false},
                 {150, 1010, false}, {200, 1010, true},  {300, 1234, true}, {450, 0, true},
                 {550, 1010, false}, {600, 1030, false}, {650, 1030, true}, {650, 1010, false},
                 {700, 1010, false}};
    for (const auto& [location, level, fits] : cases) {
        guide.initGuideData();
        report(location, level);
        EXPECT_EQ(guide.getGuideLock(), fits) << location << ", " << level;
    }
}

}  // namespace
