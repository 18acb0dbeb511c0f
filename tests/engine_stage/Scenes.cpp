/*
 * Checks when the stage changes scenes, what the old and the new one hear, and how a frame gets
 * its time and its work. Asking for a scene only notes it; the change comes at the end of a step,
 * after timers, actions and the steps hung on behind them. So the tests ask, run a frame, and then
 * compare the story. The stage and the scheduler are shared by the tests, which is why some
 * stories are static and some timers are cancelled by hand.
 */
#include <thread>

#include "Story.h"
#include "engine/core/Clock.h"

namespace {

// The handlers copy the name but only refer to the story, which must live as long as the scene can
// still be shown or left.
Ptr<Scene> telling(Story& story, const std::string& name) {
    const Ptr<Scene> scene = Scene::create();
    scene->entered = [&story, name] { story.push_back(name + " entered"); };
    scene->enterFinished = [&story, name] { story.push_back(name + " enter finished"); };
    scene->leaveBegins = [&story, name] { story.push_back(name + " leave begins"); };
    scene->left = [&story, name] { story.push_back(name + " left"); };
    return scene;
}

}  // namespace

// The battle page asks for its scene, runs its show hook and only then builds the battle, all in one update.
TEST(Scenes, SwitchAfterTheUpdatesOfTheFrame) {
    static Story story;  // what steps after the actions stays for good
    Stage& stage = Stage::get();
    const Ptr<Scene> hub = telling(story, "hub"), battle = telling(story, "battle");
    stage.show(hub);
    // Nothing has happened but the wish; the next frame carries it out.
    EXPECT_NE(stage.scene(), hub);
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("hub entered", "hub enter finished"));

    int driver = 0;
    Scheduler::get().every(
        &driver, "page", 0,
        [&](float) {
            // The later wish wins: "overtaken" neither enters nor leaves.
            stage.show(telling(story, "overtaken"));
            stage.show(battle);
            story.push_back("battle built");
        },
        0);
    // Runs behind the timers but ahead of the change, so "skeletons" stands between "battle built"
    // and "hub leave begins".
    stage.afterActions([&](float) { story.push_back("skeletons"); });
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("battle built", "skeletons", "hub leave begins", "hub left",
                                         "battle entered", "battle enter finished"));
    EXPECT_EQ(stage.scene(), battle);

    // Restarting a level shows the same page; its start countdown hangs on "enter finished".
    battle->run(wait(100));
    // Showing the current scene is not ignored: it leaves and enters again.
    stage.show(battle);
    battle->run(wait(100));
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("skeletons", "battle leave begins", "battle left", "battle entered",
                                         "battle enter finished"));
    // Leaving did not clean up, so the waits started before and after the request are both still
    // there.
    EXPECT_EQ(battle->actionCount(), 2);
}

// The tutorial and the invitation tips take themselves out there.
TEST(Scenes, TheOneThatIsLeftCanBeAskedForToTheEnd) {
    const Ptr<Scene> battle = runningScene(), hub = Scene::create();
    const Ptr<Node> guide = Node::create();
    const Ptr<TouchListener> finger = make<TouchListener>();
    Story found;
    const auto look = [&](const char* when) {
        Scene* scene = Stage::get().scene();
        // Without a current scene nothing is noted, so a stage that let go too early would show as
        // a gap in the list.
        if (scene) found.push_back(when + std::string(scene->findTag(321654) ? " with" : " without"));
    };
    battle->add(guide, 0, 321654);
    Touches::get().listen(battle, finger);
    finger->began = [](const Touch&) { return true; };
    finger->cancelled = [&](const Touch&) { look("touch"); };
    battle->leaveBegins = [&] { look("leave begins"); };
    battle->left = [&] {
        look("left");
        // The stage still has to name the old scene here, or the guide would not be found.
        Stage::get().scene()->removeTag(321654);
    };
    Touches::get().dispatch(TouchPhase::began, 0, {5, 5});
    Stage::get().show(hub);
    frames(1);
    // The touch is cancelled only after "left", when the guide is already gone.
    EXPECT_THAT(found, ElementsAre("leave begins with", "left with", "touch without"));
    EXPECT_EQ(Stage::get().scene(), hub);
}

