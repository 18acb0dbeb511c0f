/*
 * Plays fingers on the battle layer and checks which marching orders come out and what the arrow
 * and the two target marks show meanwhile. The fixture listens for MSG_MOVE and writes each order
 * down as text, so a test drags, steps and compares lists. A drag belongs to one finger and to the
 * building where it began; it must survive an exchange of its buildings, but end with a cancelled
 * touch, a conquest or the end of the battle. The last test leaves the battle aside and measures
 * the arrow alone.
 */
#include <gmock/gmock.h>

#include "ViewStage.h"
#include "engine/core/Log.h"
#include "game/ui/ArrowWidget.h"
#include "game/ui/PropsControl.h"

using engine::TouchPhase;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// These match the places in putUpFour: buildings 1, 2 and 3, and a spot far from all four. They
// have to be changed together.
constexpr engine::Vec2 own = {200, 200}, ownToo = {200, 600}, foreign = {1000, 200}, ground = {600, 400};

class Dragging : public ViewStage {
protected:
    Dragging() {
        orders.react = [this](GameMessage* message) {
            // The unchecked cast holds because the listener is subscribed to MSG_MOVE alone.
            const auto* move = static_cast<MessageMove*>(message);
            sent.push_back(
                text("%d to %d: %g", move->getFromBuild(), move->getToBuild(), move->getNumValue()));
        };
    }
    Listener orders{{MSG_MOVE}};
    std::vector<std::string> sent;
};

TEST_F(Dragging, SendsTheChosenShare) {
    putUpFour();
    battle.setOutputPercent(50);
    struct Case {
        engine::Vec2 from, to;
        std::string order;
    };
    // Between buildings 3 and 4, which stand 100 apart, the nearer one wins: 40 above building 3
    // is 60 from building 4, while 60 above it is only 40 from building 4. The four empty orders
    // are drags to open ground, back to the start, from a foreign building and from open ground.
    const std::vector<Case> cases = {{own, foreign, "1 to 3: 50"},
                                     {own, ownToo, "1 to 2: 50"},
                                     {own + engine::Vec2{90, 0}, foreign, "1 to 3: 50"},
                                     {own, foreign + engine::Vec2{0, 40}, "1 to 3: 50"},
                                     {own, foreign + engine::Vec2{0, 60}, "1 to 4: 50"},
                                     {own, ground, ""},
                                     {own, own, ""},
                                     {foreign, own, ""},
                                     {ground, foreign, ""}};
    for (const Case& test : cases) {
        sent.clear();
        // A drag only raises touches; the step after it lets the order reach the listener.
        drag(test.from, test.to);
        step();
        EXPECT_EQ(sent, test.order.empty() ? std::vector<std::string>() : std::vector{test.order});
    }
    layer().setEnbelTouch(false);
    sent.clear();
    drag(own, foreign);
    step();
    EXPECT_THAT(sent, IsEmpty());
}

TEST_F(Dragging, ShowsWhereItLeads) {
    putUpFour();
    engine::Skeleton *arrow = find(*scene, "fla_Battle_arrow_tou"),
                     *ownMark = find(*scene, "fla_youxidingwei"),
                     *otherMark = find(*scene, "fla_youxidingweiB");
    const auto shown = [&] {
        return std::vector{arrow->isVisible(), ownMark->isVisible(), otherMark->isVisible()};
    };
    touch(TouchPhase::began, own);
    // At 60 from its centre the finger has not left the building yet, so no arrow is shown.
    touch(TouchPhase::moved, own + engine::Vec2{60, 0});
    EXPECT_THAT(shown(), ElementsAre(false, false, false));
    touch(TouchPhase::moved, ground);
    EXPECT_THAT(shown(), ElementsAre(true, false, false));
    touch(TouchPhase::moved, foreign);
    EXPECT_THAT(shown(), ElementsAre(true, false, true));
    EXPECT_EQ(otherMark->position(), (foreign + engine::Vec2{0, 40}));
    // Moving straight from a foreign target to an own one must swap the marks, not add the second.
    touch(TouchPhase::moved, ownToo);
    EXPECT_THAT(shown(), ElementsAre(true, true, false));
    touch(TouchPhase::cancelled, ownToo);
    EXPECT_THAT(shown(), ElementsAre(false, false, false));
    step();
    EXPECT_THAT(sent, IsEmpty());
}

