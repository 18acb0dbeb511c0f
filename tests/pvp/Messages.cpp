/*
 * Checks how one game reacts to the server's messages, without a server or a second player. hear()
 * fills a message and gives it straight to the match's proxy; the other helpers build the usual
 * messages on top of it. begin() leads from the start message to a running battle with this player
 * as host, and most tests set out from there. They then let the game run for some frames or
 * seconds and look at the battle, the player, the pages and the controls, which are singletons
 * shared by the whole game.
 */
#include <gmock/gmock.h>

#include "ClientSvrMsg.pb.h"
#include "app/TestGame.h"
#include "engine/ui/Find.h"
#include "engine/ui/Text.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/eDayMission.h"
#include "game/net/NetPack.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/pvp/WinnerControl.h"
#include "game/social/ChattingControl.h"
#include "game/ui/BattleView.h"
#include "game/ui/GamePage.h"
#include "game/ui/PropsControl.h"
#include "screens/GameScreen.h"

using testing::Contains;

namespace {

// Messages with the uin own concern this device's player, those with rival his opponent.
constexpr int own = 1001, rival = 1002;
constexpr int toTurret = 3, addTime = 5, steamBasket = 10001;  // props

// A match without a network: what the server says is handed over by hand.
class Messages : public GameScreen {
protected:
    // Set before the first message, so that the game can tell its own player from the others in
    // it.
    Messages() { player().setUin(own); }

    // The proxy handles the message within this call. Whatever the game does in its frames shows
    // only after step() or run().
    template <class Fill>
    static void hear(const Fill& fill) {
        NetPack pack;
        fill(pack.getS2CMsg());
        match().getPvPProxy()->DoRsp(pack);
    }
    static void hearStart(uint32_t type = 1) {
        hear([&](auto& message) {
            auto& start = *message.mutable_start_resp();
            start.set_mapid(1);
            start.set_type(type);
            start.set_ts(1000);
            // Camp 5 is this player, 6 the rival, and 7 a computer with uin -1. The line break in
            // the names lets the tests see that it is shown as a space.
            for (const auto& [uin, camp] : {std::pair(own, 5), std::pair(rival, 6), std::pair(-1, 7)}) {
                start.add_points()->set_uin(uin);
                start.mutable_points()->rbegin()->set_point(uint32_t(camp));
                start.mutable_points()->rbegin()->set_name("Player\n" + std::to_string(uin));
            }
        });
    }
    static void hearHost(int uin) {
        hear([&](auto& message) {
            message.mutable_ping_resp()->set_host(uin);
            message.mutable_ping_resp()->set_ts(0);
        });
    }
    // The winner gets 30 points and the others 5. A winner who isn't among the players, such as
    // -1, has no result in the message.
    static void hearEnd(int64_t winner, const std::vector<int64_t>& players = {own, rival}) {
        hear([&](auto& message) {
            auto& end = *message.mutable_end_resp();
            end.set_win(winner);
            end.set_ts(0);
            for (const int64_t uin : players) {
                auto& result = *end.add_result();
                result.set_uin(uin);
                result.set_name("Player\n" + std::to_string(uin));
                result.set_prevscore(0);
                result.set_addscore(uin == winner ? 30 : 5);
                result.set_winrate(50);
                result.set_newrank(12);
            }
        });
    }
    static void hearFight(int uin, int from, int to, int id) {
        hear([&](auto& message) {
            auto& fight = *message.mutable_fight_resp();
            fight.set_uin(uin);
            fight.set_src(uint32_t(from));
            fight.set_dest(uint32_t(to));
            fight.set_num(7);
            fight.set_ts(0);
            fight.set_formationid(uint32_t(id));
        });
    }
    // Lets up to 20 seconds pass until the battle has come to life. The host is named only then,
    // because a host named while the battle loads doesn't count.
    static void begin(uint32_t type = 1) {
        hearStart(type);
        for (int second = 0; second < 20 && !battle().isBorning(); ++second) run(1);
        ASSERT_TRUE(battle().isBorning());
        hearHost(own);
    }
    // Says "missing" for a text that isn't there, so that it can't be mistaken for an empty one.
    static std::string textOf(const char* name) {
        const auto* const text =
            engine::findBelow<engine::Text>(Window::find("PVPResult.csb")->getUIRoot(), name);
        return text ? text->text() : "missing";
    }

