// The lookups that have rules of their own, each on a few rows.

#include <gtest/gtest.h>

#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

namespace {

// Fills a table straight from a text with no header lines, so a test needs no file and its first
// line is already a row.
template <class Table>
struct Rows : Table {
    explicit Rows(const char* text) { this->parseFromBuffer(text, 0); }
};

// The key -100 occurs twice and the earlier row wins. The keys are not in order here, so the
// lookup must not depend on sorted rows.
TEST(Tables, FindTheFirstRowOfAKey) {
    const Rows<MusicTable> sounds("-100,first\n1010,level\n-100,second\n3,last\n");
    EXPECT_EQ(sounds.getMusicInfoByID(-100)->extra2, "first");
    EXPECT_EQ(sounds.getMusicInfoByID(1010)->extra2, "level");
    EXPECT_EQ(sounds.getMusicInfoByID(3)->extra2, "last");
    EXPECT_EQ(sounds.getMusicInfoByID(4), nullptr);
}

TEST(Tables, FindAMapByItsExactName) {
    const Rows<CheckPointTable> levels(
        "1,a,1,1,0,0,0,0,0,0,0,0,0,0,bg,pvp_1_1\n2,b,1,1,0,0,0,0,0,0,0,0,0,0,bg,pvp_1_1\n");
    EXPECT_EQ(levels.getCheckPointByMapName("pvp_1_1")->id, 1);
    EXPECT_EQ(levels.getCheckPointByMapName("pvp_1"), nullptr);
}

// A band runs from its lower end up to, but not including, its upper one. At 60 the first band is
// over and two others apply; the first of these gives the level. Outside all bands the level is 0.
TEST(Tables, MoraleBandsEndWhereTheNextBegins) {
    const Rows<MoraleBuffDataTable> buffs("1,30,60,11,1\n2,60,90,12,2\n3,60,90,13,9\n");
    EXPECT_EQ(buffs.getMoraleValueLevel(29.9f), 0);
    EXPECT_EQ(buffs.getMoraleValueLevel(30), 1);
    EXPECT_EQ(buffs.getMoraleValueLevel(60), 2);
    EXPECT_EQ(buffs.getMoraleBuffDataVecByRange(60).size(), 2u);
    EXPECT_EQ(buffs.getMoraleValueLevel(90), 0);
    const Rows<MoraleDefenceDataTable> factors("1,0,30,1\n2,30,60,0.5\n");
    EXPECT_EQ(factors.getMoraleDefenceDataByRange(30)->getAddDefenceMoral(), 0.5f);
    EXPECT_EQ(factors.getMoraleDefenceDataByRange(60), nullptr);
}

TEST(Tables, CreepsPointsListTheirCreeps) {
    const Rows<CreepsPointTable> points("1,50,20,5+9+x+12\n2,50,20\n");
    // A part that is no number becomes 0 and keeps its place in the list.
    EXPECT_EQ(points.getCreepsPoint(1)->getCreepsList(), (std::vector{5, 9, 0, 12}));
    EXPECT_TRUE(points.getCreepsPoint(2)->getCreepsList().empty());
}

// The second cell is the group. Id 31 occurs twice: its group holds both rows, while the lookup by
// id gives the first.
TEST(Tables, ChatGroupsHoldEveryRow) {
    const Rows<PvpChatTable> chat("31,3,Hi,one\n32,3,Hi,two,0\n31,3,Hi,three\n7,1,Yo,four\n");
    ASSERT_EQ(chat.getChatType(3)->size(), 3u);
    EXPECT_EQ(chat.getChatType(3)->at(1)->text, "two");
    EXPECT_EQ(chat.getChatType(2), nullptr);
    EXPECT_EQ(chat.getPvpChat(31)->text, "one");
    // The row ends before this field, which therefore keeps its default.
    EXPECT_EQ(chat.getPvpChat(31)->extra5, 5);
    // Groups come in the order of their numbers, so group 1 is first although its row is the last.
    EXPECT_EQ(chat.getPvpChatMap().begin()->first, 1);
}

TEST(Tables, GuideStepsKeepTheirDefaultsAndReadPoints) {
    Rows<GuideDataTable> guide(
        "1,2,3,4,1,5,1,9,120#-35.5,0,120,1,0,0,1010\n"
        "1,2,3,4,1,5,1,9,0#0,0,1#2,2,8,8,8,8\n"
        "1,2,3,4,1,5,1,9,0#0,0,1#2,0,8,8,8,8,1,2.5,0,img\n");
    const std::vector<GuideData*> steps = guide.getGuideDataVec();
    ASSERT_EQ(steps.size(), 3u);
    // A point is written as x#y. The drag point of this row has a cell without a #, so it stays at
    // zero.
    EXPECT_EQ(steps[0]->getGuideNodePos(), (engine::Vec2{120, -35.5f}));
    EXPECT_EQ(steps[0]->getDragNodePos(), engine::Vec2{});
    EXPECT_TRUE(steps[0]->getIsForce());
    // The first row ends before this cell, so the level and the flag below show their defaults.
    EXPECT_EQ(steps[0]->getLevel(), 1);
    EXPECT_TRUE(steps[0]->getIsShow());
    EXPECT_FALSE(steps[1]->getIsForce());  // neither 0 nor 1: the row ends there
    EXPECT_EQ(steps[1]->getNextGuideID(), 0);
    EXPECT_EQ(steps[2]->getWaitTime(), 2.5f);
    EXPECT_FALSE(steps[2]->getIsShow());
    EXPECT_EQ(steps[2]->getImgFile(), "img");
}

TEST(Tables, GiftsTakeTheCellsThatNameAPropAndACount) {
    const Rows<GiftTable> gifts("7,10,0,5,1+2,0,3,1+9,4+5\n8,1\n");
    // A cell counts when it has the form prop+count, so 0 and 3 are passed over. Prop 1 appears as
    // 1+2 and again as 1+9, and the first count stays.
    EXPECT_EQ(gifts.getGiftAwardById(7)->items, (std::map<int, int>{{1, 2}, {4, 5}}));
    EXPECT_EQ(gifts.getGiftAwardById(7)->pvpPower, 5);
    EXPECT_TRUE(gifts.getGiftAwardById(8)->items.empty());
}

TEST(Tables, NewcomersGetThePackOfTheLowestId) {
    const Rows<NewPlayGiftTable> packs("5,1,0,60,1\n2,2,0,60,1\n");
    // Row 2 has the lowest id and type 2. Type 1 finds nothing, although row 5 has it, because no
    // other row is tried.
    EXPECT_EQ(packs.getNewPlayGiftDataByType(1), nullptr);
    EXPECT_EQ(packs.getNewPlayGiftDataByType(2)->id, 2);
    EXPECT_EQ(Rows<NewPlayGiftTable>("").getNewPlayGiftDataByType(1), nullptr);
}

TEST(Tables, TheShopSellsWhatThePayChannelAllows) {
    // The last cell holds one flag for each pay channel. Operator 5 goes by the middle one, which
    // is set in row 2; operators 2 and 1 go by an outer one, set in row 1. Row 3 has two flags
    // instead of three and is never sold.
    const char* text = "1,6,6,60,p,0,0,0,0,d,1#0#1\n2,6,6,60,p,0,0,0,0,d,0#1#0\n3,6,6,60,p,0,0,0,0,d,1#1\n";
    const struct {
        int operatorId;  // decides on the pay channel
        bool first, second;
    } cases[] = {{2, true, false}, {5, false, true}, {1, true, false}};
    for (const auto& [operatorId, first, second] : cases) {
        // Set before the rows are read, with a new shop for each case, so the result holds whether
        // rows are chosen while reading or at the lookup.
        Singleton<ChannelApi>::Get()->setChannelInfo(1, operatorId);
        const Rows<ShopTable> shop(text);
        EXPECT_EQ(shop.getShopInfoByID(1) != nullptr, first) << operatorId;
        EXPECT_EQ(shop.getShopInfoByID(2) != nullptr, second) << operatorId;
        EXPECT_EQ(shop.getShopInfoByID(3), nullptr);
    }
}

TEST(Tables, OperatorTwoHasTheLimitsOfThree) {
    const Rows<PayLimitTable> limits("1,2,20,200\n2,3,30,300\n");
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 2);
    // Operator 2 has a row of its own with a limit of 20, yet gets the 30 of operator 3. The
    // operator is looked up at the call, since the table was filled before it was set.
    EXPECT_EQ(limits.getPayLimit()->dayLimit, 30);
    Singleton<ChannelApi>::Get()->setChannelInfo(1, 999);
    EXPECT_EQ(limits.getPayLimit(), nullptr);
}

