/*
 * Checks when a battle ends and who has won it, for five rules on one small map. begin() writes
 * the rule and its time limit into the level, take() lets a camp capture a building, and the
 * listener appends the result of each MSG_CHECK_POINT_END to a string. A second decision would
 * show there as a second digit, so the string is compared again after the time limit. The later
 * cases set scores, kill soldiers or leave the level to reach ends that captures alone do not
 * show.
 */
#include "battle/BattleStage.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"

namespace {

constexpr auto player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;
// The values are written into the level's data as numbers, so reordering the names would change
// which rule is played.
enum Rule { destroy = 1, occupy, race, survival, guard };

// Two camps with two buildings each, and a neutral one. The second building of the player is to be guarded,
// the neutral one and one of the computer's are objectives.
class WinRules : public BattleStage {
protected:
    WinRules() { table("BuildAttr.csv", "1001,0,0,0,100,100,0,0,0,0,0,0,0,0\n"); }

    // Also empties the record, so that the end of an earlier battle does not leak into this one.
    void begin(int rule, int seconds) {
        putUp({{.key = 1, .camp = player, .people = 20, .at = {100, 100}},
               {.key = 2, .camp = player, .people = 20, .at = {100, 500}, .guardTarget = 1},
               {.key = 3, .people = 5, .at = {600, 300}, .modeTarget = 1, .scoreInterval = 1},
               {.key = 4,
                .camp = computer,
                .people = 20,
                .at = {1100, 100},
                .modeTarget = 1,
                .scoreInterval = 1},
               {.key = 5, .camp = computer, .people = 20, .at = {1100, 500}}},
              text("%d,0,0,0,%d", rule, seconds));
        ends.clear();
    }

    // The step lets the message take effect, so that a following capture meets the new owner.
    void take(eCampType camp, int key) {
        postMessage(MSG_FIGHT, camp, 0, 900, key, key, 0, 1);
        step(0.1f);
    }

