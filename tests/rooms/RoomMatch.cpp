/*
 * Lets the real client meet other players on the local server, so that requests and answers travel
 * over actual connections. The fixture logs in and goes to the PvP page; its helpers play both
 * sides of inviting, calling, entering and leaving. Waiting for a guest's answer also proves that
 * the server has handled his request, and the tests use this to fix the order of events. Server
 * faults and cut connections then take single messages out of that order.
 */
#include "Guest.h"
#include "game/balance/BalanceControl.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/pvp/PvpControl.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/social/FriendControl.h"
#include "game/ui/PropsControl.h"
#include "game/ui/dialogs/PvpRoom.h"
#include "login/OnlineGame.h"

using namespace pelko;

namespace {

// From the lobby to the match, against other players and the server.
class RoomMatch : public OnlineGame {
protected:
    RoomMatch() {
        // The cost of a room is measured against these 20 diamonds: 12 are left to an owner whose
        // match begins, 20 to a guest.
        player().setGoldCoin(20, false);
        enter();
        go(PAGE_SELECT_WORLD);
        go(PAGE_PVP);
    }
    static PvpRoomControl& room() { return *Singleton<PvpRoomControl>::Get(); }
    static void press(const char* dialog, const char* callback) {
        Window::Create(dialog)->onMenuItemAction(callback, nullptr);
    }
    // Opens a room as the player would: button, confirmation, then a wait for the window. A failed
    // ASSERT_TRUE here only ends this helper, not the test that called it.
    static void open() {
        press("PVPDialog.csb", "onRoom");
        step();
        tap(find(Window::Create("GenerlDialog2.csb"), "m_sure"));
        ASSERT_TRUE(await([] { return Window::isOpen("PVPRoom.csb"); }));
    }
    static bool hasPlayers(int count) {
        return await([=] { return room().getPlayerNum() == count; });
    }
    void invite(Guest& guest) {
        // The guest's login must have been answered first, or the invitation could be sent before
        // the server knows him.
        hear(guest, CMD_ENTERSERVER);
        room().sendInvitePlayer(int(guest.uin));
        const auto invitation = hear(guest, CMD_PERSONALROOMINVITE).personalroominvite_resp();
        EXPECT_EQ(invitation.info().info().uin(), player().getUin());
        // The answer takes the room and the inviter from the invitation itself, so a wrong field
        // there makes the guest's entry fail.
        guest.ask(CMD_PERSONALROOMAPPLYORREFUSEINVITE, [&](C2ServerMsg& message) {
            auto& answer = *message.mutable_personalroomapplyorrefuseinvite_req();
            answer.set_isapply(true);
            answer.set_roomid(invitation.info().roomid());
            answer.set_uin(invitation.info().info().uin());
        });
    }
    void call(const std::vector<Guest*>& guests) {
        // All of them are logged in before the call goes out, since a single broadcast has to
        // reach each one.
        for (Guest* const guest : guests) hear(*guest, CMD_ENTERSERVER);
        press("PVPRoom.csb", "onChallenge");
        for (Guest* const guest : guests) {
            const auto call = hear(*guest, CMD_PERSONALROOMBROADCAST).personalroombroadcast_resp();
            guest->ask(CMD_PERSONALROOMENTER, [&](C2ServerMsg& message) {
                message.mutable_personalroomenter_req()->set_roomid(call.roomid());
                message.mutable_personalroomenter_req()->set_servernode(call.servernode());
            });
            const auto whole = hear(*guest, CMD_PERSONALROOMENTER).personalroomenter_resp();
            // The newcomer stands last in the list he gets. As each waits for it before the next
            // one asks, the seats follow the order of the guests.
            EXPECT_EQ(whole.players().rbegin()->uin(), guest->uin);
        }
    }

    // What others do with a room of their own
    static int openFor(Guest& owner) {
        // Touching the mutable field is enough to put an empty request into the message; without
        // it the command would have no body.
        owner.ask(CMD_PERSONALROOMCREATE,
                  [](C2ServerMsg& message) { message.mutable_personalroomcreate_req(); });
        return int(hear(owner, CMD_PERSONALROOMCREATE).personalroomcreate_resp().roomid());
    }
    static void begin(const Guest& owner) {
        owner.ask(CMD_PERSONALROOMBEGINFIGHT,
                  [](C2ServerMsg& message) { message.mutable_personalroombeginfight_req(); });
    }
    static void leave(const Guest& guest) {
        guest.ask(CMD_PERSONALROOMLEAVE,
                  [](C2ServerMsg& message) { message.mutable_personalroomleave_req()->set_roomid(1); });
    }

