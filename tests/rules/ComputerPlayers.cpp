/*
 * Checks how the buildings of a computer player decide: which conditions hold, what orders an
 * action gives, and which rule of a list gets to act. ComputerPlayers puts up one fixed battle and
 * asks checkCondition and doAction directly, for building 1. Turns writes the rules into the AI
 * table instead and lets time pass. Actions post their orders as messages, so a Listener collects
 * them, and the bus has to be updated before they are compared.
 */
#include <algorithm>
#include <array>
#include <map>

#include "battle/BattleStage.h"
#include "game/ai/Actions.h"
#include "game/ai/Conditions.h"
#include "game/basic/BattleMessages.h"
#include "game/battle/CreepsBuild.h"

namespace {

constexpr auto player = ECAMP_TYPE_Player;
constexpr auto computer = ECAMP_TYPE_Computer1, other = ECAMP_TYPE_Computer2;

// What the rules make of one situation: it is building 1's turn, and five formations are under way.
class ComputerPlayers : public BattleStage {
protected:
    ComputerPlayers() {
        // The first column is the key by which SetUp asks for a row: 4001 is the attr of building
        // 7, 5 are its creeps, and 33 is the buff of the computer's camp.
        table("BuildAttr.csv", "1001,0,0,0,20,40,0,0,0,5,10,0,0,0\n4001,0,0,0,0,50,0,0,0,0,0,0,0,0\n");
        table("Creeps.csv", "5,3,1,77,wind\n");
        table("BuffData.csv", "33,1,0,0.2,60,0,0,1\n");
    }