    static PvpControl& match() { return *Singleton<PvpControl>::Get(); }
};

TEST_F(Messages, TheOwnerPaysForARoomThatOpensABattle) {
    struct Case {
        const char* what;
        int mode;
        bool isOwner;
        uint32_t type;
        int price;
    };
    // Only the owner of a room (mode 2) with a known map pays, so he ends with 92 of 100 coins and
    // the others keep 100.
    for (const Case& c : {Case{"the owner", 2, true, 1, 8}, Case{"a member", 2, false, 1, 0},
                          Case{"a random match", 1, true, 1, 0}, Case{"no such map", 2, true, 77, 0}}) {
        SCOPED_TRACE(c.what);
        // Each case begins with the same sum, or the price of the one before would show in its
        // result.
        player().setGoldCoin(100, false);
        match().setPVPMode(c.mode);
        match().setIsHourse(c.isOwner);
        hearStart(c.type);
        hearStart(c.type);  // once more changes nothing
        EXPECT_EQ(player().getGoldCoin(), 100 - c.price);
        // Ends the match, so that the next case starts from outside a battle.
        battle().setIsPvp(false);
    }
}

TEST_F(Messages, NobodyIsHostOrOutWhileTheBattleLoads) {
    hearStart();
    hearHost(own);
    EXPECT_FALSE(player().getIsHost());
    hear([](auto& message) {
        // The entries name both camps but none of the battle's buildings. A snapshot this early
        // must not count as a defeat.
        for (const uint32_t camp : {5u, 6u}) message.mutable_map_resp()->add_data()->set_camp(camp);
    });
    EXPECT_FALSE(match().getIsDead());
    begin();
    EXPECT_TRUE(player().getIsHost());
    EXPECT_GT(Singleton<BalanceControl>::Get()->getTimeLeft(), 0);
    hearHost(rival);
    EXPECT_FALSE(player().getIsHost());
    // This countdown goes with the role of host and must not run on after it is lost.
    EXPECT_FALSE(countdowns().hasKey("pvp_update"));
}

// The page makes its portraits anew with each start, and buffs and morale would be gone.
TEST_F(Messages, AnotherHostStartsNothingAnew) {
    begin();
    step();
    Singleton<PvpRoomControl>::Get()->doBeginFightRsp({});  // late, or told again
    EXPECT_EQ(match().getSearch(), MATCH_NONE);
    // Listens only from here on, so that the real start of the battle isn't counted.
    Listener starts({MSG_CHECK_POINT_START});
    // begin() has left this player as host, so each of the three messages is a change.
    for (const int host : {rival, own, rival}) hearHost(host);
    step();
    EXPECT_TRUE(starts.received.empty());
}

TEST_F(Messages, TheTimeGoesOnWhileThePlayerIsAway) {
    begin();
    const float left = Singleton<BalanceControl>::Get()->getTimeLeft();
    app.toBackground();
    // The clock moves while the game is in the background and no frame runs. The minute must be
    // gone at the first step afterwards.
    engine::Clock::advance(60);
    app.toForeground();
    step();
    EXPECT_NEAR(Singleton<BalanceControl>::Get()->getTimeLeft(), left - 60, 0.5);
}

TEST_F(Messages, WhatMakesNoSenseDoesNoHarm) {
    begin();
    const auto builds = battle().getBuildList();
    // Two buildings that exist, the first and the last of the list. The loop adds two numbers that
    // belong to none.
    const auto key = uint32_t(builds.begin()->first), other = uint32_t(builds.rbegin()->first);
    // As a signed 32-bit number this is -1, so it tries both too much and less than nothing.
    constexpr uint32_t most = UINT32_MAX;
    for (const uint32_t building : {key, other, 0u, most}) {
        hear([&](auto& message) {
            auto& entry = *message.mutable_map_resp()->add_data();
            message.mutable_map_resp()->set_ts(0);
            entry.set_buildid(building);
            entry.set_type(99);
            entry.set_level(most);
            entry.set_camp(77);
            entry.set_num(most);
            entry.add_list()->set_id(most);
        });
        // This player, the rival, and somebody who isn't in the match. Each of them sends orders
        // for each of the four buildings.
        for (const int64_t uin : {int64_t(own), int64_t(rival), int64_t(-5)}) {
            hear([&](auto& message) {
                auto& fight = *message.mutable_fight_resp();
                fight.set_uin(uin);
                fight.set_src(building);
                fight.set_dest(other);
                fight.set_num(most);
                // Far before the battle, and the upgrade below is as far after it. Neither fits
                // into an integer, so times have to be limited before they are converted.
                fight.set_ts(-1e300);
                fight.set_formationid(most);
            });
            hear([&](auto& message) {
                auto& upgrade = *message.mutable_upgrade_resp();
                upgrade.set_uin(uin);
                upgrade.set_buildid(building);
                upgrade.set_ts(1e300);
                upgrade.set_level(most);
            });
            for (const int prop : {-7, 1, 6, 10001}) {
                hear([&](auto& message) {
                    auto& use = *message.mutable_pvpuseitem_resp();
                    use.set_uin(uin);
                    use.set_itemid(prop);
                    use.set_ts(0);
                    use.set_x(most);
                });
            }
        }
        hear([&](auto& message) {
            auto& creeps = *message.mutable_appearcreep_resp();
            creeps.set_creepid(building);
            creeps.set_ts(0);
            creeps.set_dataid(most);
        });
        hear([&](auto& message) { message.mutable_leave_resp()->set_uin(building); });
    }
    // Orders that were accepted need time to take effect. Only then do the checks below say
    // something.
    run(5);
    // Whatever was taken from the messages, no building may hold fewer than 0 soldiers or belong
    // to a camp that the battle doesn't have.
    for (const auto& [id, build] : battle().getBuildList()) {
        EXPECT_GE(build->getOwnPeople(), 0) << id;
        EXPECT_TRUE(battle().getCampList().contains(build->getCamp())) << id;
    }
}

TEST_F(Messages, WhoeverIsHostNoMoreLeavesTheComputersAlone) {
    begin(4);
    Listener orders({MSG_MOVE, MSG_UPGRADE});
    for (const bool isTold : {true, false}) {  // or another host's snapshot comes
        hearHost(own);
        // The host has to command the computers first, or the silence after he loses the role
        // would prove nothing.
        run(40);
        EXPECT_FALSE(orders.received.empty()) << isTold;
        isTold ? hearHost(rival) : hear([](auto& message) { message.mutable_map_resp()->add_data(); });
        step();
        // What was ordered up to the change of host doesn't count; the next 40 seconds start from
        // an empty list.
        orders.received.clear();
        run(40);
        EXPECT_TRUE(orders.received.empty()) << isTold;
    }
}

TEST_F(Messages, APhraseStandsBesideItsSpeakerForFiveSeconds) {
    begin();
    step();
    pelko::CSPvpChatResp phrase;
    phrase.set_channel(CHAT_MATCH);
    phrase.set_uin(rival);
    phrase.set_id(101);
    Singleton<ChattingControl>::Get()->addMessage(phrase);
    step();
    const engine::Node* const bubble = GameScene::CurGameScene->getUIRoot()->findDeep("BubblePanel");
    ASSERT_TRUE(bubble);
    EXPECT_EQ(engine::findBelow<engine::Text>(bubble->parent(), "mName")->text(), "Player 1002");
    // Still visible after 4.5 seconds, and gone after 5.1.
    run(4.5f);
    EXPECT_GT(bubble->opacity(), 0);
    run(0.6f);
    EXPECT_EQ(bubble->opacity(), 0);
}

// They would take a building here that nobody defends against them.
TEST_F(Messages, SoldiersOfWhomNobodyHasHeardStayAtHome) {
    begin();
    // The rival is host, so the soldiers of this device count only once the server has told
    // everybody of them.
    hearHost(rival);
    constexpr int home = 901001, target = 901002, heard = 5, unheard = 6;
    for (const int id : {heard, unheard}) postMessage(MSG_MOVE, home, target, id, 1, 7);
    run(1);
    // The server repeats only the first of the two orders. That is the sole difference between the
    // two formations.
    hearFight(own, home, target, heard);
    match().setIsReConne(true);
    // The first snapshot after a reconnection settles it: soldiers whose order was confirmed stay,
    // the others are taken back.
    hear([](auto& message) { message.mutable_map_resp()->set_ts(0); });
    EXPECT_TRUE(battle().getFormationById(heard));
    EXPECT_FALSE(battle().getFormationById(unheard));
}

// He would send an opponent's soldiers away, and take the empty house.
TEST_F(Messages, NobodyCommandsWhatIsNotHis) {
    constexpr int ownHome = 904001, rivalHome = 904002, computers = 904003, neutral = 904005;
    struct Case {
        const char* what;
        int building, host;
        bool isObeyed;
    };
    begin(4);
    int id = 0;
    // The rival gives each order. He may command his own building, and a computer's only while he
    // is host; being host gives him no right to this player's buildings or to neutral ones.
    for (const Case& c : {Case{"his own", rivalHome, own, true},
                          {"mine", ownHome, own, false},
                          {"mine, and he is host", ownHome, rival, false},
                          {"a neutral one", neutral, rival, false},
                          {"a computer's", computers, own, false},
                          {"a computer's, as host", computers, rival, true}}) {
        SCOPED_TRACE(c.what);
        hearHost(c.host);
        // A new id for each case, so that a formation from the case before can't be taken for this
        // one.
        hearFight(rival, c.building, ownHome, ++id);
        hear([&](auto& message) {
            auto& upgrade = *message.mutable_upgrade_resp();
            upgrade.set_uin(rival);
            upgrade.set_buildid(uint32_t(c.building));
            upgrade.set_ts(0);
        });
        // An upgrade that was obeyed stays on its building. That is why the refused order for the
        // computer's building has to come before the obeyed one.
        EXPECT_EQ(battle().getTargetBuild(c.building)->getServerUpLevel() != 0, c.isObeyed);
        step();
        EXPECT_EQ(battle().getFormationById(id) != nullptr, c.isObeyed);
        // Else this device would wait for soldiers who fight in the host's battle alone.
        EXPECT_EQ(battle().getTargetBuild(ownHome)->getTarFormationIdList().contains(id),
                  !c.isObeyed && c.host != own);
    }
}

TEST_F(Messages, TheEndCountsOnce) {
    begin();
    hearEnd(own);
    // The end may be told twice, as clients repeat their report until they are answered. The win
    // and the result page must come once.
    hearEnd(own);
    EXPECT_EQ(Singleton<DayTaskControl>::Get()->getWinCount(), 1);
    match().loseAll();  // by a late snapshot
    run(5);
    // After the end a defeat in the battle means nothing any more, so the page that offers to
    // watch must not open.
    EXPECT_THAT(opened, testing::Not(Contains(PAGE_PVP_WATCH)));
    EXPECT_THAT(opened, Contains(PAGE_PVP_RESULT).Times(1));
    EXPECT_TRUE(Singleton<DayTaskControl>::Get()->getMissionById(MISSION_WIN)->isClaimable());
}

TEST_F(Messages, ThreeWinsInARowAreAMission) {
    DayTaskControl& missions = *Singleton<DayTaskControl>::Get();
    for (int wins = 1; wins <= 3; ++wins) {
        begin();
        hearEnd(own);
        step();
        // Not after the first or second win, only after the third.
        EXPECT_EQ(missions.getMissionById(MISSION_STREAK)->isClaimable(), wins == 3) << wins;
        // Leaves the match, so that the next round begins a new one.
        go(PAGE_SELECT_WORLD);
    }
}

// "Leave the match?" is open while he wins, and then he confirms it.
TEST_F(Messages, WhoeverHasWonKeepsHisStreak) {
    WinnerControl& streak = *Singleton<WinnerControl>::Get();
    match().setPVPMode(1);
    begin();
    // With 0 the match is undecided and leaving costs the streak, just as after the rival's win.
    // Only his own win protects it.
    for (const int winner : {0, rival, own}) {
        if (winner != 0) match().getPvPProxy()->sendEnd(winner);
        streak.setWinnerCount(3);
        // Calls what the page does when he confirms that he leaves.
        dynamic_cast<GamePage*>(GameScene::Create("GamePage.csb"))->onCallBackshowShop(nullptr);
        EXPECT_EQ(streak.getWinnerCount(), winner == own ? 3 : 0) << winner;
    }
    // The last round has left the streak at 3, so a new match that is lost has something to reset.
    begin();
    hearEnd(rival);
    EXPECT_EQ(streak.getWinnerCount(), 0) << "until he loses";
}

TEST_F(Messages, TheResultForgetsTheWinnerOfTheLastMatch) {
    begin();
    EXPECT_EQ(match().getPvpPlayerName(ECAMP_TYPE_Pvp2), "Player 1002");
    match().loseAll();
    hearEnd(rival);
    run(1);
    EXPECT_THAT(opened, Contains(PAGE_PVP_WATCH));
    // Name and points are joined: "Player 1002" and "+30" for the winner. Below, "Player 1001" and
    // the new rank 12 give "Player 100112".
    EXPECT_EQ(textOf("Text_Name") + textOf("Text_Score"), "Player 1002+30");
    EXPECT_EQ(textOf("TextName") + textOf("TextRank"), "Player 100112");
    tap(find(Window::find("PVPResult.csb"), "mBack"));
    EXPECT_FALSE(Window::isOpen("PVPResult.csb")) << "it would stick out above the lobby";
    run(1);

    begin();
    // The defeat in the match before must not carry over into this one.
    EXPECT_FALSE(match().getIsDead());
    hearEnd(-1);  // a computer, of which the server tells nothing
    run(1);
    // The texts of the winner have to be there and empty. One that wasn't found would add
    // "missing", and one that was kept would still name the rival.
    EXPECT_EQ(textOf("Text_Name") + textOf("Text_Score") + textOf("Text_Kill") + textOf("Text_Kill_0"), "");
}

TEST_F(Messages, AnotherPlayersPropLeavesTheOwnAimInPlace) {
    begin();
    PropsControl& props = *Singleton<PropsControl>::Get();
    player().setProp(toTurret, 1, false);
    props.setPropUseCamp(battle().getOwnCamp());
    constexpr int lost = 901003;
    // The building is his when he starts to aim and goes to the rival while he still does, so the
    // aim has to survive this change as well.
    battle().getTargetCamp(battle().getOwnCamp())->occupyBuild(battle().getTargetBuild(lost), true);
    props.setProp(toTurret, false);
    ASSERT_TRUE(props.getCancelBtn()->isVisible());
    battle().getTargetCamp(ECAMP_TYPE_Pvp2)->occupyBuild(battle().getTargetBuild(lost), true);
    step();
    const float left = Singleton<BalanceControl>::Get()->getTimeLeft();
    hear([](auto& message) {
        message.mutable_pvpuseitem_resp()->set_uin(rival);
        message.mutable_pvpuseitem_resp()->set_itemid(addTime);
        message.mutable_pvpuseitem_resp()->set_ts(0);
    });
    step();
    // The rival's prop adds time for both, and the margin of 20 seconds is far more than one step
    // takes away.
    EXPECT_GT(Singleton<BalanceControl>::Get()->getTimeLeft(), left + 20);
    EXPECT_TRUE(props.isPropIng());
    EXPECT_EQ(props.getCurPropId(), toTurret);
    EXPECT_TRUE(props.getCancelBtn()->isVisible());
    // Aiming doesn't spend the prop. It is still his until it is used.
    EXPECT_EQ(player().getProp(toTurret), 1);
    const auto isPointer = [](const auto& child) { return child->name() == "fla_DaoJuzhizhen"; };
    // Exactly one pointer: it must neither vanish nor be drawn a second time.
    EXPECT_EQ(std::ranges::count_if(battle().getBattleView()->childrenInOrder(), isPointer), 1);

    const engine::Vec2 house = battle().getTargetBuild(901001)->getPosition();
    player().setProp(steamBasket, 2, false);
    // Gives up the aim of the turret first, so that the next prop can be chosen.
    props.propEvetCancel();
    ASSERT_TRUE(props.setProp(steamBasket, false));
    // Now the server confirms his own prop at the place of a house. Unlike the rival's, this ends
    // his aiming.
    hear([&](auto& message) {
        message.mutable_pvpuseitem_resp()->set_uin(own);
        message.mutable_pvpuseitem_resp()->set_itemid(steamBasket);
        message.mutable_pvpuseitem_resp()->set_ts(0);
        message.mutable_pvpuseitem_resp()->set_x(uint32_t(house.x));
        message.mutable_pvpuseitem_resp()->set_y(uint32_t(house.y));
    });
    run(0.1f);
    EXPECT_FALSE(props.isPropIng()) << "its cooldown has begun";
}

TEST_F(Messages, ErrorsLeadBackToTheLobby) {
    const auto hearError = [](int code) {
        pelko::CSErrorMsg error;
        error.set_errcode(uint32_t(code));
        return match().getPvPProxy()->fault(error);
    };
    // Without a match there is nothing to lead back from, so the same error must open no page
    // here. Within one, below, it opens the dialog and stops the game.
    EXPECT_FALSE(hearError(3005));  // no match runs here either
    step();
    EXPECT_THAT(opened, testing::Not(Contains(PAGE_PVP_ROOM_BACK)));

    begin();
    EXPECT_FALSE(find(GameScene::Create("GamePage.csb"), "mSingle_Tip")->isVisible()) << "a weak line";
    EXPECT_FALSE(hearError(3005));
    run(0.5f);
    EXPECT_TRUE(Window::isOpen("PVPRoomBackDialog.csb"));
    EXPECT_FALSE(Singleton<GamePrecedure>::Get()->getGameIng());
}

TEST_F(Messages, EachWayOutLeadsToTheLobby) {
    const PageBase* const page = GameScene::Create("GamePage.csb");
    const PageBase* const watch = Window::Create("PVPWatchDialog.csb");
    const PageBase* const box = Window::Create("GenerlDialog.csb");
    const auto lose = [] { match().loseAll(); };
    const auto hearLeave = [] { hear([](auto& message) { message.mutable_leave_resp()->set_uin(own); }); };
    using Taps = std::vector<std::pair<const PageBase*, const char*>>;
    // Each way is an event and the buttons to tap after it, in order. The last has no event: the
    // player pauses and confirms.
    const std::pair<std::function<void()>, Taps> ways[] = {
        {lose, {{watch, "mBack"}}},
        {lose, {{watch, "mWatch"}, {page, "mPauseBtn"}}},
        {hearLeave, {{box, "m_sure"}}},
        {[] { go(PAGE_PVP_ROOM_BACK); }, {{Window::Create("PVPRoomBackDialog.csb"), "mBack"}}},
        {[] { go(PAGE_FAIL_PROMPT); }, {{Window::Create("FailPrompt.csb"), "mExit"}}},
        {[] {}, {{page, "mPauseBtn"}, {box, "m_sure"}}}};
    for (const auto& [happen, taps] : ways) {
        SCOPED_TRACE(taps.front().second);
        begin();
        happen();
        for (const auto& [where, button] : taps) {
            // Each tap may open the page for the next one, which needs time to appear before it
            // can be tapped.
            run(1);
            tap(find(where, button));
        }
        run(1);
        // The lobby must be open and the battle no longer a match, which also lets the next way
        // begin afresh.
        EXPECT_TRUE(Window::isOpen("PVPDialog.csb") && !battle().getIsPvp());
    }
}

}  // namespace
