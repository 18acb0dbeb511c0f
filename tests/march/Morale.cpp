/*
 * Checks the morale of a camp from the value itself to its display: how changes are scaled and
 * bounded, how it sinks with time, which buffs it grants and how the portrait shows it. The
 * fixture sets up small tables and a level with one building per camp, and two listeners record
 * the buff and show messages as pairs. Changes go straight to the manager or through a message,
 * and a step has to pass before the records are compared.
 */
#include <gmock/gmock.h>

#include "battle/BattleStage.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/TimeCalculator.h"
#include "game/battle/BuffManager.h"
#include "game/battle/MoraleManager.h"
#include "game/battle/MoraleView.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

constexpr auto player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;

class Morale : public BattleStage {
protected:
    Morale() {
        table("BuildAttr.csv", "1001,0,0,0,100,100,0,0,0,0,0,1,1,1\n");
        table("BuffData.csv",
              "1001,1,10,0,20,0,0,0\n1002,3,10,0,20,0,0,0\n1003,1,20,0,20,0,0,0\n1020,0,0,0,0,0,0,0\n");
        // The second and third columns bound a range of morale. From 50 on a change counts half,
        // and from 80 on no range is left; 30 to 60 grants 1001 and 1002 together.
        table("MoraleDefenceData.csv", "1,0,50,1\n2,50,80,0.5\n");
        table("MoraleBuffData.csv", "1,30,60,1001,1\n2,30,60,1002,1\n3,60,101,1003,2\n");
        buffs.react = [this](GameMessage* message) {
            const auto* buff = dynamic_cast<MessageBuff*>(message);
            granted.emplace_back(buff->getID(), buff->getBuffSrc());
        };
        shows.react = [this](GameMessage* message) {
            const auto* show = dynamic_cast<MessageMoraleShow*>(message);
            shown.emplace_back(show->getMoraleValue(), show->getSrcID());
        };
    }

    // The tables have to be written before loadTables reads them, and the level is selected from
    // what was loaded. A failed ASSERT_TRUE leaves only this function, so the test itself would go
    // on.
    void putUpLevel(int checkPoint) {
        putUp({{.key = 1, .camp = player, .people = 9, .at = {100, 100}},
               {.key = 2, .camp = computer, .people = 9, .at = {500, 100}}});
        const std::string id = std::to_string(checkPoint);
        table("CheckPoint.csv", id + ",x,1,1,0,0,0,0,0,0,0,1,0,0,back,battle,0,0,0,0,0,0,0,0,x,x\n");
        loadTables();
        ASSERT_TRUE(game.selectLevel(checkPoint));
    }

    MoraleManager& morale = *Singleton<MoraleManager>::Get();
    Listener buffs{{MSG_BUFF}}, shows{{MSG_MORALE_SHOW}};
    std::vector<std::pair<int, int>> granted;  // buff, source
    std::vector<std::pair<float, int>> shown;  // value, source
};

TEST_F(Morale, ChangesWithinItsBounds) {
    struct Case {
        float start, change;
        int compute;
        float morale;
    };
    putUpLevel(1110);
    // The first value is taken as it is, then the change follows. Mode 0 adds it plainly and stops
    // at 0 and 100. Mode 1 multiplies it by the factor of the present range: 49 + 1 * 1 gives 50,
    // 50 + 1 * 0.5 gives 50.5, and 80 lies beyond the last range and stays. In mode 2 the 1
    // changes nothing at 50.
    for (const Case& test : std::vector<Case>{{50, 10, 0, 60},
                                              {95, 10, 0, 100},
                                              {3, -5, 0, 0},
                                              {49, 1, 1, 50},
                                              {50, 1, 1, 50.5f},
                                              {79, 1, 1, 79.5f},
                                              {80, 1, 1, 80},
                                              {50, 1, 2, 50}}) {
        // Back to no value at all, which reads as -1; otherwise the start of this case would be
        // added to the result of the last one.
        morale.clearMorale();
        EXPECT_EQ(morale.getMoraleValueByCamp(player), -1);
        morale.registMoraleMessage(player, test.start, MoraleManager::plain, 0);
        morale.registMoraleMessage(player, test.change, test.compute, 0);
        EXPECT_EQ(morale.getMoraleValueByCamp(player), test.morale) << test.start << " " << test.change;
    }
    for (const auto camp : {ECAMP_TYPE_Neutral, ECAMP_TYPE_Creeps, ECAMP_TYPE_None}) {
        morale.registMoraleMessage(camp, 50, MoraleManager::plain, 0);
        EXPECT_EQ(morale.getMoraleValueByCamp(camp), -1);
    }
}

TEST_F(Morale, SinksByOnePerSecond) {
    putUpLevel(1110);
    postMessage(MSG_MORALE, player, 2.5f, 0);
    morale.registMoraleMessage(computer, -5, MoraleManager::plain, 0);
    EXPECT_EQ(morale.getMoraleValueByCamp(computer), -5) << "the first value is taken as it is";
    step(0.9f);
    EXPECT_EQ(morale.getMoraleValueByCamp(player), 2.5f);
    // Now 1.1 seconds have passed and one point is off: 2.5 becomes 1.5, while -5 is lifted to the
    // lower bound of 0.
    step(0.2f);
    EXPECT_EQ(morale.getMoraleValueByCamp(player), 1.5f);
    EXPECT_EQ(morale.getMoraleValueByCamp(computer), 0);
    // Three more points would end below zero, so the value stops at 0 and its countdown goes away.
    // The next gain has to start a new one.
    step(3);
    EXPECT_EQ(morale.getMoraleValueByCamp(player), 0);
    EXPECT_FALSE(countdowns().hasKey("Morale_1"));
    morale.registMoraleMessage(player, 5, MoraleManager::plain, 0);
    step(1.1f);
    EXPECT_EQ(morale.getMoraleValueByCamp(player), 4);
}

