/*
 * Plays the server's part for the friend lists and checks the data, the messages about changes and
 * the windows that show them. The first fixture builds answers, passes them to the friend proxy
 * and records which list ids are announced on the bus. The second one adds the friend window and
 * presses its buttons through their callbacks, with the row coded into the button's tag. Both work
 * on the one friend control, so a window has to follow changes made behind its back. Requests that
 * should reach the server are read from the fixture's server, which needs a connection.
 */
#include <gmock/gmock.h>

#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextInput.h"
#include "game/basic/ScreenMessages.h"
#include "game/net/NetPack.h"
#include "game/pvp/PvpRoomControl.h"
#include "game/social/FriendControl.h"
#include "game/ui/dialogs/InfoPanel.h"
#include "login/OnlineGame.h"

using namespace pelko;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The lists as the server reports them. The player is number 1.
class FriendLists : public OnlineGame {
protected:
    FriendLists() {
        player().setUin(1);
        player().setPlayerName("Me");
        go(PAGE_SELECT_WORLD);
        bus().regisiterMessageHandler(MSG_FRIEND, this);
    }
    // Keeps the ids in the order in which they were announced. Other messages fail the cast and
    // are left out.
    void onReceiveMassage(GameMessage* message) override {
        if (const auto* const change = dynamic_cast<MessageFriend*>(message))
            news.push_back(change->getListId());
    }
    static FriendControl& control() { return *Singleton<FriendControl>::Get(); }

    // Two values depend on the number: even ones get rank 5 and odd ones rank 0, which the window
    // shows as "Not ranked". The last offline time is left unset, so such a friend counts as
    // online.
    static void fill(FriendInfo& info, unsigned uin) {
        info.set_uin(uin);
        info.set_nickname("P" + std::to_string(uin));
        info.set_icon(1);
        info.set_group(3);
        info.set_rank(uin % 2 ? 0 : 5);
        info.set_winrate(50);
        info.set_lastonlinetime(1577880000);
    }
    struct Lists {
        std::vector<unsigned> friends = {}, applications = {}, invitations = {};
    };
    // Returns just the ids that this message caused: older ones are cleared first, and the step
    // lets the game work before the copy is made.
    std::vector<int> receive(const S2ClientMsg& message) {
        news.clear();
        NetPack pack;
        pack.getS2CMsg() = message;
        control().getProxy()->DoRsp(pack);
        step();
        return news;
    }
    // An empty list adds no entries, so in the message it looks the same as one that the server
    // left out. The outer reply is there even if all three are empty.
    std::vector<int> receive(const Lists& lists) {
        S2ClientMsg message;
        CSFriendGetInfoResp& reply = *message.mutable_friendgetinfo_resp();
        for (const unsigned uin : lists.friends) fill(*reply.add_friends(), uin);
        for (const unsigned uin : lists.applications) {
            fill(*reply.add_requests()->mutable_info(), uin);
            reply.mutable_requests()->rbegin()->set_time(1577880000);
        }
        for (const unsigned uin : lists.invitations) {
            fill(*reply.add_pk()->mutable_info(), uin);
            reply.mutable_pk()->rbegin()->set_time(1577880000);
            reply.mutable_pk()->rbegin()->set_roomid(7);
        }
        return receive(message);
    }
    static std::vector<int> uins(const FriendControl::PlayerList& list) {
        std::vector<int> all;
        for (const auto& player : list) all.push_back(player->uin);
        return all;
    }

    std::vector<int> news;
};

// The second answer has no friends and no applications, so 2, 3 and 4 stay. The ids show how the
// invitations stand: without any, the first run ends with 9 and 6 for the application, and with 5
// and 6 invited the second ends with 10, although application 4 is still there.
TEST_F(FriendLists, AnAnswerReplacesOnlyWhatItBrings) {
    EXPECT_THAT(receive({{2, 3}, {4}, {}}), ElementsAre(1, 4, 6, 8, 9, 6));
    EXPECT_THAT(receive({{}, {}, {5, 6}}), ElementsAre(1, 4, 6, 8, 10));
    EXPECT_THAT(uins(control().getFriendList()), ElementsAre(2, 3));
    EXPECT_THAT(uins(control().getApplicationList()), ElementsAre(4));
    EXPECT_THAT(uins(control().getPkList()), ElementsAre(5, 6));
}

