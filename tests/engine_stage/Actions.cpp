/*
 * Checks the actions that move, fade, time and call back on nodes of a running scene. The tests
 * start actions with run(), pass time with frames(), given a number of frames and the seconds of
 * each, and then compare the node's state or the story. Nodes and callbacks write into that shared
 * story, and told() hands it out and empties it, so each check sees what happened since the one
 * before.
 */
#include "Story.h"

namespace {

struct Running : testing::Test {
    Running() { scene->add(node); }
    const Ptr<Scene> scene = runningScene();
    const Ptr<Node> node = Node::create();
    Story story;
    // Gives an action that writes the word when its turn comes, not when it is made.
    Ptr<Action> tell(const std::string& what) {
        return call([this, what] { story.push_back(what); });
    }
};

std::string look(const Node& node) {
    char text[200];
    // %g prints whole numbers without decimals and others with six significant digits, so the
    // expected texts can be written short.
    std::snprintf(text, sizeof text, "%g,%g x%g,%g r%g t%g o%d%s", node.position().x, node.position().y,
                  node.scaleX(), node.scaleY(), node.rotation(), node.tilt(), node.opacity(),
                  node.isVisible() ? "" : " hidden");
    return text;
}

}  // namespace

TEST_F(Running, EachChangeIsRightHalfwayAndAtItsEnd) {
    // The two halves take one second each, so the check at half time meets the turning point.
    const auto inAndBack = [](const Ptr<Action>& action) { return sequence({action, action->reverse()}); };
    const struct {
        Ptr<Action> action;
        const char *half, *end;
    } cases[] = {
        {moveBy(2, {0, 250}), "10,145 x2,2 r0 t0 o100", "10,270 x2,2 r0 t0 o100"},
        {moveTo(2, {20, 40}), "15,30 x2,2 r0 t0 o100", "20,40 x2,2 r0 t0 o100"},
        {curveTo(2, {10, 100}, {90, 100}, {90, 20}), "50,80 x2,2 r0 t0 o100", "90,20 x2,2 r0 t0 o100"},
        {jumpTo(2, {20, 40}, 100, 1), "15,130 x2,2 r0 t0 o100", "20,40 x2,2 r0 t0 o100"},
        {rotateBy(2, 180), "10,20 x2,2 r90 t0 o100", "10,20 x2,2 r180 t0 o100"},
        {inAndBack(tiltBy(1, 60)), "10,20 x2,2 r0 t60 o100", "10,20 x2,2 r0 t0 o100"},
        {scaleTo(2, 1, 4), "10,20 x1.5,3 r0 t0 o100", "10,20 x1,4 r0 t0 o100"},
        {inAndBack(scaleBy(1, 1.1f)), "10,20 x2.2,2.2 r0 t0 o100", "10,20 x2,2 r0 t0 o100"},
        {fadeIn(2), "10,20 x2,2 r0 t0 o178", "10,20 x2,2 r0 t0 o255"},
        {fadeOut(2), "10,20 x2,2 r0 t0 o50", "10,20 x2,2 r0 t0 o0"},
        {blink(2, 2), "10,20 x2,2 r0 t0 o100 hidden", "10,20 x2,2 r0 t0 o100"},
        {easeIn(moveTo(2, {50, 20})), "20,20 x2,2 r0 t0 o100", "50,20 x2,2 r0 t0 o100"},
        {easeSineIn(rotateBy(2, 180)), "10,20 x2,2 r52.7208 t0 o100", "10,20 x2,2 r180 t0 o100"},
        {easeElasticInOut(moveBy(2, {8, 0})), "14,20 x2,2 r0 t0 o100", "18,20 x2,2 r0 t0 o100"},
        {sequence({setScaleStep(3), hideStep(), wait(1), showStep()}), "10,20 x3,3 r0 t0 o100",
         "10,20 x3,3 r0 t0 o100"},
    };
    for (const auto& each : cases) {
        const Ptr<Node> other = Node::create();
        scene->add(other);
        for (const Ptr<Node>& one : {node, other}) {
            one->setPosition(10, 20);
            one->setScale(2);
            one->setRotation(0);
            one->setOpacity(100);
        }
        node->run(each.action);
        // The copy is made after the original has started and runs beside it, so they must not
        // share any progress.
        other->run(each.action->copy());
        frames(1, 1);
        EXPECT_EQ(look(*node), each.half);
        frames(1, 1);
        EXPECT_EQ(look(*node), each.end);
        EXPECT_EQ(look(*other), each.end);
        EXPECT_EQ(node->actionCount() + other->actionCount(), 0);
    }
}

TEST_F(Running, SurplusTimeGoesIntoTheNextStep) {
    node->run(sequence({moveBy(0.3f, {3, 0}), tell("a"), together({wait(0.2f), moveBy(0.4f, {4, 0})}),
                        repeat(sequence({moveBy(0.1f, {1, 0}), tell("b")}), 3), moveBy(10, {10, 0})}));
    // One frame of two seconds passes through the whole sequence: 0.3 + 0.4 + 3 * 0.1 seconds give
    // 3 + 4 + 3, and the second left over takes the last move a tenth of its way, 1 more, to 11.
    frames(1, 2);
    EXPECT_THAT(told(story), ElementsAre("a", "b", "b", "b"));
    EXPECT_NEAR(node->position().x, 11, 1e-4);
}

