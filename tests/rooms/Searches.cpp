/*
 * Takes the client through searches for an opponent against a test server, and checks where they
 * end: in a battle, in a refusal or back in the lobby. The player presses the buttons of the
 * dialog, while a Guest sends his requests himself. Answers that a test wants at a certain moment
 * are pushed with server.send. The requests that the server has counted, the search state of
 * PvpControl and the player's energy then tell whether a match was taken, declined or paid for.
 * Everything travels as messages, so a test waits for a count or a state before its next step.
 */
#include "Guest.h"
#include "game/app/StartLevel.h"
#include "game/app/shortcuts.h"
#include "game/battle/BattleControl.h"
#include "game/meta/DayTaskControl.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "login/OnlineGame.h"

using namespace pelko;

namespace {

// The ways from a search into a match, and out of it, with another player.
class Searches : public OnlineGame {
protected:
    Searches() {
        player().setPvpPower(fullEnergy);
        player().setGoldCoin(20, false);
        enter();
        openLobby();
    }
    static void openLobby() {
        go(PAGE_SELECT_WORLD);
        go(PAGE_PVP);
    }
    // Compares with the count before the press, so it works for the first search of a test as well
    // as for a later one. A failed ASSERT leaves just this helper, and the test goes on after it.
    void search() {
        const int before = server.count(CMD_MATCH);
        Window::Create("PVPDialog.csb")->onMenuItemAction("onRand", nullptr);
        ASSERT_TRUE(await([&] { return server.count(CMD_MATCH) > before; }));
    }
    static void searchAs(const Guest& guest) {
        guest.ask(CMD_MATCH, [](C2ServerMsg& message) { message.mutable_match_req()->set_type(0); });
    }
    static void startAs(const Guest& guest) {
        guest.ask(CMD_START, [](C2ServerMsg& message) { message.mutable_start_req()->set_type(1); });
    }
    // A start that comes without the other one having asked for it. Type 1 is what startAs sends
    // too; a test passes 77 for one that the client doesn't know.
    void sendStart(uint32_t matchType) {
        S2ClientMsg message;
        message.mutable_start_resp()->set_mapid(1);
        message.mutable_start_resp()->set_type(matchType);
        message.mutable_start_resp()->set_ts(0);
        server.send(player().getUin(), CMD_START, message);
    }
    // Once told, it stays told: the || then skips hear(), so the wait doesn't depend on hearing
    // the same message twice.
    static bool isFound(Guest& guest) {
        S2ClientMsg message;
        bool isTold = false;
        return await([&] { return isTold = isTold || guest.hear(CMD_MATCH, message); });
    }
    // The entries are counted before the line is cut, so that the login from the start of the test
    // isn't taken for the return.
    void cutAndReturn() {
        const int entries = server.count(CMD_ENTERSERVER);
        net().DisConnect();
        login().enterAgain();
        ASSERT_TRUE(await([&] { return server.count(CMD_ENTERSERVER) > entries; }));
    }
    // The flag alone is not enough: the battle counts as begun when its buildings are there as
    // well.
    static bool isInMatch() {
        return stepUntil([] { return battle().getIsPvp() && !battle().getBuildList().empty(); });
    }
    static bool isAt(eMatchSearch state) {
        return await([=] { return match().getSearch() == state; });
    }
    static PvpControl& match() { return *Singleton<PvpControl>::Get(); }
    static PvpRoomControl& room() { return *Singleton<PvpRoomControl>::Get(); }

