/*
 * Checks how buffs raise a camp's speed, refill its buildings, run out and show up as icons. The
 * fixture writes small tables in its constructor, and the tests put up buildings before they give
 * out buffs. Some call the manager directly and read the result at once; others post messages and
 * step the game, so that time and the message path take part. The manager is a singleton and keeps
 * what it was given, so a test with several cases has to clear it or end the battle in between.
 */
#include <gmock/gmock.h>

#include "battle/BattleStage.h"
#include "game/basic/ScreenMessages.h"
#include "game/battle/BuffManager.h"
#include "game/battle/BuffView.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr auto player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;

class Buffs : public BattleStage {
protected:
    Buffs() {
        table("BuildAttr.csv", "1001,0,0,0,100,100,0,0,0,0,0,1,1,1\n");
        // What the tests show of the columns: id, type, a fixed amount, a share, the seconds it
        // lasts, and at the end how it treats its predecessors. 0 adds up, 1 replaces earlier ones
        // of its type, 2 doesn't add to itself, 3 replaces those of other types, too. The seventh
        // column picks the buildings for a refill.
        table("BuffData.csv",
              "1,1,5,0.1,10,0,0,0\n"
              "2,1,10,0.5,10,0,0,0\n"
              "3,1,20,0,10,0,0,1\n"
              "4,2,1,0,10,0,0,3\n"
              "5,1,7,0,10,0,0,2\n"
              "6,1,-8,0,10,0,0,0\n"
              "7,9,30,1,10,0,0,0\n"
              "10,4,0,0,2,0,1,0\n"
              "11,4,0,0,2,0,2,0\n"
              "12,4,0,0,2,0,3,0\n"
              "13,4,0,0,2,0,4,0\n"
              "1001,1,100,0,10,0,0,0\n"
              "1020,1,0,0,0,0,0,0\n"
              "1021,1,3,0,-1,0,0,0\n");
    }

    // One soldier in each, so that a refill shows as a count above one.
    void putUpBuildings(int count) {
        std::vector<Place> places;
        for (int key = 1; key <= count; ++key) places.push_back({.key = key, .camp = player, .people = 1});
        putUp(places);
    }

    int filledBuildings() const {
        const auto isFilled = [](const auto& entry) { return entry.second->getOwnPeople() > 1; };
        const BuildList& builds = battle.getBuildList();
        return static_cast<int>(std::count_if(builds.begin(), builds.end(), isFilled));
    }

    // Goes the way of the game's messages, so a step has to follow before the effect is read,
    // unlike with addBuff.
    static void grant(int buff, int source) { postMessage(MSG_BUFF, buff, player, source); }

    BuffManager& buffs = *Singleton<BuffManager>::Get();
};

TEST_F(Buffs, AddUpOrReplaceEachOther) {
    putUpBuildings(1);
    struct Case {
        std::vector<int> granted;
        float speed;  // of 100
    };
    // Amounts add up, but the share of the latest buff counts alone: 1 then 2 give (100 + 5 + 10)
    // * 1.5 = 172.5, while 2 then 1 give 115 * 1.1 = 126.5. A share of 0 counts as the latest,
    // too: 1, 5, 5 give 100 + 5 + 7 = 112, the second 5 standing in for the first. Negative
    // amounts count as nothing: 6 then 2 give 110 * 1.5 = 165.
    for (const Case& test : std::vector<Case>{{{}, 100},
                                              {{1}, 115.5f},
                                              {{1, 2}, 172.5f},
                                              {{2, 1}, 126.5f},
                                              {{1, 2, 3}, 120},
                                              {{1, 4}, 100},
                                              {{1, 5, 5}, 112},
                                              {{6}, 100},
                                              {{6, 2}, 165},
                                              {{7, 99}, 100}}) {
        buffs.clearBuff();
        for (const int buff : test.granted) buffs.addBuff(player, buff);
        EXPECT_FLOAT_EQ(buffs.getBuffMoveSpeed(player, 100), test.speed)
            << testing::PrintToString(test.granted);
        EXPECT_EQ(buffs.getBuffMoveSpeed(computer, 100), 100);
    }
    // Buff 7 is left from the last case. It is of another type and has to go all the same.
    buffs.addBuff(player, 4);
    EXPECT_EQ(buffs.getBuffAttackSpeed(player, 2), 3);
    EXPECT_EQ(buffs.getBuffAttack(player, 2), 2);
    EXPECT_TRUE(buffs.getExistBuff(player, 4));
    EXPECT_FALSE(buffs.getExistBuff(player, 7)) << "replaced";
    EXPECT_FALSE(buffs.getExistBuff(computer, 4));
}

TEST_F(Buffs, BeginAnewWhenTheyRunOut) {
    putUpBuildings(1);
    grant(10, 0);
    grant(1, 0);
    // From 1 soldier to 101: the refill brings 50 when it is granted and 50 again when buff 1
    // follows.
    step(1);
    EXPECT_EQ(build(1).getOwnPeople(), 101) << "each new buff repeats a running refill";
    // After 2.1 seconds the two seconds of buff 10 are over; it starts again with 50 more.
    step(1.1f);
    EXPECT_EQ(build(1).getOwnPeople(), 151);
    // Buff 1 runs out several times meanwhile, yet its amount still counts once.
    step(30);
    EXPECT_FLOAT_EQ(buffs.getBuffMoveSpeed(player, 100), 115.5f);
}