TEST_F(Running, SeveralRunSideBySideAndMovesAddUp) {
    node->run(moveBy(1, {0, 30}));
    frames(1, 0.5f);
    node->run(moveBy(1, {0, 30}));
    node->run(fadeOut(1));
    EXPECT_EQ(node->actionCount(), 3);
    frames(2, 0.5f);
    // The second move starts at y = 15. Each adds its own 30, where moves that set a position
    // would overwrite each other.
    EXPECT_EQ(node->position().y, 60);
    EXPECT_EQ(node->opacity(), 0);
}

// A missing frame animation is repeated for ever: it must not hang the frame.
TEST_F(Running, WhatHasNoLengthIsRepeatedOnceAFrame) {
    node->run(repeat(tell("round")));
    node->run(repeat(sequence({}), 5));
    frames(3, 10);
    EXPECT_THAT(told(story), ElementsAre("round", "round", "round"));
}

// A tip's line removes itself, then its parent line, then calls back.
TEST_F(Running, InstantStepsStillRunWhenAnEarlierOneRemovedTheNode) {
    Ptr<Node> line = make<Telling<>>(story, "line");
    scene->add(line);
    // Throws away what was told when the line entered the scene.
    told(story);
    line->run(sequence({wait(1), removeSelf(), call([this] { node->removeFromParent(); }),
                        tell("called back"), wait(0.1f), tell("too late")}));
    // Now the scene holds the node, and after removeSelf() nothing but its running actions keeps
    // it until the instant steps are done. The next step with a length ends the sequence, although
    // the frame still has time for it.
    line = nullptr;
    frames(2, 5);
    EXPECT_THAT(told(story), ElementsAre("line leaves", "line is cleaned up", "called back", "line dies"));
    EXPECT_EQ(node->parent(), nullptr);
}

TEST_F(Running, CallbacksMayReplaceActionsAndHoldTheLastReference) {
    const auto soldier = [this] { return make<Telling<>>(story, "soldier"); };
    node->run(sequence({wait(1), callWithNode([shell = soldier(), this](Node* node) {
                            // This stops the very sequence whose callback is running. The captured
                            // soldier has to live until the callback returns, so that "lands"
                            // comes before "dies".
                            node->stopActions();
                            node->run(sequence({wait(1), tell("next")}));
                            shell->tell("lands");
                        })}));
    node->run(sequence({wait(2), tell("stopped")}));
    frames(1, 1);
    EXPECT_THAT(told(story), ElementsAre("soldier lands", "soldier dies"));
    frames(3, 1);
    EXPECT_THAT(told(story), ElementsAre("next"));

    // An action that has not run yet is dropped with its callback, which releases the soldier
    // without calling anything.
    node->run(call([shell = soldier()] {}));
    node->stopActions();
    EXPECT_THAT(told(story), ElementsAre("soldier dies"));
    node->run(call([shell = soldier()] {}));
    scene->removeAll();
    EXPECT_THAT(told(story), ElementsAre("soldier dies"));
}

// A dialog opens over the paused battle, and the tutorial's hand moves on.
TEST_F(Running, PausingAllActionsStopsOnlyThoseThatRun) {
    const Ptr<Node> hand = Node::create(), waiting = Node::create(), paused = Node::create();
    scene->add(hand, 0, 321654);
    scene->add(paused);
    paused->pause();
    for (const Ptr<Node>& each : {node, hand, waiting, paused}) each->run(moveBy(100, {100, 0}));
    node->schedule("timer", 1, [this](float) { story.push_back("timer"); });

    Actions& actions = Actions::get();
    const std::vector<Ptr<Node>> stopped = actions.pauseAll();
    // The list names the nodes this call has stopped: "waiting" is not on the stage, and "paused"
    // was paused before, so resuming the list can't wake it by mistake.
    EXPECT_THAT(stopped, ElementsAre(node, hand));
    EXPECT_THAT(actions.pauseAll(), IsEmpty());
    actions.resume(Stage::get().scene()->findTag(321654));
    scene->add(waiting);
    // The pause holds the actions that were running, not the node: a new move on the same node
    // runs, and so does its timer.
    node->run(moveBy(1, {0, 1}));
    frames(1, 1);
    EXPECT_EQ(node->position(), (Vec2{0, 1}));
    EXPECT_EQ(hand->position().x, 1);
    EXPECT_EQ(waiting->position().x, 1);
    EXPECT_THAT(told(story), ElementsAre("timer"));
    node->onEnter();  // by hand, as a dialog does it, or through the tree
    scene->add(Ptr<Node>(node));
    frames(1, 1);
    EXPECT_EQ(node->position().x, 0) << "a pause ends only by its own resume";
    // The list still contains the hand, which runs already. Resuming it twice changes nothing: it
    // moves one unit in each of the three frames.
    actions.resume(stopped);
    frames(1, 1);
    EXPECT_EQ(node->position().x, 1);
    EXPECT_EQ(hand->position().x, 3);
    EXPECT_EQ(paused->position().x, 0);
}

// An action begins with the frame that shows its start, whether an update or a touch has started it.
TEST_F(Running, ActionsStartedByAnUpdateTakeTheirFullTime) {
    node->scheduleOnce("start", 0.5f, [this](float) {
        node->run(sequence({tell("now"), moveBy(1, {1, 0})}));
    });
    frames(1, 0.5f);
    EXPECT_THAT(told(story), ElementsAre("now"));
    // The instant step runs in the frame of the update, but the move gets none of that frame's
    // time and begins with the next one.
    EXPECT_EQ(node->position().x, 0);
    frames(1, 0.5f);
    EXPECT_EQ(node->position().x, 0.5f);
}