    // Declared before the listener and therefore destroyed after it, as the listener's callback
    // writes here.
    std::string ends;  // 1 won, 0 lost
    Listener listener{{MSG_CHECK_POINT_END}};
    void SetUp() override {
        listener.react = [this](GameMessage* message) {
            ends += std::to_string(static_cast<MessageCheckPointEnd*>(message)->Result);
        };
    }
};

TEST_F(WinRules, DecideOnce) {
    struct Case {
        int rule;
        std::vector<std::pair<eCampType, int>> captures;
        std::string ends, endsWhenTimeIsUp;
    };
    // Time running out means something different for each rule: an open battle is lost under
    // destroy and occupy, won under survival and guard, and goes on under race. Guard is lost with
    // building 2 alone, while building 1 may fall.
    const std::vector<Case> cases = {
        {destroy, {{player, 4}}, "", "0"},
        {destroy, {{player, 5}, {player, 4}}, "1", "1"},
        {destroy, {{player, 3}, {player, 4}}, "1", "1"},  // both objectives
        {destroy, {{computer, 3}}, "0", "0"},             // likewise
        {destroy, {{computer, 1}, {computer, 2}}, "0", "0"},
        {occupy, {{player, 3}}, "", "0"},
        {occupy, {{player, 4}, {player, 3}}, "1", "1"},
        {occupy, {{computer, 3}}, "0", "0"},
        {race, {{player, 4}, {player, 5}}, "", ""},
        {race, {{computer, 1}, {computer, 2}}, "0", "0"},
        {survival, {{computer, 1}}, "", "1"},
        {survival, {{computer, 1}, {computer, 2}}, "0", "0"},
        {survival, {{player, 4}, {player, 5}}, "1", "1"},
        {guard, {{computer, 1}}, "", "1"},
        {guard, {{computer, 2}}, "0", "0"},
        {guard, {{player, 4}, {player, 5}}, "1", "1"},
    };
    for (const Case& test : cases) {
        begin(test.rule, 5);
        std::string why = "rule " + std::to_string(test.rule);
        for (const auto& [camp, key] : test.captures) {
            why += ", " + std::to_string(camp) + " takes " + std::to_string(key);
            take(camp, key);
        }
        EXPECT_EQ(ends, test.ends) << why;
        // Passes the limit of 5 seconds. A battle decided before that must not report again.
        step(6);
        EXPECT_EQ(ends, test.endsWhenTimeIsUp) << why;
        game.preEndGame();
    }
}

// A building that was neutral scores for whoever takes it, at the pace of its row.
TEST_F(WinRules, TheRaceGoesToThreeHundredPoints) {
    for (const eCampType winner : {player, computer}) {
        begin(race, 0);
        // Building 4 scores once a second, which gives the computer 2 points in 2.5 seconds.
        // Building 3 has the same pace but earns nothing for the neutral camp.
        step(2.5f);
        EXPECT_EQ(camp(computer).getResScore(), 2);
        EXPECT_EQ(camp(ECAMP_TYPE_Neutral).getResScore(), 0);
        camp(computer).setResScore(0);
        take(winner, 3);
        camp(winner).setResScore(297);
        // From 297 the player's one scoring building reaches 299 in 2.5 seconds, and the following
        // second brings the last point. The computer's two can score at most once each within 0.8
        // seconds, so it is not past 299 either.
        step(winner == player ? 2.5f : 0.8f);  // the computer has two of them
        EXPECT_EQ(ends, "");
        step(1);
        EXPECT_EQ(ends, winner == player ? "1" : "0");
        game.preEndGame();
    }
}

// Formations count, too. When they die on the march, only the clock can tell.
TEST_F(WinRules, SurvivalNeedsSomebodyWhoSurvives) {
    for (const bool isShot : {false, true}) {
        begin(survival, 3);
        send(1, 5);
        // Long enough to put soldiers on the road, so that the player still has some when both
        // buildings are gone.
        step(0.5f);
        postMessage(MSG_FIGHT, computer, 0, 900, 3, 3, 0, 1);  // counts the formations
        step(0.1f);
        take(computer, 1);
        take(computer, 2);
        EXPECT_EQ(ends, "");
        std::vector<Solider*> soldiers;
        // Radii of 5000 around the origin cover the whole map, whose farthest buildings stand at
        // 1100. With an empty list the two runs would not differ.
        camp(player).getAliveSoliderListInEllipse({}, 5000, 5000, soldiers);
        EXPECT_FALSE(soldiers.empty());
        if (isShot) {
            for (Solider* soldier : soldiers) soldier->doDead();
        }
        // Goes past the limit of 3 seconds in both runs: with soldiers left alive the player wins,
        // without them the battle is lost.
        step(3);
        EXPECT_EQ(ends, isShot ? "0" : "1");
        game.preEndGame();
    }
}

TEST_F(WinRules, WhoHasLeftCanNoLongerWin) {
    begin(survival, 1);
    std::string reason;
    listener.react = [&](GameMessage* message) {
        reason += static_cast<MessageCheckPointEnd*>(message)->Reason + ";";
    };
    Singleton<BalanceControl>::Get()->doCheckPtEnd(false, true);
    // Passes the limit of 1 second, at which survival would otherwise be won. A second end would
    // add another reason to the string.
    step(2);
    EXPECT_EQ(reason, "return;");
}

TEST_F(WinRules, NobodyWinsAMapWithoutBuildings) {
    for (const int rule : {destroy, occupy, race, survival, guard}) {
        // Goes around begin(), so the record is not emptied between the rules, and an end under
        // one of them would also show under those after it.
        putUp({}, text("%d,0,0,0,1", rule));
        step(2);
        // Building 1 is not on this map. Its reported fall gives the rule one more occasion to
        // look for a winner.
        postMessage(MSG_BUILD_DESTROY, 1, 1, 2);
        step();
        EXPECT_EQ(ends, "") << rule;
        game.preEndGame();
    }
}

}  // namespace
