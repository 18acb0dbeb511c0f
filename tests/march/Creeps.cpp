/*
 * Checks when creeps come to their points, which ones come, and what frees a point again. The
 * fixture feeds a manager of its own with rows; addPoint gives it a callback that notes who came,
 * and play moves the clock, the countdowns and the manager on together. A point goes through a
 * cycle: its countdown ends, creeps are drawn, occupyCreepPoint takes them away, and
 * resetCreepPoint lets it begin again. In a match the server's word takes the place of the draw.
 */
#include <gmock/gmock.h>

#include "battle/BattleStage.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/CreepsBuild.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class CreepsPoints : public BattleStage {
protected:
    void load(const std::string& points, const std::string& creeps) {
        table("CreepsPoint.csv", points);
        table("Creeps.csv", creeps);
        loadTables();
        countdowns().update();
    }

    void addPoint(int id) {
        // The callback may refuse creeps, here those of type 7, and then the draw counts as
        // failed.
        manager.addCreepsPoint(id, [this](const Creeps* creeps) {
            came.push_back(creeps->getID());
            return creeps->getType() != 7;
        });
    }

    std::vector<int> play(float seconds) {
        for (float time = 0; time < seconds; time += 0.25f) {
            // The countdowns have to see the new time before the manager asks them. Quarters add
            // up without rounding, so 1.75 and 0.25 seconds make exactly 2.
            engine::Clock::advance(0.25);
            countdowns().update();
            manager.update(0.25f);
        }
        return std::exchange(came, {});
    }

    CreepsManager manager;
    std::vector<int> came;
};

TEST_F(CreepsPoints, DrawByChanceAndWeight) {
    constexpr int draws = 4000;
    struct Case {
        std::string point, creeps;
        float first, second;  // shares of all draws
    };
    // A point's row holds the chance in percent, the seconds between draws and the candidates.
    // Weights 1 and 3 share a certain draw as 1000 and 3000 of 4000; at 40 percent with equal
    // weights, each gets 800. The unknown 9 takes no share away from 2.
    for (const Case& test : std::vector<Case>{{"1,100,5,1+2", "1,1,1,6,x\n2,1,3,6,x\n", 0.25f, 0.75f},
                                              {"1,40,5,1+2", "1,1,3,6,x\n2,1,3,6,x\n", 0.2f, 0.2f},
                                              {"1,0,5,1+2", "1,1,1,6,x\n2,1,3,6,x\n", 0, 0},
                                              {"1,100,5,9+2", "1,1,1,6,x\n2,1,3,6,x\n", 0, 1},
                                              {"1,100,5,9", "1,1,1,6,x\n", 0, 0},
                                              {"1,100,5,1", "1,7,1,6,x\n", 0, 0}}) {
        SCOPED_TRACE(test.point);
        load(test.point + "\n", test.creeps);
        addPoint(1);
        int counts[3] = {};
        for (int i = 0; i < draws; ++i) {
            if (manager.refreshCreepsPoint(manager.getCreepsPoint(1))) {
                ++counts[manager.getCreepsPoint(1)->curCreepsId];
                EXPECT_FALSE(manager.refreshCreepsPoint(manager.getCreepsPoint(1))) << "taken";
            }
            // Frees the point and its creeps; otherwise the next draw would fail because they are
            // taken.
            manager.occupyCreepPoint(1);
        }
        // The leeway is 120 draws, more than four standard deviations for the widest of these
        // shares.
        EXPECT_NEAR(counts[1], test.first * draws, 0.03 * draws);
        EXPECT_NEAR(counts[2], test.second * draws, 0.03 * draws);
        // The manager lives through all cases of this test, so the old point has to go before the
        // next row is loaded.
        manager.cleanup();
    }
}

TEST_F(CreepsPoints, ShareCreepsThatExistOnlyOnce) {
    load("1,100,2,5\n2,100,3,5\n", "5,1,1,6,x\n");
    addPoint(1);
    addPoint(2);
    // Neither a repeated point nor one without a row may bring creeps of its own.
    addPoint(2);
    addPoint(3);
    EXPECT_THAT(play(1.75f), IsEmpty());
    EXPECT_THAT(play(0.25f), ElementsAre(5));
    EXPECT_EQ(manager.getCreepsPoint(1)->curCreepsId, 5);
    EXPECT_THAT(play(10), IsEmpty()) << "the second point waits for them, the first is taken";
    manager.occupyCreepPoint(1);
    // Point 1 isn't reset, so the freed creeps go to point 2 within its three seconds.
    EXPECT_THAT(play(3), ElementsAre(5));
    EXPECT_EQ(manager.getCreepsPoint(2)->curCreepsId, 5);
    manager.occupyCreepPoint(2);
    EXPECT_THAT(play(5), IsEmpty()) << "no building has closed yet";
    manager.resetCreepPoint(1);
    EXPECT_THAT(play(2), ElementsAre(5));
    manager.resetCreepPoint(3);  // a log line
}

TEST_F(CreepsPoints, OpenInAMatchWhenTheServerSaysSo) {
    load("1,100,2,5+6\n2,100,2,5\n", "5,1,1,6,x\n6,1,0,6,x\n");
    addPoint(1);
    addPoint(2);
    battle.setIsPvp(true);
    const std::string countdown = manager.getCreepsPoint(1)->refreshKey;
    play(3);
    EXPECT_THAT(came, IsEmpty());
    EXPECT_GT(countdowns().getTimeLeft(countdown), 0) << "the next draw may be heard";
    // Creeps 6 have weight 0, yet the server may name them. The next two calls bring nobody: 6
    // stands at point 1 already and isn't a candidate of point 2, and there is no point 3.
    manager.syncPvpCreepsInfo(1, 6);
    manager.syncPvpCreepsInfo(2, 6);
    manager.syncPvpCreepsInfo(3, 6);
    EXPECT_THAT(came, ElementsAre(6));
    EXPECT_FALSE(countdowns().hasKey(countdown));
    EXPECT_TRUE(manager.isCreepsExist(6));
    EXPECT_EQ(manager.getCreepsPoint(1)->curCreepsId, 6);
    manager.syncPvpCreepsInfo(1, 5);
    EXPECT_FALSE(manager.isCreepsExist(6)) << "they may come elsewhere";
    battle.setIsPvp(false);
}

TEST_F(CreepsPoints, TakeTheRingOfTheLastOnesAway) {
    table("CreepsPoint.csv", "1,100,2,5+6\n");
    table("Creeps.csv", "5,1,1,6,wind\n6,1,1,6,wind\n");
    table("BuildAttr.csv", "4001,0,0,0,0,50,0,0,0,0,0,0,0,0\n");
    putUp({{.key = 3, .attr = 4001, .camp = ECAMP_TYPE_Creeps, .people = 9, .creepsPoint = 1}});
    const auto rings = [this] {
        const auto shown = battle.getBattleView()->childrenInOrder();
        return std::ranges::count_if(shown, [](const auto& child) { return child->name() == "wind"; });
    };
    for (const int creeps : {5, 6}) {  // the first ones still stand when the server names others
        // Goes to the battle's own manager, not to the fixture's, since the building was put up in
        // the battle.
        battle.getCreepsManager()->syncPvpCreepsInfo(1, creeps);
        // Both creeps have a ring of the same name, so one left over would make it two.
        EXPECT_EQ(rings(), 1);
    }
    dynamic_cast<CreepsBuild&>(build(3)).doOccupy();
    EXPECT_EQ(rings(), 0);
}

}  // namespace
