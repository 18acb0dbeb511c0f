/*
 * Tests the activities window and the ActControl behind it with replies made by hand: the kinds
 * that are open, the sign-in days, the charge stages and the newcomer's pack. openKinds(),
 * listDays() and listStages() feed one reply apiece through answer(), and the tests read the
 * outcome from the control, the player, the cards of the table or the nodes of the window. The
 * first test also needs a control that hasn't had a reply yet.
 */
#include "ActScreen.h"
#include "engine/ui/TableView.h"
#include "game/table/TableManager.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

class Activities : public ActScreen {
protected:
    static void openKinds(const std::vector<uint32_t>& kinds) {
        answer([&](pelko::S2ClientMsg& reply) {
            auto& open = *reply.mutable_getopenactivity_resp();
            for (const uint32_t kind : kinds) open.add_openactivityinfo()->set_type(kind);
        });
    }
    // The list may hold fewer than the seven days that the window shows; isNew goes for the whole
    // list.
    static void listDays(uint32_t today, const std::vector<bool>& taken, bool isNew = false) {
        answer([&](pelko::S2ClientMsg& reply) {
            auto& days = *reply.mutable_sevendaysignlist_resp();
            days.set_nowday(today);
            for (const bool isTaken : taken) {
                auto& day = *days.add_getlist();
                day.set_isget(isTaken);
                day.set_isnewgift(isNew);
            }
        });
    }
    struct Stage {
        uint32_t id, status;
    };
    // As the tests below show, status 1 is ready to be claimed, 2 isn't reached yet and 0 is done
    // with. The id serves as the stage's number too.
    static void listStages(uint32_t today, uint32_t inAll, const std::vector<Stage>& stages) {
        answer([&](pelko::S2ClientMsg& reply) {
            auto& data = *reply.mutable_getactivitydata_resp();
            data.set_daycount(today);
            data.set_rechargecount(inAll);
            for (const auto& [id, status] : stages) {
                auto& stage = *data.add_activityinfo();
                stage.set_id(id);
                stage.set_stage(id);
                stage.set_type(0);
                stage.set_status(status);
            }
        });
    }

    static engine::TableView* table() {
        const engine::Node* const panel =
            control().getActPanel()->getActLayout(ACT_SIGN_IN)->findDeep("Panel_1");
        return dynamic_cast<engine::TableView*>(panel->childrenInOrder().front().get());
    }
    // C: can be claimed, T: taken, -: not yet.
    static std::string cards() {
        std::string states;
        for (int day = 0; day < 7; ++day) {
            // The table moves by 250 a day, so day 3 is read at offset -750. The table is left
            // scrolled to the last card, so a test that checks the offset has to do that before it
            // calls cards().
            table()->setOffset({-250.0f * static_cast<float>(day), 0});
            const engine::Node* const card = table()->cell(day);
            states += card->findDeep("Image_47")->isVisible()     ? 'C'
                      : card->findDeep("Image_47_0")->isVisible() ? 'T'
                                                                  : '-';
        }
        return states;
    }
};

TEST_F(Activities, KindsThatTheGameDoesntKnowStayOut) {
    EXPECT_THAT(control().getActTypeEff(),
                ElementsAre(Pair(0, false), Pair(1, false), Pair(2, false), Pair(3, false), Pair(4, false)));
    // Of these 3 is kept once, 9 and the largest number are dropped, and 5 doesn't enter the map
    // but opens the newcomer's pack.
    openKinds({9, 4294967295, 3, 3, 5});
    EXPECT_THAT(control().getActTypeEff(), ElementsAre(Pair(3, false), Pair(4, false)));
    EXPECT_TRUE(control().getIsNewerGiftOpened());

    // The window has tabs for these two; the others, which open later, come too late for it.
    ActPanel& window = open();
    EXPECT_FALSE(window.getActLayout(ACT_SIGN_IN));
    listDays(1, {false});
    // Numbers without a tab, one of them negative, have to be survived.
    for (const int kind : {-1, 0, 5, 9}) window.setTypeIdx(kind);
    openKinds({0, 1, 2});
    window.setShow(false);
    window.setShow(true);
    EXPECT_FALSE(window.getActLayout(ACT_SIGN_IN));
    EXPECT_TRUE(window.getActLayout(ACT_MAIL));
    EXPECT_FALSE(control().getIsNewerGiftOpened());
}

