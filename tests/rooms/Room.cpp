/*
 * Hands made-up server reports straight to the room's handlers and reads the result from the
 * window, the room's counters and the match state. Most tests need no connection this way, and can
 * place two reports in the same frame or deliver one too late. The helpers differ in whether they
 * let time pass after a report, and several tests rest on that difference. The player has uin 1
 * and is called "Me" until a list from the server names him "P1".
 */
#include <gmock/gmock.h>

#include "ClientSvrMsg.pb.h"
#include "engine/ui/Text.h"
#include "game/app/StartLevel.h"
#include "game/basic/TimeCalculator.h"
#include "game/meta/DayTaskControl.h"
#include "game/meta/eDayMission.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/ui/dialogs/PvpRoom.h"
#include "login/OnlineGame.h"

using namespace pelko;
using testing::ElementsAre;

namespace {

// What the window shows of the server's reports. The player is number 1.
class Room : public OnlineGame {
protected:
    struct Seat {
        unsigned uin, index;
    };

    Room() {
        // Keeps the server quiet, so that what the room hears comes from the reports built here.
        server.add({.isSilent = true});
        player().setUin(1);
        player().setPlayerName("Me");
        go(PAGE_SELECT_WORLD);
    }
    static PvpRoomControl& room() { return *Singleton<PvpRoomControl>::Get(); }

    static void create(unsigned id) {
        CSPersonalRoomCreateResp reply;
        reply.set_roomid(id);
        room().doCreateRoomRsp(reply);
        step();
    }
    // Delivers the report without a frame after it. Use enter() when the window should have had
    // time to open or redraw.
    static void hearEntry(unsigned id, const std::vector<Seat>& seats, unsigned size = 4) {
        CSPersonalRoomEnterResp reply;
        reply.set_roomid(id);
        reply.set_roomtype(size);
        for (const Seat& seat : seats) {
            CSPersonalRoomPlayerInfo& player = *reply.add_players();
            player.set_uin(seat.uin);
            player.set_name("P" + std::to_string(seat.uin));
            player.set_index(seat.index);
            player.set_group(1);
            player.set_rank(5);
        }
        room().doEnterRoomRsp(reply);
    }
    static void enter(unsigned id, const std::vector<Seat>& seats, unsigned size = 4) {
        hearEntry(id, seats, size);
        run(0.1f);
    }
    static void leave(unsigned uin, unsigned id) {
        CSPersonalRoomLeaveResp report;
        report.set_uin(uin);
        report.set_roomid(id);
        room().doLeaveRoomRsp(report);
        step();
    }
    static void kick(unsigned uin) {
        CSPersonalRoomKickResp report;
        report.set_uin(uin);
        room().doKilloffPlayerRsp(report);
        step();
    }
    // No step here either: what it changes must show at once.
    static void changeSize(unsigned size) {
        CSPersonalRoomModeResp report;
        report.set_mode(size);
        room().doChangeRoomModeRsp(report);
    }