TEST_F(FriendLists, FollowEachChange) {
    receive({{2}, {4, 5}, {6}});
    S2ClientMsg added;
    // 3 is new and gets added, 2 is known already and stops the loop, and so 8 is never reached.
    for (const unsigned uin : {3u, 2u, 8u})
        fill(*added.mutable_friendconfirmadd_resp()->add_newfriend(), uin);
    added.mutable_friendconfirmadd_resp()->set_agree(true);
    EXPECT_THAT(receive(added), ElementsAre(2));
    EXPECT_THAT(uins(control().getFriendList()), ElementsAre(2, 3));  // a known one ends it

    S2ClientMsg asked;
    asked.mutable_friendrequestadd_resp()->set_uin(4);
    fill(*asked.mutable_friendrequestadd_resp()->mutable_info()->mutable_info(), 4);
    asked.mutable_friendrequestadd_resp()->mutable_info()->set_time(1);
    EXPECT_THAT(receive(asked), IsEmpty());  // only the answer to an own request
    // The player's own number here makes it a request to him. 4 has applied before, so its old
    // entry goes and the new one is put at the end: 4, 5 becomes 5, 4.
    asked.mutable_friendrequestadd_resp()->set_otheruin(1);
    EXPECT_THAT(receive(asked), ElementsAre(4, 6));
    EXPECT_THAT(uins(control().getApplicationList()), ElementsAre(5, 4));

    S2ClientMsg removed;
    removed.mutable_friendrequestremove_resp()->set_uin(2);
    removed.mutable_friendrequestremove_resp()->set_nickname("P2");
    EXPECT_THAT(receive(removed), ElementsAre(3));
    // The friend has gone already, so the same message again changes nothing and announces
    // nothing.
    EXPECT_THAT(receive(removed), IsEmpty());

    S2ClientMsg found;
    // The first entry decides. With 9 in front the result is announced as 11; after the swap the
    // player himself is in front, which is announced as 13 and leaves the search list empty.
    for (const unsigned uin : {9u, 1u}) fill(*found.mutable_friendquery_resp()->add_players(), uin);
    EXPECT_THAT(receive(found), ElementsAre(11));
    found.mutable_friendquery_resp()->mutable_players()->SwapElements(0, 1);
    EXPECT_THAT(receive(found), ElementsAre(13));
    EXPECT_THAT(control().getSearchList(), IsEmpty());
}

TEST_F(FriendLists, AnInvitationGoesWhenItsRoomIsClosed) {
    receive({{}, {}, {7}});
    CSErrorMsg refusal;
    // The invitation must still be there after the answer is sent and after code 3002, as the size
    // check of the second turn shows. Code 3007 then takes it away.
    for (const uint32_t code : {3002u, 3007u}) {
        control().getProxy()->sendPkConfirmRequest(true, 7, 7);
        EXPECT_EQ(control().getPkList().size(), 1u);
        refusal.set_errcode(code);
        EXPECT_TRUE(control().getProxy()->fault(refusal));
    }
    EXPECT_THAT(control().getPkList(), IsEmpty());

    receive({{}, {}, {8}});
    control().setPkPlayerData(*control().getPkList()[0]);  // he reads it
    // This is still code 3007, but no answer to invitation 8 was sent. The refusal therefore
    // belongs to something else: it is not handled here, and the invitation stays.
    EXPECT_FALSE(control().getProxy()->fault(refusal)) << "the server's answer to the game's refusal";
    EXPECT_EQ(control().getPkList().size(), 1u);
}

TEST_F(FriendLists, AnApplicationIsToldWhenTheLastInvitationGoes) {
    receive({{}, {4}, {7}});
    news.clear();
    // These are the same closing ids as in an answer without invitations: 8 for the change, then 9
    // and 6 because an application is waiting.
    control().deletePkItem(7);
    step();
    EXPECT_THAT(news, ElementsAre(8, 9, 6));
}

