/*
 * Sends rows of soldiers straight at buildings and checks who owns each building afterwards, how
 * many stand in it and how many were killed. A test writes the attribute tables it needs, puts up
 * the buildings, posts fights with arrive() and lets step() carry them out. Posted fights wait for
 * that step, so several can meet in one frame and are settled in the order of posting.
 * expectOneOwnerEach() then compares the tables of the camps with that of the battle.
 */
#include <gmock/gmock.h>

#include "BattleStage.h"
#include "game/basic/BattleMessages.h"
#include "game/ui/PropsControl.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;

namespace {

constexpr auto neutral = ECAMP_TYPE_Neutral;
constexpr auto player = ECAMP_TYPE_Player;
constexpr auto computer = ECAMP_TYPE_Computer1, other = ECAMP_TYPE_Computer2;

class Fights : public BattleStage {
protected:
    Fights() {
        // Nobody breeds or shoots here. A barracks of level 3 defends with 50.
        table("BuildAttr.csv",
              "1001,0,0,0,100,100,0,0,0,5,10,1,1,1\n"
              "1002,0,0,0,200,100,0,0,0,5,10,1,1,1\n"
              "1003,0,0,0,300,100,50,0,0,5,10,1,1,1\n"
              "2001,0,0,0,50,100,0,0,0,5,10,1,1,1\n"
              "3000,0,0,0,0,100,0,0,0,0,0,1,1,1\n"
              "3001,0,0,0,0,100,0,0,0,0,0,1,1,1\n");
        table("PropAttr.csv", "7,3,x,5,10,x,0,0,0,0,x,x,x\n");
    }

    // A row reaches a building, as it sees the building's owner at that moment.
    void arrive(eCampType camp, int soldiers, int from, int at) {
        // The owner is read when the message is posted, not when the fight is settled, so two
        // calls before one step() both name the first owner.
        postMessage(MSG_FIGHT, camp, build(at).getCamp(), soldiers, at, from, 0, 1);
    }

    // Each building is in one table, that of its owner.
    void expectOneOwnerEach() {
        size_t held = 0;
        for (const auto& [type, each] : battle.getCampList()) {
            held += each->getBuildList().size();
            for (const auto& [key, building] : each->getBuildList()) {
                EXPECT_EQ(building->getCamp(), type) << key;
                EXPECT_EQ(building, battle.getTargetBuild(key));
            }
        }
        // The loop finds a building filed under a wrong camp; the sum finds one that no camp
        // holds.
        EXPECT_EQ(held, battle.getBuildList().size());
    }
};

TEST_F(Fights, AreDecidedByNumbersAndStrength) {
    struct Case {
        std::string why;
        int attackers;
        float defenders;
        int attr;
        std::string institutes;  // InsistuteAddAttr of the attacker, who owns one
        eCampType owner;
        int left, killed;
    };
    // An attacker weighs (100 + attack) / (100 + defence) defenders, but never less than nothing.
    // Against 1003 ten attackers weigh 10 * 100 / 150 = 6.67, so 6 count as killed and 3 of ten
    // are left. With an attack of 150 each weighs 2.5: four of six fall for the ten defenders and
    // two move in. A failed attack counts its whole weight as kills, 11 even against 10 defenders,
    // while a capture counts the defenders. The building changes hands only if at least two
    // attackers survive.
    const std::vector<Case> cases = {
        {"one more than it takes is too few", 11, 10, 1001, "", computer, 0, 11},
        {"two more take it", 12, 10, 1001, "", player, 2, 10},
        {"half a soldier counts as one", 12, 10.5f, 1001, "", computer, 0, 12},
        {"an empty one holds against one", 1, 0, 1001, "", computer, 0, 1},
        {"an empty one falls to two", 2, 0, 1001, "", player, 2, 0},
        {"defence divides", 10, 10, 1003, "", computer, 3, 6},
        {"an institute helps", 6, 10, 1001, "1,0,150\n", player, 2, 10},
        {"without strength nobody dies", 50, 10, 1001, "1,0,-100\n", computer, 10, 0},
        {"nor below it", 50, 0, 1001, "1,0,-300\n", computer, 0, 0},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.why);
        table("InsistuteAddAttr.csv", test.institutes);
        // Building 3 is the attacker's one institute, and building 4 leaves the computer a home
        // after it loses building 2.
        putUp({{.key = 1, .camp = player, .people = 50},
               {.key = 2, .attr = test.attr, .camp = computer, .people = 0},
               {.key = 3, .attr = 3001, .camp = player},
               {.key = 4, .camp = computer}});
        // Added after putUp() so that a fraction such as 10.5 gets in, which then has to be fought
        // as 11.
        build(2).addMinusOwnPeople(test.defenders);
        arrive(player, test.attackers, 1, 2);
        step();
        EXPECT_EQ(build(2).getCamp(), test.owner);
        EXPECT_EQ(build(2).getOwnPeople(), test.left);
        EXPECT_EQ(camp(player).getKillPeople(), test.killed);
        expectOneOwnerEach();
        game.preEndGame();
    }
}

