/*
 * Checks how messages are made from their text and how the bus hands them on. A message is built
 * by createMessage() from an id and a payload, whose fields are read one after the other.
 * sendMessage() puts messages in a queue, and update() delivers those that were waiting when it
 * began, to the handlers in the order in which they subscribed. The tests share the singleton bus,
 * so the handlers of a test must be gone when it ends.
 */
#include "game/basic/MessageManager.h"

#include <gmock/gmock.h>

#include <deque>

#include "TestGame.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ScreenMessages.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The message is made by the factory, as on the bus, and returned as a copy, since the original is
// deleted here. The cast to a reference throws if the factory has made a message of another class.
template <class Message>
Message read(const std::string& payload) {
    const std::unique_ptr<GameMessage> message(Listener::bus().createMessage(Message::type, payload));
    return dynamic_cast<Message&>(*message);
}

TEST(Messages, ReadTheirFieldsInTheOrderOfThePayload) {
    const auto move = read<MessageMove>("12 7 99 1 50.5 3.5");
    EXPECT_EQ(move.getFromBuild(), 12);
    EXPECT_EQ(move.getToBuild(), 7);
    EXPECT_EQ(move.getFormationId(), 99);
    EXPECT_EQ(move.getNumType(), 1);
    EXPECT_EQ(move.getNumValue(), 50.5f);
    // A sixth value of 3.5 is enough to mark a move as coming from the net, and without one it is
    // local. MessageUpgrade below is stricter: there 1 counts and 2 doesn't.
    EXPECT_TRUE(move.getIsNet());
    EXPECT_FALSE(read<MessageMove>("12 7 99 0 50").getIsNet());

    EXPECT_FALSE(read<MessageUpgrade>("4").getIsNet());
    EXPECT_TRUE(read<MessageUpgrade>("4 1").getIsNet());
    EXPECT_FALSE(read<MessageUpgrade>("4 2").getIsNet());

    const auto change = read<MessageBuildChange>("5 3 2");
    EXPECT_EQ(change.getBuildType(), eBulidType(3));
    EXPECT_EQ(change.getCamp(), 2);
    EXPECT_EQ(read<MessageReducePeople>("1 2 3").Count, 3);
    const auto buff = read<MessageBuffShow>("6 1020 2.5 -1");
    EXPECT_EQ(buff.getCampType(), 6);
    EXPECT_EQ(buff.getID(), 1020);
    // A text field ends at the next blank, so the rest of the payload isn't part of the token.
    EXPECT_EQ(read<MessageChannelLogin>("1 token 23 more").Token, "token");
    EXPECT_EQ(read<MessageGuideData>("1010 300 1").getLevelID(), 1);
}

TEST(Messages, KeepInitialValuesWhereThePayloadEndsOrCannotBeRead) {
    // Reading stops at the first field that fails, and the later ones keep their initial values, 0
    // for the type and 10 for the camp. "5 x 2" gives the building 5, and the readable 2 is no
    // longer used. In "5x 7" the 5 still counts, but the x stops the reading before the 7.
    struct {
        const char* payload;
        int build, type, camp;
    } const cases[] = {
        {"", 0, 0, 10},      {"5", 5, 0, 10},    {" \t5\n3", 5, 3, 10}, {"x 7 2", 0, 0, 10},
        {"5 x 2", 5, 0, 10}, {"5x 7", 5, 0, 10}, {"-5 3 0", -5, 3, 0},
    };
    for (const auto& [payload, build, type, camp] : cases) {
        SCOPED_TRACE(payload);
        const auto change = read<MessageBuildChange>(payload);
        EXPECT_EQ(change.getBuild(), build);
        EXPECT_EQ(change.getBuildType(), eBulidType(type));
        EXPECT_EQ(change.getCamp(), camp);
    }
    EXPECT_EQ(read<MessageCheckPointEnd>("1010 1 ").Reason, "");
    EXPECT_EQ(read<MessageCheckPointEnd>("1010 0 return now").Reason, "return");
}

