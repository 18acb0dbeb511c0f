/*
 * Plays short battles written as strings and checks how the star conditions of a level come out,
 * both while the battle runs and once it has ended. The fixture writes its own table rows, begin()
 * puts up one fixed map with the conditions in question, and play() turns a story into battle
 * messages and steps of the clock. The stars are kept by the BalanceControl singleton, which
 * outlasts a single battle, so the loop over the cases closes each battle with preEndGame() before
 * the next begin().
 */
#include "battle/BattleStage.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/BattleMessages.h"

namespace {

constexpr auto player = ECAMP_TYPE_Player, computer = ECAMP_TYPE_Computer1;

// The player holds 1 to 3 with 30 soldiers in all, the computer 6 with 30; 4 and 5 are neutral, 8 is a
// creeps' one.
class Stars : public BattleStage {
protected:
    Stars() {
        table("BuildAttr.csv", "1001,0,0,0,100,100,0,0,0,1,1,0,0,0\n4001,0,0,0,100,100,0,0,0,0,0,0,0,0\n");
        // Row 208 carries format marks beside its %d, and row 201 comes to 63 + 2 + 70 = 135
        // characters with a number of two digits. The last case of the file needs both.
        table("TextHelper.csv",
              "208,%d%%n%s\n201," + std::string(63, 'x') + "%d" + std::string(70, 'y') + "\n");
    }

    // The conditions have to fill three slots separated by commas, with 0 for an empty one. They
    // stand between the rule for winning, here 1, and the time limit, here 0.
    void begin(const std::string& conditions) {
        putUp({{.key = 1, .camp = player, .people = 20},
               {.key = 2, .camp = player, .people = 10},
               {.key = 3, .camp = player},
               {.key = 4},
               {.key = 5},
               {.key = 6, .camp = computer, .people = 30},
               {.key = 7, .camp = ECAMP_TYPE_Computer2, .people = 5},
               {.key = 8, .attr = 4001, .camp = ECAMP_TYPE_Creeps}},
              "1," + conditions + ",0");
    }

    void play(const std::string& story) {
        std::istringstream events(story);
        char event;
        // Reading stops at the first incomplete triple, so an empty story sends nothing and does
        // not even step. Events that need no camp still need a number in its place, hence the 0 in
        // "p 0 6".
        for (int who, value; events >> event >> who >> value;) {
            switch (event) {
                case 't':  // a camp takes a building
                    postMessage(MSG_FIGHT, who, 0, 900, value, value, 0, 1);
                    break;
                case 'p':  // a building breeds
                    postMessage(MSG_PRODUCT, value);
                    break;
                case 'u':
                    upgrade(value);
                    break;
                case 'c':  // the creeps' building is taken, and stays theirs
                    postMessage(MSG_BUILD_DESTROY, value, ECAMP_TYPE_Creeps, who);
                    break;
                default:
                    // Other letters wait, and the step below comes on top: "w 0 2" lasts 2.1
                    // seconds, while "w 0 3" lasts 3.1 and so breaks a limit of 3.
                    step(static_cast<float>(value));
            }
            step(0.1f);
        }
    }

