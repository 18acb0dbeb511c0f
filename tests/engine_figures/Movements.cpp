/*
 * Checks when skeleton movements start, end, loop and send frame events. The fixture writes one
 * figure, "fla_cook", and its listener adds each report to the string told, which the tests
 * compare as a whole, so order and number of reports both count. Time passes through play() in
 * small frames or through Stage::step() in large ones, and the results must not depend on which.
 */
#include "Board.h"

using namespace engine;

namespace {

// Plays on skeletons and writes down what they report: "start", "complete" and "loop" with the movement's
// name.
class Movements : public OnStage {
protected:
    // At a rate of 10, "strike" lasts one second and turns the arm by 9 degrees a frame, while
    // "stand" loops every half second and has no keys for the arm. The times and angles in the
    // tests rest on these numbers.
    void SetUp() override {
        OnStage::SetUp();
        files.write("fla_cook.xml", R"(
            <skeleton size="80 120" origin="40 10" rate="10">
              <bone name="body"/> <bone name="arm"/>
              <movement name="strike" frames="10">
                <bone name="arm"> <key rotation="0"/> <key rotation="90"/> </bone>
                <event at="0" name="go"/> <event at="6" name="atk" bone="arm"/>
              </movement>
              <movement name="stand" frames="5" loop="yes"> <event at="2" name="tick"/> </movement>
            </skeleton>)");
    }

    Ptr<Skeleton> skeleton(const std::string& name) {
        auto skeleton = Skeleton::create(name);
        skeleton->onMovement([this](Skeleton*, MovementEvent event, const std::string& movement) {
            // The order has to match the values of MovementEvent, which serve as the index.
            static const char* const names[] = {"start ", "complete ", "loop "};
            told += names[static_cast<int>(event)] + movement + "; ";
        });
        return skeleton;
    }

