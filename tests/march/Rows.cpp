/*
 * Checks a row of soldiers by itself, driving it by hand instead of through a battle. A row walks
 * along path steps and turns on the way, while its slots spread into a V, dodge obstacles and
 * carry the soldiers. Two kinds of coordinates meet here: getRealPosition of a slot is relative to
 * the row and turns with it, while the soldiers' own positions and the map objects are in the
 * world. The fixture loads a map with two way points first, then each test makes its row.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "MapStage.h"
#include "game/battle/SoliderView.h"

using engine::Vec2;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

constexpr float degree = 3.14159265f / 180;

// A row of the player's soldiers that stands at the origin and looks to the right, on a way of 1000.
class Rows : public MapStage {
protected:
    Rows() { loadMap({{1, "WP", {}}, {2, "WP", {{1000, 0}, {}}}}, "true"); }
    // The map handler outlives the fixture, so the way points are taken out again for whatever
    // test comes next.
    ~Rows() override { map.cleanMapData(); }

    // The step has the same direction at both ends, so the row doesn't turn unless a test sets
    // another step. The member keeps only the latest formation.
    engine::Ptr<FormationV2Row> makeRow(int soldiers) {
        formation = FormationV2::create(1, soldiers, 1, 2);
        formation->setSrcCamp(ECAMP_TYPE_Player);
        formation->setDstCamp(ECAMP_TYPE_Computer1);
        auto row = FormationV2Row::create(formation, soldiers);
        row->setPathStep(0, {0, 0}, {1000, 0}, {1, 0}, {1, 0}, 1000);
        return row;
    }

    // Half width and depth at once; states other than marching put everybody in his place.
    static void shape(FormationV2Row& row, float a, float b) {
        // With a time of one second the two speeds are added in full to the present half width and
        // depth, which the row then bounds.
        row.updateSlot(1, a, b, FormationV2Row::leaving);
    }

    engine::Ptr<FormationV2> formation;
};

// The slots are compared in the row's own coordinates; the tolerance allows for expected values
// rounded to three decimals.
MATCHER_P(At, expected, "") {
    return std::abs(arg->getRealPosition().x - expected.x) < 0.01f &&
           std::abs(arg->getRealPosition().y - expected.y) < 0.01f;
}

TEST_F(Rows, StandInAV) {
    auto row = makeRow(6);
    // The half width stops at 70, and six soldiers divide the whole 140 into seven parts of 20, so
    // the first stands at -70 + 20 = -50. The depth of 25 shrinks evenly towards the ends: 25 * (1
    // - 50 / 70) = 7.143 there and 25 * (1 - 10 / 70) = 21.429 next to the middle.
    const std::vector<Vec2> open = {{-50, 7.143f}, {-30, 14.286f}, {-10, 21.429f},
                                    {10, 21.429f}, {30, 14.286f},  {50, 7.143f}};
    shape(*row, 500, 25);
    EXPECT_THAT(row->getSlots(),
                ElementsAre(At(open[0]), At(open[1]), At(open[2]), At(open[3]), At(open[4]), At(open[5])));
    shape(*row, 0, -500);
    EXPECT_EQ(row->getRadiusA(), 70);
    EXPECT_EQ(row->getRadiusB(), -25);
    EXPECT_THAT(row->getSlots().front(), At(Vec2{-50, -7.143f})) << "points backwards";
    shape(*row, -70, 0);
    EXPECT_THAT(row->getSlots(), testing::Each(At(Vec2{0, -25}))) << "closed";

    auto single = makeRow(1);
    shape(*single, 70, 25);
    EXPECT_THAT(single->getSlots(), ElementsAre(At(Vec2{0, 25})));
}

TEST_F(Rows, TurnTheShorterWay) {
    struct Case {
        float from, to, difference, newFrom, newTo;  // degrees
    };
    // If the direct way is longer than a half turn, the negative angle gets 360 added in place:
    // 170 to -170 becomes 170 to 190, a turn of 20, and -80 to 170 becomes 280 to 170, a turn of
    // -110. An input beyond a half turn gives 0 and leaves both angles alone.
    for (const Case& test : std::vector<Case>{{10, 80, 70, 10, 80},
                                              {80, 100, 20, 80, 100},
                                              {10, -80, -90, 10, -80},
                                              {170, -170, 20, 170, 190},
                                              {-170, 170, -20, 190, 170},
                                              {10, -100, -110, 10, -100},
                                              {80, -170, 110, 80, 190},
                                              {-170, 80, -110, 190, 80},
                                              {-100, 10, 110, -100, 10},
                                              {-10, 100, 110, -10, 100},
                                              {-80, 170, -110, 280, 170},
                                              {100, -10, -110, 100, -10},
                                              {170, -80, 110, 170, 280},
                                              {-80, -100, -20, -80, -100},
                                              {45, 180, 0, 45, 180},  // just above a half turn, as a float
                                              {200, 10, 0, 200, 10}}) {
        // These are variables because the call rewrites them, and the new values are checked
        // below.
        float from = test.from * degree, to = test.to * degree;
        const std::string what = text("%g to %g", test.from, test.to);
        EXPECT_NEAR(FormationV2Row::CalculateAngleDiff(from, to) / degree, test.difference, 1e-3) << what;
        EXPECT_NEAR(from / degree, test.newFrom, 1e-3) << what;
        EXPECT_NEAR(to / degree, test.newTo, 1e-3) << what;
    }
}

TEST_F(Rows, EndExactlyOnTheEndOfTheirStep) {
    struct Case {
        Vec2 end;
        float seconds;
        int updates;
    };
    // The last update places the row and moves nobody in it.
    for (const Case& test : std::vector<Case>{{{11.5f, 0}, 0.1f, 3}, {{0, 33}, 1, 2}, {{0, 0}, 1, 1}}) {
        // At 50 per second an update of 0.1 covers 5, so 11.5 takes two full updates and a shorter
        // third. A step of no length is over before the first update. The width would grow by 10
        // per second, so an unchanged width shows that the last update left the slots alone.
        auto row = makeRow(2);
        row->setPathStep(0, {0, 0}, test.end, {1, 0}, {1, 0}, test.end.length());
        const auto update = [&] { row->update(test.seconds, 50, 10, 0, FormationV2Row::leaving); };
        for (int i = 1; i < test.updates; ++i) update();
        EXPECT_EQ(row->isPathStepOver(), test.end == Vec2());
        const float width = row->getRadiusA();
        update();
        EXPECT_EQ(row->getRadiusA(), width);
        EXPECT_TRUE(row->isPathStepOver());
    }
}

TEST_F(Rows, TurnWhileTheyWalkAndKeepTheirSoldiersUpright) {
    auto row = makeRow(2);
    row->setPathStep(0, {0, 0}, {0, 100}, {0.6f, 0.8f}, {-0.6f, 0.8f}, 100);
    const SoliderView& view = *row->getSlots()[0]->getEntity()->getView();
    EXPECT_LT(view.order(), row->getSlots()[1]->getEntity()->getView()->order()) << "the lower one in front";
    // 15 updates of 0.1 at speed 50 cover 75 of the 100, hence three quarters of the turn. By then
    // the row looks to the left, so the pictures are mirrored and the other soldier is the lower
    // one, in front.
    for (int i = 0; i < 15; ++i) row->update(0.1f, 50, 0, 0, FormationV2Row::marching);
    const float angle = std::atan2(0.8f, 0.6f), end = std::atan2(0.8f, -0.6f);
    EXPECT_NEAR(row->getFaceDirection().angle(), angle + (end - angle) * 0.75f, 1e-3);
    EXPECT_NEAR(view.rotation() + row->rotation(), 0, 1e-3);
    EXPECT_GT(view.order(), row->getSlots()[1]->getEntity()->getView()->order());
    const auto& picture = dynamic_cast<const engine::Sprite&>(*view.childrenInOrder()[0]);
    EXPECT_TRUE(picture.isFlippedX());
    row->setPathStep(0, {0, 100}, {100, 100}, {1, 0}, {1, 0}, 100);
    EXPECT_FALSE(picture.isFlippedX());
}

TEST_F(Rows, DodgeWhatTheyWalkInto) {
    auto row = makeRow(1);
    const FormationV2Slot& slot = *row->getSlots()[0];
    // The row's x axis points down here: an object above its soldier lies at a smaller x.
    const auto above = MapObject::create(3, MapObject::obstacle, {-50, -1}, {100, 40}, 0);
    const auto alsoAbove = MapObject::create(4, MapObject::obstacle, {-50, -2}, {100, 80}, 0);
    const auto below = MapObject::create(5, MapObject::obstacle, {-50, -39}, {100, 40}, 0);
    const auto walk = [&] { row->updateSlot(0.1f, 0, 0, FormationV2Row::marching); };

    // The object reaches from y -1 to 39 and the soldier stands at 0, just inside its lower edge.
    // One walk of 0.1 moves him 5 down, which is enough to leave it.
    row->doCollision(above, true);
    walk();
    EXPECT_FLOAT_EQ(slot.getRealPosition().x, 5) << "50 per second, away from its centre";
    row->doCollision(above, true);
    EXPECT_EQ(slot.getDodgeSpeed(), 0) << "out of it";
    walk();
    EXPECT_FLOAT_EQ(slot.getRealPosition().x, 0) << "back again";

    row->doCollision(above, true);
    // The objects add up by side: a second one above raises the speed from 50 to 70, and one above
    // and one below cancel out. Passing false takes an object out again.
    row->doCollision(alsoAbove, true);
    EXPECT_EQ(slot.getDodgeSpeed(), 70) << "two at once";
    row->doCollision(alsoAbove, false);
    row->doCollision(below, true);
    EXPECT_EQ(slot.getDodgeSpeed(), 0) << "from both sides";
    row->doCollision(below, false);
    EXPECT_EQ(slot.getDodgeSpeed(), 50);
    row->updateSlot(0.1f, 0, 0, FormationV2Row::arriving);
    EXPECT_EQ(slot.getRealPosition(), Vec2()) << "not near the ends of the way";
}

TEST_F(Rows, AreFoundByTheirSoldiers) {
    auto row = makeRow(6);
    shape(*row, 70, 0);  // at y 50 down to -50
    std::vector<Solider*> found;
    // The soldiers stand 20 apart at x 0. Those at y 30 and 10 lie inside, as (30 / 40)² + (10 /
    // 20)² = 0.81 is below 1; the one at 50 is 30 away from the centre in height, more than the 20
    // allowed.
    row->getEntityListInEllipseRange({30, 20}, 40, 20, found, {});
    EXPECT_THAT(found, ElementsAre(row->getSlots()[1]->getEntity(), row->getSlots()[2]->getEntity()));
    EXPECT_EQ(row->getEntityInEllipseRange({30, 20}, 40, 20, [&](Solider* each) { return each != found[0]; }),
              found[1]);
    EXPECT_EQ(row->getEntityInEllipseRange({30, 20}, 0, 20, {}), nullptr);
    EXPECT_EQ(row->getEntityInEllipseRange({200, 0}, 60, 60, {}), nullptr);

    found[0]->doDead();
    // Death is final: a status added later must not replace it.
    found[0]->addStatus(Solider::arrived);
    EXPECT_TRUE(found[0]->checkStatus(Solider::dead));
    EXPECT_FALSE(found[0]->getView()->childrenInOrder()[0]->isVisible());
    EXPECT_TRUE(found[0]->getView()->findName("fla_ghost"));
    EXPECT_FALSE(found[0]->checkStatus(0));
    row->calculateAliveEntity();
    EXPECT_EQ(row->getAliveEntityCount(), 5);
}

TEST_F(Rows, MoveAgainWhenEveryPauseIsOver) {
    auto row = makeRow(1);
    const auto walks = [&row] {
        const Vec2 before = row->position();
        row->update(0.1f, 50, 0, 0, FormationV2Row::marching);
        return row->position() != before;
    };
    row->doResume();  // one too many doesn't count
    for (int i = 0; i < 3; ++i) row->doPause();
    // Pauses are counted, so the row still stands with three, two and one of them left and walks
    // only after the third resume.
    for (int i = 0; i < 3; ++i) {
        EXPECT_FALSE(walks());
        row->doResume();
    }
    EXPECT_TRUE(walks());
}

// A shell on its way holds its soldier when the row is long gone.
TEST_F(Rows, GiveTheirSoldiersUpWithTheView) {
    auto row = makeRow(2);
    const auto layer = engine::Node::create();
    layer->add(row);
    // This reference keeps the soldier alive beyond the row. At the end it has to be the only one
    // left, and he must be able to die without a view.
    const engine::Ptr<Solider> solider = row->getSlots()[0]->getEntity();
    row->setPosition(30, 0);
    EXPECT_EQ(solider->getPosition(), (Vec2{30, 0}));
    layer->remove(row);
    EXPECT_TRUE(row->getSlots().empty());
    row = nullptr;
    EXPECT_EQ(solider->getPosition(), Vec2());
    EXPECT_EQ(solider->references(), 1);
    solider->doDead();
    EXPECT_EQ(Solider::create(ECAMP_TYPE_Player, ECAMP_TYPE_None), nullptr);
}

}  // namespace
