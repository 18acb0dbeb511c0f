/*
 * Checks achievements from the server's answers to the panel, the tips after a victory and the
 * gift of a level. Answers are built as packs and handed to the proxy directly, so no connection
 * is needed; the counts are then read from the table manager and the texts from the panel. In an
 * entry, status 2 is not reached yet, 1 can be claimed and 0 has been claimed. Time has to run
 * between the calls, because the panel and the tips change over time.
 */
#include <gmock/gmock.h>

#include "../screens/GameScreen.h"
#include "engine/ui/Text.h"
#include "game/basic/ScreenMessages.h"
#include "game/meta/AchieveControl.h"
#include "game/meta/AchievePanel.h"
#include "game/net/NetPack.h"

using testing::ElementsAre;

namespace {

class Achievements : public GameScreen {
protected:
    Achievements() { addPage<GameScene>("SelectWorldPage.csb"), go(PAGE_SELECT_WORLD); }

    struct Entry {
        int id, status;
    };
    // Plays a whole answer of the server. Points and level are sent each time, so a call that
    // leaves them out sets them to 0 and 1.
    void answer(const std::vector<Entry>& entries, int points = 0, int level = 1) {
        NetPack pack;
        pelko::CSGetAchievementResp& reply = *pack.getS2CMsg().mutable_getachievement_resp();
        for (const auto& [id, status] : entries) {
            pelko::CSGetAchievementInfo& entry = *reply.add_data();
            entry.set_id(static_cast<uint32_t>(id));
            entry.set_status(static_cast<uint32_t>(status));
            entry.set_receiveplayercount(0);
        }
        reply.set_achievementpointcount(static_cast<uint32_t>(points));
        reply.set_achievementlevel(static_cast<uint32_t>(level));
        control.getAchieveProxy()->DoRsp(pack);
    }
    // A result of 0 grants the claim; any other stands for a refusal, as with 400 below.
    void claim(int id, int result = 0) {
        NetPack pack;
        pack.getS2CMsg().mutable_receiveachievement_resp()->set_ret(static_cast<uint32_t>(result));
        pack.getS2CMsg().mutable_receiveachievement_resp()->set_achievementid(static_cast<uint32_t>(id));
        control.getAchieveProxy()->DoRsp(pack);
    }
    std::string shown(const char* label) const {
        return dynamic_cast<engine::Text*>(control.getAchievePanel()->getUIRoot()->findName(label))->text();
    }
    static int claimable() {
        return Singleton<TableManager>::Get()->getAchievementAwardCount(ACHIEVE_Claimable);
    }