    static constexpr int fullEnergy = 50;
};

// Two rounds of two beginnings make four searches given up, so stops ends at 4. In the second
// round a match has been found by then, which must be left as well, so leaves ends at 2.
TEST_F(Searches, EndWhenThePlayerBeginsSomethingElse) {
    const std::pair<const char*, std::function<void()>> others[] = {
        {"a level", [] { startLevel(1010); }},
        {"a room", [] { room().sendCreateRoomRqst(); }},
    };
    S2ClientMsg found;
    found.mutable_match_resp()->set_match_ret(1);
    found.mutable_match_resp()->set_type(1);
    found.mutable_match_resp()->set_flag(1);
    Guest guest(server.port(), 2001);
    int stops = 0, leaves = 0;
    for (const bool isCrossed : {false, true}) {
        for (const auto& [what, begin] : others) {
            SCOPED_TRACE(std::string(what) + (isCrossed ? " after a find that his second search undid" : ""));
            search();
            run(12.1f);  // the lobby gives up, the server doesn't
            if (isCrossed) {
                search();
                server.send(player().getUin(), CMD_MATCH, found);
                ASSERT_TRUE(isAt(MATCH_FOUND));
                ++leaves;
            }
            // Neither the lobby's giving up nor the find has sent a stop so far. It has to come
            // from begin().
            EXPECT_EQ(server.count(CMD_STOPMATCH), stops);
            begin();
            ++stops;
            EXPECT_TRUE(await([&] { return server.count(CMD_STOPMATCH) == stops; }));
            // Puts an end to what begin() started, so that the next search begins in the lobby
            // again.
            room().sendLeaveRoomRqst();
            openLobby();
        }
    }
    // After all these stops an ordinary search must still lead to a battle. The guest is already
    // searching when the player presses.
    searchAs(guest);
    search();
    ASSERT_TRUE(isFound(guest));
    run(2.1f);
    EXPECT_TRUE(getsTip()) << "the match waits for the other one";
    startAs(guest);
    EXPECT_TRUE(isInMatch());
    EXPECT_EQ(player().getPvpPower(), fullEnergy - 5);
    // The two leaves of the crossed rounds are still all there are: the match that was played has
    // added none.
    EXPECT_EQ(server.count(CMD_LEAVE), leaves);
}

// "Cancel" came too late, and the battle may still begin.
TEST_F(Searches, AreDeclinedInALevelAlsoAfterACancel) {
    Guest guest(server.port(), 2001);
    searchAs(guest);
    search();
    ASSERT_TRUE(isAt(MATCH_FOUND));
    Window::Create("PVPDialog.csb")->onMenuItemAction("onCancelRand", nullptr);
    startLevel(1010);
    EXPECT_TRUE(await([this] { return server.count(CMD_LEAVE) == 1; }));
}

TEST_F(Searches, EndWhenTheServerRefusesThem) {
    tables().loadErrorCodeTables();
    constexpr uint32_t noError = 0;
    for (const uint32_t code : {noError, 3002u, 3003u, 3006u, 10001u}) {
        SCOPED_TRACE(code);
        S2ClientMsg refusal;
        // A refusal has two forms: an answer whose match_ret is 0, or an error message with a
        // code. Both must end the search in the same way.
        if (code == noError) {
            refusal.mutable_match_resp()->set_match_ret(0);
            refusal.mutable_match_resp()->set_type(0);
        } else {
            refusal.mutable_error_msg()->set_errcode(code);
        }
        search();
        server.send(player().getUin(), CMD_MATCH, refusal);
        EXPECT_TRUE(await([] { return Window::isOpen("GenerlDialog.csb"); }));
        run(0.1f);
        EXPECT_FALSE(match().getIsWaiing()) << "the next press does nothing";

        // The same refusal again, but now the player is in a level when it arrives, and no dialog
        // may open there.
        search();
        startLevel(1010);
        run(0.5f);
        server.send(player().getUin(), CMD_MATCH, refusal);
        // Nothing can be awaited when nothing should happen, so the message gets a fixed time to
        // arrive before the check.
        run(0.5f);
        EXPECT_FALSE(Window::isOpen("GenerlDialog.csb")) << "over the level";
        openLobby();
    }
}

TEST_F(Searches, CostNothingWithoutABattle) {
    Guest guest(server.port(), 2001);
    // Declined means two things: one more leave has reached the server, and the client has stopped
    // waiting shortly after.
    const auto isDeclined = [this](uint32_t matchType) {
        const int leaves = server.count(CMD_LEAVE);
        sendStart(matchType);
        return await([&] { return server.count(CMD_LEAVE) > leaves; }) &&
               stepUntil([] { return !match().getIsWaiing(); }, 0.1f);
    };
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"the other one leaves",
         [&] { guest.ask(CMD_LEAVE, [](C2ServerMsg& message) { message.mutable_leave_req(); }); }},
        {"an unknown map", [&] { EXPECT_TRUE(isDeclined(77)); }},
        {"his room comes first, and the start crosses his word",
         [&] {
             room().sendCreateRoomRqst();
             // The search must have ended before the start is sent, or the two wouldn't cross and
             // the start would simply be taken.
             ASSERT_TRUE(isAt(MATCH_NONE));
             EXPECT_TRUE(isDeclined(1));
             EXPECT_FALSE(Singleton<DayTaskControl>::Get()->getIsRand()) << "the next match is a friend's";
         }},
        {"his room comes when a new line has made him forget it",
         [&] {
             cutAndReturn();
             room().sendCreateRoomRqst();
             // The search state can't serve as the signal here, because the new line has already
             // cleared it. The number of the room shows that the answer has come.
             ASSERT_TRUE(await([] { return room().getRoomId() != 0; }));
             EXPECT_TRUE(isDeclined(1));
         }},
    };
    // One guest serves all four rounds, so each end has to leave both players free to search
    // again.
    for (const auto& [what, end] : ends) {
        SCOPED_TRACE(what);
        searchAs(guest);
        search();
        ASSERT_TRUE(isAt(MATCH_FOUND));
        end();
        EXPECT_TRUE(isAt(MATCH_NONE));
        EXPECT_EQ(player().getPvpPower(), fullEnergy);
        step();
        EXPECT_TRUE(Window::isOpen("PVPDialog.csb"));
        EXPECT_FALSE(match().getIsWaiing());
    }
}