TEST(Scenes, ThePageThatIsLeftComesBackAsItWasAndTheUnheldOneDies) {
    Story story;
    Stage& stage = Stage::get();
    const Ptr<Scene> map = runningScene();
    const auto icon = make<Telling<>>(story, "icon");
    map->add(icon);
    icon->run(repeat(rotateBy(1, 90)));
    icon->schedule("tick", 1, [&](float) { story.push_back("tick"); });
    // Half a second turns the icon by 45 degrees and brings the timer halfway to its tick.
    frames(1, 0.5f);
    told(story);

    Ptr<Scene> passing = Scene::create();
    passing->add(make<Telling<>>(story, "passer-by"));
    stage.show(passing);
    // Now the stage alone holds the scene, so it has to die when the map takes over.
    passing = nullptr;
    // The first of these frames still belongs to the map: the icon reaches 90 and ticks, then the
    // scenes change. The other two pass without it.
    frames(3, 0.5f);
    EXPECT_EQ(icon->rotation(), 90) << "stands still while its scene is away";
    stage.show(map);
    frames(2, 0.5f);
    // The icon leaves without being cleaned up, which keeps its timer and its action. The
    // passer-by dies only once the map has entered.
    EXPECT_THAT(told(story),
                ElementsAre("tick", "icon leaves", "passer-by enters", "passer-by has entered",
                            "passer-by leaves", "icon enters", "icon has entered", "passer-by dies"));
    // One of the two frames went to the change, the other added 45 degrees; the timer is only
    // halfway again, so there is no second tick.
    EXPECT_EQ(icon->rotation(), 135);
}

TEST(Scenes, TheOverlayOutlivesThemAll) {
    Story story;
    const auto tips = make<Telling<>>(story, "tip");
    const Ptr<Layer> overlay = Layer::create();
    Stage::get().setOverlay(overlay);
    overlay->add(tips);
    tips->run(moveBy(4, {0, 4}));
    runningScene();
    runningScene();
    frames(1, 1);
    // The move covers one unit a second: one long frame and the two short ones of the scene
    // changes.
    EXPECT_NEAR(tips->position().y, 1 + 2 * frameInterval, 1e-4);
    EXPECT_THAT(told(story), ElementsAre("tip enters", "tip has entered"));
    // The stage outlives the test, and the tip would otherwise write to a story that is gone.
    Stage::get().setOverlay(nullptr);
}

TEST(Frame, TakesTheClocksTimeAndStandsStillInTheBackground) {
    Clock::takeOver(1577880000);
    Stage& stage = Stage::get();
    // Static because the step hung on the stage below stays there after the test.
    static std::vector<float> times;
    stage.afterActions([](float seconds) { times.push_back(seconds); });
    stage.frame();
    Clock::advance(0.5);
    stage.frame();
    stage.stopFrames();
    Clock::advance(100);
    stage.frame();
    stage.startFrames();
    stage.frame();
    Clock::advance(3);
    stage.frame();
    // Five frames, four times: the stopped one does nothing. The first frame and the first after
    // the restart have nothing to measure from and take the usual interval, so the 100 seconds
    // never show.
    EXPECT_THAT(times, ElementsAre(frameInterval, 0.5f, frameInterval, 3));
}

TEST(Frame, RunsWhatOtherThreadsHandOverFirstAndInOrder) {
    Stage& stage = Stage::get();
    std::vector<int> order;
    int driver = 0;
    Scheduler::get().every(&driver, "update", 0, [&](float) { order.push_back(-1); });
    std::thread([&] {
        // The number is copied, since the loop has moved on by the time the stage runs it.
        for (int i = 0; i < 3; ++i) stage.later([&, i] { order.push_back(i); });
        // Handed over from within a handed-over call, the 3 has to wait for the next frame.
        stage.later([&] { stage.later([&] { order.push_back(3); }); });
    }).join();
    frames(2);
    EXPECT_THAT(order, ElementsAre(0, 1, 2, -1, 3, -1));
    Scheduler::get().cancelAll(&driver);
}