// Long ones, and those of several lines, would push away what stands around them.
TEST_F(FriendLists, NamesOfOthersAreShortAndOnOneLine) {
    // Twelve columns are left of a name. In the third one the leading line breaks vanish and the
    // inner ones become spaces, so "Bo  says" takes 8 and leaves room for 4 of the 200 marks. The
    // last one is cut from 7 characters to 6, which fits if each of them counts as two columns.
    const std::pair<std::string, std::string> names[] = {
        {"Player 1002", "Player 1002"},
        {"\\c[ff0000]Bo", "c[ff0000]Bo"},
        {std::string(20, '\n') + "Bo\n\nsays" + std::string(200, '!'), "Bo  says!!!!"},
        {"饺子饺子饺子饺", "饺子饺子饺子"},
    };
    // The same name comes in by three ways, as a friend, as an inviter and as a player in a room,
    // and has to be shortened on each of them.
    for (const auto& [name, shown] : names) {
        S2ClientMsg lists;
        FriendInfo& info = *lists.mutable_friendgetinfo_resp()->add_friends();
        fill(info, 2);
        info.set_nickname(name);
        receive(lists);
        EXPECT_EQ(control().getFriendList()[0]->nickname, shown);

        FriendPkRequestInfo invitation;
        *invitation.mutable_info() = info;
        control().showPvpInviteTip(invitation);
        EXPECT_EQ(control().getInviterData()->nickname, shown);

        CSPersonalRoomEnterResp room;
        room.set_roomid(7);
        for (const unsigned seat : {1u, 2u}) {
            room.add_players()->set_index(seat);
            room.mutable_players()->rbegin()->set_name(name);
        }
        Singleton<PvpRoomControl>::Get()->doEnterRoomRsp(room);
        EXPECT_EQ(Singleton<PvpRoomControl>::Get()->PlayerList[0].nickname, shown);
        // Leaves the room so that the next name starts without one.
        Singleton<PvpRoomControl>::Get()->forgetRoom();
    }
}

TEST_F(FriendLists, ATipOfAnInvitationGoesWithItsPage) {
    // Looks in the current scene each time, because a change of page brings another scene and a
    // kept pointer would be stale.
    const auto tip = [] { return engine::Stage::get().scene()->findDeep("Button_Agree"); };
    FriendPkRequestInfo invitation;
    fill(*invitation.mutable_info(), 2);
    invitation.set_time(0);
    invitation.set_roomid(7);
    control().showPvpInviteTip(invitation);
    control().showPvpInviteTip(invitation);
    ASSERT_TRUE(tip());
    // Well below the 4.2 seconds after which the tip is gone by itself further down, so that here
    // it is the change of page that removes it.
    run(1);
    go(PAGE_SELECT_LEVEL);
    run(0.5f);
    control().showPvpInviteTip(invitation);  // a beginner is left in peace there
    EXPECT_FALSE(tip());
    go(PAGE_SELECT_WORLD);
    run(0.5f);
    EXPECT_FALSE(tip());
    control().showPvpInviteTip(invitation);
    ASSERT_TRUE(tip());
    run(4.2f);
    EXPECT_FALSE(tip());

    // Opening the invitation fixes whom the player answers. The tip from 3 comes later and must
    // not change that, or his yes would go to the wrong one.
    control().onPvpInvite(nullptr);
    fill(*invitation.mutable_info(), 3);
    control().showPvpInviteTip(invitation);
    EXPECT_EQ(control().getPkPlayerData()->uin, 2) << "he answers the one that he was asked about";
}

