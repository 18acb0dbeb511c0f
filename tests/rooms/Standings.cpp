/*
 * Checks what the client shows and pays for a winning streak and for the ranking. The tests write
 * records to the server, and the client learns of them when a dialog or a page asks, so they open
 * it and wait for the answer. Streak then taps its way through a claim, and Ranking reads the rows
 * of the list from top to bottom. Where the order of answers matters, Ranking hands them to the
 * control directly.
 */
#include <gmock/gmock.h>

#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/pvp/RankingControl.h"
#include "game/pvp/WinnerControl.h"
#include "game/ui/dialogs/RankingDialog.h"
#include "login/OnlineGame.h"

using namespace pelko;
using testing::ElementsAre;

namespace {

class Standings : public OnlineGame {
protected:
    Standings() {
        enter();
        go(PAGE_SELECT_WORLD);
    }
    // Works on a copy of the whole record and puts it back, so the fields that apply() doesn't
    // touch keep their values. The player has to have entered before, as his uin is the key.
    void change(const std::function<void(Player&)>& apply) {  // what the server knows of this player
        Player own = server.player(player().getUin());
        apply(own);
        server.setPlayer(own);
    }
};

// ---- the winning streak

class Streak : public Standings {
protected:
    static WinnerControl& streak() { return *Singleton<WinnerControl>::Get(); }
    Window* open(uint32_t wins) {
        change([=](Player& own) {
            own.streak = wins;
            own.hasClaimed = false;
        });
        Window* const dialog = Window::Create("WinnerDialog.csb");
        // The dialog may still be open from the last call. Hiding and showing it makes it ask the
        // server again.
        dialog->setShow(false);
        run(0.5f);
        dialog->setShow(true);
        // The count alone could be right too early: after setWinnerCount(21), open(21) finds 21
        // there at once. The cleared flag shows that the server's answer has come.
        EXPECT_TRUE(await([=] { return streak().getWinnerCount() == int(wins) && !streak().getIsGet(); }));
        run(0.5f);
        return dialog;
    }
    // The reward takes two taps, the button and then the confirmation. It counts as claimed when
    // the flag is set.
    void claim(Window* dialog) {
        EXPECT_TRUE(streak().getCanGet());
        tap(dialog->getUIRoot()->findDeep("GetBtn"));
        run(0.5f);
        tap(find(Window::Create("GenerlDialog.csb"), "m_sure"));
        EXPECT_TRUE(await([] { return streak().getIsGet(); }));
    }
};

// A win pays 2 coins, up to 20 wins: 20 wins bring 40, 21 bring another 40 and make 80, and a new
// streak of 1 brings 2 and makes 82. The title comes with the 20th win and outlasts the end of the
// streak.
TEST_F(Streak, TwentyWinsMakeAChampionWhoIsPaidForEachWin) {
    player().setGoldCoin(0, false);
    open(19);
    EXPECT_EQ(player().getPlayerTitle(), 0);
    Window* const dialog = open(20);
    EXPECT_EQ(player().getPlayerTitle(), 1);

    claim(dialog);
    EXPECT_EQ(player().getGoldCoin(), 40);
    EXPECT_FALSE(dialog->getUIRoot()->findDeep("GetBtn")->isVisible());
    streak().setWinnerCount(21);  // won again: only the server knows that there is more
    EXPECT_FALSE(streak().getCanGet());

    claim(open(21));
    EXPECT_EQ(player().getGoldCoin(), 80);
    open(0);
    EXPECT_FALSE(streak().getCanGet());
    EXPECT_EQ(player().getPlayerTitle(), 1);
    claim(open(1));
    EXPECT_EQ(player().getGoldCoin(), 82);
}

// ---- the ranking

class Ranking : public Standings {
protected:
    // Place 1 becomes the player 5001 with the name "P1\", which the dialog must show as "P1".
    static CSPvpRankingGetListResp list(unsigned group, const std::vector<unsigned>& places) {
        CSPvpRankingGetListResp reply;
        reply.set_groundid(group);
        for (const unsigned place : places) {
            CSPvpRankingPlayerInfo& info = *reply.add_playerlist();
            info.set_order(place);
            info.set_id(place + 5000);
            info.set_name("P" + std::to_string(place) + "\\");  // a name that needs cleaning
        }
        return reply;
    }
    static engine::ListView* rows() {
        return dynamic_cast<engine::ListView*>(
            Window::Create("RankingDialog.csb")->getUIRoot()->findDeep("RankListView"));
    }
    static std::vector<std::string> names() {
        std::vector<std::string> shown;
        for (int row = 0; row < rows()->itemCount(); ++row) {
            shown.push_back(dynamic_cast<engine::Text*>(rows()->item(row)->findDeep("Name"))->text());
        }
        return shown;
    }
};

TEST_F(Ranking, ComesFromTheServer) {
    for (const uint32_t score : {50, 90, 20}) {
        server.setPlayer(
            {.uin = 3000 + score, .name = "S" + std::to_string(score), .score = score, .matches = 1});
    }
    change([](Player& own) {
        own.name = "Me";
        own.score = 60;
        own.matches = 4;
        own.wins = 3;
    });
    Singleton<RankingControl>::Get()->getProxy()->sendRankInfoReg();
    go(PAGE_RANKING);
    EXPECT_TRUE(await([] { return rows()->itemCount() > 0; }));
    // The scores 90, 60, 50 and 20 put the player second, whatever the order in which they were
    // stored. His 3 wins in 4 matches make 75 percent.
    EXPECT_THAT(names(), ElementsAre("S90", "Me", "S50", "S20"));
    EXPECT_EQ(player().getRanking(), 2);
    EXPECT_EQ(player().getWinRate(), 75);
}

TEST_F(Ranking, ShowsEachListOnceAndBehindItsTab) {
    RankingControl& control = *Singleton<RankingControl>::Get();
    // The note may be visible and still fully transparent, so both are asked.
    const auto showsNote = [] {
        const engine::Node* const note = rows()->parent()->findName("Note");
        return note->isVisible() && note->opacity() > 0;
    };
    go(PAGE_RANKING);
    run(0.9f);  // the server's own, which is empty
    EXPECT_FALSE(showsNote()) << "it may be on its way";
    run(0.2f);
    EXPECT_TRUE(showsNote());
    // Place 2 comes twice within one answer, and the next answer repeats both places. Each must
    // still have a single row, in the order of the places.
    control.doRankingRsp(list(3, {2, 1, 2}));
    EXPECT_FALSE(showsNote());
    control.doRankingRsp(list(3, {2, 1}));
    EXPECT_THAT(names(), ElementsAre("P1", "P2"));
    // Group 5 belongs to the other tab, so its answer must not touch the rows on show. An empty
    // answer for group 3 does clear them.
    control.doRankingRsp(list(5, {7}));
    EXPECT_THAT(names(), ElementsAre("P1", "P2"));
    control.doRankingRsp(list(3, {}));
    EXPECT_THAT(names(), ElementsAre());

    auto* const tab = dynamic_cast<engine::Widget*>(
        Window::Create("RankingDialog.csb")->getUIRoot()->findDeep("AllListBtn"));
    tap(tab);
    run(1);
    // Now the tabs have changed roles: group 5 is on show, and the later answer for group 3 must
    // stay behind its tab.
    control.doRankingRsp(list(5, {7}));
    control.doRankingRsp(list(3, {1}));
    EXPECT_THAT(names(), ElementsAre("P7"));
}

}  // namespace
