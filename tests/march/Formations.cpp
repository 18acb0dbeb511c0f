/*
 * Follows marches from the order to their end: how rows leave a building, spread, dodge, freeze,
 * wait, arrive or fall. The fixture puts up two buildings and notes each row's departure and each
 * march's end from messages, while rows() finds those on the way in the battle's view. Most tests
 * send soldiers, step the game by seconds and compare counts, so their step lengths depend on the
 * speed and the distance. Cases within one test end their battle before the next one puts up its
 * own.
 */
#include <gmock/gmock.h>

#include <numeric>

#include "MapStage.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ScreenMessages.h"
#include "game/battle/SoliderView.h"
#include "game/ui/BattleView.h"

using engine::Vec2;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr auto player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;
constexpr float speed = 50;  // map units per second

class Formations : public MapStage {
protected:
    Formations() {
        // Nobody breeds or shoots here.
        table("BuildAttr.csv", "1001,0,0,0,100,100,0,0,0,0,0,1,1,1\n");
        // The cast holds because this listener hears row departures alone; the same goes for the
        // one below.
        departures.react = [this](GameMessage* message) {
            departed.push_back(dynamic_cast<MessageRowDepart*>(message)->getCount());
        };
        ends.react = [this](GameMessage* message) {
            ended.push_back(dynamic_cast<MessageFormationOver*>(message)->getIsArrived());
        };
    }

    // Two buildings whose centres lie that far apart.
    void putUpTwo(int people, float distance = 300) {
        // Both centres lie at y 300, so the way is as long as the difference in x: 300 units take
        // six seconds.
        putUp({{.key = 1, .camp = player, .people = people, .at = {100, 300}},
               {.key = 2, .camp = computer, .people = 50, .at = {100 + distance, 300}}});
    }

    // The player must have a march under way, as an empty list has no first entry to look at.
    FormationV2& formation() const { return *camp(player).getFormationList().begin()->second; }

    // Those on the march, oldest first.
    std::vector<FormationV2Row*> rows() const {
        // These are borrowed from the view and good until a row leaves it, so ask again after a
        // step.
        std::vector<FormationV2Row*> found;
        for (const auto& child : battle.getBattleView()->childrenInOrder()) {
            if (auto* row = dynamic_cast<FormationV2Row*>(child.get())) found.push_back(row);
        }
        return found;
    }

    Listener departures{{MSG_ROW_DEPART}}, ends{{MSG_FORMATION_OVER}};
    std::vector<int> departed, ended;  // soldiers of each row; 1: fell on the way
};

TEST_F(Formations, LeaveInWholeRowsWhileThereAreSoldiers) {
    struct Case {
        int ordered, present;
        std::vector<int> rows;
    };
    // An order is rounded up to whole rows of six: 10 sends 12, and 1 sends 6. The soldiers
    // present are the limit: of 4 all go, and of 14 the last two make a short row.
    for (const Case& test : std::vector<Case>{
             {10, 20, {6, 6}}, {10, 4, {4}}, {14, 14, {6, 6, 2}}, {100, 12, {6, 6}}, {1, 6, {6}}}) {
        SCOPED_TRACE(text("%d of %d", test.ordered, test.present));
        // The listeners live through all cases, so their notes have to be emptied.
        departed.clear();
        ended.clear();
        putUpTwo(test.present);
        postMessage(MSG_MOVE, 1, 2, 7, 1, test.ordered);
        // Time for three rows to leave, but not for the first to arrive: it has walked 150 of 300
        // units at most.
        step(3);
        EXPECT_EQ(departed, test.rows);
        const int marching = std::accumulate(departed.begin(), departed.end(), 0);
        EXPECT_EQ(build(1).getOwnPeople(), test.present - marching);
        // Those on the march still belong to the camp: of 20, 8 are in the building and 12 on the
        // way.
        EXPECT_EQ(camp(player).getAllUnit(), test.present);
        EXPECT_FALSE(build(1).checkStatus(EBUILD_STATUS_Sending));
        step(6);
        // Each soldier who arrives costs the defenders one: 12 leave 38 of 50.
        EXPECT_EQ(build(2).getOwnPeople(), 50 - marching);
        EXPECT_THAT(ended, ElementsAre(0));
        EXPECT_THAT(camp(player).getFormationList(), IsEmpty());
        EXPECT_THAT(rows(), IsEmpty());
        game.preEndGame();
    }
}