TEST_F(FriendLists, TheOneForInvitationsFollowsWhileItIsOpen) {
    Window* const window = Window::Create("PVPInvite.csb");
    window->setShow(true);
    const auto* const list = dynamic_cast<engine::ListView*>(window->findDeep("ListView"));
    const auto invite = [list](int row) {
        return dynamic_cast<engine::Widget*>(list->item(row)->findDeep("Button_invite"));
    };
    EXPECT_EQ(list->itemCount(), 0);
    receive({{2, 3}, {}, {}});
    ASSERT_EQ(list->itemCount(), 2);
    // Row 1 is friend 3. Dimming the button stands in for having pressed it.
    invite(1)->setBright(false);  // invited

    S2ClientMsg removed;
    removed.mutable_friendrequestremove_resp()->set_uin(2);
    receive(removed);
    receive({{4, 3}, {}, {}});
    ASSERT_EQ(list->itemCount(), 2);
    // 3 has moved up to row 0 and its button is still dim, so rows are kept by friend and not
    // built anew. 4 comes first in the answer but is new, so it is put at the end.
    EXPECT_FALSE(invite(0)->isBright()) << "once is enough";
    EXPECT_EQ(invite(1)->tag(), 4);
}

// ---- the window

class FriendWindow : public FriendLists {
protected:
    void open() {
        connect();
        go(PAGE_FRIEND);
        run(0.5f);
        window = Window::Create("FriendPanel.csb");
        ASSERT_TRUE(window->isShow());
    }
    // Calls the window's callback without a real button. The thousands of the tag belong to the
    // action and the rest is the index of the entry, so 5002 with "onApplyNo" means application 2.
    void press(const char* callback, int tag = 0) {
        const auto button = engine::Widget::create();
        button->setTag(tag);
        window->onMenuItemAction(callback, button);
        step();
    }
    // The tabs are 1 for friends, 2 for the search, 3 for applications and 4 for invitations.
    engine::ListView* list(int tab) const {
        return dynamic_cast<engine::ListView*>(
            find(window, "Panel_" + std::to_string(tab))->findName("ListView_1"));
    }
    std::vector<std::string> texts(int tab, const char* part) const {
        std::vector<std::string> all;
        for (int i = 0; i < list(tab)->itemCount(); ++i) {
            all.push_back(dynamic_cast<engine::Text*>(list(tab)->item(i)->findName(part))->text());
        }
        return all;
    }
    // This dialog has just a message for the player or a question about removing a friend. Answers
    // to invitations are asked for in GenerlDialog2.
    static bool isTold() { return Window::isOpen("GenerlDialog.csb"); }

    Window* window = nullptr;
};

TEST_F(FriendWindow, DrawsEachTabWhenItIsOpened) {
    receive({{2, 3}, {4, 5, 6}, {7}});
    open();
    EXPECT_THAT(texts(1, "Text_name"), ElementsAre("P2", "P3"));
    EXPECT_THAT(texts(1, "Text_rank"), ElementsAre("Cooks: place 5", "Not ranked"));  // as on the card
    EXPECT_THAT(texts(1, "Text_time"), ElementsAre("Online", "Online"));
    EXPECT_TRUE(stepUntil([this] { return server.count(CMD_FRIENDGETINFO) == 1; })) << "who is online now?";
    control().deleteFriendItem(2);
    step();
    EXPECT_THAT(texts(1, "Text_name"), ElementsAre("P3"));
    press("onApplyList");
    // Applications are drawn with the latest on top, but the tags keep the index in the control's
    // list. The top row is P6 with index 2, hence 6002, and refusing 5002 removes P6.
    EXPECT_THAT(texts(3, "Text_name"), ElementsAre("P6", "P5", "P4"));
    EXPECT_EQ(list(3)->item(0)->findName("Button_yes")->tag(), 6002);
    press("onApplyNo", 5002);
    EXPECT_THAT(texts(3, "Text_name"), ElementsAre("P5", "P4"));
    // Refusing an invitation asks first, and the request goes out after the tap on m_sure.
    press("onPkNo", 8000);
    tap(find(Window::Create("GenerlDialog2.csb"), "m_sure"));
    ASSERT_TRUE(stepUntil([this] { return server.count(CMD_PERSONALROOMAPPLYORREFUSEINVITE) == 1; }));
    EXPECT_FALSE(server.requests().back().message.personalroomapplyorrefuseinvite_req().isapply());
}