TEST_F(Activities, SignInDaysAreShownAsFarAsTheyAreListed) {
    open();
    EXPECT_EQ(cards(), "-------");
    // The cases fit two rules. What can be claimed is the first listed day up to today that isn't
    // taken: on day 4 with the second day missed, that is day 2. And the table puts today third
    // from the left as far as it can scroll: day 3 gives 0, day 4 gives -250, and from day 7 on it
    // stays at -1000, even for the largest number.
    const struct {
        uint32_t today;
        std::vector<bool> taken;
        std::string cards;
        bool canGet;
        float offset;
    } cases[] = {
        {3, {true, true, false, false, false, false, false}, "TTC----", true, 0},
        {3, {true, true, true, false, false, false, false}, "TTT----", false, 0},
        {4, {}, "-------", false, -250},
        {4, {true, false, true}, "TCT----", true, -250},
        {7, {true, true, true, true, true, true, false}, "TTTTTTC", true, -1000},
        {9, {true, true, true, true, true, true, true}, "TTTTTTT", false, -1000},
        {4294967295, {true, true, true}, "TTT----", false, -1000},
    };
    for (const auto& [today, taken, states, canGet, offset] : cases) {
        SCOPED_TRACE(states);
        listDays(today, taken);
        EXPECT_EQ(control().checkActCanGetByType(ACT_SIGN_IN), canGet);
        // Checked before cards(), which scrolls the table.
        EXPECT_EQ(table()->offset(), (engine::Vec2{offset, 0}));
        EXPECT_EQ(cards(), states);
    }

    // Two days are listed, but the third card has to be filled in as well.
    listDays(1, {false, false}, true);
    EXPECT_EQ(textOf(table()->cell(0), "Text_18_0"), "Diamonds");  // a newcomer's, who gets more
    EXPECT_EQ(textOf(table()->cell(2), "Text_18_0"), "Diamonds");
    EXPECT_EQ(textOf(table()->cell(2), "Text_1"), "Day 3");
}

TEST_F(Activities, ShowTheFirstStageThatIsReadyOrNotReached) {
    openKinds({0, 1, 2, 3});
    // 11 is done with, so 12 is shown though it isn't reached. 77 is ready but no stage that the
    // game knows, so it is passed over.
    listStages(100, 0, {{11, 0}, {12, 2}, {13, 2}, {77, 1}});
    EXPECT_EQ(control().getDailyId(), 12);
    EXPECT_FALSE(control().checkActCanGetByType(ACT_DAILY_CHARGE));
    // Stage 1 belongs to the first charge and 12 to the daily one, so one reply makes both
    // claimable.
    listStages(400, 0, {{1, 1}, {12, 1}});
    EXPECT_EQ(control().getDailyId(), 12);
    EXPECT_TRUE(control().checkActCanGetByType(ACT_DAILY_CHARGE));
    EXPECT_TRUE(control().checkActCanGetByType(ACT_FIRST_CHARGE));

    const int before = player().getGoldCoin();
    const auto claim = [](uint32_t refused, uint32_t id) {
        answer([&](pelko::S2ClientMsg& reply) {
            auto& claimed = *reply.mutable_receiveactivityreward_resp();
            claimed.set_ret(refused);
            claimed.set_type(ACT_DAILY_CHARGE);
            claimed.set_id(id);
        });
    };
    claim(1, 12);
    EXPECT_EQ(control().getDailyId(), 12);
    // A refusal above changed nothing; this one pays 60 and moves on to 13, which isn't reached
    // and so can't be claimed.
    claim(0, 12);
    EXPECT_EQ(player().getGoldCoin(), before + 60);
    EXPECT_EQ(control().getDailyId(), 13);
    EXPECT_FALSE(control().checkActCanGetByType(ACT_DAILY_CHARGE));
    claim(0, 77);  // no such stage: nothing to give, and 13 was the last one
    EXPECT_EQ(player().getGoldCoin(), before + 60);
    EXPECT_EQ(control().getDailyId(), 13);

    // With nothing left to claim the last stage stays on show.
    listStages(1000, 0, {{11, 0}, {12, 0}, {13, 0}});
    EXPECT_EQ(control().getDailyId(), 13);
}

// The player may be quicker than the server.
TEST_F(Activities, WhatTheServerTellsLateLeavesThePlayerWhereHeIs) {
    ActPanel& window = open();
    openKinds({0, 1, 2, 3});
    const auto hasDot = [&](int place) {
        return window.getUIRoot()
            ->findDeep("ProjectNode_" + std::to_string(place))
            ->findDeep("Sprite_1")
            ->findTag(100);
    };
    for (const int kind : {ACT_MAIL, ACT_DAILY_CHARGE}) {
        window.setTypeIdx(kind);
        // The page is taken before the replies and asked after them: a reply that swapped it for a
        // new one would take this one off the stage.
        const ActLayout* const page = window.getActLayout(kind);
        ASSERT_TRUE(page);
        listDays(1, {false});
        listStages(100, 0, {{1, 1}});
        EXPECT_TRUE(page->isOnStage());
    }
    EXPECT_TRUE(hasDot(1) && hasDot(2));
    EXPECT_FALSE(hasDot(3));
}

TEST_F(Activities, TheNewcomersPackIsSoldOnce) {
    const auto buy = [](uint32_t refused) {
        answer([&](pelko::S2ClientMsg& reply) { reply.mutable_buynewbiegift_resp()->set_ret(refused); });
    };
    player().setGoldCoin(200, false);
    // Kind 5 is what puts the pack on sale.
    openKinds({5});
    buy(1);
    EXPECT_EQ(player().getGoldCoin(), 200);
    EXPECT_TRUE(control().getIsNewerGiftOpened());
    buy(0);
    // The pack costs 60 and holds 100, so 200 become 240. A refusal before it left both the coins
    // and the offer as they were.
    EXPECT_EQ(player().getGoldCoin(), 200 + 100 - 60);
    EXPECT_FALSE(control().getIsNewerGiftOpened());
}

}  // namespace
