/*
 * Plays whole battles with random actions and checks after every frame that the camps' books agree
 * with the buildings. play() puts up the map from a seed, then alternates act(), step() and
 * check(), and returns a text of how many units each camp had over time. One test looks only for
 * broken books, the other plays each seed twice and compares the texts. All chance here goes
 * through engine::Random, as a second source would spoil the repetition.
 */
#include <set>

#include "BattleStage.h"
#include "game/battle/CreepsBuild.h"
#include "game/ui/PropsControl.h"

namespace {

// Four camps that send, upgrade, exchange, fill, freeze and strike at random.
class RandomBattles : public BattleStage {
protected:
    RandomBattles() {
        std::string rows;
        for (int level = 1; level <= 5; ++level) {
            // Level 3, for example, is row 1003 with room for 60 and a defence of 30.
            rows += text("%d,0,0,0.5,%d,50,%d,0,0,3,1,1,1,1\n", 1000 + level, 20 * level, 10 * level);
            rows += text("%d,0,0,0,10,50,20,200,%d,3,1,1,1,1\n", 2000 + level, level);
        }
        table("BuildAttr.csv", rows + "3000,0,0,0,5,50,0,0,0,0,0,1,1,1\n4001,0,0,0,0,50,0,0,0,0,0,1,1,1\n");
        table("InsistuteAddAttr.csv", "1,10,10\n2,20,20\n");
        table("PropAttr.csv", "6,6,x,3050,1,x,0,0,0,0,x,x,x\n7,7,x,0.5,1,x,0,0,0,0,x,x,x\n");
        table("Creeps.csv", "5,3,1,77,wind\n");
    }

    static int draw(int lowest, int highest) { return engine::Random::integer(lowest, highest); }

    void act() {
        const int key = draw(1, builds);
        const int owner = build(key).getCamp();
        // Seven to twelve fall to the default, so nearly half of all actions are marches. A march
        // may have the same building as start and goal.
        switch (draw(0, 12)) {
            case 0:
                postMessage(MSG_BUILD_CHANGE, key, draw(0, 4), owner);
                break;
            case 1:
                postMessage(MSG_FULL_PEOPEL, key, owner);
                break;
            case 2:
                postMessage(MSG_FREEZE);
                break;
            case 3:
                Singleton<PropsControl>::Get()->setTouchPos(build(key).getPosition());
                battle.doCallCook();
                break;
            case 4:
                // The ranges are wide on purpose, with negative people and many camp numbers,
                // since the books must balance whatever arrives here.
                battle.s2cUpdateBuild(draw(0, 6), key, eBulidType(draw(0, 5)), eCampType(draw(0, 10)),
                                      draw(-5, 60), {}, draw(0, 1) == 1);
                break;
            case 5:
                upgrade(key);
                break;
            case 6:
                // Does nothing for a building of another class, so most draws of this case pass
                // without effect.
                if (auto* creeps = dynamic_cast<CreepsBuild*>(&build(key))) {
                    creeps->doOpen(Singleton<TableManager>::Get()->getCreeps(5));
                }
                break;
            default:
                send(key, draw(1, builds), draw(1, 100));
        }
    }

    // A failed ASSERT leaves only this function, so the loops that call it ask HasFatalFailure()
    // themselves.
    void check() {
        size_t held = 0;
        for (const auto& [type, each] : battle.getCampList()) {
            int people = 0, content = 0;
            for (const auto& [key, building] : each->getBuildList()) {
                ASSERT_EQ(building->getCamp(), type) << key;
                ASSERT_EQ(building, battle.getTargetBuild(key));
                people += building->getOwnPeople();
                content += building->getMaxProduct();
            }
            held += each->getBuildList().size();
            // The camp keeps its own totals of people and room; they must equal the sums over its
            // buildings after captures, upgrades and exchanges alike.
            ASSERT_EQ(each->getCampCurProduct(), people);
            ASSERT_EQ(each->getUnitContent(), content);
        }
        ASSERT_EQ(held, battle.getBuildList().size());
    }

    // Answers what became of everybody.
    std::string play(unsigned seed) {
        std::vector<Place> places;
        for (int key = 1; key <= builds; ++key) {
            // The last key is the creeps' building, 5, 10 and 15 are of kind 2 and the rest of
            // kind 1. Key 7, for example, gets attribute 1001, camp 2 and the place 1050, 250.
            const int kind = key == builds ? 4 : key % 5 == 0 ? 2 : 1;
            places.push_back({.key = key,
                              .attr = kind * 1000 + 1,
                              .camp = kind == 4 ? ECAMP_TYPE_Creeps : eCampType(key % 5),
                              .people = 10,
                              .at = {150.0f + key % 4 * 300, 100.0f + key / 4 * 150}});
        }
        // The seed has to be set before the first draw() of the loop, or two plays of it would
        // part at once.
        putUp(places, "1,0,0,0,0", seed);
        Singleton<PropsControl>::Get()->setProp(7, true);
        std::string story;
        for (int frame = 0; frame < 60 * 60 && !HasFatalFailure(); ++frame) {
            // One frame in ten acts, about 360 of the 3600.
            if (draw(0, 9) == 0) act();
            step();
            check();
            if (frame % 60 != 0) continue;
            for (const auto& [type, each] : battle.getCampList()) {
                // Written once in sixty frames, so a difference between two plays shows up even if
                // they end alike.
                story += text("%d:%d ", type, each->getAllUnit());
            }
        }
        // Also reached after a failure, so the battle is ended before the next one is put up.
        game.preEndGame();
        return story;
    }

    static constexpr int builds = 16;
};

TEST_F(RandomBattles, KeepEveryBuildingInOneCamp) {
    for (unsigned seed = 1; seed <= 10 && !HasFatalFailure(); ++seed) play(seed);
}

TEST_F(RandomBattles, RepeatToTheLastSoldier) {
    std::set<std::string> stories;
    for (unsigned seed = 1; seed <= 10; ++seed) {
        const std::string first = play(seed);
        // The second play starts after a finished battle, so anything that one leaves behind and
        // that changes the course shows here.
        EXPECT_EQ(play(seed), first) << seed;
        stories.insert(first);
    }
    // Ten different stories prove that the seed matters; otherwise equal plays would say little.
    EXPECT_EQ(stories.size(), 10);
}

}  // namespace