TEST(Tables, AchievementsReadTheirConditionByCategory) {
    // The second cell is the category and decides how the third is read: a level for 1, two parts
    // for 2 and three parts for 3. With too few parts, as in rows 3 and 5, the targets stay 0. Row
    // 6 has a category outside these and is dropped.
    const Rows<AchievementAwardTable> table(
        "1,1,1020,5,t,d,3\n2,2,1#30,5,t,d,0\n3,2,30,5,t,d,0\n4,3,2#5#30,5,t,d,0\n5,3,2#5,5,t,d,0\n6,4,1,5,t,"
        "d,0\n");
    EXPECT_EQ(table.getAchievementById(1)->pointCheckPoint, 1020);
    EXPECT_EQ(table.getAchievementById(1)->baseReceive, 3);
    EXPECT_EQ(table.getAchievementById(2)->starTarget, 30);
    EXPECT_EQ(table.getAchievementById(3)->starTarget, 0);
    EXPECT_EQ(table.getAchievementById(4)->addUpValue2, 5);
    EXPECT_EQ(table.getAchievementById(4)->addUpTarget, 30);
    EXPECT_EQ(table.getAchievementById(4)->addUpTarget1, 0);
    EXPECT_EQ(table.getAchievementById(5)->addUpKind, 0);
    EXPECT_EQ(table.getAchievementById(6), nullptr);
    EXPECT_EQ(table.getAchievementCount(ACHIEVE_Star), 2);
    EXPECT_EQ(table.getAchievementCount(5), 0);
    // The second argument is a place counted from 0, so with two rows place 2 is already past the
    // end.
    EXPECT_EQ(table.getAchievementByKey(ACHIEVE_Star, 2), nullptr);
    EXPECT_EQ(table.getAchievementByKey(0, 0), nullptr);
}