TEST_F(FriendWindow, SaysHowLongFriendsHaveBeenAway) {
    S2ClientMsg lists;
    // Whole units are shown, rounded down: 75 hours are 3.1 days and give "3 d ago", 1700 are
    // about 70 days and give "2 mo ago", and 9999, some 416 days, are just "Long ago".
    for (const unsigned hours : {0, 5, 75, 1700, 9999}) {
        FriendInfo& info = *lists.mutable_friendgetinfo_resp()->add_friends();
        fill(info, 2);
        info.set_lastonlinetime(info.lastonlinetime() - hours * 3600);
        // An offline time that is set makes the friend count as away; without it the window would
        // say "Online".
        info.set_lastofflinetime(info.lastonlinetime());
    }
    receive(lists);
    open();
    EXPECT_THAT(texts(1, "Text_time"),
                ElementsAre("Less than an hour ago", "5 h ago", "3 d ago", "2 mo ago", "Long ago"));
}

TEST_F(FriendWindow, RemovesAsksAndJoinsWhomThePlayerTaps) {
    player().setPvpPower(5);
    receive({{2}, {}, {7}});
    open();
    Window* const card = Window::Create("InfoPanel.csb");
    // The half second lets a window that the tap opens or closes finish before the next tap.
    const auto tapOn = [](const engine::Node* button) { tap(button), run(0.5f); };
    tapOn(list(1)->item(0));
    tapOn(card->findDeep("BtnDelete"));
    tapOn(find(Window::Create("GenerlDialog.csb"), "m_sure"));
    EXPECT_FALSE(control().isFriend(2));

    S2ClientMsg found;
    for (const unsigned uin : {8u, 9u}) fill(*found.mutable_friendquery_resp()->add_players(), uin);
    receive(found);
    tapOn(list(2)->item(0)->findName("Button_add"));
    tapOn(list(2)->item(1));
    // The second tap on the card must not send again: together with the button in row 0, exactly
    // two requests are counted at the end.
    for (int i = 0; i < 2; ++i) tapOn(card->findDeep("BtnApply"));
    card->setShow(false);
    for (const int row : {0, 1}) {
        const engine::Node* const button = list(2)->item(row)->findName("Button_add");
        EXPECT_FALSE(dynamic_cast<const engine::Widget*>(button)->isTouchable()) << "once is enough";
    }

    press("onPkList");
    run(0.5f);
    tapOn(list(4)->item(0)->findName("Button_yes"));
    tap(find(Window::Create("GenerlDialog2.csb"), "m_sure"));
    ASSERT_TRUE(await([this] { return server.count(CMD_PERSONALROOMAPPLYORREFUSEINVITE) == 1; }));
    EXPECT_TRUE(server.requests().back().message.personalroomapplyorrefuseinvite_req().isapply());
    EXPECT_EQ(server.count(CMD_FRIENDREQUESTREMOVE), 1);
    EXPECT_EQ(server.count(CMD_FRIENDREQUESTADD), 2);
}

TEST_F(FriendWindow, SaysThatHeHasNoFriendsOnceTheServerDoes) {
    open();
    const engine::Node* const note = find(window, "Panel_1")->findName("Text_Tip");
    const auto* const count = dynamic_cast<engine::Text*>(window->findDeep("Text_count"));
    EXPECT_FALSE(note->isVisible());
    EXPECT_EQ(count->text(), "?");
    // An empty answer is still an answer, so the "?" becomes 0. The type is spelled out because a
    // bare {} would fit both forms of receive.
    receive(Lists{});
    EXPECT_TRUE(note->isVisible());
    EXPECT_EQ(count->text(), "0");
}