    BalanceControl& rules = *Singleton<BalanceControl>::Get();
};

TEST_F(Stars, AreDecidedByTheirConditions) {
    constexpr int open = BaseStar::undecided, failed = BaseStar::failed, achieved = BaseStar::achieved;
    struct Case {
        std::string condition, story;
        int meanwhile, atTheWin;
    };
    // Some rows differ from their neighbour by one detail. 2#2 stays failed although 5 is taken
    // back at the end. 12#2 survives losing building 1 twice, but not losing 1 and 2. 15#2 counts
    // the creeps' building twice for the player, but neither the computer's capture of it nor the
    // player's capture of a neutral one. 6#1+4+99 is achieved although there is no building 99.
    const std::vector<Case> cases = {
        {"1#3", "w 0 2", open, achieved},
        {"1#3", "w 0 3", failed, failed},
        {"1", "w 0 0", failed, failed},
        {"2#2", "t 2 4", open, achieved},
        {"2#2", "t 2 4 t 2 5 t 1 5", failed, failed},
        {"3#1#2", "t 2 3", open, achieved},
        {"3#1#2", "t 2 2", failed, failed},
        {"4#1", "t 1 4", open, achieved},
        {"4#1", "t 1 4 t 2 5", failed, failed},
        {"5#30", "p 0 1 p 0 6", open, achieved},
        {"5#29", "p 0 1", failed, failed},
        {"6#1+4+99", "t 1 4", open, achieved},
        {"6#1+4+99", "", open, failed},
        {"7#-1", "w 0 0", achieved, achieved},
        {"7#0", "p 0 4", open, failed},
        {"8#30", "p 0 6", open, achieved},
        {"8#29", "p 0 6", failed, failed},
        {"8#29", "", open, open},
        {"9#29", "", open, achieved},
        {"9#30", "", open, failed},
        {"10#29", "p 0 1", open, achieved},
        {"10#29", "p 0 6", failed, failed},
        {"11#29", "p 0 1", open, failed},
        {"11#29", "p 0 6 t 1 6", achieved, achieved},
        {"12#2", "t 2 1 t 1 1 t 2 1 t 2 4", open, achieved},
        {"12#2", "t 2 1 t 2 2", failed, failed},
        {"13#3", "", open, achieved},
        {"13#4", "", open, failed},
        {"14#29", "", open, achieved},
        {"14#30", "", open, failed},
        {"15#2", "c 1 8 c 2 8 t 1 4", open, failed},
        {"15#2", "c 1 8 c 2 8 c 1 8", open, achieved},
        {"16#0", "u 0 6 t 1 4 u 0 4", open, achieved},
        {"16#0", "u 0 2", failed, failed},
        {"17#6+7#4+5", "t 1 4 t 1 5", open, achieved},
        {"17#6+7#4+5", "t 1 4", open, open},
        {"17#6+7#4", "t 1 4 t 1 7", failed, failed},
    };
    for (const auto& [condition, story, meanwhile, atTheWin] : cases) {
        SCOPED_TRACE(condition + ": " + story);
        begin(condition + ",0,0");
        ASSERT_EQ(rules.getStarList().size(), 1u);
        const BaseStar& star = *rules.getStarList().begin()->second;
        play(story);
        // Has to be read before the win, which settles many conditions that were open until then.
        // 8#29 without a story stays open even after it.
        EXPECT_EQ(star.getEndTag(), meanwhile);
        rules.doCheckPtEnd(true, false);
        step();
        EXPECT_EQ(star.getEndTag(), atTheWin);
        // With one star on the level the comparison gives the expected number, 1 or 0. A star left
        // undecided does not count.
        EXPECT_EQ(rules.getStarNum(), atTheWin == achieved);
        game.preEndGame();
    }
}

TEST_F(Stars, StayAsTheWinHasLeftThem) {
    begin("12#1,3#1,0");
    // Both stars are achieved at this point. The loss of building 1 that follows would break the
    // first one if it were still being watched.
    rules.doCheckPtEnd(true, false);
    step();
    play("t 2 1");  // by a row that was on its way
    EXPECT_EQ(rules.getStarNum(), 2);
}

TEST_F(Stars, AreLostWithTheLevelAndTellOfIt) {
    begin("7#-1,7#900,99#1");
    ASSERT_EQ(rules.getStarList().size(), 1u);  // one of a kind, and no unknown ones
    std::string story;
    Listener changes({MSG_STAR_STATU});
    changes.react = [&](GameMessage* message) {
        const auto& change = static_cast<MessageStarStatu&>(*message);
        story += text("%d:%d ", change.StarTag, change.EndTag);
    };
    play("p 0 1 p 0 1");
    rules.doCheckPtEnd(false, false);
    step();
    // The second breeding leaves the star achieved and sends no message. The lost level then turns
    // its 1 into 0.
    EXPECT_EQ(story, "7:1 7:0 ");
}

TEST_F(Stars, ShowTheirNumberInATextThatCannotHarm) {
    begin("8#40,1#90,0");
    // The number replaces %d and %% becomes a single sign, while the %s stays as it stands.
    EXPECT_EQ(rules.getTargetStar(8)->getStarText(), "40%n%s");
    // The 135 characters are cut to 127.
    EXPECT_EQ(rules.getTargetStar(1)->getStarText().size(), 127u);
}

}  // namespace
