/*
 * Checks the scheduler's two services, updates in each frame and named timers, and how nodes take
 * part in them. Time passes only through the frames a test asks for, so each call can be worked
 * out by hand. Plain targets are known by their address alone, and the tests with several services
 * or open timers cancel them before the locals go. Nodes are served only while on stage and not
 * paused, and a clean-up ends what they had scheduled.
 */
#include "Story.h"

namespace {

// Shows that anything with a fitting update method can be scheduled. Nothing counts references to
// it, so it must be cancelled before it dies.
struct Service {  // without an engine base
    Service(Story& story, std::string name) : story(story), name(std::move(name)) {}
    void update(float) {
        story.push_back(name);
        if (then) then();
    }
    Story& story;
    std::string name;
    std::function<void()> then;
};

}  // namespace

TEST(Updates, RunByPriorityAndChangeInside) {
    Story story;
    Scheduler& scheduler = Scheduler::get();
    Service a(story, "a"), b(story, "b"), driver(story, "driver"), late(story, "late");
    scheduler.everyFrame(&a);
    scheduler.everyFrame(&b);
    scheduler.everyFrame(&driver, -1);
    // Asking twice neither doubles the calls nor moves "a" behind "b".
    scheduler.everyFrame(&a);
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("driver", "a", "b"));

    // Changes the list while it is being walked: "a" is dropped before its turn in this frame,
    // while "late" waits for the next one in spite of its early priority.
    driver.then = [&] {
        scheduler.everyFrame(&late, -5);
        scheduler.stopEveryFrame(&driver);
        scheduler.stopEveryFrame(&a);
    };
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("driver", "b")) << "scheduled during the updates: not yet";
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("late", "b"));
    // Already stopped; a second stop must do no harm.
    scheduler.stopEveryFrame(&a);
    for (Service* service : {&a, &b, &driver, &late}) scheduler.cancelAll(service);
    frames(1);
    EXPECT_THAT(told(story), IsEmpty());
}

TEST(Updates, ObjectsMayDieInTheirOwnOrAnothersCall) {
    struct Row : Object {
        void update(float) override {
            ++updates;
            if (dies) dies();
            ++updates;  // the engine holds it to the end of the call
        }
        int updates = 0;
        std::function<void()> dies;
    };
    Ptr<Row> first = make<Row>(), second = make<Row>(), third = make<Row>();
    for (Row* row : {first.get(), second.get(), third.get()}) Scheduler::get().everyFrame(row);
    // Would fire in the first frame after the updates, if the timer outlived its target or kept it
    // alive.
    Scheduler::get().every(second.get(), "t", 0, [](float) { FAIL(); });
    // Drops the last references from inside the first row's own update, and those of the second
    // before its turn.
    first->dies = [&] { first = second = nullptr; };
    frames(2);
    // Two frames with two counts each: the deaths before it must not cost the third row a turn.
    EXPECT_EQ(third->updates, 4);
}

TEST(Timers, PassTheRealTimeButNeverLessThanTheInterval) {
    int target = 0;
    std::vector<float> passed;
    Scheduler::get().every(&target, "second", 1, [&](float seconds) { passed.push_back(seconds); });
    // Sixty usual frames make a second, so one short of that must stay silent.
    frames(59);
    EXPECT_THAT(passed, IsEmpty());
    frames(1);
    EXPECT_THAT(passed, ElementsAre(1));
    frames(1, 0.999f);
    // Together with the 0.999 before it this makes 3.699 s, passed on in a single call although
    // the interval fits in three times.
    frames(1, 2.7f);
    frames(1, 0.5f);
    // The sum is a hair under 1 s, yet the timer fires and reports the full interval.
    frames(1, 0.499999f);
    EXPECT_THAT(passed, ElementsAre(1, testing::FloatEq(3.699f), 1)) << "once a frame at most";
    Scheduler::get().cancelAll(&target);
}