// The invitation goes while another tab is open: its row must not be there any more, nor do anything.
TEST_F(FriendWindow, RowsDontOutliveTheirList) {
    receive({{2}, {4}, {7}});
    open();
    press("onPkList");
    ASSERT_EQ(list(4)->itemCount(), 1);
    press("onFriendList");
    control().deletePkItem(7);
    step();
    // None of these indices has an entry: the invitations and the search list are empty, and there
    // is one friend and one application, so index 5 is out of range. Each callback has to check
    // before it reads.
    press("onPkYes", 9000);
    press("onPkNo", 8000);
    press("onApplyYes", 6005);
    press("onApplyItem", 4005);
    press("onSearchItem", 2003);
    press("onFriendItem", 1005);
    press("onAdd", 3000);
    EXPECT_FALSE(Window::isOpen("GenerlDialog2.csb"));
    EXPECT_FALSE(Window::isOpen("InfoPanel.csb"));
    press("onPkList");
    EXPECT_EQ(list(4)->itemCount(), 0);
}

TEST_F(FriendWindow, SearchesForWhatWasTypedByReturnOrButton) {
    open();
    press("onSearchList");
    // In the first turn his own name is typed and sent by return. The second turn types nothing
    // and uses the button, so it works only if the name was kept.
    for (const bool byButton : {false, true}) {
        press("onInput");
        if (!byButton) engine::TextInput::get().type("Me");  // himself; it is still there the second time
        byButton ? press("onSearch") : engine::TextInput::get().enter();
        EXPECT_TRUE(isTold()) << byButton;
        EXPECT_FALSE(engine::TextInput::get().isOpen());
        Window::Create("GenerlDialog.csb")->setShow(false);
        run(0.5f);
    }
    window->setShow(false);
    run(0.5f);
    window->setShow(true);
    press("onInput");
    engine::TextInput::get().enter();
    EXPECT_FALSE(isTold()) << "the name has gone with the window";

    // The text adds up over the turns. "1" is his own number and is refused; "up" is then added to
    // it, and "1up" matches neither his number nor his name, so it is sent.
    for (const auto& [typed, isHimself] : {std::pair("1", true), {"up", false}}) {  // "1up" in the end
        press("onInput");
        engine::TextInput::get().type(typed);
        engine::TextInput::get().enter();
        EXPECT_EQ(isTold(), isHimself);
        Window::Create("GenerlDialog.csb")->setShow(false);
        run(0.5f);
    }
    ASSERT_TRUE(stepUntil([this] { return server.count(CMD_FRIENDQUERY) == 1; }));
    // One query in all: the searches for himself and the empty one sent nothing. "1up" is no
    // number, so the uin stays 0 and is not read as 1.
    EXPECT_EQ(server.requests().back().message.friendquery_req().uin(), 0u);

    S2ClientMsg nobody;
    // Just touching the field makes it present in the message, which gives an answer without any
    // players.
    nobody.mutable_friendquery_resp();
    for (const bool isInLevel : {true, false}) {
        Singleton<GamePrecedure>::Get()->setEnterGame(isInLevel);
        receive(nobody);
        EXPECT_EQ(isTold(), !isInLevel);
    }
}

TEST_F(FriendWindow, TakesFortyFiveFriendsAtMost) {
    std::vector<unsigned> many;
    // 100 to 143 are 44 friends. Accepting both applications would make 46 by count, so the batch
    // is refused as a whole and both stay.
    for (unsigned uin = 100; uin < 144; ++uin) many.push_back(uin);
    receive({many, {4, 100}, {}});
    open();
    press("onApplyList");
    press("onBatchAccept");
    EXPECT_TRUE(isTold());
    EXPECT_EQ(control().getApplicationList().size(), 2u);
    // Index 1 goes first so that index 0 still means applicant 4 afterwards. With him the list
    // reaches 44 + 1 = 45, which is allowed.
    press("onApplyYes", 6001);  // is a friend already: refused
    press("onApplyYes", 6000);
    EXPECT_THAT(control().getApplicationList(), IsEmpty());
}

