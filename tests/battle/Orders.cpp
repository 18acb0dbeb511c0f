/*
 * Follows marching soldiers from the order to their end: how many leave, what they do on arrival,
 * and what turrets, frost and the saucer do to them on the way. Each test places the buildings so
 * far apart that the march is either over or still under way when it looks. onTheMarch() is the
 * common measure, since soldiers leave that count by arriving or by dying.
 */
#include <gmock/gmock.h>

#include "BattleStage.h"
#include "game/basic/BattleMessages.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr auto player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;

class Orders : public BattleStage {
protected:
    Orders() {
        table("BuildAttr.csv",
              "1001,0,0,0,100,100,0,0,0,5,10,1,1,1\n"
              "2001,0,0,0,50,100,0,150,2,0,0,1,1,1\n");
        table("PropAttr.csv",
              "6,6,x,5030,10,x,0,0,0,0,x,x,x\n"  // kills 30 to 50 percent, written the wrong way round
              "7,7,x,3,10,x,0,0,0,0,x,x,x\n");
    }

    // Takes those who stand in the camp's buildings off everybody the camp has.
    int onTheMarch(eCampType type) const { return camp(type).getAllUnit() - camp(type).getCampCurProduct(); }
};

TEST_F(Orders, SendAShareInWholeRows) {
    struct Case {
        int people, type;
        float value;
        int ordered, left;
    };
    // Type 0 reads the value as a percentage, type 1 as a number of soldiers. Fractions are
    // dropped, negative values give 0 and huge ones stop at a million. Soldiers leave in rows of
    // six, so the last row is filled up while there are people: 50 percent of 7 orders 3 but sends
    // 6, and 10.9 orders 10 but sends 12 of 20.
    const std::vector<Case> cases = {
        {7, 0, 50, 3, 1},  {1, 0, 50, 0, 1}, {14, 0, 100, 14, 0},       {20, 1, 10.9f, 10, 8},
        {4, 1, 10, 10, 0}, {4, 1, -3, 0, 4}, {4, 1, 9e30f, 1000000, 0},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.value);
        putUp({{.key = 1, .camp = player, .people = test.people, .at = {100, 300}},
               {.key = 2, .camp = computer, .people = 90, .at = {1100, 300}}});
        postMessage(MSG_MOVE, 1, 2, 5, test.type, test.value);
        step();
        const FormationV2* formation = battle.getFormationById(5);
        // An order for nobody may have no formation, which counts as zero here.
        EXPECT_EQ(formation ? formation->getExpectedCount() : 0, test.ordered);
        step(3);
        EXPECT_EQ(build(1).getOwnPeople(), test.left);
        EXPECT_EQ(onTheMarch(player), test.people - test.left);
        game.preEndGame();
    }
}

TEST_F(Orders, EndWithAFightOrAsHelp) {
    putUp({{.key = 1, .camp = player, .people = 12, .at = {100, 300}},
           {.key = 2, .camp = computer, .people = 3, .at = {300, 300}},
           {.key = 3, .camp = computer, .people = 1, .at = {1100, 300}}});
    send(1, 2);
    // Twelve come as two rows: the first takes the building with 6 - 3 = 3, the second joins as
    // help and makes 9.
    step(8);
    EXPECT_EQ(build(2).getCamp(), player);
    EXPECT_EQ(build(2).getOwnPeople(), 9);
    EXPECT_THAT(camp(player).getFormationList(), IsEmpty());
    EXPECT_FALSE(build(2).isComeIngFormation());
}

// Those on the way march on, nobody follows them.
TEST_F(Orders, EndWithTheLossOfTheBuilding) {
    putUp({{.key = 1, .camp = player, .people = 30, .at = {100, 300}},
           {.key = 2, .camp = computer, .people = 50, .at = {1100, 300}},
           {.key = 3, .camp = player, .people = 1, .at = {100, 600}}});
    send(1, 2);
    // Short enough that some rows are out and others still wait inside when the building falls.
    step(0.7f);
    const int marching = onTheMarch(player);
    EXPECT_GT(marching, 0);
    // Fifty of the computer's soldiers strike building 1 at once. Building 3 keeps the player in
    // possession of a building.
    postMessage(MSG_FIGHT, 2, 1, 50, 1, 2, 0, 1);
    step(3);
    EXPECT_EQ(build(1).getCamp(), computer);
    EXPECT_EQ(onTheMarch(player), marching);
}

TEST_F(Orders, PassTurretsAtARisk) {
    putUp({{.key = 1, .camp = player, .people = 12, .at = {100, 300}},
           {.key = 2, .camp = player, .people = 0, .at = {1100, 300}},
           {.key = 3, .attr = 2001, .camp = computer, .people = 1, .at = {600, 360}},
           {.key = 4, .attr = 2001, .camp = player, .people = 1, .at = {600, 240}}});
    send(1, 2);
    // Long enough for everyone to arrive or die. Twelve set off to an empty building, so fewer
    // than 8 there means that at least five fell.
    step(40);
    EXPECT_LT(build(2).getOwnPeople(), 8);
    EXPECT_EQ(onTheMarch(player), 0);
}

TEST_F(Orders, AreHeldUpByFrostAndEndedByTheSaucer) {
    putUp({{.key = 1, .camp = player, .people = 12, .at = {100, 300}},
           {.key = 2, .camp = player, .people = 0, .at = {300, 300}}});
    send(1, 2);
    step(2);
    Singleton<PropsControl>::Get()->setProp(7, true);
    postMessage(MSG_FREEZE);
    step(2.9f);
    EXPECT_EQ(onTheMarch(player), 12);
    Singleton<PropsControl>::Get()->setTouchPos({800, 300});
    // The saucer strikes at the touch position set before the call; this one is far from the march
    // and must hit nobody.
    battle.doCallCook();
    step();
    EXPECT_EQ(onTheMarch(player), 12);
    Singleton<PropsControl>::Get()->setTouchPos({200, 300});
    battle.doCallCook();
    step();
    // The share of 12 lies between 30 percent, 3.6, and 50 percent, 6. Without fractions and with
    // one more, 4 to 7 die.
    EXPECT_GE(onTheMarch(player), 12 - 7);  // one more than the share dies
    EXPECT_LE(onTheMarch(player), 12 - 4);
}

// Forty percent of twenty are eight.
TEST_F(Orders, EndForWholeSoldiersUnderTheSaucer) {
    // Both ends of the range are 40 percent, which leaves nothing to chance.
    table("PropAttr.csv", "6,6,x,4040,10,x,0,0,0,0,x,x,x\n");
    putUp({{.key = 1, .camp = player, .people = 20, .at = {100, 300}},
           {.key = 2, .camp = player, .people = 0, .at = {600, 300}}});
    send(1, 2);
    step(3);
    Singleton<PropsControl>::Get()->setTouchPos({200, 300});
    // Two in stock, so that the strike can be seen to use up exactly one and to start the waiting
    // time.
    Singleton<UserObj>::Get()->setProp(6, 2, false);
    ASSERT_EQ(onTheMarch(player), 20);
    battle.doCallCook();
    step();
    EXPECT_EQ(onTheMarch(player), 20 - 9);  // one more than the share
    EXPECT_EQ(Singleton<UserObj>::Get()->getProp(6), 1);
    EXPECT_TRUE(Singleton<PropsControl>::Get()->checkIsCdTime(6));
}

}  // namespace
