/*
 * Checks how NetManager routes commands: who is given an arriving one, which errors the player
 * sees, what may be sent in each server state and when the waiting ends. Messages mostly skip the
 * frame format, as arrive calls DoOneCmd itself; only the last test feeds bytes to RecvPkg.
 */
#include "Online.h"
#include "engine/ui/Text.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/login/LoginProxy.h"
#include "screens/GameScreen.h"

using namespace pelko;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Registry : public GameScreen {
protected:
    static NetManager& net() { return *Singleton<NetManager>::Get(); }
    static void arrive(
        int command, const std::function<void(S2ClientMsg&)>& fill = [](S2ClientMsg&) {}) {
        NetPack pack;
        pack.getMsgHead().command = command;
        fill(pack.getS2CMsg());
        net().DoOneCmd(pack);
    }
    static void fail(int command, uint32_t code) {
        arrive(command, [code](S2ClientMsg& message) { message.mutable_error_msg()->set_errcode(code); });
    }
};

TEST_F(Registry, givesACommandToTheFirstWhoAsksForIt) {
    Answers first({}), second({});
    EXPECT_EQ(net().RegCmdListener(3000, nullptr, false), -1);
    EXPECT_EQ(net().RegCmdListener(3000, &first, false), 0);
    // A taken command also gives 0. With false as third argument the first listener stays, and
    // only the warning tells of it.
    EXPECT_EQ(net().RegCmdListener(3000, &second, false), 0);
    EXPECT_EQ(logged.back(), "[warning]cmd 3000's function now is Answers,tobe reg is Answers");
    arrive(3000);
    // True replaces the listener, so of the three arrivals one goes to each listener and the last
    // to nobody.
    net().RegCmdListener(3000, &second, true);
    arrive(3000);
    net().delCmdListener(3000);
    arrive(3000);
    EXPECT_EQ(logged.back(), "[warning]NetManager::DoOneCmd,not find cmd 3000's function");
    EXPECT_EQ(first.commands.size(), 1u);
    EXPECT_EQ(second.commands.size(), 1u);

    // Nobody listens yet. The message is kept and given, once, to the listener that is registered
    // later.
    arrive(CMD_MISSIONUPDATE);  // unasked, while the game loads
    run(0.1f);
    Answers missions{CMD_MISSIONUPDATE};
    run(0.1f);
    EXPECT_THAT(missions.commands, ElementsAre(CMD_MISSIONUPDATE));
}

TEST_F(Registry, tellsThePlayerWhatTheServerRefused) {
    Singleton<TableManager>::Get()->loadErrorCodeTables();
    Answers answers{3000};
    // Create hands out the same dialog that the game shows for an error, so it can be watched from
    // here.
    const Window* const box = Window::Create("GenerlDialog.csb");
    fail(3000, 3005);
    run(0.1f);
    EXPECT_FALSE(box->isShow()) << "the proxy has dealt with it";

    answers.isForPlayer = true;
    fail(3000, 99);
    run(0.1f);
    EXPECT_FALSE(box->isShow()) << "there is no text for it";
    fail(3000, 3005);
    run(0.1f);
    EXPECT_TRUE(box->isShow());
    const auto read = [&](const char* name) { return dynamic_cast<engine::Text*>(find(box, name))->text(); };
    EXPECT_EQ(read("mHeadLabel"), "Notice");
    EXPECT_EQ(read("mContentLabel"), "The match has ended.");
    // Each error reaches fault, shown or not, and none of them reaches DoRsp.
    EXPECT_THAT(answers.errors, ElementsAre(3005, 99, 3005));
    EXPECT_THAT(answers.commands, IsEmpty());
}

TEST_F(Registry, sendsOnlyWhatTheServerKnows) {
    // For each server state, those of the commands tried below that are turned down. They stand in
    // the order of the trial, because vectors are compared in order.
    const std::map<int, std::vector<int>> refused = {
        {LoginProxy::SERVER_NONE, {}},
        {LoginProxy::SERVER_DIRECTORY, {100, 502, 2000, 3000}},
        {LoginProxy::SERVER_LOGIN, {}},
        {LoginProxy::SERVER_GAME, {500}},
    };
    for (const auto& [state, commands] : refused) {
        Singleton<LoginProxy>::Get()->setServerState(LoginProxy::eServerState(state));
        std::vector<int> found;
        for (const int command : {100, 200, 299, 500, 501, 502, 2000, 3000}) {
            if (!net().checkCmd2Server(command)) found.push_back(command);
        }
        EXPECT_EQ(found, commands) << state;
    }
}

TEST_F(Registry, showsThatThePlayerWaits) {
    ConnectingEvent& event = *net().getConnectingEvent();
    NetPack pack;
    pack.getMsgHead().command = 6003;
    pack.getC2SMsg().mutable_changename_req();  // incomplete
    // A pack that cannot be serialized must start no waiting, since no answer could end it.
    net().SendPkg(pack, false, true);
    EXPECT_EQ(event.getCurrTaskId(), -1);

    pack.getC2SMsg().Clear();
    net().SendPkg(pack, false, true);
    EXPECT_EQ(event.getCurrTaskId(), 6003);
    step();
    EXPECT_TRUE(Window::Create("ConnectingNode.csb")->isShow());

    // Each frame has length 2, the command alone with an empty envelope: 0x1774 is 6004 and 0x1773
    // is 6003. Only the command that is waited for ends the waiting.
    const char frames[] = "\0\2\x17\x74\0\2\x17\x73";  // 6004, then 6003
    net().RecvPkg(frames, 4);
    EXPECT_EQ(event.getIsAccepted(), 0);
    net().RecvPkg(frames, 8);
    EXPECT_EQ(event.getIsAccepted(), 1);
}

}  // namespace