    void SetUp() override {
        const std::vector<Place> places = {
            {.key = 1, .camp = computer, .people = 12, .at = {300, 300}},
            {.key = 2, .camp = computer, .people = 8, .at = {400, 300}},
            {.key = 3, .camp = computer, .people = 30, .at = {900, 300}},
            {.key = 4, .camp = player, .people = 10, .at = {300, 500}},
            {.key = 5, .camp = player, .people = 3, .at = {700, 300}},
            {.key = 6, .people = 6, .at = {300, 400}},
            {.key = 7, .attr = 4001, .camp = ECAMP_TYPE_Creeps, .people = 9, .at = {200, 300}},
            {.key = 8, .camp = other, .people = 40, .at = {500, 300}},
            {.key = 9, .people = 6, .at = {300, 200}},
        };
        putUp(places, "1,0,0,0,100");
        // From, to and soldiers. Some orders go to the computer's buildings and some to the
        // player's, so that the conditions have formations of several sides to look at.
        const std::vector<std::array<int, 3>> orders = {
            {4, 2, 18}, {3, 1, 12}, {5, 1, 6}, {8, 4, 12}, {4, 5, 6}};
        for (const auto& [from, to, soldiers] : orders) {
            postMessage(MSG_MOVE, from, to, FormationV2::NewId(), 1, soldiers);
        }
        postMessage(MSG_BUFF, 33, computer, 0);
        dynamic_cast<CreepsBuild&>(build(7)).doOpen(Singleton<TableManager>::Get()->getCreeps(5));
        // Carries out the posted messages. It has to come before the counts are corrected, since
        // it may change them.
        step();
        for (const Place& place : places) {
            // Adds the difference to the planned count, so each building has exactly the people
            // listed above. The limits in the cases depend on that.
            build(place.key).addMinusOwnPeople(
                static_cast<float>(place.people - build(place.key).getOwnPeople()));
        }
    }
};

TEST_F(ComputerPlayers, SeeTheBattle) {
    constexpr int no = 0, yes = -1;  // or the building that the condition finds
    // Many cases come in pairs on both sides of a limit: "15#12" holds for the 12 people of
    // building 1, and "15#13" doesn't. At the end, "0", "31" and an empty condition count as
    // fulfilled.
    const std::vector<std::pair<std::string, int>> cases = {
        {"1", yes},          {"2#60", yes},        {"2#61", no},        {"3#50", yes},
        {"3#51", no},        {"4#30", yes},        {"4#31", no},        {"5#5", yes},
        {"5#4", no},         {"6#5", yes},         {"6#4", no},         {"7#36", yes},
        {"7#37", no},        {"8#1#4", yes},       {"8#1#3", no},       {"8#2#3", yes},
        {"8#2#4", no},       {"8#3#3", no},        {"9", no},           {"10#5", yes},
        {"10#4", no},        {"11#10#1", yes},     {"11#10#2", no},     {"12#10#49", yes},
        {"12#10#50", no},    {"13#10#51", yes},    {"13#10#50", no},    {"13#1#1", yes},
        {"14", no},          {"15#12", yes},       {"15#13", no},       {"16#1#20#11#2", 5},
        {"16#2#10#10#2", 8}, {"16#2#5#8#1", 1},    {"16#2#5#6#3", 6},   {"16#1#4#90#2", no},
        {"17#33", yes},      {"17#34", no},        {"18#1#0", yes},     {"18#2#0", no},
        {"19", no},          {"20#1#51", yes},     {"20#2#51", no},     {"21#2", yes},
        {"21#1", no},        {"21#99", no},        {"22#1#100", yes},   {"22#2#99", yes},
        {"22#2#100", no},    {"23#4#1#11#2", yes}, {"23#4#2#11#2", no}, {"23#4#2#10#1", no},
        {"23#6#1#7#3", yes}, {"23#99#1#7#3", no},  {"24#1#7", yes},     {"24#2#6", yes},
        {"24#2#7", no},      {"25#5#2#10", 2},     {"25#5#1#0", 1},     {"25#5#2#11", no},
        {"26#10#2#2", 4},    {"26#9#2#2", no},     {"26#10#2#3", no},   {"27#21#1#50", 5},
        {"27#20#1#50", 4},   {"27#20#2#11", 8},    {"28#21#1#10", 5},   {"28#20#1#10", no},
        {"29#1#2", yes},     {"29#2#2", no},       {"30#1#2#3", yes},   {"30#2#1#1", yes},
        {"30#4#1#9", no},    {"0", yes},           {"31", yes},         {"", yes},
    };
    for (const auto& [condition, expected] : cases) {
        int found = 0;
        EXPECT_EQ(checkCondition(build(1), RuleItem(condition), found), expected != no) << condition;
        // A plain yes is -1 and becomes 0 here: such a condition must leave found alone. With 5
        // expected, the condition holds and found is 5.
        EXPECT_EQ(found, std::max(expected, 0)) << condition;
    }
}

TEST_F(ComputerPlayers, ActByMessages) {
    struct Case {
        std::string action;
        int input;
        std::string order;  // from>to number, "-": none, and the rule goes on
    };
    // The input stands for the building that a condition has found: "4#7" names no target and goes
    // to 3 when 3 was found. Action 4 accepts buildings of its own camp and refuses 4, while
    // action 6 accepts 4 and 5 and refuses 2. An empty order means that the rule has acted without
    // sending a message.
    const std::vector<Case> cases = {
        {"1", 0, ""},
        {"3", 0, "up 1"},
        {"4#3#2#7", 0, "1>2 7"},
        {"4#7", 3, "1>3 7"},
        {"4#4#7", 0, "-"},
        {"4", 3, "-"},
        {"5#3#50", 0, "1>3 50%"},
        {"6#4#5#8#20", 0, "1>5 20"},
        {"6#4#5#", 0, "1>4 5"},  // one "#" too many
        {"6#20", 4, "1>4 20"},
        {"6#20", 0, "-"},
        {"6#2#20", 0, "-"},
        {"6#4#20", 2, "-"},
        {"7#4#60", 0, "1>4 60%"},
        {"7", 4, "-"},
        {"8#6#30", 0, "3>1 6"},
        {"8#6#31", 0, "-"},
        {"9#50#150", 0, "3>1 50%"},
        {"9#50#155", 0, "-"},
        {"10#2#9", 0, "1>2 9"},
        {"10#4#9", 5, "1>4 9"},
        {"11#7#40", 0, "1>7 40%"},
        {"12#5#9", 0, "1>9 9"},
        {"12#4#9", 0, "-"},
        {"13#9", 0, "1>9 9"},
        {"14#10#30", 0, "1>9 30%"},
        {"15#30", 0, "1>9 30%"},
        {"0", 0, "-"},
        {"16", 0, "-"},
    };
    std::string orders;
    Listener bus({MSG_MOVE, MSG_UPGRADE});
    // What isn't a move is cast to an upgrade without a check. That holds as long as the Listener
    // hears these two kinds; a third one needs its own branch.
    bus.react = [&](GameMessage* message) {
        if (const auto* move = dynamic_cast<MessageMove*>(message)) {
            orders += text("%d>%d %g%s", move->getFromBuild(), move->getToBuild(), move->getNumValue(),
                           move->getNumType() ? "" : "%");
        } else {
            orders += text("up %d", static_cast<MessageUpgrade*>(message)->getBuild());
        }
    };
    for (const Case& test : cases) {
        orders.clear();
        const bool done = doAction(build(1), RuleItem(test.action), test.input);
        Listener::bus().update();
        EXPECT_EQ(done ? orders : "-", test.order) << test.action;
        // The line above shows "-" for a failed action even if it has sent something, so stray
        // orders have to be looked for here.
        EXPECT_TRUE(done || orders.empty()) << test.action;
    }
}

TEST_F(ComputerPlayers, AllAttackTheNearest) {
    std::map<int, int> orders;
    Listener bus({MSG_MOVE});
    bus.react = [&](GameMessage* message) {
        const auto& move = static_cast<MessageMove&>(*message);
        EXPECT_TRUE(move.getToBuild() == 4 || move.getToBuild() == 7 || move.getToBuild() == 8);
        EXPECT_EQ(move.getNumValue(), 80);
        ++orders[move.getFromBuild()];
    };
    EXPECT_TRUE(doAction(build(1), RuleItem("2"), 0));
    Listener::bus().update();
    // Building 1 was asked, but all three buildings of its camp must send exactly one order each.
    EXPECT_EQ(orders, (std::map<int, int>{{1, 1}, {2, 1}, {3, 1}}));
}

// A building tries its rules in turn, once per second, until one of them has done something.
class Turns : public BattleStage {
protected:
    // The rows of the AI table, and the building's list of them.
    void begin(const std::string& rows, const std::string& list) {
        // The tables are written before the buildings are put up, and the orders are cleared last,
        // because one test calls this several times with the same Listener.
        table("BuildAttr.csv", "1001,0,0,0,90,90,0,0,0,1,1,0,0,0\n");
        table("AI.csv", rows);
        putUp({{.key = 1, .camp = player, .people = 9, .at = {100, 300}},
               {.key = 2, .camp = player, .people = 5, .at = {100, 500}},
               {.key = 3, .camp = computer, .people = 50, .at = {1100, 300}, .ai = list},
               {.key = 4, .camp = other, .people = 50, .at = {900, 300}}});
        orders.clear();
    }