TEST(Messages, AllHaveAFactoryOfTheirOwnId) {
    const auto check = [](int first, int last) {
        for (int id = first; id <= last; ++id) {
            const std::unique_ptr<GameMessage> message(Listener::bus().createMessage(id, ""));
            // ASSERT_TRUE leaves just the lambda, so a missing factory ends its own range and the
            // other range is still checked.
            ASSERT_TRUE(message) << id;
            EXPECT_EQ(message->getMessageType(), id);
        }
    };
    check(0, 24);
    check(1000, 1042);
    EXPECT_FALSE(Listener::bus().createMessage(-1, ""));
}

TEST(Bus, DeliversInOrderAndLeavesNewPostsForTheNextPass) {
    MessageManager& bus = Listener::bus();
    Listener listener({MSG_MOVE, MSG_FIGHT});
    bus.regisiterMessageHandler(MSG_MOVE, &listener);  // once is enough
    // The answer to MSG_MOVE has to wait for the next pass. If update() also delivered what is
    // posted meanwhile, two handlers that answer each other would keep it running for ever.
    listener.react = [&](GameMessage* message) {
        if (message->getMessageType() == MSG_MOVE) bus.sendMessage(MSG_FIGHT, "");
    };
    bus.sendMessage(MSG_FIGHT, "");
    bus.sendMessage(MSG_MOVE, "");
    bus.sendMessage(MSG_PAGE, "");          // nobody listens
    bus.sendMessage(eMessageType(-1), "");  // no such message
    EXPECT_THAT(listener.received, IsEmpty());
    bus.update();
    EXPECT_THAT(listener.received, ElementsAre(MSG_FIGHT, MSG_MOVE));
    bus.update();
    EXPECT_THAT(listener.received, ElementsAre(MSG_FIGHT, MSG_MOVE, MSG_FIGHT));
}

TEST(Bus, HandlersMayComeAndGoDuringDelivery) {
    MessageManager& bus = Listener::bus();
    Listener first({MSG_MOVE}), newcomer({});
    auto leaving = std::make_unique<Listener>(std::vector{MSG_MOVE});
    Listener last({MSG_MOVE});
    // The first message destroys a handler that was still to be called, and it must not be called
    // any more. It also adds the newcomer, who starts with the second message and then removes all
    // handlers of MSG_MOVE, so the third reaches nobody. That makes 2, 2 and 1.
    first.react = [&](GameMessage*) {
        leaving.reset();
        bus.regisiterMessageHandler(MSG_MOVE, &newcomer);
    };
    newcomer.react = [&](GameMessage*) { bus.removeMessageHandler(MSG_MOVE); };
    for (int i = 0; i < 3; ++i) bus.sendMessage(MSG_MOVE, "");
    bus.update();
    EXPECT_EQ(first.received.size(), 2u);
    EXPECT_EQ(last.received.size(), 2u);
    EXPECT_EQ(newcomer.received.size(), 1u);  // not for the message during which it subscribed
}

TEST(Bus, CallsHandlersInTheOrderOfTheirSubscription) {
    std::vector<Listener*> order;
    // The bus and the lambdas keep pointers to the listeners. A deque leaves its elements where
    // they are when it grows at the end, which a vector doesn't.
    std::deque<Listener> listeners;
    for (int i = 0; i < 4; ++i) listeners.emplace_back(std::vector<eMessageType>{});
    // The order differs from that of creation, so handlers that are sorted by address or by age
    // would fail the test.
    for (const int i : {2, 0, 3, 1}) {
        Listener* listener = &listeners[i];
        listener->react = [&, listener](GameMessage*) { order.push_back(listener); };
        Listener::bus().regisiterMessageHandler(MSG_MOVE, listener);
    }
    Listener::bus().sendMessage(MSG_MOVE, "");
    Listener::bus().update();
    EXPECT_THAT(order, ElementsAre(&listeners[2], &listeners[0], &listeners[3], &listeners[1]));
}

}  // namespace
