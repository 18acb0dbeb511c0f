#include "host/JavaSide.h"

#include <SDL_filesystem.h>
#include <gmock/gmock.h>

#include "TestFolder.h"
#include "engine/core/Log.h"
#include "engine/java/Java.h"
#include "engine/media/VideoPlayer.h"
#include "engine/stage/Events.h"
#include "engine/stage/Stage.h"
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
    // Each listed event is noted by name. Login and payment have a second listener that copies
    // their data into the fixture, so that a test can look at it after the event is over.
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
    // The listener writes into this fixture's lines, so it must go before they do.
    ~JavaSideTest() override { engine::setLogListener(nullptr); }

    // Fetches the channel object through getChannelAPI and calls the method on it. The signature
    // is in JNI form and has to match the Java method exactly; the default means no arguments and
    // no result. The answer tells whether the call could be made, not what the channel will reply.
    static bool ask(const char* method, const char* signature = "()V",
                    const std::vector<Java::Argument>& arguments = {}) {
        return Java::callObject("getChannelAPI", "()Lcom/vomar/channel/ChannelAPI;", method, signature,
                                arguments);
    }
    // SDL hands over a buffer that the caller must free, so the text is copied first. It ends with
    // a separator, which lets file names be appended directly.
    static std::string programFolder() {
        char* folder = SDL_GetBasePath();
        const std::string result = folder;
        SDL_free(folder);
        return result;
    }
    static JavaVM* startMachine() { return startJavaMachine(programFolder()); }
    static void restart() {
        EXPECT_TRUE(Java::callStatic("com/vomar/channel/JavaHelper", "restartGame", "()V"));
    }

    // Music waits for the end of the opening video, also when the background has taken the video away.
    void expectTheVideosEndToBeTold(JavaSide& java) {
        const auto scene = engine::Scene::create();
        engine::Stage::get().show(scene);
        // In the second round the video leaves the scene after the first step, so it has been
        // under way before it is taken out.
        for (const bool removed : {false, true}) {
            const auto video = engine::VideoPlayer::create();
            scene->add(video);
            video->play();
            for (int i = 0; i < 4; ++i) {
                engine::Stage::get().step(0.1f);
                if (removed) video->removeFromParent();
            }
            EXPECT_THAT(events, IsEmpty());
            // Both rounds of answers together must bring exactly one event: an end that is told
            // twice would fail as well.
            java.answer();
            java.answer();
            EXPECT_THAT(take(), ElementsAre("Channel Piantou Finish"));
        }
    }
    // Empties the list too, so each expectation sees only what came since the last one.
    std::vector<std::string> take() { return std::exchange(events, {}); }

    Settings settings;
    std::vector<std::string> events, lines;
    ChannelLoginCallbackInfo login;
    ChannelPayCallbackInfo payment;
};

TEST_F(JavaSideTest, ChannelAnswersEveryRequestInALaterFrame) {
    JavaSide java(startMachine(), settings);
    EXPECT_TRUE(ask("callLogin"));
    // The signature stands for two texts, an int and a float. The int 7 comes back below as the
    // productId of the payment.
    EXPECT_TRUE(ask("onPay", "(Ljava/lang/String;Ljava/lang/String;IF)V", {"gold", "coins", 7, 6.0f}));
    EXPECT_TRUE(ask("onOpeningVideoOver"));
    // This request succeeds but brings no event: five requests are made here and four events
    // follow.
    EXPECT_TRUE(ask("callMoreGame"));
    EXPECT_TRUE(ask("onLogout"));
    EXPECT_THAT(events, IsEmpty());
    // Asks for a login in the middle of an answer. It must wait for a later round, so the first
    // list below holds a single "Channel Login", the one asked for at the start.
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
    // A Java boolean, the Z in the signature, is passed as 1. These callbacks arrive at once,
    // without a call of answer(), and the token takes the place of the session.
    EXPECT_TRUE(ask("nativeLoginToTokenCallback", "(ZLjava/lang/String;)V", {1, "token"}));
    EXPECT_THAT(take(), ElementsAre("Channel ACCOUNT", "Channel Login"));
    EXPECT_EQ(login.session, "token");

    // However often a restart is asked for, the game ends once.
    EXPECT_FALSE(java.isRestartWanted());
    // Both requests fall before one answer(), and only one "Channel Quit" may come of them.
    restart();
    restart();
    java.answer();
    EXPECT_THAT(take(), ElementsAre("Channel Quit"));
    EXPECT_TRUE(java.isRestartWanted());
}