TEST_F(Morale, GrantsTheBuffsOfItsLevel) {
    putUpLevel(1110);
    // The step delivers the buff messages; the exchange hands them over and empties the record, so
    // each change is judged by its own buffs.
    const auto change = [this](float value) {
        morale.registMoraleMessage(player, value, MoraleManager::plain, 0);
        step();
        return std::exchange(granted, {});
    };
    EXPECT_THAT(change(20), IsEmpty()) << "the first value has no level yet";
    // 20 + 15 = 35 enters the range from 30 to 60. Buff 1020 comes ahead of the new ones and has
    // -1 as its source.
    EXPECT_THAT(change(15), ElementsAre(Pair(1020, -1), Pair(1001, 0), Pair(1002, 0)));
    EXPECT_EQ(Singleton<BuffManager>::Get()->getBuffMoveSpeed(player, 50), 60);
    EXPECT_THAT(change(24.9f), IsEmpty()) << "the same level";
    // 59.9 + 1 crosses 60. The speed is then 50 + 20 and not 50 + 10 + 20, because the buffs of
    // the level before no longer count.
    EXPECT_THAT(change(1), ElementsAre(Pair(1020, -1), Pair(1003, 0)));
    EXPECT_EQ(Singleton<BuffManager>::Get()->getBuffMoveSpeed(player, 50), 70);
    EXPECT_THAT(change(-50), ElementsAre(Pair(1020, -1)));
    EXPECT_EQ(Singleton<BuffManager>::Get()->getBuffMoveSpeed(player, 50), 50);
}

TEST_F(Morale, ShowsWhereAGreatGainComesFrom) {
    putUpLevel(1110);
    morale.registMoraleMessage(player, 9.5f, MoraleManager::plain, 2);
    morale.registMoraleMessage(player, 10, MoraleManager::plain, 2);
    step();
    // Both values are shown with source 0. Only the gain of 10 is shown a second time, with the
    // source 2 it was registered with.
    EXPECT_THAT(shown, ElementsAre(Pair(9.5f, 0), Pair(19.5f, 0), Pair(19.5f, 2)));
}

TEST_F(Morale, DoesNotExistInTheFirstLevels) {
    putUpLevel(1100);
    morale.registMoraleMessage(player, 50, MoraleManager::plain, 0);
    postMessage(MSG_MORALE, player, 50, 0);
    step(2);
    EXPECT_EQ(morale.getMoraleValueByCamp(player), -1);
    EXPECT_THAT(granted, IsEmpty());
    EXPECT_THAT(shown, IsEmpty());
}

TEST_F(Morale, IsSeenAroundThePortrait) {
    putUpLevel(1110);
    struct Case {
        MORALE_POSITION place;
        int camp;
        float morale, percent;
        bool glows;
    };
    // The portrait of the player, whose counterpart in a match is camp 5.
    for (const Case& test : std::vector<Case>{{MORALE_POSITION_1, player, 0, 50, false},
                                              {MORALE_POSITION_1, player, 79, 69.75f, false},
                                              {MORALE_POSITION_1, player, 80, 70, true},
                                              {MORALE_POSITION_2, ECAMP_TYPE_Pvp1, 100, 75, true},
                                              {MORALE_POSITION_3, player, 100, 100, true},
                                              {MORALE_POSITION_4, player, 40, 85, false},
                                              {MORALE_POSITION_4, computer, 40, 75, false}}) {
        SCOPED_TRACE(text("%d: camp %d at %g", test.place, test.camp, test.morale));
        const auto slot = engine::Node::create();
        const auto name = engine::Text::create("somebody");
        name->setName("mName");
        slot->add(name);
        const auto portrait = MoraleView::create(player, test.place);
        portrait->initWithCampType(slot);
        EXPECT_EQ(slot->findTag(100), portrait.get());
        EXPECT_FALSE(name->isVisible()) << "only in a match";

        postMessage(MSG_MORALE_SHOW, test.camp, test.morale, 2);
        step();
        engine::ProgressDisplay* bar = nullptr;
        engine::Skeleton* glow = nullptr;
        for (const auto& child : slot->childrenInOrder()) {
            if (auto* found = dynamic_cast<engine::ProgressDisplay*>(child.get())) bar = found;
            if (auto* found = dynamic_cast<engine::Skeleton*>(child.get())) glow = found;
        }
        ASSERT_TRUE(bar && glow);
        EXPECT_EQ(bar->percent(), test.percent);
        EXPECT_EQ(glow->isVisible(), test.glows);
        // The glow was on in some cases and must not be carried over to another camp.
        portrait->changeCampType(computer);  // the next battle
        EXPECT_FALSE(glow->isVisible());
        slot->remove(portrait);
        step(0.1f);
    }
}

}  // namespace
