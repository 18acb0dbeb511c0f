#include "host/JavaSide.h"

#include <SDL_filesystem.h>
#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/java/Java.h"
#include "engine/stage/Events.h"
#include "game/app/ChannelCallbacks.h"
#include "host/JavaMachine.h"

using engine::Java;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Notes what the channel answers.
class JavaSideTest : public testing::Test {
protected:
    JavaSideTest() {
        for (const char* name : {"Channel Login", "Channel Logout", "Channel Pay", "Channel Quit",
                                 "Channel ACCOUNT", "Channel Piantou Finish"}) {
            engine::onEvent(name, [this, name](void*) { events.emplace_back(name); });
        }
        engine::onEvent("Channel Login",
                        [this](void* data) { login = *static_cast<ChannelLoginCallbackInfo*>(data); });
        engine::onEvent("Channel Pay",
                        [this](void* data) { payment = *static_cast<ChannelPayCallbackInfo*>(data); });
        engine::setLogListener([this](const std::string& line) { lines.push_back(line); });
        settings.channel.id = 23;
        settings.channel.operatorId = 3;
        settings.channel.openId = "ann";
        settings.channel.session = "Reis 米 \U0001F35A";  // beyond the machine's own encoding of texts
        settings.channel.pushToken = "push";
        settings.device.id = "device";
        settings.device.version = "1.2";
    }
    ~JavaSideTest() override { engine::setLogListener(nullptr); }

    static bool ask(const char* method, const char* signature = "()V",
                    const std::vector<Java::Argument>& arguments = {}) {
        return Java::callObject("getChannelAPI", "()Lcom/vomar/channel/ChannelAPI;", method, signature,
                                arguments);
    }
    static JavaVM* startMachine() {
        char* folder = SDL_GetBasePath();
        JavaVM* machine = startJavaMachine(folder);
        SDL_free(folder);
        return machine;
    }
    std::vector<std::string> take() { return std::exchange(events, {}); }

    Settings settings;
    std::vector<std::string> events, lines;
    ChannelLoginCallbackInfo login;
    ChannelPayCallbackInfo payment;
};

TEST_F(JavaSideTest, ChannelAnswersEveryRequestInALaterFrame) {
    JavaSide java(startMachine(), settings);
    EXPECT_TRUE(ask("callLogin"));
    EXPECT_TRUE(ask("onPay", "(Ljava/lang/String;Ljava/lang/String;IF)V", {"gold", "coins", 7, 6.0f}));
    EXPECT_TRUE(ask("onOpeningVideoOver"));
    EXPECT_TRUE(ask("callMoreGame"));
    EXPECT_TRUE(ask("onLogout"));
    EXPECT_THAT(events, IsEmpty());
    engine::onEvent("Channel Logout", [](void*) { ask("callLogin"); });
    java.answer();
    EXPECT_THAT(take(),
                ElementsAre("Channel Login", "Channel Pay", "Channel Piantou Finish", "Channel Logout"));
    EXPECT_TRUE(login.success);
    EXPECT_EQ(login.openId, "ann");
    EXPECT_EQ(login.session, settings.channel.session);
    EXPECT_EQ(login.channelId, 23);
    EXPECT_EQ(login.pushToken, "push");
    EXPECT_EQ(login.operatorId, 3);
    EXPECT_EQ(login.version, "1.2");
    EXPECT_EQ(login.imei, "device");
    EXPECT_TRUE(payment.success);
    EXPECT_EQ(payment.productId, 7);
    EXPECT_EQ(payment.state, 0);
    EXPECT_NE(payment.orderId, "");
    EXPECT_EQ(payment.channelId, 23);

    java.answer();  // what was asked inside an answer
    java.answer();
    EXPECT_THAT(take(), ElementsAre("Channel Login"));

    // The channel also speaks of its own accord.
    EXPECT_TRUE(ask("nativeAccountCallback"));
    EXPECT_TRUE(ask("nativeLoginToTokenCallback", "(ZLjava/lang/String;)V", {1, "token"}));
    EXPECT_THAT(take(), ElementsAre("Channel ACCOUNT", "Channel Login"));
    EXPECT_EQ(login.session, "token");

    // However often a restart is asked for, the game ends once.
    EXPECT_FALSE(java.isRestartWanted());
    EXPECT_TRUE(Java::callStatic("com/vomar/channel/JavaHelper", "restartGame", "()V"));
    EXPECT_TRUE(Java::callStatic("com/vomar/channel/JavaHelper", "restartGame", "()V"));
    java.answer();
    EXPECT_THAT(take(), ElementsAre("Channel Quit"));
    EXPECT_TRUE(java.isRestartWanted());
}

TEST_F(JavaSideTest, WhatIsMissingOrThrowsLeavesALineInTheLog) {
    JavaSide java(startMachine(), settings);
    EXPECT_FALSE(ask("onNothing"));
    EXPECT_FALSE(ask("onPay", "()V"));
    EXPECT_FALSE(Java::callStatic("com/vomar/Nobody", "call", "()V"));
    EXPECT_EQ(lines.size(), 3u);
    EXPECT_TRUE(Java::callStatic("java/lang/System", "loadLibrary", "(Ljava/lang/String;)V", {"nowhere"}));
    EXPECT_THAT(lines, Contains(HasSubstr("no nowhere in")));
    EXPECT_TRUE(ask("callLogin"));
}

TEST_F(JavaSideTest, WithoutAMachineTheLoginFailsInALaterFrame) {
    JavaSide java(nullptr, settings);
    EXPECT_EQ(Java::environment(), nullptr);
    EXPECT_FALSE(ask("onLogout"));
    java.answer();
    EXPECT_FALSE(ask("callLogin"));
    EXPECT_THAT(take(), IsEmpty());
    java.answer();
    java.answer();
    EXPECT_THAT(take(), ElementsAre("Channel Login"));
    EXPECT_FALSE(login.success);
    EXPECT_EQ(login.channelId, 23);
    EXPECT_FALSE(java.isRestartWanted());
}

}  // namespace
