/*
 * Runs two copies of the game against one server and lets them meet as two players would. The
 * process forks first; the parent plays the host and owns the server, and the child waits on a
 * pipe for its address. The two scripts then depend on each other: greeting, friend request,
 * acceptance, room, invitation, joining and removal, where each side waits until it sees what the
 * other did. A change to the order in one script needs the same change in the other.
 */
#include <sys/wait.h>

#include "game/pvp/PvpRoomControl.h"
#include "game/social/ChattingControl.h"
#include "game/social/FriendControl.h"
#include "login/OnlineGame.h"

namespace {

// One of two copies of the game, each in a process of its own.
class Copy : public OnlineGame {
public:
    Copy(const std::string& openId, const std::string& server) {
        // The guest gets the host's address before it joins; the host passes an empty one and uses
        // its own server.
        if (!server.empty()) writeDirectory(saves.path, server);
        player().setOpenID(openId);
        player().setMaxOpenCheckPoint(1060);
        player().setGoldCoin(20, false);
        go(PAGE_SELECT_WORLD);
    }
    // Needed to create objects of this class directly, as the test framework leaves this method
    // abstract.
    void TestBody() override {}

    std::string serverAddress() const { return server.address(); }
    void join() { enter(); }
    static bool isWellDone() { return !HasFailure(); }

    void host() {
        // At most 100 greetings of 100 frames each, ending as soon as the guest's application
        // arrives.
        for (int i = 0; i < 100 && friends().getApplicationList().empty(); ++i) greet();
        ASSERT_EQ(friends().getApplicationList().size(), 1u);
        EXPECT_EQ(chat().getChatWorldHty().back()->name, player().getPlayerName()) << "others read his name";
        press("FriendPanel.csb", "onApplyYes", 6000);
        ASSERT_TRUE(stepUntil([] { return friends().getFriendList().size() == 1; }));
        room().sendCreateRoomRqst();
        ASSERT_TRUE(stepUntil([] { return room().getPlayerNum() == 1; }));
        press("PVPRoom.csb", "onChallenge");
        ASSERT_TRUE(await([] { return chat().getChatWorldHty().back()->kind == CHAT_CHALLENGE; }));
        const auto tips = engine::Stage::get().overlay()->childrenInOrder();
        EXPECT_EQ(dynamic_cast<engine::Text&>(*tips.back()).text(), "Your call for players was sent.");
        room().sendInvitePlayer(friends().getFriendList()[0]->uin);
        ASSERT_TRUE(stepUntil([] { return room().getPlayerNum() == 2; }));
        // Comes last, as the invitation needs him in the friend list. The guest waits for this
        // removal.
        friends().deleteFriendItem(friends().getFriendList()[0]->uin);
    }
    // Again and again, since the other one may come later.
    void greet() {
        chat().getChattingProxy()->sendChattingRpst(CHAT_WORLD, "hello", 0);
        for (int frame = 0; frame < 100; ++frame) step();
    }

    void guest() {
        ASSERT_TRUE(
            stepUntil([] { return !chat().getChatWorldHty().empty(); }, engine::frameInterval, 20000));
        const int host = chat().getChatWorldHty().back()->uin;
        EXPECT_EQ(chat().getChatWorldHty().back()->content, "hello");
        friends().getProxy()->sendAddFriendRequest(host);
        ASSERT_TRUE(stepUntil([=] { return friends().isFriend(host); }));
        ASSERT_TRUE(stepUntil([] { return !friends().getPkList().empty(); }));
        // The first call picks the invitation, and the second accepts the one picked.
        friends().onPvpInvite(nullptr);
        friends().acceptPvpInviteCallback(nullptr);
        ASSERT_TRUE(stepUntil([] { return room().getPlayerNum() == 2; }));
        EXPECT_TRUE(Window::isOpen("PVPRoom.csb"));
        EXPECT_TRUE(stepUntil([] { return friends().getPkList().empty(); }));
        EXPECT_TRUE(stepUntil([=] { return !friends().isFriend(host); })) << "the host has removed him";
    }

private:
    static ChattingControl& chat() { return *Singleton<ChattingControl>::Get(); }
    static FriendControl& friends() { return *Singleton<FriendControl>::Get(); }
    static PvpRoomControl& room() { return *Singleton<PvpRoomControl>::Get(); }
    static void press(const char* dialog, const char* callback, int tag = 0) {
        const auto button = engine::Widget::create();
        button->setTag(tag);
        Window::Create(dialog)->onMenuItemAction(callback, button);
    }
};

TEST(TwoPlayers, TalkBecomeFriendsAndMeetInARoom) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    // A forked child has just the thread that called fork, so locks held by others would stay
    // locked in it.
    const pid_t other = fork();  // before there is a thread
    if (other == 0) {
        char address[64] = {};
        // Blocks until the host has written. One byte less than the buffer is read, so the text
        // always ends with a zero.
        if (read(ends[0], address, sizeof address - 1) <= 0) _exit(2);
        Copy guest("guest", address);
        guest.join();
        guest.guest();
        // Failures noted in the child don't reach the parent, so they travel as the exit code.
        // _exit also keeps the child from returning into the test runner and going on with the
        // other tests.
        _exit(Copy::isWellDone() ? 0 : 1);
    }
    Copy host("host", "");
    host.join();
    const std::string address = host.serverAddress();
    ASSERT_EQ(write(ends[1], address.data(), address.size()), ssize_t(address.size()));
    host.host();
    // Starts as -1 so that a failed waitpid can't pass for success; 0 means that the guest ended
    // normally with code 0.
    int status = -1;
    waitpid(other, &status, 0);
    EXPECT_EQ(status, 0);
}

}  // namespace