TEST_F(Fights, InstitutesDefendAllBuildingsOfTheirCamp) {
    table("InsistuteAddAttr.csv", "1,100,0\n2,-500,0\n");
    putUp({{.key = 1, .camp = player, .people = 50},
           {.key = 2, .camp = computer, .people = 10},
           {.key = 3, .attr = 3001, .camp = computer},
           {.key = 4, .attr = 3001, .camp = other}});
    // The computer's institute adds 100 percent, so ten attackers weigh 10 * 100 / 200 = 5.
    arrive(player, 10, 1, 2);
    step();
    EXPECT_EQ(build(2).getOwnPeople(), 5);
    // Taking building 4 gives the computer a second institute, so row 2 holds before the next
    // fight of the same frame. Under row 1 three attackers would weigh 1.5 and fail against five
    // defenders.
    arrive(computer, 6, 2, 4);
    arrive(player, 3, 1, 2);  // no defence at all still counts as some
    step();
    EXPECT_EQ(build(2).getCamp(), player);
}

// The second row still names the owner that it has seen.
TEST_F(Fights, OfTwoCampsInOneFrameAreFoughtOneAfterTheOther) {
    putUp({{.key = 1, .camp = player, .people = 50},
           {.key = 2, .camp = computer, .people = 2},
           {.key = 3, .camp = other, .people = 50},
           {.key = 4, .camp = computer}});
    Listener changes({MSG_BUILD_DESTROY});
    std::vector<std::pair<int, int>> owners;
    changes.react = [&](GameMessage* message) {
        const auto* change = dynamic_cast<MessageBuildDestroy*>(message);
        owners.emplace_back(change->getInitCamp(), change->getToCamp());
    };
    arrive(player, 6, 1, 2);
    // The first row leaves 6 - 2 = 4 in the building, the second 12 - 4 = 8. The second fight has
    // to go by the owner of the moment, or its change would be reported as coming from the
    // computer.
    arrive(other, 12, 3, 2);
    step(0.1f);
    EXPECT_THAT(owners, ElementsAre(std::pair(computer, player), std::pair(player, other)));
    EXPECT_EQ(build(2).getCamp(), other);
    EXPECT_EQ(build(2).getOwnPeople(), 8);
    expectOneOwnerEach();
}

TEST_F(Fights, OfOneCampInOneFrameHelpEachOther) {
    putUp({{.key = 1, .camp = player, .people = 50},
           {.key = 2, .camp = computer, .people = 2},
           {.key = 4, .camp = computer}});
    arrive(player, 6, 1, 2);
    // Only the first row fights, 6 - 2 = 4; the second finds its own camp there and joins, 4 + 6 =
    // 10.
    arrive(player, 6, 1, 2);
    step();
    EXPECT_EQ(build(2).getOwnPeople(), 10);
    expectOneOwnerEach();
}

TEST_F(Fights, WonByACampWithoutBuildingsMakeTheBuildingNeutral) {
    putUp({{.key = 1, .camp = player, .people = 3},
           {.key = 2, .camp = neutral, .people = 2},
           {.key = 3, .camp = computer, .people = 20},
           {.key = 4, .camp = computer, .people = 2}});
    arrive(computer, 10, 3, 1);
    step();
    EXPECT_FALSE(camp(player).isHasBuild());
    arrive(player, 6, 1, 2);  // who set off before
    arrive(player, 6, 1, 4);
    step();
    EXPECT_EQ(build(2).getOwnPeople(), 4);
    // The winners stay inside, but their camp has no building left and gets none back: 2 stays
    // neutral and 4 passes from the computer to neutral.
    EXPECT_THAT(camp(neutral).getBuildList(), ElementsAre(Key(2), Key(4)));
    expectOneOwnerEach();
}

TEST_F(Fights, CostACapturedBuildingItsLevelAndItsPlans) {
    putUp({{.key = 1, .camp = player, .people = 50},
           {.key = 2, .attr = 1003, .camp = computer, .people = 20},
           {.key = 3, .attr = 3001, .camp = computer},
           {.key = 4, .camp = computer}});
    Singleton<PropsControl>::Get()->setProp(7, true);
    upgrade(2);
    postMessage(MSG_BUILD_CHANGE, 2, EBUILD_TYPE_Turret, computer);
    step();
    ASSERT_TRUE(build(2).isCurUpgrade());
    arrive(player, 50, 1, 2);
    arrive(player, 50, 1, 3);
    // The step is long so that an upgrade or a change to a turret that outlived the capture would
    // show in the level or the attributes.
    step(12);
    EXPECT_EQ(build(2).getLevel(), 2u);
    EXPECT_EQ(build(2).getAttrID(), 1002);
    EXPECT_EQ(build(2).getExpress(), static_cast<int>(player));
    EXPECT_EQ(build(3).getLevel(), 0u);
    EXPECT_EQ(build(3).getAttrID(), 3000);
    // The fifth column of BuildAttr gives 100 for building 1, 200 for building 2 as 1002, and 0
    // for building 3 as 3000.
    EXPECT_EQ(camp(player).getUnitContent(), 100 + 200);
}

}  // namespace