// An exchange puts a new object in the building's place.
TEST_F(Dragging, OutlivesItsBuildings) {
    putUpFour();
    touch(TouchPhase::began, own);
    touch(TouchPhase::moved, ownToo);
    battle.doChangeBuildType(1, EBUILD_TYPE_Turret);
    battle.doChangeBuildType(2, EBUILD_TYPE_Turret);
    touch(TouchPhase::ended, ownToo);
    step();
    // The order names both buildings by key, so the drag must not hold on to the objects it
    // started with.
    EXPECT_THAT(sent, ElementsAre("1 to 2: 100"));

    touch(TouchPhase::began, own);
    touch(TouchPhase::moved, foreign);
    camp(computer).occupyBuild(&build(1), true);
    touch(TouchPhase::ended, foreign);
    step();
    // Still only the order from before: building 1 changed hands during the drag, and its former
    // owner may not send from it.
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(Dragging, BelongsToOneFinger) {
    putUpFour();
    touch(TouchPhase::began, own);
    touch(TouchPhase::began, ownToo, 2);
    touch(TouchPhase::moved, foreign);
    // A whole drag by a third finger while the first one holds the arrow; it must leave no order.
    drag(ownToo, foreign, 3);
    touch(TouchPhase::ended, foreign);
    step();
    EXPECT_THAT(sent, ElementsAre("1 to 3: 100"));
    // The second finger went down during the first one's drag and has stayed there. Once the first
    // is done, its next move takes up a drag from building 2.
    touch(TouchPhase::moved, foreign, 2);
    touch(TouchPhase::ended, foreign, 2);
    step();
    EXPECT_THAT(sent, ElementsAre("1 to 3: 100", "2 to 3: 100"));

    // Ways for a drag to stop without the finger being lifted. If the first finger kept its hold,
    // the second one's drag would send nothing.
    const std::vector<std::function<void()>> ends = {
        [] { touch(TouchPhase::cancelled, ground); },
        [this] { camp(computer).occupyBuild(&build(1), true); },
        [this] {
            game.preEndGame();
            putUpFour();
        },
    };
    for (const auto& end : ends) {
        touch(TouchPhase::began, own);
        touch(TouchPhase::moved, ground);
        end();
        // Drops whatever the ending itself sent. The drag that follows starts at building 2, which
        // is the player's after each of the endings.
        sent.clear();
        drag(ownToo, foreign, 2);
        step();
        EXPECT_THAT(sent, ElementsAre("2 to 3: 100"));
    }
}

// Fingers and messages still arrive after the battle.
TEST_F(Dragging, EndsWithTheBattle) {
    putUpFour();
    const int children = scene->childCount();
    touch(TouchPhase::began, own);
    touch(TouchPhase::moved, foreign);
    // Posted with no step before the battle ends, so that they are still waiting at that point.
    postMessage(MSG_FREEZE);
    postMessage(MSG_COOKING, 1, 1);
    postMessage(MSG_BUILD_ATTACT, 3);
    game.preEndGame();
    std::string complaints;
    engine::setLogListener([&](const std::string& line) {
        if (line.starts_with("[warn") || line.starts_with("[err")) complaints += line + '\n';
    });
    touch(TouchPhase::moved, ground);
    touch(TouchPhase::ended, ground);
    layer().playPropAni(EPROP_TYPE_AddTime, {});
    layer().showMorale(player, 1);
    step();
    // The listener refers to a local string and must be gone before the test returns.
    engine::setLogListener(nullptr);
    EXPECT_EQ(complaints, "");
    putUpFour();
    // A second battle may not add a further arrow or mark to the scene.
    EXPECT_EQ(scene->childCount(), children);
    EXPECT_FALSE(find(*scene, "fla_Battle_arrow_tou")->isVisible());
    drag(own, foreign);
    step();
    // A single order also proves that the drag cut off by the end of the first battle sent none.
    EXPECT_THAT(sent, ElementsAre("1 to 3: 100"));
}

TEST_F(Dragging, StretchesAndTurnsTheArrow) {
    const auto arrow = ArrowWidget::create();
    const engine::Skeleton* figure = find(*arrow, "fla_Battle_arrow_tou");
    struct Case {
        engine::Vec2 way;
        bool onTarget;
        float length, rotation;
    };
    // One arrow serves all cases, so their order matters. On a target the arrow stops 10 short,
    // 190 for a way of 200. A way of 80 still counts, but 79.9 is too short and leaves the arrow
    // as the case before set it, at 80 and -180.
    const std::vector<Case> cases = {{{200, 0}, false, 200, 0},   {{200, 0}, true, 190, 0},
                                     {{0, 100}, false, 100, -90}, {{0, -100}, false, 100, 90},
                                     {{-80, 0}, false, 80, -180}, {{79.9f, 0}, false, 80, -180}};
    for (const Case& test : cases) {
        arrow->stat2end({10, 20}, engine::Vec2{10, 20} + test.way, test.onTarget);
        EXPECT_TRUE(figure->isVisible());
        EXPECT_FLOAT_EQ(arrow->scaleX() * figure->size().width, test.length);
        EXPECT_NEAR(arrow->rotation(), test.rotation, 0.001f);
    }
}

}  // namespace