TEST(Tables, AchievementsShowWhatCanBeClaimedFirst) {
    Rows<AchievementAwardTable> table(
        "11,2,1#1,5,t,d,0\n12,2,1#1,5,t,d,0\n13,2,1#1,5,t,d,0\n15,2,1#1,5,t,d,0\n10,2,1#1,5,t,d,0\n21,3,1#1#"
        "9,5,t,d,0\n");
    // Lists id and show state by place, which makes the order after a sort visible.
    const auto order = [&](int category) {
        std::vector<std::pair<int, int>> rows;
        for (int i = 0; i < table.getAchievementCount(category); ++i) {
            const AchievementAward* award = table.getAchievementByKey(category, i);
            rows.emplace_back(award->id, award->showState);
        }
        return rows;
    };
    using Rows = std::vector<std::pair<int, int>>;

    // The three numbers are the state, the times received and the count completed. State 1 shows
    // as 2 and comes first; state 2 and a missing entry show as 0 and follow; state 0 shows as 1
    // and comes last.
    table.sortAchievementAward(
        {{10, {1, 0, 0}}, {11, {0, 4, 0}}, {12, {1, -1, 0}}, {13, {2, 0, 0}}, {21, {1, 0, 9}}});
    EXPECT_EQ(order(ACHIEVE_Star), (Rows{{10, 2}, {12, 2}, {13, 0}, {15, 0}, {11, 1}}));
    // Claimable rows of all categories are gathered here as well, so 21 joins 10 and 12.
    EXPECT_EQ(order(ACHIEVE_Claimable), (Rows{{10, 2}, {12, 2}, {21, 2}}));
    EXPECT_EQ(table.getAchievementById(11)->receiveCount, 4);
    EXPECT_EQ(table.getAchievementById(21)->completeCount, 9);
    EXPECT_TRUE(table.isAchieveMentAwardComplent(ACHIEVE_AddUp));
    EXPECT_FALSE(table.isAchieveMentAwardComplent(ACHIEVE_CheckPoint));

    // Rows not named in this call fall back to 0, so 10 is no longer claimable. Number 11 stays
    // last although all states are now equal: the sort starts from the order the previous one left
    // and keeps it among equals.
    table.sortAchievementAward({{12, {2, 0, 0}}});
    EXPECT_EQ(order(ACHIEVE_Star), (Rows{{10, 0}, {12, 0}, {13, 0}, {15, 0}, {11, 0}}));
    EXPECT_FALSE(table.isAchieveMentAwardComplent(ACHIEVE_Claimable));
}

}  // namespace