TEST_F(Formations, KeepTheDistanceBetweenTheirRows) {
    putUpTwo(50);
    const auto formation = FormationV2::create(7, 100, 1, 2);
    EXPECT_FALSE(formation->checkProducer(1)) << "without speed";
    formation->setSpeed(speed);
    // Three rows are due by now and are handed out one per call, the last two without further
    // time. Another 0.1 seconds isn't enough for a fourth.
    EXPECT_TRUE(formation->checkProducer(0.7f)) << "only one row per frame";
    EXPECT_TRUE(formation->checkProducer(0)) << "but no time is lost";
    EXPECT_TRUE(formation->checkProducer(0));
    EXPECT_FALSE(formation->checkProducer(0.1f));
    // Without an id, without soldiers or with the same building at both ends there is no
    // formation, and callers get null.
    EXPECT_EQ(FormationV2::create(0, 10, 1, 2), nullptr);
    EXPECT_EQ(FormationV2::create(7, 0, 1, 2), nullptr);
    EXPECT_EQ(FormationV2::create(7, 10, 1, 1), nullptr) << "no way";
}

// Rows open their ranks over the first 30 units, or the first third, and close them over the last.
TEST_F(Formations, OpenTheirRanksOnTheWay) {
    struct Case {
        float distance, walked, halfWidth, depth;
    };
    // At 15 of 30 units the row has half of its full 70. The depth grows to 25 at 30 units and
    // shrinks to 0 in the middle of the way: at 32 it is 25 * 118 / 120 = 24.6. Beyond the middle
    // it is the same with a minus. On 60 units a third is 20, so 10 units give half the width.
    for (const Case& test : std::vector<Case>{{300, 15, 35, 12.5f},
                                              {300, 32, 70, 24.6f},
                                              {300, 150, 70, 0},
                                              {300, 268, 70, -24.6f},
                                              {300, 285, 35, -12.5f},
                                              {60, 10, 35, 8.3f},
                                              {60, 30, 70, 0},
                                              {60, 50, 35, -8.3f}}) {
        SCOPED_TRACE(text("%g of %g", test.walked, test.distance));
        putUpTwo(6, test.distance);
        send(1, 2);
        while (rows().empty()) step();
        while (rows()[0]->position().x - 100 < test.walked) step();
        // The loop above stops at the first frame on or past the wanted place, so the row may be a
        // little farther on; hence the leeway.
        EXPECT_NEAR(rows()[0]->getRadiusA(), test.halfWidth, 3);
        EXPECT_NEAR(rows()[0]->getRadiusB(), test.depth, 1.5);
        game.preEndGame();
    }
}

TEST_F(Formations, FightOrHelpWhoeverHoldsTheirTarget) {
    // Three rows of six. The first one fights, the other two arrive after the building has changed
    // hands.
    putUpTwo(18);
    Listener arrivals({MSG_FIGHT, MSG_TRANSFORM});
    send(1, 2);
    while (arrivals.received.empty()) step();
    EXPECT_THAT(arrivals.received, ElementsAre(MSG_FIGHT));
    EXPECT_TRUE(build(2).checkStatus(EBUILD_STATUS_BeAttack));
    EXPECT_EQ(formation().getDstCamp(), computer);
    camp(player).occupyBuild(&build(2), true);
    // The march keeps its target but goes by whoever holds it now.
    EXPECT_EQ(formation().getCurDstCamp(), player);
    // Read after the change of hands, so that the difference comes from the two later rows alone.
    const int before = build(2).getOwnPeople();
    step(2);
    EXPECT_THAT(arrivals.received, ElementsAre(MSG_FIGHT, MSG_TRANSFORM, MSG_TRANSFORM));
    EXPECT_EQ(build(2).getOwnPeople(), before + 12);
    // Helpers don't renew the mark of an attack, and it has worn off by now.
    EXPECT_FALSE(build(2).checkStatus(EBUILD_STATUS_BeAttack));
}

TEST_F(Formations, GetNoMoreSoldiersFromALostBuilding) {
    putUpTwo(50);
    send(1, 2);
    step(1.2f);
    EXPECT_THAT(departed, ElementsAre(6, 6));
    // The building is lost between two rows. The 12 who are out march on, but nobody follows them.
    camp(computer).occupyBuild(&build(1), true);
    step(1);
    EXPECT_THAT(departed, ElementsAre(6, 6));
    EXPECT_EQ(formation().getAliveEntityCount(), 12);
    // Enough for the rest of the way. The march ends as one that arrived.
    step(8);
    EXPECT_EQ(build(2).getOwnPeople(), 50 - 12);
    EXPECT_THAT(ended, ElementsAre(0));
}