// The directory retry schedules itself again in its own callback: at 7, 14, 21 and 28 s, then it is gone.
TEST(Timers, ScheduledAgainWaitAnewAndKeepTheirCount) {
    Scheduler& scheduler = Scheduler::get();
    int target = 0, second = 0;
    std::vector<int> calls;
    const std::function<void(float)> retry = [&](float) {
        calls.push_back(second);
        // The wait starts anew but the count goes on; if it started over too, the calls would
        // never end. Three repeats make four calls.
        scheduler.every(&target, "retry", 7, retry, 3);
    };
    scheduler.every(&target, "retry", 7, retry, 3);
    for (second = 1; second <= 50; ++second) frames(1, 1);
    EXPECT_THAT(calls, ElementsAre(7, 14, 21, 28));
    EXPECT_FALSE(scheduler.hasTimer(&target, "retry"));

    // A repeated match search gets its full 12 s, and a single call may ask for another one.
    calls.clear();
    const std::function<void(float)> search = [&](float) {
        calls.push_back(second);
        // The spent single call may be asked for again: the second search starts at 17 and ends at
        // 29.
        if (calls.size() < 2) scheduler.every(&target, "search", 12, search, 0);
    };
    scheduler.every(&target, "search", 12, search, 0);
    for (second = 1; second <= 50; ++second) {
        frames(1, 1);
        // Asked again while still waiting, so the first call comes 5 + 12 = 17 s in and not at 12.
        if (second == 5) scheduler.every(&target, "search", 12, search, 0);
    }
    EXPECT_THAT(calls, ElementsAre(17, 29));
}

TEST(Timers, WaitForTheDelayAndCanBeCancelledInside) {
    Scheduler& scheduler = Scheduler::get();
    int target = 0, calls = 0;
    scheduler.every(
        &target, "t", 1,
        [&](float) {
            if (++calls == 2) scheduler.cancel(&target, "t");
            scheduler.cancel(&target, "unknown");
        },
        forever, 2);
    frames(2, 1);
    EXPECT_EQ(calls, 0);
    frames(1, 1);
    EXPECT_EQ(calls, 1);
    // The second call cancels its own timer, and the remaining four frames bring nothing.
    frames(5, 1);
    EXPECT_EQ(calls, 2);
}

TEST(Timers, OfNodesWaitForTheStageAndEndWithTheCleanUp) {
    Story story;
    const Ptr<Scene> scene = runningScene();
    const auto node = make<Telling<>>(story, "node");
    node->schedule("t", 1, [&](float) { story.push_back("timer"); });
    node->scheduleUpdate();
    node->run(sequence({wait(1), call([&] { story.push_back("action"); })}));
    // Long enough for timer and action to be due, but the node is not on stage and its time stands
    // still.
    frames(2, 1);
    EXPECT_THAT(told(story), IsEmpty());
    scene->add(node);
    frames(1, 0.5f);
    node->pause();
    // If the pause counted, the action would be over by now and would not show up in the next
    // check.
    frames(5, 1);
    node->resume();
    told(story);
    frames(1, 0.5f);
    EXPECT_THAT(told(story), ElementsAre("node updates", "timer", "action"));

    // Without the clean-up the schedule survives; the second off stage does not count, so the
    // timer needs a full one afterwards.
    scene->remove(node, false);
    frames(1, 1);
    scene->add(node);
    told(story);
    frames(1, 1);
    EXPECT_THAT(told(story), ElementsAre("node updates", "timer")) << "kept for the next parent";
    // This one cleans up, and coming back to the stage does not bring the schedule back.
    node->removeFromParent();
    scene->add(node);
    told(story);
    frames(2, 1);
    EXPECT_THAT(told(story), IsEmpty());
}

// The pause dialog stops and resumes the battle with its enter and leave handlers; controllers without a
// scene put themselves on stage.
TEST(Timers, FollowEnterAndLeaveByHand) {
    Story story;
    const Ptr<Scene> scene = runningScene();
    const Ptr<Layer> battle = Layer::create();
    scene->add(battle);
    const auto building = make<Telling<>>(story, "building");
    battle->add(building);
    building->scheduleUpdate();
    told(story);
    battle->onLeave();
    battle->onLeave();
    frames(1);
    // Each call passes on to the children, even when the layer has already left.
    EXPECT_THAT(told(story), ElementsAre("building leaves", "building leaves"));
    battle->onEnter();
    battle->onEnter();
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("building enters", "building enters", "building updates"));
    battle->onLeave();
    frames(1);
    // Entered twice and left once, the building still gets no update.
    EXPECT_THAT(told(story), ElementsAre("building leaves")) << "a flag, not a count";

    Telling<> notices(story, "notices");
    // Has neither parent nor scene; the enter hook alone is enough for its updates to run.
    notices.onEnter();
    notices.scheduleUpdate();
    frames(1);
    EXPECT_THAT(told(story), ElementsAre("notices enters", "notices updates"));
}