TEST_F(Buffs, WithoutDurationRunForGood) {
    putUpBuildings(1);
    grant(1, 5);
    grant(1001, 0);
    grant(1021, 0);
    step();
    // 100 + 5 + 100 + 3, and no share, as that of the latest buff is 0.
    EXPECT_FLOAT_EQ(buffs.getBuffMoveSpeed(player, 100), 208);
    // Longer than the ten seconds of 1 and 1001.
    step(11);
    EXPECT_FLOAT_EQ(buffs.getBuffMoveSpeed(player, 100), 208);
    grant(1020, -1);  // the end of morale
    step(1);
    // 1020 takes 1001 and 1021 away but not 1, whose 5 remains. Its share of 0.1 still gives way
    // to the later 0.
    EXPECT_FLOAT_EQ(buffs.getBuffMoveSpeed(player, 100), 105);
    EXPECT_TRUE(buffs.getExistBuff(player, 1020));
    EXPECT_TRUE(buffs.getExistBuff(player, 1));
    EXPECT_FALSE(buffs.getExistBuff(player, 1021));
}

TEST_F(Buffs, FillSomeBuildings) {
    struct Case {
        int buff, buildings, filled;
    };
    // Buff 12 leaves two buildings out: it fills 1 of 3, 2 of 4 and 3 of 5. Buff 13 fills none.
    for (const Case& test :
         std::vector<Case>{{10, 3, 1}, {11, 3, 2}, {12, 3, 1}, {12, 4, 2}, {12, 5, 3}, {13, 3, 0}}) {
        putUpBuildings(test.buildings);
        buffs.addBuff(player, test.buff);
        EXPECT_EQ(filledBuildings(), test.filled) << test.buff << " with " << test.buildings;
        game.preEndGame();
    }
    buffs.addBuff(computer, 10);  // who has no camp here
}

TEST_F(Buffs, AreShownFromTheirLevelOn) {
    Listener shows({MSG_BUFF_SHOW});
    std::vector<int> types;
    shows.react = [&types](GameMessage* message) {
        types.push_back(dynamic_cast<MessageBuffShow*>(message)->getID());
    };
    const auto play = [&](int checkPoint) {
        putUpBuildings(1);
        table("CheckPoint.csv", std::to_string(checkPoint) + ",x,1,1,0,0,0,0,0,0,0,1,0,0,back,battle\n");
        loadTables();
        EXPECT_TRUE(game.selectLevel(checkPoint));
        // Two of these are announced: 10 has a type without an icon, 99 has no row, and 1001 stays
        // silent although it changes the speed.
        for (const int buff : {1, 4, 10, 99, 1001}) grant(buff, 1);
        step(0.1f);
        // Taking the list empties it, so the second look sees just what comes when the ten seconds
        // are over.
        const std::vector<int> shown = std::exchange(types, {});
        step(10.5f);
        EXPECT_EQ(std::exchange(types, {}).empty(), shown.empty()) << "they begin anew";
        game.preEndGame();
        return shown;
    };
    EXPECT_THAT(play(1110), IsEmpty());
    EXPECT_THAT(play(1120), ElementsAre(EBUFF_TYPE_MoveSpeed, EBUFF_TYPE_AttackSpeed));
}

TEST_F(Buffs, HaveIconsThatOutliveThePage) {
    putUpBuildings(1);
    auto page = engine::Node::create();
    BuffIconNode first, second;
    page->add(engine::Ptr<engine::Node>(first.getBuffView()));
    EXPECT_FALSE(first.getLock());
    // Starts with 5 seconds, but the start of the other icon with 1 second cuts both short: they
    // are over after 0.5 + 0.6.
    second.start(player, EBUFF_TYPE_Defence, 5);
    first.start(player, EBUFF_TYPE_Defence, 1);  // the same countdown
    second.setBuffType(EBUFF_TYPE_Defence);
    page = nullptr;
    const auto update = [&](float seconds) {
        step(seconds);
        for (BuffIconNode* icon : {&first, &second}) {
            if (icon->getLock()) icon->update();
        }
    };
    update(0.5f);
    EXPECT_TRUE(first.getLock() && second.getLock());
    update(0.6f);
    EXPECT_FALSE(first.getLock() || second.getLock());
    first.start(player, EBUFF_TYPE_FillPeople, 0);  // has no picture
    first.update();
    EXPECT_FALSE(first.getLock());

    const auto panel = engine::Node::create();
    for (const char* name : {"mBuff1", "mBuff2", "mBuff3"}) {
        const auto place = engine::Node::create();
        place->setName(name);
        panel->add(place);
    }
    // The second battle must not add its icons to those of the first: three places and three icons
    // make six.
    for (int battles = 0; battles < 2; ++battles) battle.initCampBuffView(panel, player);
    EXPECT_EQ(panel->childCount(), 6);
}

}  // namespace