TEST_F(JavaSideTest, EveryKindOfArgumentArrives) {
    JavaSide java(startMachine(), settings);
    // In JNI names a dollar sign parts a nested class from the one around it.
    const std::string dataEye = "com/vomar/channel/Analytics$DataEye";
    const std::string talkingData = "com/vomar/channel/Analytics$TalkingData";
    EXPECT_EQ(Java::askStatic(dataEye, "getUID", "()Ljava/lang/String;"), "ann");
    EXPECT_EQ(Java::askStatic(talkingData, "getDeviceId", "()Ljava/lang/String;"), "device");
    // There is no such method, and a question that fails yields an empty text.
    EXPECT_EQ(Java::askStatic(talkingData, "getNothing", "()Ljava/lang/String;"), "");

    EXPECT_TRUE(Java::callStatic(dataEye, "onEvent", "(Ljava/lang/String;Ljava/util/Map;)V",
                                 {"win", Java::Texts{{"level", "1010"}, {"米", "\U0001F35A"}}}));
    // 5000000000 doesn't fit into 32 bits, so it would arrive changed if a J argument were handed
    // over as an int.
    EXPECT_TRUE(Java::callStatic(dataEye, "coinLost", "(Ljava/lang/String;Ljava/lang/String;JJ)V",
                                 {"shop", "gold", int64_t{5000000000}, int64_t{-1}}));
    // The D argument must stay a double: by way of a float, 0.1 would be printed as
    // 0.10000000149011612.
    EXPECT_TRUE(Java::callStatic(talkingData, "itemPurchase", "(Ljava/lang/String;ID)V", {"pot", 2, 0.1}));
    // The Java side has written down each call as a line; reading them back shows what really
    // arrived there.
    EXPECT_EQ(Java::askStatic("com/vomar/channel/Analytics", "take", "()Ljava/lang/String;"),
              "DataEye.onEvent win {level=1010, 米=\U0001F35A}\n"
              "DataEye.coinLost shop gold 5000000000 -1\n"
              "TalkingData.itemPurchase pot 2 0.1");
}

TEST_F(JavaSideTest, TellsTheEndOfTheOpeningVideo) {
    JavaSide java(startMachine(), settings);
    expectTheVideosEndToBeTold(java);
}

TEST_F(JavaSideTest, WhatIsMissingOrThrowsLeavesALineInTheLog) {
    JavaSide java(startMachine(), settings);
    // An unknown method, a known one with the wrong signature and an unknown class: each call
    // fails and adds one line, which makes three.
    EXPECT_FALSE(ask("onNothing"));
    EXPECT_FALSE(ask("onPay", "()V"));
    EXPECT_FALSE(Java::callStatic("com/vomar/Nobody", "call", "()V"));
    EXPECT_EQ(lines.size(), 3u);
    // The method is found and called, so the result is true although it throws. Only the log tells
    // of the exception.
    EXPECT_TRUE(Java::callStatic("java/lang/System", "loadLibrary", "(Ljava/lang/String;)V", {"nowhere"}));
    EXPECT_THAT(lines, Contains(HasSubstr("no nowhere in")));
    // JNI allows hardly any calls while an exception is pending, so this one shows that the
    // earlier exceptions were cleared.
    EXPECT_TRUE(ask("callLogin"));
}

// A Java side that can't load the game's library is as good as none.
TEST_F(JavaSideTest, WithoutAChannelTheGameStillGetsItsAnswers) {
    // Holds the Java classes without the native library, so the machine can start but its side
    // can't reach the game.
    const TestFolder classesOnly;
    std::filesystem::copy(programFolder() + "channel.jar", classesOnly.path);
    // First no machine at all, then one that runs but lacks the library. Both must behave alike.
    for (const bool isRunning : {false, true}) {
        JavaSide java(isRunning ? startJavaMachine(classesOnly.path) : nullptr, settings);
        EXPECT_EQ(Java::environment(), nullptr);
        // Without Java the logout can't be asked for, but the login can, because the game waits
        // for its answer.
        EXPECT_FALSE(ask("onLogout"));
        java.answer();
        EXPECT_TRUE(ask("callLogin"));
        EXPECT_THAT(take(), IsEmpty());
        java.answer();
        java.answer();
        EXPECT_THAT(take(), ElementsAre("Channel Login"));
        // The login is reported as failed, yet it still carries the channel id from the settings.
        EXPECT_FALSE(login.success);
        EXPECT_EQ(login.channelId, 23);
        EXPECT_EQ(Java::askStatic("", "getDeviceId", ""), "device");
        expectTheVideosEndToBeTold(java);

        EXPECT_FALSE(java.isRestartWanted());
        restart();
        restart();
        java.answer();
        EXPECT_THAT(take(), ElementsAre("Channel Quit"));
        EXPECT_TRUE(java.isRestartWanted());
    }
}

}  // namespace