TEST_F(Formations, EndWithTheirLastSoldier) {
    putUpTwo(8);
    send(1, 2);
    step(2);
    std::vector<Solider*> soldiers;
    // Two seconds are 100 units at most, so the rows of six and two lie well inside this ellipse.
    camp(player).getAliveSoliderListInEllipse({150, 300}, 200, 200, soldiers);
    ASSERT_EQ(soldiers.size(), 8u);
    // Spares the first: one soldier is enough to keep the march alive.
    for (size_t i = 1; i < soldiers.size(); ++i) soldiers[i]->doDead();
    step();
    EXPECT_EQ(formation().getAliveEntityCount(), 1);
    EXPECT_EQ(camp(player).getAliveSoliderInEllipse({150, 300}, 200, 200), soldiers[0]);
    soldiers[0]->doDead();
    step(0.1f);
    // With nobody left the march ends on its way, takes its rows out of the view and leaves the
    // target untouched.
    EXPECT_THAT(ended, ElementsAre(1));
    EXPECT_THAT(rows(), IsEmpty());
    EXPECT_EQ(build(2).getOwnPeople(), 50);
}

TEST_F(Formations, StandStillWhileTheyAreFrozen) {
    putUpTwo(50);
    send(1, 2);
    step(0.6f);
    ASSERT_EQ(rows().size(), 1u);
    // Lasts one second and holds the rows that are out now, not those that set off later.
    camp(player).freezeAllFormation(1);
    const Vec2 frozen = rows()[0]->position();
    const auto sprite = rows()[0]->getSlots()[0]->getEntity()->getView()->childrenInOrder().at(0);
    EXPECT_FALSE(sprite->isActive()) << "their legs stand still, too";
    step(0.7f);
    ASSERT_EQ(rows().size(), 2u);
    EXPECT_EQ(rows()[0]->position(), frozen);
    EXPECT_GT(rows()[1]->position().x, 100) << "the later row marches on";

    // An order may come back from a match's server long after its formation has set off without it.
    formation().resumeByTimer();
    // 0.9 seconds of the freeze have passed. Resuming ends a wait for the server but not a freeze.
    step(0.2f);
    EXPECT_EQ(rows()[0]->position(), frozen);
    // Now it is 1.2 seconds, and the freeze is over.
    step(0.3f);
    EXPECT_GT(rows()[0]->position().x, frozen.x);
    EXPECT_TRUE(sprite->isActive());

    // Who has ordered a march but not sent a row yet stands nowhere.
    const auto ice = [this] {
        const auto children = battle.getBattleView()->childrenInOrder();
        return std::count_if(children.begin(), children.end(),
                             [](const auto& child) { return child->name() == "fla_bingdong"; });
    };
    // Ordered right before the freeze, so that no row of this march is out when the ice is put
    // down.
    send(2, 1);
    postMessage(MSG_FREEZE);
    step();
    EXPECT_EQ(ice(), 1);
}

TEST_F(Formations, WaitForTheServerOnlyForAWhile) {
    putUpTwo(50);
    send(1, 2);
    step(0.6f);
    formation().pauseByTimer(0.3f);
    // The longer wait counts, and the two don't add up: after 0.4 seconds they stand, after 0.6
    // they walk.
    formation().pauseByTimer(0.5f);
    const Vec2 place = rows()[0]->position();
    step(0.4f);
    EXPECT_EQ(rows()[0]->position(), place);
    // No second row has left during the wait either.
    EXPECT_EQ(formation().getAliveEntityCount(), 6);
    step(0.2f);
    EXPECT_GT(rows()[0]->position().x, place.x);
}

