/*
 * Feeds server messages straight into the chat code and checks what the player then gets to see.
 * The helpers build a message, hand it to the chat proxy as if it had just arrived and step the
 * game once; the tests then look at the stored lines, the open dialog, the strip or the tips. The
 * chat control is a singleton, so lines heard before a window opens are still there when it does.
 * The test of sending connects first, since a line cannot go out without a server.
 */
#include <gmock/gmock.h>

#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Widgets.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/ui/StringLabel.h"
#include "game/net/NetPack.h"
#include "game/social/ChattingControl.h"
#include "game/social/MsgPanel.h"
#include "game/ui/dialogs/ChattingDialog.h"
#include "login/OnlineGame.h"

using namespace pelko;

namespace {

// What others say, as it comes from the server. The player is number 1.
class Chat : public OnlineGame {
protected:
    Chat() {
        player().setUin(1);
        player().setMaxOpenCheckPoint(1060);
        go(PAGE_SELECT_WORLD);
    }
    static ChattingControl& chat() { return *Singleton<ChattingControl>::Get(); }
    // Goes round the network: the pack is given to the proxy directly, so no connection is needed.
    // The step gives the game a frame to act on it before the caller looks.
    static void receive(S2ClientMsg message) {
        NetPack pack;
        pack.getS2CMsg() = std::move(message);
        chat().getChattingProxy()->DoRsp(pack);
        step();
    }
    // The defaults make a line of another player in the world chat. Number 1 makes it the player's
    // own, and a phrase number with empty content stands for a ready-made phrase.
    static void hear(const std::string& content, uint64_t uin = 2, const std::string& name = "Bo",
                     unsigned channel = CHAT_WORLD, unsigned phrase = 0) {
        S2ClientMsg message;
        CSPvpChatResp& line = *message.mutable_pvpchat_resp();
        line.set_channel(channel);
        line.set_uin(uin);
        line.set_name(name);
        line.set_content(content);
        line.set_id(phrase);
        receive(message);
    }
    static void call(unsigned room) {
        CSPersonalRoomBroadcastResp call;
        call.set_uin(2);
        call.set_name("Bo");
        call.set_roomid(room);
        call.set_time(0);
        chat().sendChallengeMsg(call);
        step();
    }
    // Hear or call something first: back() must not be used on an empty list.
    static const ChatInfo& newest() { return *chat().getChatWorldHty().back(); }
    static ChattingDialog* open() {
        go(PAGE_CHATTING);
        run(0.4f);
        return dynamic_cast<ChattingDialog*>(Window::Create("ChattingDialog.csb"));
    }
    static engine::ScrollView* list(const char* name) {
        return dynamic_cast<engine::ScrollView*>(find(Window::Create("ChattingDialog.csb"), name));
    }
    bool tips(const std::string& text) const { return countTips(engine::Stage::get().overlay(), text) > 0; }
    // Searches the whole tree below the node for labels with exactly this text. A node that is no
    // label gives a null cast and adds 0, but its children are still visited.
    static int countTips(const engine::Node* node, const std::string& text) {
        const auto* const label = dynamic_cast<const engine::Text*>(node);
        int count = label && label->text() == text;
        for (const auto& child : node->childrenInOrder()) count += countTips(child, text);
        return count;
    }
};

// A line may bring one of the game's own faces, and nothing else of what the labels understand.
TEST_F(Chat, TurnsWhatPlayersWriteIntoHarmlessLines) {
    struct Case {
        std::string written;
        int kind;
        std::string shown;
    };
    // A face must be the whole line and have a known number: 20 passes, 21 stays text. The short
    // form may stand inside a line, so /3# becomes picture markup, while /0# and /21# stay as
    // written. The player's own backslashes go first, which is why "ass\hole" is caught as one
    // word and his "\p[" is plain text. In the last case é takes bytes 200 and 201, and the cut
    // falls before it at 199 rather than through the character.
    const Case cases[] = {
        {"hello", CHAT_TEXT, "hello"},
        {"emoji_(20).gif", CHAT_EXPRESSION, "emoji_(20).gif"},
        {"emoji_(21).gif", CHAT_TEXT, "emoji_(21).gif"},
        {"a.gif]asshole", CHAT_TEXT, "a.gif]******"},
        {"/etc/x.gif", CHAT_TEXT, "/etc/x.gif"},
        {"\\p[ui/uiAtlas_Battle_bg_11.jpg]", CHAT_TEXT, "p[ui/uiAtlas_Battle_bg_11.jpg]"},
        {"ass\\hole", CHAT_TEXT, "******"},
        {"hi/3#!", CHAT_TEXT, "hi\\p[emoji_(3).png]!"},
        {"/12#/3#", CHAT_TEXT, "\\p[emoji_(12).png]\\p[emoji_(3).png]"},
        {"a/b/c #1", CHAT_TEXT, "a/b/c #1"},
        {"/../../x# /0# /21# /", CHAT_TEXT, "/../../x# /0# /21# /"},
        {"two\nlines", CHAT_TEXT, "two lines"},
        {std::string(199, 'x') + "é and 60,000 more", CHAT_TEXT, std::string(199, 'x')},
    };
    for (const Case& each : cases) {
        // The name carries markup as well and must lose its backslash just like the content.
        hear(each.written, 2, "B\\c[ff0000]o");
        EXPECT_EQ(newest().kind, each.kind) << each.written;
        EXPECT_EQ(newest().content, each.shown) << each.written;
        EXPECT_EQ(newest().name, "Bc[ff0000]o");
    }
}

TEST_F(Chat, KeepsThirtyLinesOfTheWorldAndAllPhrasesOfAMatch) {
    // The lines "0" to "30" are 31, one too many, so "0" is dropped and "1" is the oldest left.
    for (int i = 0; i < 31; ++i) hear(std::to_string(i));
    EXPECT_EQ(chat().getChatWorldHty().size(), 30u);
    EXPECT_EQ(chat().getChatWorldHty().front()->content, "1");
    // With empty content the text has to come from the phrase number.
    for (const unsigned phrase : {101u, 201u, 999u}) hear("", 2, "", CHAT_MATCH, phrase);
    ASSERT_EQ(chat().getchatPvpHty().size(), 2u);  // one is unknown
    EXPECT_EQ(chat().getchatPvpHty().front()->content, "Smells like victory!");
}

TEST_F(Chat, AsksForAMinuteBetweenTwoOwnLines) {
    connect();
    ChattingDialog* const window = open();
    auto* const input = dynamic_cast<engine::TextField*>(find(window, "TextField_1"));
    auto* const left = dynamic_cast<engine::Text*>(find(window, "Text_Count"));
    const auto write = [&](const std::string& text) {
        input->setText(text);
        window->TextFieldCallback(input, engine::TextEvent::inserted);
    };
    // A line that is sent leaves the field empty, and a refused one stays in it. With nothing
    // typed the result says nothing, so the first call below ignores it.
    const auto send = [&] {
        window->onMenuItemAction("onSend", nullptr);
        return input->text().empty();
    };
    send();
    EXPECT_TRUE(tips("Please type a message."));
    // 30 letters and the two bytes of é make 32, and 60 - 32 = 28: the counter goes by bytes, not
    // by characters.
    write(std::string(30, 'x') + "é");
    EXPECT_EQ(left->text(), "28");
    // 61 is one over the limit, so the counter keeps its last value, 28, instead of falling to -1.
    write(std::string(61, 'x'));
    EXPECT_EQ(left->text(), "28");
    EXPECT_FALSE(send());
    EXPECT_TRUE(tips("This message is too long."));
    write(std::string(60, 'x'));
    EXPECT_TRUE(send());

    hear("", 1, "", CHAT_MATCH, 101);  // a phrase counts as well
    write("again");
    EXPECT_FALSE(send());
    // Both numbers are accepted, as a little time may have passed since the wait began.
    EXPECT_TRUE(tips("Please wait 59 s.") || tips("Please wait 60 s."));
    step(61);
    EXPECT_TRUE(send());
    player().setMaxOpenCheckPoint(1050);
    write("too early");
    EXPECT_FALSE(send());
    player().setMaxOpenCheckPoint(1060);
    net().DisConnect();
    EXPECT_FALSE(send()) << "it would be lost";
    EXPECT_TRUE(tips("No connection to the server"));
}

// Whoever has closed it may play a level by then.
TEST_F(Chat, ShowsTheCardOfAPlayerWhileItIsOpen) {
    S2ClientMsg card;
    card.mutable_queryplayerinfo_resp()->set_uin(2);
    receive(card);
    EXPECT_FALSE(Window::isOpen("InfoPanel.csb"));
    open();
    receive(card);
    EXPECT_TRUE(Window::isOpen("InfoPanel.csb"));
}

TEST_F(Chat, SaysWhereThereAreNoLinesYet) {
    ChattingDialog* const window = open();
    const engine::Node* const hint = find(window, "Text_Empty");
    EXPECT_TRUE(hint->isVisible());
    hear("a text");
    EXPECT_FALSE(hint->isVisible());
    // The hint goes by the list in view. The text line is no call, so it doesn't count here.
    window->onMenuItemAction("onChallenge", nullptr);
    EXPECT_TRUE(hint->isVisible());
    call(7);
    EXPECT_FALSE(hint->isVisible());
}

TEST_F(Chat, ShowsEachLineInItsListsWhetherOpenOrNot) {
    hear("a text");
    call(7);
    open();
    // The first list takes texts and calls, the second just calls. What came before the window
    // opened is filled in, and the next two lines are added while it is open.
    EXPECT_EQ(list("ScrollView_1")->childCount(), 2);
    EXPECT_EQ(list("ScrollView_2")->childCount(), 1);
    hear("emoji_(3).gif", 1);
    call(8);
    EXPECT_EQ(list("ScrollView_1")->childCount(), 4);
    EXPECT_EQ(list("ScrollView_2")->childCount(), 2);
}

TEST_F(Chat, ACallIntoARoomEndsAfterTwentySeconds) {
    call(7);
    run(19);
    // A call keeps its room number in the channel, which becomes 0 once the call has ended.
    EXPECT_EQ(newest().channel, 7);
    open();
    const engine::Node* const bubble =
        list("ScrollView_1")->container()->childrenInOrder()[0]->findDeep("Image_2");
    tap(bubble);
    // About 19 + 0.4 + 0.5 = 19.9 seconds have passed by now, so the call still leads to the
    // question. The run(2) further down takes it past 20.
    run(0.5f);
    EXPECT_TRUE(Window::isOpen("GenerlDialog2.csb"));
    Window::Create("GenerlDialog2.csb")->setShow(false);
    run(2);
    EXPECT_EQ(newest().channel, 0);
    run(19);
    // The bubble stays in the list after its call has ended, so a tap on it has to be answered
    // with a tip.
    tap(bubble);
    run(0.5f);
    EXPECT_FALSE(Window::isOpen("GenerlDialog2.csb"));
    EXPECT_TRUE(tips("This call is old. Ask for a new one."));
}

TEST_F(Chat, TheStripShowsTheNewestLineOnEveryPage) {
    const ChattingButton* const button = chat().getChattingButton(false);
    const engine::Node* const strip = button->findDeep("ImageChatBg");
    EXPECT_FALSE(strip->isVisible());
    for (const char* said :
         {"hello", "emoji_(3).gif", "/3#", "a very long line that needs more than two of them"}) {
        hear(said);
        step();
        // A new line replaces the label of the one before, and the long one has to fit into the
        // same height.
        ASSERT_EQ(strip->childCount(), 1) << said;
        const engine::Node* const label = strip->childrenInOrder()[0];
        EXPECT_GT(label->size().width, 50) << said;
        EXPECT_LE(label->size().height, 70) << said;
    }
    EXPECT_TRUE(strip->isVisible());
    chat().getChattingButton(true);
    EXPECT_EQ(strip->size().width, 310);
}

TEST_F(Chat, ThePanelOfAMatchOffersEachKindOfPhrase) {
    const auto panel = MsgPanel::create(1);
    for (int number = 1; number <= 4; ++number) {
        const auto* const label =
            dynamic_cast<engine::Text*>(panel->findDeep("Type_" + std::to_string(number)));
        EXPECT_FALSE(label->text().empty()) << number;
    }
    panel->onMenuClicked(nullptr, 1);
    EXPECT_FALSE(panel->isVisible());
}

}  // namespace