    AchieveControl& control = *Singleton<AchieveControl>::Get();
    UserObj& player = *Singleton<UserObj>::Get();
};

TEST_F(Achievements, AreClaimedOnceWhateverComesBetween) {
    enum Meanwhile { nothing, newAnswer, closed, closedSoon };
    const std::vector<Entry> many = {{1001, 1}, {1002, 1}, {1003, 1}, {2001, 1}, {2002, 1}, {2003, 1}};
    for (const size_t rows : {1, 2, 3, 6}) {
        for (const Meanwhile meanwhile : {nothing, newAnswer, closed, closedSoon}) {
            const std::vector<Entry> entries(many.begin(), many.begin() + static_cast<long>(rows));
            answer(entries, 100);
            go(PAGE_ACHIEVE);
            run(1);
            // The same answer once more, now with the panel open: the entries must not be counted
            // twice.
            answer(entries, 100);
            EXPECT_EQ(claimable(), static_cast<int>(rows));
            // Once the first row is claimed, the next one has to end up exactly here, so the place
            // is noted before the claim.
            const engine::Vec2 firstButton = middleOf(control.getAchievePanel()->findDeep("Button_7"));
            if (meanwhile == closed) control.closeAchievePanel(), run(1);
            claim(1001);
            // Only part of the time the panel gets after a claim. A new answer or the closing of
            // the panel then comes in between, and the full second follows.
            run(0.3f);
            std::vector<Entry> after = entries;
            after[0].status = 0;
            if (meanwhile == newAnswer) answer(after, 110);
            if (meanwhile == closedSoon) control.closeAchievePanel();
            run(1);
            EXPECT_EQ(claimable(), static_cast<int>(rows) - 1) << rows << " rows, case " << meanwhile;
            // Relies on the order of the enum: the cases before closed still have their panel
            // open. The points are 110 in both, either from the new answer or from the 100 before
            // with the 10 of the claim.
            if (meanwhile < closed) {
                EXPECT_EQ(shown("Text_2_1"), "110") << rows << " rows, case " << meanwhile;
            }
            const engine::Node* const next = control.getAchievePanel()->findDeep("Button_7");
            if (rows > 1 && meanwhile < closed) {
                EXPECT_EQ(middleOf(next), firstButton) << rows << " rows, case " << meanwhile;
            }
            EXPECT_TRUE(control.isCanTouch() || meanwhile >= closed);
            control.closeAchievePanel();
            run(1);
        }
    }
}

TEST_F(Achievements, TellWhatAVictoryHasReached) {
    answer({{1001, 2}, {1002, 2}, {2001, 2}, {3001, 2}});
    player.updateCheckPoint(1010, 2, 3);
    player.updateCheckPoint(1040, 2, 2);
    control.TipAchieveComplent();
    // 1001, 1002 and 2001 are reached and can all be claimed, but only one of a series is tipped
    // per call. The tip for 1002 waits for the next call, after the first has left the overlay.
    EXPECT_EQ(claimable(), 3);
    EXPECT_TRUE(player.isAchieveTip(1001) && player.isAchieveTip(2001));
    EXPECT_FALSE(player.isAchieveTip(1002)) << "levels one at a time";
    const engine::Node* overlay = engine::Stage::get().overlay();
    EXPECT_EQ(overlay->childCount(), 1);
    run(6);
    EXPECT_EQ(overlay->childCount(), 0);
    control.TipAchieveComplent();
    EXPECT_TRUE(player.isAchieveTip(1002));
    // The answer still has 1002 and 2001 as not reached, yet both stay claimable; only 1001 drops
    // out, being claimed.
    answer({{1001, 0}, {1002, 2}, {2001, 2}, {3001, 2}});
    EXPECT_EQ(claimable(), 2) << "the server doesn't know of them yet";
    run(1);
    tap(overlay->findDeep("Button_2"));
    step();
    EXPECT_TRUE(Window::isOpen("AchieveNode.csb"));
}

// The tip of a victory offers them over the level map, too, whose Back the lobby would leave dead.
TEST_F(Achievements, LeadToTheLevelsOrToTheLobbyByTheHub) {
    const GameScene* const hub = GameScene::CurGameScene;
    const GameScene* const levelMap = addPage<GameScene>("SelectLevelPage.csb");
    go(PAGE_SELECT_LEVEL);
    for (const bool countsLevels : {true, false}) {
        // With 3001 and 3002 moved to the end, the button that is found belongs to another
        // achievement, one that leads to the lobby.
        if (!countsLevels) answer({{3001, 0}, {3002, 0}});  // what is claimed comes last
        go(PAGE_ACHIEVE);
        run(1);
        control.getAchievePanel()->onSelectLayout(ACHIEVE_AddUp);
        tap(control.getAchievePanel()->findDeep("Button_7"));
        run(1);
        EXPECT_EQ(Window::isOpen("PVPDialog.csb"), !countsLevels);
        EXPECT_EQ(GameScene::CurGameScene, countsLevels ? levelMap : hub);
    }
}

TEST_F(Achievements, GiveTheGiftOfALevel) {
    NetPack pack;
    pack.getS2CMsg().mutable_receiveachievementreward_resp()->set_ret(0);
    pack.getS2CMsg().mutable_receiveachievementreward_resp()->set_achievementlevel(1);
    control.getAchieveProxy()->DoRsp(pack);
    EXPECT_EQ(player.getGoldCoin(), 20);
    EXPECT_TRUE(Window::isOpen("GiftAwardNode.csb"));
    EXPECT_EQ(control.getAchieveLv(), 2) << "it isn't asked for again";
    answer({{1001, 1}});
    claim(1001, 400);
    EXPECT_EQ(claimable(), 1) << "refused";

    // The last answer carried level 1 again, although the gift had already raised it to 2; the
    // panel shows what the answer said.
    go(PAGE_ACHIEVE);
    EXPECT_EQ(shown("Text_1"), "Lv.1") << "the server may take its time";
    const auto* const button = dynamic_cast<engine::Widget*>(find(control.getAchievePanel(), "Button_26"));
    // 30 points are enough at level 1 and 180 at level 5. Level 6 gets the same 180, so only the
    // missing gift can switch the button off.
    for (const auto& [level, points] : {std::pair(1, 30), {5, 180}, {6, 180}}) {  // just as many as it takes
        answer({}, points, level);
        EXPECT_EQ(button->isTouchable(), level <= 5) << "there are five";
        EXPECT_EQ(button->isBright(), level <= 5);
    }
}

}  // namespace