    static S2ClientMsg hear(Guest& guest, int command) {
        S2ClientMsg message;
        bool isThere = false;
        // The flag keeps the first success. If the condition is tried once more, the guest would
        // otherwise read on and pass over the message just found.
        EXPECT_TRUE(await([&] { return isThere = isThere || guest.hear(command, message); })) << command;
        return message;
    }
};

TEST_F(RoomMatch, GathersFourSendsOneAwayAndFightsWithTwoComputerPlayers) {
    Guest friendly(server.port(), 2001), caller(server.port(), 2002), late(server.port(), 2003);
    open();
    invite(friendly);
    ASSERT_TRUE(hasPlayers(2));
    // The owner and the invited friend hold entries 0 and 1, so the first one called becomes entry
    // 2.
    call({&caller, &late});
    ASSERT_TRUE(hasPlayers(4));
    EXPECT_EQ(room().PlayerList[2].nickname, "Player 2002");

    // Four players don't fit into a room of two. The mode is checked only after two are sent away,
    // when a wrongly accepted change would have arrived.
    press("PVPRoom.csb", "onChangeTwo");  // too many
    for (const Guest* guest : {&caller, &late}) room().sendKilloffPlayer(int(guest->uin));
    ASSERT_TRUE(hasPlayers(2));
    EXPECT_EQ(hear(caller, CMD_PERSONALROOMKICK).personalroomkick_resp().uin(), caller.uin);
    EXPECT_EQ(room().getRoomMode(), ROOM_OF_FOUR);
    // With two players left both sizes are allowed. It ends at four, which leaves two places for
    // computer players.
    for (const eRoomMode size : {ROOM_OF_TWO, ROOM_OF_FOUR}) {
        press("PVPRoom.csb", size == ROOM_OF_TWO ? "onChangeTwo" : "onChangeFour");
        ASSERT_TRUE(await([=] { return room().getRoomMode() == size; }));
    }

    // Taken before the start, which costs 5.
    const int energy = player().getPvpPower();
    press("PVPRoom.csb", "onStart");
    const S2ClientMsg found = hear(friendly, CMD_MATCH);
    EXPECT_EQ(found.match_resp().flag(), 2u);  // costs him 5 energy as well
    run(2.1f);
    EXPECT_TRUE(getsTip()) << "the match waits for him";
    // The friend's own start is the last thing the match waited for.
    friendly.ask(CMD_START, [](C2ServerMsg& message) { message.mutable_start_req()->set_type(4); });

    ASSERT_TRUE(stepUntil([&] { return battle().getIsPvp() && battle().isBorning(); }));
    EXPECT_FALSE(Window::isOpen("PVPRoom.csb"));
    EXPECT_EQ(player().getPvpPower(), energy - 5);
    // 20 less the 8 for the room.
    EXPECT_EQ(player().getGoldCoin(), 12);
    for (const eCampType computer : {ECAMP_TYPE_Pvp3, ECAMP_TYPE_Pvp4}) {
        // The computer's camps count as playing once they have put up a formation.
        EXPECT_TRUE(stepUntil([&] { return !battle().getTargetCamp(computer)->getFormationList().empty(); },
                              0.05f, 2000))
            << computer;
    }
}

TEST_F(RoomMatch, ARoomClosesWithItsOwner) {
    Guest guest(server.port(), 2001);
    open();
    invite(guest);
    ASSERT_TRUE(hasPlayers(2));
    press("PVPRoom.csb", "onBack");
    EXPECT_FALSE(Window::isOpen("PVPRoom.csb"));
    // The guest hears of two departures in this order: the owner's, then his own, as the room
    // doesn't outlive its owner.
    for (const uint64_t uin : {player().getUin(), guest.uin}) {
        const S2ClientMsg report = hear(guest, CMD_PERSONALROOMLEAVE);
        EXPECT_EQ(report.personalroomleave_resp().uin(), uin);
    }
    guest.ask(CMD_PERSONALROOMENTER,
              [](C2ServerMsg& message) { message.mutable_personalroomenter_req()->set_roomid(1); });
    EXPECT_TRUE(hear(guest, CMD_PERSONALROOMENTER).has_error_msg());
}

TEST_F(RoomMatch, WhoeverWasCutOffSeesWhoHasLeftMeanwhile) {
    Guest first(server.port(), 2001), second(server.port(), 2002), third(server.port(), 2003);
    open();
    for (Guest* const guest : {&first, &second}) invite(*guest);
    ASSERT_TRUE(hasPlayers(3));
    for (Guest* const guest : {&first, &second}) {
        // The line is cut before the guest leaves, so the report can't reach the player. Waiting
        // for the guest's answer makes sure the server has let him go before the player returns.
        net().DisConnect();
        leave(*guest);
        hear(*guest, CMD_PERSONALROOMLEAVE);
        login().enterAgain();
        // Three players become two in the first round and one in the second; the owner keeps his
        // room even alone.
        EXPECT_TRUE(hasPlayers(guest == &first ? 2 : 1));
        EXPECT_EQ(room().PlayerList.size(), size_t(room().getPlayerNum()));
        EXPECT_TRUE(room().getIsHourse());
        EXPECT_TRUE(Window::isOpen("PVPRoom.csb"));
    }

    invite(third);
    ASSERT_TRUE(hasPlayers(2));
    net().DisConnect();
    // Pressed while offline. After the return the server must still learn of it, which the guest's
    // report shows.
    press("PVPRoom.csb", "onBack");
    login().enterAgain();
    hear(third, CMD_PERSONALROOMLEAVE);
    // Time for a late answer that might open the window again.
    run(1);
    EXPECT_FALSE(Window::isOpen("PVPRoom.csb"));
}

TEST_F(RoomMatch, AGuestWhoWasCutOffFollowsTheOwner) {
    Guest owner(server.port(), 2001);
    hear(owner, CMD_ENTERSERVER);
    // Each call opens a fresh room of the owner, enters it and cuts the line, so that both halves
    // start from the same state.
    const auto enterAndLoseTheLine = [&] {
        room().sendEnterRoomRequest(openFor(owner), "gamed0");
        ASSERT_TRUE(hasPlayers(2));
        net().DisConnect();
    };
    enterAndLoseTheLine();
    leave(owner);
    // The room is gone before the player comes back; he must not be left in an empty window.
    hear(owner, CMD_PERSONALROOMLEAVE);
    login().enterAgain();
    EXPECT_TRUE(await([] { return !Window::isOpen("PVPRoom.csb"); }));

    enterAndLoseTheLine();
    begin(owner);
    hear(owner, CMD_MATCH);
    login().enterAgain();
    // The match was announced while he was away, yet he reports himself ready after his return.
    EXPECT_TRUE(await([this] { return server.count(CMD_START) == 1; }));
    // Counts only grow, and the first half may have added some, so the later check compares with
    // this number and not with 0.
    const int leaves = server.count(CMD_PERSONALROOMLEAVE);
    owner.ask(CMD_START, [](C2ServerMsg& message) { message.mutable_start_req()->set_type(4); });
    ASSERT_TRUE(stepUntil([] { return battle().getIsPvp(); }));
    run(0.5f);
    EXPECT_EQ(server.count(CMD_PERSONALROOMLEAVE), leaves) << "he is in its match";
}

// However often it is tapped before the server's word is there, or before an exchange is paid for.
TEST_F(RoomMatch, APropIsOnItsWayOnce) {
    constexpr int fill = 10001, addTime = 5, toTurret = 3;
    server.setMatches(1);
    press("PVPDialog.csb", "onRand");
    ASSERT_TRUE(stepUntil([] { return battle().getIsPvp() && battle().isBorning(); }));
    PropsControl& props = *Singleton<PropsControl>::Get();
    // One piece of each: a second use that goes through by mistake would show in the count.
    for (const int prop : {fill, toTurret}) player().setProp(prop, 1, false);
    BaseBuild& home = *battle().getTargetBuild(901001);
    // Taps three times in one go and returns the total of requests so far, not those of this call.
    // The expected totals therefore run 0, 1, 1, 2, 3, 4.
    const auto use = [&](int prop) {
        for (int tap = 0; tap < 3; ++tap) {
            if (props.setProp(prop, false)) props.doProp(home.getPosition(), false);
        }
        run(0.5f);
        return server.count(CMD_PVPUSEITEM);
    };

    Singleton<PvpControl>::Get()->setIsEnd(true);
    EXPECT_EQ(use(fill), 0) << "no answer would come, and the next match begins soon";
    Singleton<PvpControl>::Get()->setIsEnd(false);
    // The first request gets no answer, so the prop stays on its way and further taps must be held
    // back.
    server.add({.command = CMD_PVPUSEITEM, .times = 1, .isSilent = true});
    EXPECT_EQ(use(fill), 1);
    S2ClientMsg another;
    another.mutable_pvpuseitem_resp()->set_uin(-1);
    another.mutable_pvpuseitem_resp()->set_itemid(addTime);
    another.mutable_pvpuseitem_resp()->set_ts(0);
    // The other player's prop adds time. A rise above this value shows that his message has been
    // handled before the next taps.
    const float left = Singleton<BalanceControl>::Get()->getTimeLeft();
    server.send(player().getUin(), CMD_PVPUSEITEM, another);
    ASSERT_TRUE(await([=] { return Singleton<BalanceControl>::Get()->getTimeLeft() > left; }));
    EXPECT_EQ(use(fill), 1) << "that was another player's";

    net().DisConnect();
    login().enterAgain();
    ASSERT_TRUE(await(isInside));
    // The request after the new login is refused once. That must free the prop again, so the next
    // call brings the total from 2 to 3.
    server.add({.command = CMD_PVPUSEITEM, .times = 1, .error = 1});
    EXPECT_EQ(use(fill), 2) << "over the new line";
    EXPECT_EQ(use(fill), 3) << "after a refusal";
    // Only the last request was granted, and it used up the single piece.
    EXPECT_EQ(player().getProp(fill), 0);

    props.setProp(toTurret, false);
    props.doProp(home.getPosition(), false);
    // Chosen again while the first exchange is still unanswered. It is then tried on another
    // house, but the one piece is spent: the total goes from 3 to 4 and stays there.
    props.setProp(toTurret, false);  // for another house
    ASSERT_TRUE(await([&] { return home.getChangeType() == EBUILD_TYPE_Turret; }));
    props.doProp(battle().getTargetBuild(901002)->getPosition(), false);
    EXPECT_EQ(use(toTurret), 4);
}

// Whatever of his words, and of the server's, the tunnel has swallowed.
TEST_F(RoomMatch, AfterATunnelHeIsWhereHeWantsToBe) {
    const auto comeBack = [this] {
        // The faults go first, or they would swallow the new login as well.
        server.clearFaults();
        net().DisConnect();
        login().enterAgain();
    };
    server.add({.isSilent = true});
    room().sendCreateRoomRqst();
    // The server has the request but its answer is lost. The room exists, so on his return the
    // client must find himself its owner.
    ASSERT_TRUE(await([this] { return server.count(CMD_PERSONALROOMCREATE) == 1; }));
    comeBack();
    ASSERT_TRUE(await([] { return Window::isOpen("PVPRoom.csb"); }));
    EXPECT_TRUE(room().getIsHourse());

    server.drop();
    press("PVPRoom.csb", "onBack");
    comeBack();
    // The lost request is made good after the login: the server counts it now, and the window
    // stays closed.
    EXPECT_TRUE(await([this] { return server.count(CMD_PERSONALROOMLEAVE) == 1; }));
    run(0.5f);
    EXPECT_FALSE(Window::isOpen("PVPRoom.csb"));

    Guest owner(server.port(), 2001);
    hear(owner, CMD_ENTERSERVER);
    const int his = openFor(owner);
    server.add({.isSilent = true});
    // Two taps half a second apart, of which the server may see one.
    for (int taps = 2; taps > 0; --taps) {
        room().sendEnterRoomRequest(his, "gamed0");
        run(0.5f);
    }
    ASSERT_TRUE(await([this] { return server.count(CMD_PERSONALROOMENTER) == 1; }));
    comeBack();
    EXPECT_TRUE(hasPlayers(2));
    // Still one: he is back in the room through the login itself and doesn't ask a second time.
    EXPECT_EQ(server.count(CMD_PERSONALROOMENTER), 1);
}

// He had a room of his own before.
TEST_F(RoomMatch, AGuestWhoNeverHeardOfHisEntryPaysNothing) {
    Guest owner(server.port(), 2001);
    open();
    // Having owned a room must leave nothing behind that would make him pay as an owner in the
    // next one.
    press("PVPRoom.csb", "onBack");
    hear(owner, CMD_ENTERSERVER);
    const int his = openFor(owner);
    // He is in the room for the server but not for himself, so the match reaches him without any
    // entry before it.
    server.add({.command = CMD_PERSONALROOMENTER, .isSilent = true});
    room().sendEnterRoomRequest(his, "gamed0");
    ASSERT_TRUE(await([this] { return server.count(CMD_PERSONALROOMENTER) == 1; }));
    begin(owner);
    owner.ask(CMD_START, [](C2ServerMsg& message) { message.mutable_start_req()->set_type(4); });
    ASSERT_TRUE(stepUntil([] { return battle().getIsPvp(); }));
    EXPECT_EQ(player().getGoldCoin(), 20);
}

TEST_F(RoomMatch, BeginsWithoutAGuestWhoIsJustLeaving) {
    Guest owner(server.port(), 2001);
    hear(owner, CMD_ENTERSERVER);
    room().sendEnterRoomRequest(openFor(owner), "gamed0");
    ASSERT_TRUE(hasPlayers(2));
    const int energy = player().getPvpPower();
    begin(owner);
    owner.ask(CMD_START, [](C2ServerMsg& message) { message.mutable_start_req()->set_type(4); });
    while (server.count(CMD_START) == 0) usleep(1000);  // the word that it begins is on its way
    // The wait above only sleeps and runs no frame, so the news of the match lies unread while he
    // goes back.
    press("PVPRoom.csb", "onBack");
    // The match has to be told that he is out, since the server already counts him in.
    EXPECT_TRUE(await([this] { return server.count(CMD_LEAVE) > 0; }));
    run(1);
    EXPECT_FALSE(battle().getIsPvp());
    EXPECT_EQ(Singleton<PvpControl>::Get()->getSearch(), MATCH_NONE);
    EXPECT_EQ(player().getPvpPower(), energy);
}

TEST_F(RoomMatch, ARoomThatIsGoneCloses) {
    // Two ways to learn that the room no longer exists. Both must end in the same box, and the
    // name tells which one failed.
    const std::pair<const char*, std::function<void()>> signs[] = {
        {"a request is refused", [] { press("PVPRoom.csb", "onChallenge"); }},
        {"the connection is lost for good",
         [this] {
             server.add({.command = CMD_HEARTBEAT, .isSilent = true});
             // With no further attempts allowed, the silent heartbeat ends the connection instead
             // of leading to a new login.
             login().setConnTimes(0);
             run(7.1f);
         }},
    };
    for (const auto& [what, happen] : signs) {
        SCOPED_TRACE(what);
        open();
        // The server lets him go but its answer is held back, so the client still shows a room he
        // is no longer in.
        server.add({.command = CMD_PERSONALROOMLEAVE, .isSilent = true});
        room().sendLeaveRoomRqst();  // in place of a long sleep
        happen();
        EXPECT_TRUE(await([] { return !Window::isOpen("PVPRoom.csb"); }));
        EXPECT_TRUE(Window::isOpen("GenerlDialog2.csb"));
        EXPECT_FALSE(Window::isOpen("GenerlDialog.csb"));
        run(0.6f);  // the next tap is no second half of a double tap
    }
}

TEST_F(RoomMatch, TwoTapsAskOnce) {
    Guest second(server.port(), 2001), third(server.port(), 2002);
    // One request is already on its way when the button asks for another; the server may see only
    // the first.
    room().sendCreateRoomRqst();
    open();
    EXPECT_EQ(server.count(CMD_PERSONALROOMCREATE), 1);

    call({&second, &third});
    ASSERT_TRUE(hasPlayers(3));
    run(1.1f);
    const engine::Node* const kick =
        room().getPvpRoom()->getUIRoot()->findDeep("Node_player_2")->findDeep("btn_killPlayer");
    tap(kick);
    ASSERT_TRUE(hasPlayers(2));
    // The same button now belongs to the player who has moved up, and a quick second tap must not
    // hit him. After 1.1 seconds it works again: 3 players, 2, still 2, then 1.
    tap(kick);  // the third has moved up
    run(1.1f);
    EXPECT_EQ(room().getPlayerNum(), 2);
    tap(kick);
    EXPECT_TRUE(hasPlayers(1));
}

TEST_F(RoomMatch, AnInvitationGoesWithItsRoom) {
    Guest first(server.port(), 2001), second(server.port(), 2002);
    const auto invitations = [](size_t count) {
        return await([=] { return Singleton<FriendControl>::Get()->getPkList().size() == count; });
    };
    for (Guest* const host : {&first, &second}) {
        hear(*host, CMD_ENTERSERVER);
        openFor(*host);
        host->ask(CMD_PERSONALROOMINVITE, [](C2ServerMsg& message) {
            message.mutable_personalroominvite_req()->set_uin(player().getUin());
        });
        // Invitations from different rooms stand side by side; the second doesn't replace the
        // first.
        ASSERT_TRUE(invitations(host == &first ? 1 : 2));
    }
    tables().loadErrorCodeTables();
    GameScene::CurGameScene->onMenuItemAction("onPk", nullptr);  // he reads the second one
    for (Guest* const host : {&first, &second}) {
        leave(*host);
        // Each departure takes away only that host's invitation, even while the box for the second
        // one is open.
        EXPECT_TRUE(invitations(host == &first ? 1 : 0));
    }
    run(1);
    // The open box outlives its invitation, so accepting it must lead to an explanation.
    tap(find(Window::Create("GenerlDialog2.csb"), "m_sure"));
    EXPECT_TRUE(await([] { return Window::isOpen("GenerlDialog.csb"); }))
        << "he is told why nothing comes of it";
}

TEST_F(RoomMatch, TheHubShowsAnInvitationThatCameElsewhereUntilTheMatchBegins) {
    const engine::Node* const icon = find(GameScene::CurGameScene, "Image_PkIcon");
    for (const bool isCutOff : {false, true}) {
        SCOPED_TRACE(isCutOff);
        // The second round adds 1 to each number, giving 2002 and 2004, so no guest of the first
        // round comes back.
        Guest owner(server.port(), 2001 + isCutOff), other(server.port(), 2003 + isCutOff);
        for (Guest* const guest : {&owner, &other}) hear(*guest, CMD_ENTERSERVER);
        // Away from the hub when the invitation arrives: the icon has to come from the kept list,
        // not from the message as it comes in.
        go(PAGE_SELECT_LEVEL);
        const int his = openFor(owner);
        owner.ask(CMD_PERSONALROOMINVITE, [](C2ServerMsg& message) {
            message.mutable_personalroominvite_req()->set_uin(player().getUin());
        });
        ASSERT_TRUE(await([] { return !Singleton<FriendControl>::Get()->getPkList().empty(); }));
        // Two visits, because showing the icon once must not use up the invitation.
        for (int visits = 2; visits > 0; --visits) {
            go(PAGE_SELECT_LEVEL);
            go(PAGE_SELECT_WORLD);
            run(0.1f);
            EXPECT_TRUE(icon->isVisible());
        }
        // Asking for fresh lists must not empty the old one, or the icon would vanish until the
        // answer.
        Singleton<FriendControl>::Get()->getProxy()->sendAllListRequest();
        EXPECT_FALSE(Singleton<FriendControl>::Get()->getPkList().empty()) << "until the answer";

        // Someone else takes a seat, so the owner can begin without the invited player.
        other.ask(CMD_PERSONALROOMENTER, [=](C2ServerMsg& message) {
            message.mutable_personalroomenter_req()->set_roomid(uint32_t(his));
            message.mutable_personalroomenter_req()->set_servernode("gamed0");
        });
        hear(other, CMD_PERSONALROOMENTER);
        // In the second round the line is cut before the match begins and restored only after the
        // owner has heard of it. The client then has to learn from the new login that the
        // invitation is void.
        if (isCutOff) net().DisConnect();
        begin(owner);
        hear(owner, CMD_MATCH);
        if (isCutOff) login().enterAgain();
        EXPECT_TRUE(await([=] { return !icon->isVisible(); }));
    }
}

}  // namespace