TEST_F(FriendWindow, KeepsWhatCannotBeSent) {
    receive({{2}, {4, 5}, {6, 7}});
    S2ClientMsg found;
    fill(*found.mutable_friendquery_resp()->add_players(), 9);
    receive(found);
    open();
    net().DisConnect();
    // Made here instead of by press, since the button is looked at afterwards: it has to stay
    // bright so that the player can try again.
    const auto add = engine::Widget::create();
    add->setTag(3000);
    window->onMenuItemAction("onAdd", add);
    EXPECT_TRUE(add->isBright());
    for (const auto& [callback, tag] :
         {std::pair{"onApplyYes", 6000}, {"onApplyNo", 5000}, {"onBatchAccept", 0}, {"onBatchReject", 0}}) {
        // An entry may go only once its answer is on the way. Without a connection it would be
        // lost here while the server still had it.
        press(callback, tag);
        EXPECT_EQ(control().getApplicationList().size(), 2u) << callback;
    }
    for (const auto& [callback, tag] : {std::pair{"onPkYes", 9000}, {"onPkNo", 8000}}) {
        press(callback, tag);
        run(0.5f);
        tap(find(Window::Create("GenerlDialog2.csb"), "m_sure"));
        EXPECT_EQ(control().getPkList().size(), 2u) << callback;
    }
    GameScene::CurGameScene->onMenuItemAction("onPk", nullptr);  // the hub's sign of an invitation
    tap(find(Window::Create("GenerlDialog2.csb"), "m_sure"));
    run(0.5f);
    // The yes could not be sent, so the question is still open for another try.
    EXPECT_TRUE(Window::isOpen("GenerlDialog2.csb"));

    auto* const card = dynamic_cast<InfoPanel*>(Window::Create("InfoPanel.csb"));
    card->init(*control().getSearchList()[0]);
    card->onMenuItemAction("onApply", nullptr);
    EXPECT_TRUE(dynamic_cast<engine::Widget*>(card->getUIRoot()->findDeep("BtnApply"))->isBright());
    card->deleteFriendCallback(2);
    EXPECT_TRUE(control().isFriend(2));
    EXPECT_TRUE(engine::Stage::get().overlay()->findDeep("TipsLabel")) << "he is told";
}

TEST_F(FriendWindow, ACardShowsWhatFitsThePlayer) {
    receive({{2}, {}, {}});
    auto* const card = dynamic_cast<InfoPanel*>(Window::Create("InfoPanel.csb"));
    const auto shown = [card](const char* part) { return card->getUIRoot()->findDeep(part)->isVisible(); };
    // In this order: ask to be friends, remove the friend, Node_3, which shows on the player's own
    // card, and the sign of a title. One card is filled again and again, so each init has to set
    // all four.
    const auto parts = [&] {
        return std::vector{shown("BtnApply"), shown("BtnDelete"), shown("Node_3"), shown("Sprite_1")};
    };
    CSQueryPlayerInfoResp winner;
    // More than a signed 32-bit number can hold (2147483647); read as one, the label would show a
    // negative number.
    winner.set_uin(4000000000);
    winner.set_name("Champion of the kitchens");
    winner.set_title(1);
    winner.set_winrate(50.5f);
    card->init(winner);
    EXPECT_THAT(parts(), ElementsAre(true, false, false, true));
    const auto text = [card](const char* part) {
        return dynamic_cast<engine::Text*>(card->getUIRoot()->findDeep(part))->text();
    };
    EXPECT_EQ(text("Rank_Info_3"), "50.50%");
    EXPECT_EQ(text("mIdLabel"), "4000000000");
    EXPECT_EQ(text("Text_Name"), "Champion of ");
    card->init();
    EXPECT_THAT(parts(), ElementsAre(false, false, true, false));  // the title was another one's
    const FriendSystem::PlayerData friendly = *control().getFriendList()[0];
    card->init(friendly, INFO_OF_FRIEND);
    EXPECT_THAT(parts(), ElementsAre(false, true, false, false));
    // The same friend without INFO_OF_FRIEND: he can't be asked again as he is a friend already,
    // and removing isn't offered either.
    card->init(friendly);
    EXPECT_THAT(parts(), ElementsAre(false, false, false, false));
}

}  // namespace