// CMD_START is silenced, so the picture of the map is the first the player hears of a running
// match. He must answer it with a leave and keep his energy.
TEST_F(Searches, LeaveAMatchThatBeganWithoutThePlayer) {
    Guest guest(server.port(), 2001);
    server.add({.command = CMD_START, .isSilent = true});
    searchAs(guest);
    search();
    ASSERT_TRUE(isAt(MATCH_FOUND));
    cutAndReturn();
    S2ClientMsg picture;
    picture.mutable_map_resp()->set_ts(0);
    server.send(player().getUin(), CMD_MAP, picture);
    EXPECT_TRUE(await([this] { return server.count(CMD_LEAVE) == 1; }));
    EXPECT_EQ(player().getPvpPower(), fullEnergy);

    openLobby();
    search();  // as if the line had swallowed it
    run(12.1f);
    server.send(player().getUin(), CMD_MAP, picture);
    EXPECT_TRUE(await([this] { return server.count(CMD_LEAVE) == 2; }));
}

TEST_F(Searches, CostEnergyAlsoAfterAReturnBeforeTheBattle) {
    Guest guest(server.port(), 2001);
    searchAs(guest);
    search();
    // His own start has to be out before the line is cut. The guest's start then begins the battle
    // after the return, and the 5 energy are still taken: 50 becomes 45.
    ASSERT_TRUE(await([this] { return server.count(CMD_START) == 1; }));
    cutAndReturn();
    startAs(guest);
    EXPECT_TRUE(isInMatch());
    EXPECT_EQ(player().getPvpPower(), fullEnergy - 5);
}

// He had asked for the match, and slept through it: all of it comes at once.
TEST_F(Searches, LeadToTheResultOfAMatchThatIsOver) {
    Guest guest(server.port(), 2001);
    for (const int command : {CMD_START, CMD_END}) server.add({.command = command, .together = 2});
    searchAs(guest);
    search();
    ASSERT_TRUE(await([this] { return server.count(CMD_START) == 1; }));
    startAs(guest);
    // The guest reports the end right after his start and names himself the winner, so the client
    // gets the result without having played.
    guest.ask(CMD_END, [&](C2ServerMsg& message) {
        message.mutable_end_req()->set_win(int64_t(guest.uin));
        message.mutable_end_req()->set_ts(0);
    });
    EXPECT_TRUE(await([] { return Window::isOpen("PVPResult.csb"); }));
}

// The last snapshot of the host before him makes him step down.
TEST_F(Searches, LeadToAMatchThatIsSoonWithAHostAgain) {
    Guest guest(server.port(), 2001);
    search();
    searchAs(guest);
    ASSERT_TRUE(isFound(guest));
    startAs(guest);
    ASSERT_TRUE(isInMatch());
    const auto isHost = [] { return player().getIsHost(); };
    ASSERT_TRUE(stepUntil(isHost));
    run(4);  // by then he asks no more

    S2ClientMsg late;
    late.mutable_map_resp()->set_ts(0);
    CSMapData& building = *late.mutable_map_resp()->add_data();
    building.set_buildid(0);
    building.set_type(0);
    building.set_level(0);
    building.set_camp(0);
    building.set_num(0);
    server.send(player().getUin(), CMD_MAP, late);
    // The step down has to be seen first. Otherwise the last check would also pass if the snapshot
    // had done nothing at all.
    ASSERT_TRUE(await([=] { return !isHost(); }));
    run(1.5f);
    EXPECT_TRUE(isHost());
}

// Leftovers of an old match come in three situations: a start during a search is ignored, a start
// after the cancel is answered with a leave, and a leave after a find changes nothing.
TEST_F(Searches, AreNotDisturbedByTheRestOfTheLastMatch) {
    Guest guest(server.port(), 2001);
    search();
    sendStart(1);  // the server has taken him out of that match when he searched again
    run(0.5f);
    EXPECT_FALSE(battle().getIsPvp());
    Window::Create("PVPDialog.csb")->onMenuItemAction("onCancelRand", nullptr);
    sendStart(1);
    EXPECT_TRUE(await([this] { return server.count(CMD_LEAVE) == 1 && !match().getIsWaiing(); }));

    search();
    searchAs(guest);
    ASSERT_TRUE(isFound(guest));
    S2ClientMsg late;
    // The guest of this match is 2001, so a leave from 2002 must not end it.
    late.mutable_leave_resp()->set_uin(2002);
    server.send(player().getUin(), CMD_LEAVE, late);
    ASSERT_TRUE(isAt(MATCH_FOUND));
    // The state was MATCH_FOUND already, so the check above may pass before the leave is in. This
    // gives it time to do harm before the battle begins.
    run(0.1f);
    startAs(guest);
    EXPECT_TRUE(isInMatch());
}

}  // namespace