    std::string told;
};

TEST_F(Movements, ReportTheirCourse) {
    const struct {
        const char* what;
        const char* skeleton;
        const char* movement;
        int loop;
        std::vector<float> frames;  // seconds
        const char* told;
    } cases[] = {
        {"not over yet", "fla_cook", "strike", -1, {0.9f}, "start strike; "},
        {"once", "fla_cook", "strike", -1, {0.9f, 0.2f, 3}, "start strike; complete strike; "},
        {"looped by the call",
         "fla_cook",
         "strike",
         1,
         {1, 0.5f, 0.5f},
         "start strike; loop strike; loop strike; "},
        {"looped by the data", "fla_cook", "stand", -1, {1.1f}, "start stand; loop stand; loop stand; "},
        {"once by the call", "fla_cook", "stand", 0, {1.1f}, "start stand; complete stand; "},
        {"unknown movement", "fla_cook", "fly", -1, {0, 1}, "start fly; complete fly; loop fly; "},
        {"unknown skeleton", "fla_none", "play", -1, {0, 1}, "start play; complete play; loop play; "},
        {"unknown, looped", "fla_none", "play", 1, {0, 1}, "start play; loop play; "},
    };
    for (const auto& c : cases) {
        told.clear();
        const auto figure = skeleton(c.skeleton);
        figure->play(c.movement, -1, c.loop);
        // The start is reported from within play(), before the figure is on the stage.
        EXPECT_EQ(told, std::string("start ") + c.movement + "; ") << c.what;
        scene->add(figure);
        for (const float seconds : c.frames) Stage::get().step(seconds);
        EXPECT_EQ(told, c.told) << c.what;
        EXPECT_EQ(figure->movement(), c.movement) << c.what;
        figure->removeFromParent();
    }
}

TEST_F(Movements, FollowEachOtherInTheirListener) {
    const auto figure = skeleton("fla_none");
    scene->add(figure);
    figure->onMovement([&](Skeleton* self, MovementEvent event, const std::string& movement) {
        // play() reports its start at once, even from inside a listener, so without this line the
        // starts would be written down as well.
        if (event == MovementEvent::start) return;
        told += movement + "; ";
        // The listener replaces itself while it runs. The new one uses nothing of the old but
        // this, as it is called after the old call has returned. "born" must not send its loop
        // report to the new listener.
        self->onMovement([&](Skeleton* self, MovementEvent event, const std::string& movement) {
            if (event == MovementEvent::start) return;
            told += movement + " again; ";
            self->removeFromParent();
        });
        self->play("stand");
    });
    figure->play("born");
    play(1);
    EXPECT_EQ(told, "born; stand again; ");  // removed in its own callback, it sends nothing more
}

TEST_F(Movements, PassEachEventOnceHoweverLongAFrameTakes) {
    const auto figure = skeleton("fla_cook");
    scene->add(figure);
    std::string events;
    figure->onFrame([&](Bone* bone, const std::string& event, int origin, int current) {
        events +=
            event + " " + bone->name() + " " + std::to_string(origin) + " " + std::to_string(current) + "; ";
    });
    figure->play("strike");
    EXPECT_EQ(events, "");
    Stage::get().step(0.05f);
    Stage::get().step(5);
    // An event without a bone is reported with the first one, "body". The numbers are the event's
    // own frame and the frame reached: the step of 5 seconds ends at the last frame, 10, and so
    // passes 6.
    EXPECT_EQ(events, "go body 0 0; atk arm 6 10; ");

    events.clear();
    figure->play("stand");
    // 1.1 seconds are 11 frames: two rounds of 5, each reported with its last frame, and one frame
    // more. The next 0.2 seconds pass frame 2 of the third round.
    Stage::get().step(1.1f);  // two rounds and a bit
    play(0.2f);
    EXPECT_EQ(events, "tick body 2 5; tick body 2 5; tick body 2 2; ");
}

TEST_F(Movements, NeedTheStageButNotToBeSeen) {
    const auto figure = skeleton("fla_cook");
    figure->setVisible(false);
    figure->play("strike");
    play(2);
    EXPECT_EQ(figure->frame(), 0);
    scene->add(figure);
    play(0.5f);
    figure->removeFromParent();
    play(2);
    EXPECT_TRUE(figure->isPlaying());
    // Half a second at a rate of 10 gives frame 5. Time off the stage adds nothing, and the
    // remaining 0.6 seconds then finish the movement.
    EXPECT_EQ(figure->frame(), 5);
    scene->add(figure);
    play(0.6f);
    EXPECT_EQ(told, "start strike; complete strike; ");
}

TEST_F(Movements, StopPauseAndStayAtAFrame) {
    const auto figure = skeleton("fla_cook");
    scene->add(figure);
    Bone* arm = figure->bone("arm");

    figure->play("strike");
    play(0.5f);
    figure->pauseMovement();
    play(3);
    EXPECT_NEAR(arm->rotation(), 45, 1);
    figure->resumeMovement();
    play(0.2f);
    figure->stopMovement();
    play(3);
    // 0.5 and 0.2 seconds make 7 frames of 9 degrees, 63 in all; the pause between them doesn't
    // count. Stopping reports no end.
    EXPECT_NEAR(arm->rotation(), 63, 1);
    EXPECT_EQ(told, "start strike; ");
    EXPECT_FALSE(figure->isPlaying());
    EXPECT_EQ(figure->movement(), "strike");

    figure->showFrame(8);
    play(1);
    EXPECT_NEAR(arm->rotation(), 72, 0.1f);
    EXPECT_FALSE(figure->isPlaying());

    figure->playIndex(0);
    EXPECT_TRUE(figure->isPlaying());
    play(2);
    EXPECT_FLOAT_EQ(arm->rotation(), 90);  // the last frame stays
    figure->play("fly");
    EXPECT_FLOAT_EQ(arm->rotation(), 90);  // so it does under a movement that isn't there
    // "stand" has no keys for the arm, so the bone goes back to its rest position instead of
    // keeping the angle of "strike".
    figure->play("stand");
    EXPECT_FLOAT_EQ(arm->rotation(), 0);
}

}  // namespace