    // The targets in a row, one digit each: "44" means two orders to building 4.
    std::string orders;
    Listener bus{{MSG_MOVE}};
    void SetUp() override {
        bus.react = [this](GameMessage* message) {
            orders += std::to_string(static_cast<MessageMove*>(message)->getToBuild());
        };
    }
};

TEST_F(Turns, EndWithTheFirstRuleThatActs) {
    struct Case {
        std::string why, rows, list, orders;
    };
    // Building 3 has 50 people. In the first case rule 7 asks for 51 and fails, rule 8 asks for 50
    // and sends to 2, and the second 7 in the list is never reached. In the last case both
    // conditions find a building, and the action goes to the one found by the second, 4.
    const std::vector<Case> cases = {
        {"a condition fails", "7,15#51,7#1#50\n8,15#50,7#2#50\n", "7+8+7", "2"},
        {"an action fails", "7,0,7#3#50\n8,0,7#2#50\n", "7+8", "2"},
        {"doing nothing is enough", "7,0,1\n8,0,7#2#50\n", "7+8", ""},
        {"the list ends at 0", "8,0,7#2#50\n", "0+8", ""},
        {"no such row, action, condition", "7,0,77\n8,99+,7#2#50\n", "6+7+8", "2"},
        {"a line was cut", "7\n8,0,7#2#50\n", "7+8", "2"},
        {"the last building found counts", "7,16#1#90#10#2+16#2#90#6#2,7#50\n", "7", "4"},
    };
    for (const Case& test : cases) {
        begin(test.rows, test.list);
        // Long enough for one turn and too short for two, so a second order would be a mistake of
        // the rules.
        step(1.5f);
        EXPECT_EQ(orders, test.orders) << test.why;
        game.preEndGame();
    }
}

TEST_F(Turns, ComeOncePerSecondUntilTheLevelIsOver) {
    begin("7,0,13#0\n", "7");  // an order for nobody, so that the building is free again
    const auto ai = AI::create(computer);
    // The first three make 1.1 seconds and bring the first order. With 0.4 and 2.5 comes the
    // second, a single one although more than two seconds have passed. The rest is dropped, so 0.9
    // brings no third.
    for (const float seconds : {0.4f, 0.4f, 0.3f, 0.4f, 2.5f, 0.9f}) ai->update(seconds);
    Listener::bus().update();
    EXPECT_EQ(orders, "44");
    game.preEndGame();

    begin("7,0,13#6\n", "7");
    step(4);
    EXPECT_EQ(orders, "4");  // they are still on the way
    postMessage(MSG_CHECK_POINT_END, 1010, 1);
    // Time for many more turns, but the level has ended and no order may follow.
    step(30);
    EXPECT_EQ(orders, "4");
}

}  // namespace