TEST_F(Formations, DodgeWhatStandsInTheirWay) {
    table("BuildIns.csv", "1,0,1001,5,6,1,1,0,0,0,0,0\n2,0,1001,5,50,2,2,0,0,0,0,0\n");
    table("CheckPoint.csv", "1010,x,1,1,0,0,0,0,0,0,0,1,0,0,back,battle,0,0,0,0,0,0,0,0,x,x\n");
    loadTables();
    struct Case {
        std::string type;
        engine::Rect box;
        bool visible, dodged;
    };
    // Reaches from y 280 to 340 and so lies across the line at y 300 between the two centres.
    const engine::Rect onTheWay = {{180, 280}, {30, 60}};
    // Obstacles and other buildings are dodged, but not what is hidden, nor way points. The last
    // box begins at y 351, beside the ranks.
    for (const Case& test : std::vector<Case>{{"OC", onTheWay, true, true},
                                              {"BD", onTheWay, true, true},
                                              {"OC", onTheWay, false, false},
                                              {"WP", onTheWay, true, false},
                                              {"OC", {{180, 351}, {30, 60}}, true, false}}) {
        SCOPED_TRACE(test.type + text(" %g", test.box.origin.y));
        writeMap({{1, "BD", {{70, 280}, {60, 40}}, "2", 0, 1},
                  {2, "BD", {{470, 280}, {60, 40}}, "", 0, 2},
                  {3, test.type, test.box}});
        enter();
        map.getMapObject(3)->setVisible(test.visible);
        send(1, 2);
        bool dodged = false;
        // Runs until the first soldiers arrive and fight, so the row has to get there for the loop
        // to end.
        while (build(2).getOwnPeople() == 50) {
            step();
            for (FormationV2Row* row : rows()) {
                for (const auto& slot : row->getSlots()) {
                    // The logical position is the place in the ranks, the real one where the
                    // soldier walks. One difference in one frame is enough.
                    dodged |= slot->getRealPosition() != slot->getLogicalPosition();
                }
            }
        }
        EXPECT_EQ(dodged, test.dodged);
        game.preEndGame();
    }
}

TEST_F(Formations, FollowAWayThatBends) {
    // Prepares the two buildings with their soldiers. That battle ends at once, so that the map
    // below can take the place of its own.
    putUpTwo(6);
    game.preEndGame();
    // Building 1 leads to 2 through the point at (200, 500): 224 and 361 units instead of 400
    // straight ahead.
    writeMap({{1, "BD", {{70, 280}, {60, 40}}, "3", 0, 1},
              {2, "BD", {{470, 280}, {60, 40}}, "", 0, 2},
              {3, "WP", {{200, 500}, {}}, "2"}});
    enter();
    send(1, 2);
    // The bend is 224 units away, about 4.5 seconds. On the straight way y would stay at 300.
    step(5);
    EXPECT_GT(rows().at(0)->position().y, 450);
    // 15 seconds are good for 750 units, more than the 585 of the whole way.
    step(10);
    EXPECT_EQ(build(2).getOwnPeople(), 44);
}

// Random orders of four camps, to the last soldier.
TEST_F(Formations, RepeatWithTheSameSeed) {
    // Plays half a minute with an order every half second and returns the outcome as plain numbers
    // to compare.
    const auto play = [this](unsigned seed) {
        std::vector<Place> places;
        for (int i = 0; i < 12; ++i) {
            places.push_back({.key = i + 1,
                              .camp = static_cast<eCampType>(i % 4),
                              .people = 40,
                              .at = {100 + 300.0f * (i % 4), 100 + 200.0f * (i / 4)}});
        }
        // The orders below are drawn from engine::Random, so the seed decides them as well as what
        // chance does in the battle.
        putUp(places, "1,0,0,0,0", seed);
        for (int i = 0; i < 60; ++i) {
            send(engine::Random::integer(1, 12), engine::Random::integer(1, 12), 50);
            step(0.5f);
        }
        std::vector<float> state;
        for (const auto& [key, each] : battle.getBuildList()) {
            // Packs soldiers and camp into one number, which works as the camps stay below 10: 40
            // soldiers of camp 2 give 402.
            state.push_back(static_cast<float>(each->getOwnPeople() * 10 + each->getCamp()));
        }
        for (const FormationV2Row* row : rows()) {
            state.insert(state.end(), {row->position().x, row->position().y, row->getRadiusA()});
        }
        game.preEndGame();
        return state;
    };
    const auto first = play(5);
    // More than one number for each building: some rows are still out, and their places are
    // compared, too.
    EXPECT_GT(first.size(), 12u);
    // Compared without leeway, so even a rounding difference in a row's place would show.
    EXPECT_EQ(play(5), first);
    // Another seed has to end differently, or the equality above would prove nothing.
    EXPECT_NE(play(6), first);
}

}  // namespace