    // The name on each seat; "-" a free one, "x" a closed one, "?" anything else.
    static std::vector<std::string> seats() {
        std::vector<std::string> shown;
        for (int seat = 1; seat <= 4; ++seat) {
            const engine::Node* const place =
                room().getPvpRoom()->getUIRoot()->findDeep("Node_player_" + std::to_string(seat));
            // The three signs are read independently and joined. A free sign left on under a
            // player gives "P2-", so leftovers fail the comparison instead of hiding behind the
            // name.
            std::string state;
            if (place->findDeep("Node_player")->isVisible()) {
                state += dynamic_cast<engine::Text*>(place->findDeep("Text_name"))->text();
            }
            if (place->findDeep("Node_none")->isVisible()) state += "-";
            if (place->findDeep("Node_close")->isVisible()) state += "x";
            shown.push_back(state.empty() ? "?" : state);
        }
        return shown;
    }
    static bool isOpen() { return Window::isOpen("PVPRoom.csb"); }
    static int listed() { return int(room().PlayerList.size()); }
};

TEST_F(Room, ShowsWhoComesAndGoes) {
    const int texts = engine::Stage::get().overlay()->childCount();
    // Room number 0 stands for a failed creation: no window opens, but one more text appears on
    // the overlay.
    create(0);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(engine::Stage::get().overlay()->childCount(), texts + 1);  // he is told
    create(57);
    ASSERT_TRUE(isOpen());
    EXPECT_THAT(seats(), ElementsAre("Me", "-", "-", "-"));
    // A report with a single newcomer is added to those already there; it doesn't replace them.
    enter(57, {{2, 2}});
    enter(57, {{3, 3}});
    EXPECT_THAT(seats(), ElementsAre("Me", "P2", "P3", "-"));
    kick(2);
    // Whoever sat behind the one sent away moves up, so P3 goes from the third place to the
    // second.
    EXPECT_THAT(seats(), ElementsAre("Me", "P3", "-", "-"));
    changeSize(2);
    EXPECT_THAT(seats(), ElementsAre("Me", "P3", "x", "x"));
    changeSize(4);
    // The index is 3 because P3 has moved up and the third seat is the next free one.
    enter(57, {{4, 3}});
    enter(57, {{5, 4}});
    EXPECT_THAT(seats(), ElementsAre("Me", "P3", "P4", "P5"));  // no sign of the closed seats left
}

TEST_F(Room, ListsAGuestsRoomByItsSeats) {
    enter(8, {{2, 2}, {1, 4}, {3, 1}});  // seat 3 is free
    ASSERT_TRUE(isOpen());
    // Sorted by index, then closed up: indices 1, 2 and 4 become the first three places, so P1 is
    // shown third although his index is 4.
    EXPECT_THAT(seats(), ElementsAre("P3", "P2", "P1", "-"));
    EXPECT_FALSE(room().getIsHourse());
    enter(8, {{3, 1}, {1, 2}}, 2);  // the whole list again, while it is open
    EXPECT_THAT(seats(), ElementsAre("P3", "P1", "x", "x"));
    // Neither an empty list nor a report of room 9 may touch room 8, which keeps its two players.
    enter(8, {});
    enter(9, {{4, 3}});  // another room's newcomer
    EXPECT_EQ(room().getPlayerNum(), 2);
}

// There must be a way out all the same.
TEST_F(Room, LetsAPlayerWithoutASeatGo) {
    for (const bool byHimself : {false, true}) {
        // The list lacks uin 1, so neither way out can rely on finding the player among the seats.
        enter(8, {{2, 1}, {3, 2}});
        ASSERT_TRUE(isOpen());
        EXPECT_EQ(listed(), 2);
        byHimself ? room().getPvpRoom()->onMenuItemAction("onBack", nullptr) : kick(1);
        run(0.5f);
        EXPECT_FALSE(isOpen());
        EXPECT_TRUE(Window::isOpen("GenerlDialog2.csb"));
        // Both numbers are checked in one sum: the room's id and its count of players must be back
        // at 0.
        EXPECT_EQ(room().getRoomId() + room().getPlayerNum(), 0);
    }
}

TEST_F(Room, IgnoresReportsOfARoomThatIsLeft) {
    enter(8, {{2, 1}, {3, 2}, {1, 3}});
    room().getPvpRoom()->onMenuItemAction("onBack", nullptr);
    // The answer to his own leaving. The three reports after it concern a room he is no longer in.
    leave(1, 8);
    leave(2, 8);
    kick(3);
    enter(8, {{4, 3}});
    EXPECT_EQ(room().getPlayerNum(), 0);
    // The list still holds two of the three entries, though the count is 0: the late reports have
    // neither removed anyone nor added P4.
    EXPECT_EQ(listed(), 2);
    EXPECT_FALSE(isOpen());

    // He wants a room again, so the next creation counts. The late word about room 8 names him
    // too, and must not close room 9.
    room().setWantsRoom(true);
    create(9);
    leave(1, 8);
    EXPECT_TRUE(isOpen());
    EXPECT_THAT(seats(), ElementsAre("Me", "-", "-", "-"));

    room().getPvpRoom()->onMenuItemAction("onBack", nullptr);
    enter(9, {{4, 2}});  // came as the owner went
    EXPECT_FALSE(isOpen());
}

TEST_F(Room, DoesNotOpenWhenItWasLeftInTheSameFrame) {
    CSPersonalRoomLeaveResp report;
    report.set_uin(1);
    report.set_roomid(8);
    // hearEntry() and not enter(), because the leave report has to come before a frame has passed.
    hearEntry(8, {{2, 1}, {1, 2}});
    room().doLeaveRoomRsp(report);
    run(0.5f);
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(Window::isOpen("GenerlDialog2.csb"));
}

// Only who has accepted in this very battle is taken out of it.
TEST_F(Room, LeavesABattleAlone) {
    const auto isInLevel = [] { return Singleton<GamePrecedure>::Get()->getEnterGame(); };
    // This request is made before the level starts, so its answer must not pull him out of the
    // battle later on.
    room().sendEnterRoomRequest(8, "");
    startLevel(1010);
    // startLevel() has been called but no frame has run, and the new room must still give way to
    // the level.
    create(7);  // in the same frame
    run(0.5f);
    EXPECT_EQ(room().getRoomId(), 0);
    create(7);
    enter(8, {{2, 1}, {1, 2}});
    EXPECT_TRUE(isInLevel());
    EXPECT_FALSE(isOpen());

    // Now he asks from within the battle, and the same kind of answer ends the level and opens the
    // room.
    room().sendEnterRoomRequest(9, "");
    enter(9, {{2, 1}, {1, 2}});
    EXPECT_FALSE(isInLevel());
    EXPECT_TRUE(isOpen());
}

// He taps "Start" as an invitation lets him in.
TEST_F(Room, TakesHimAlthoughALevelWasToBegin) {
    startLevel(1010);
    // The level has been asked for but has not had a frame to begin, so the room wins.
    enter(8, {{2, 1}, {1, 2}});
    EXPECT_TRUE(isOpen());
    EXPECT_FALSE(Singleton<GamePrecedure>::Get()->getEnterGame());
    room().doBeginFightRsp({});
    EXPECT_EQ(Singleton<PvpControl>::Get()->getSearch(), MATCH_FOUND);
}

// The server needn't say whose match it is.
TEST_F(Room, TakesItsMatchWithoutASearch) {
    PvpControl& match = *Singleton<PvpControl>::Get();
    CSPvpMatchResp found;
    found.set_match_ret(1);
    found.set_type(1);
    match.doMatchRsp(found);
    // With no room and no search under way there is nothing the match could belong to, so it is
    // ignored.
    EXPECT_EQ(match.getSearch(), MATCH_NONE);
    create(57);
    match.doMatchRsp(found);
    EXPECT_EQ(match.getSearch(), MATCH_FOUND);
    EXPECT_EQ(match.getPVPMode(), roomMatch);

    room().leaveRoom();
    match.getPvPProxy()->sendMatchRqst(0);
    // The same answer as before, but now a search is running and the room has been left: the mode
    // follows from the player's state, not from the message.
    match.doMatchRsp(found);
    EXPECT_EQ(match.getPVPMode(), randomMatch) << "it costs him no diamonds";
}

TEST_F(Room, TellsAPlaceInEachLeague) {
    // Groups 0 and 1 share the lowest league's name; 6 lies past the named leagues, so only the
    // place is told.
    const std::pair<int, const char*> texts[] = {{0, "Dish Washers: place 5"},
                                                 {1, "Dish Washers: place 5"},
                                                 {5, "Star Chefs: place 5"},
                                                 {6, "Place 5"}};
    create(57);
    for (const auto& [group, text] : texts) {
        room().PlayerList.front().group = group;
        room().PlayerList.front().rank = 5;
        // The entry was changed directly, without a report, so the seats have to be redrawn by
        // hand.
        room().getPvpRoom()->showPlayer();
        const engine::Node* const shown = room().getPvpRoom()->getUIRoot()->findDeep("Text_rank");
        EXPECT_EQ(dynamic_cast<const engine::Text*>(shown)->text(), text) << group;
    }
}

TEST_F(Room, CountsDownToTheStart) {
    const auto countdown = [] {
        CSPersonalRoomCountDownResp push;
        push.set_roomid(1);
        push.set_seconds(3);
        room().doCountDownRsp(push);
        step();
    };
    const auto isCounting = [] { return room().getPvpRoom()->getTimeNode()->parent()->isVisible(); };
    create(57);
    enter(57, {{2, 2}});
    countdown();
    EXPECT_TRUE(isCounting());
    // A full room keeps its countdown: two players fill a room of two. At size 4 two seats are
    // open again and the countdown stops.
    changeSize(2);  // two are there: it goes on
    EXPECT_TRUE(isCounting());
    changeSize(4);
    EXPECT_FALSE(isCounting());
    countdown();
    kick(2);
    EXPECT_FALSE(isCounting());
    countdown();
    // Just past the 3 seconds: the display is gone and so is the countdown's own entry, which
    // could otherwise run on unseen.
    run(3.1f);
    EXPECT_FALSE(isCounting());
    EXPECT_FALSE(countdowns().hasKey("cp_start"));
}

TEST_F(Room, PausesBetweenTwoCalls) {
    connect();
    create(57);
    const auto* const button =
        dynamic_cast<engine::Widget*>(room().getPvpRoom()->getUIRoot()->findDeep("Button_Chall"));
    tap(button);
    // Brackets the pause: the button is still off after 19 seconds and on again after 20.1.
    run(19);
    EXPECT_FALSE(button->isTouchable());
    run(1.1f);
    EXPECT_TRUE(button->isTouchable());
    EXPECT_TRUE(button->isBright());
}

TEST_F(Room, NeedsAConnectionToStartAndToCall) {
    create(57);
    enter(57, {{2, 2}});
    // Offline comes first because the connection stays once it is made. Both buttons must leave no
    // trace in the first round: no finished mission and no pause before the next call.
    for (const bool isOnline : {false, true}) {
        if (isOnline) connect();
        for (const char* button : {"onStart", "onChallenge"}) {
            room().getPvpRoom()->onMenuItemAction(button, nullptr);
        }
        step();
        const DayMission* mission = Singleton<DayTaskControl>::Get()->getMissionById(MISSION_ROOM_MATCH);
        EXPECT_EQ(mission->isComplete, isOnline);
        EXPECT_EQ(countdowns().hasKey("cp_challenge"), isOnline);
    }
}

TEST_F(Room, ShowsAPhraseForThreeSeconds) {
    create(57);
    const auto say = [](unsigned uin, unsigned phrase) {
        CSPersonalRoomChatResp chat;
        chat.set_uin(uin);
        chat.set_id(phrase);
        room().doChatRsp(chat);
    };
    const engine::Node* const bubble = room().getPvpRoom()->getUIRoot()->findDeep("Node_chat");
    // Two phrases that show nothing: one from a player who is not in the room, and one whose
    // number has no text.
    say(9, 1);
    say(1, 99);
    EXPECT_FALSE(bubble->isVisible());
    say(1, 3);
    EXPECT_TRUE(bubble->isVisible());
    EXPECT_EQ(dynamic_cast<engine::Text*>(bubble->findDeep("Text_chat"))->text(), "Good luck!");
    run(3.1f);
    EXPECT_FALSE(bubble->isVisible());
}

}  // namespace
