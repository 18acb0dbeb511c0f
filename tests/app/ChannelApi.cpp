/*
 * Sends channel events by name with a hand-built record, or calls the Java entry points directly,
 * then checks what ChannelApi, UserObj and SoundManager hold. Tests and tested code share these
 * singletons, so what one step of a test sets is still there for the next. Messages are gathered
 * by a Listener and compared after the bus has been updated.
 */
#include "game/app/ChannelApi.h"

#include <gmock/gmock.h>
#include <jni.h>

#include "TestGame.h"
#include "engine/stage/Events.h"
#include "game/app/ChannelCallbacks.h"
#include "game/basic/BattleMessages.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/meta/EarlyPayments.h"
#include "game/user/UserObj.h"

using testing::ElementsAre;
using testing::IsEmpty;

extern "C" {
// Declared by hand so that a test can call them as the Java runtime would. With C linkage the
// linker does not compare parameter lists, so these must be kept equal to the definitions.
void Java_com_vomar_channel_ChannelAPI_nativeLoginToTokenCallback(JNIEnv*, jobject, jboolean, jstring);
void Java_com_vomar_channel_ChannelAPI_nativePlayPiantoFinishCallback(JNIEnv*, jobject, jboolean);
}

namespace {

class Channel : public TestGame {
protected:
    Channel() { channel.init(); }

    template <class Record>
    static void raise(const char* event, Record record) {
        // The record is a copy local to this call, so the pointer is valid only until raiseEvent
        // returns.
        engine::raiseEvent(event, &record);
    }
    static ChannelLoginCallbackInfo login(bool success, const char* openId) {
        return {success, openId, "session", 23, "push", 3, "1.2", "imei"};
    }

    ChannelApi& channel = *Singleton<ChannelApi>::Get();
    UserObj& user = *Singleton<UserObj>::Get();
};

TEST_F(Channel, LoginStoresTheAccountOnlyWhenItSucceeded) {
    Listener pages({MSG_PAGE});
    raise("Channel Login", login(true, "ann"));
    EXPECT_EQ(channel.getSession(), "session");
    EXPECT_EQ(user.getOpenID(), "ann");
    EXPECT_EQ(channel.getChannelId(), 23);
    EXPECT_FALSE(channel.isOnlineSdk());
    EXPECT_EQ(channel.getPaySdkType(), 0);

    channel.setSession("kept");
    raise("Channel Login", login(false, "somebody"));
    EXPECT_EQ(channel.getSession(), "kept");
    EXPECT_EQ(user.getOpenID(), "ann");

    // The Java side may send no texts at all.
    Java_com_vomar_channel_ChannelAPI_nativeLoginToTokenCallback(nullptr, nullptr, true, nullptr);
    // Missing texts still count as a successful login: the session is overwritten with an empty
    // one, but the absent open ID leaves "ann" in place.
    EXPECT_EQ(channel.getSession(), "");
    EXPECT_EQ(user.getOpenID(), "ann");
    EXPECT_EQ(channel.getVersion(), "");
    EXPECT_TRUE(channel.isOnlineSdk());

    // Four login signals have now gone in: a success, a failure, one without texts and one without
    // a record. Three page messages are expected in total.
    engine::raiseEvent("Channel Login");
    Listener::bus().update();
    EXPECT_THAT(pages.received, ElementsAre(MSG_PAGE, MSG_PAGE, MSG_PAGE));
}

TEST_F(Channel, OperatorDecidesHowToPay) {
    struct {
        int operatorId;
        bool online;
        int payType;
    } const cases[] = {{0, true, 2}, {4, false, 0}, {7, false, 0},
                       {1, true, 2}, {5, false, 1}, {999, false, 2}};
    // The two answers are independent: 4, 5 and 999 are all offline, yet pay by types 0, 1 and 2.
    // One channel serves all rows, so each call must replace the earlier result.
    for (const auto& [operatorId, online, payType] : cases) {
        channel.setChannelInfo(1, operatorId);
        EXPECT_EQ(channel.isOnlineSdk(), online) << operatorId;
        EXPECT_EQ(channel.getPaySdkType(), payType) << operatorId;
    }
}

TEST_F(Channel, OnlySuccessfulPaymentsAndLogoutsAreTold) {
    Listener notices({MSG_SHOP_PAY_COMPLENT, MSG_CHANNEL_LOGOUT});
    std::string order;
    notices.react = [&](GameMessage* message) {
        // The cast gives null for a logout message, so only a payment changes the order.
        if (const auto* paid = dynamic_cast<MessageShopPayComplent*>(message)) order = paid->getOrderId();
    };
    Singleton<EarlyPayments>::Get()->openShop();
    // A payment needs both the true flag and a zero code: "a" fails on its code 1, "b" on its
    // flag, and "c" below passes.
    raise("Channel Pay", ChannelPayCallbackInfo{5, true, 1, "a", 23});
    raise("Channel Pay", ChannelPayCallbackInfo{5, false, 0, "b", 23});
    raise("Channel Logout", ChannelLogoutCallbackInfo{false, "no"});
    Listener::bus().update();
    EXPECT_THAT(notices.received, IsEmpty());

    raise("Channel Pay", ChannelPayCallbackInfo{5, true, 0, "c", 23});
    raise("Channel Logout", ChannelLogoutCallbackInfo{true, "bye"});
    Listener::bus().update();
    EXPECT_THAT(notices.received, ElementsAre(MSG_SHOP_PAY_COMPLENT, MSG_CHANNEL_LOGOUT));
    EXPECT_EQ(order, "c");
}

TEST_F(Channel, EndOfTheOpeningVideoUnlocksMusicAndQuitEndsTheGame) {
    const SoundManager& sound = *Singleton<SoundManager>::Get();
    Java_com_vomar_channel_ChannelAPI_nativePlayPiantoFinishCallback(nullptr, nullptr, false);
    EXPECT_FALSE(sound.getCanPlayMusic());
    Java_com_vomar_channel_ChannelAPI_nativePlayPiantoFinishCallback(nullptr, nullptr, true);
    EXPECT_TRUE(sound.getCanPlayMusic());

    raise("Channel Quit", ChannelQuitCallbackInfo{false, ""});
    EXPECT_TRUE(engine::Stage::get().hasEnded());
}

TEST_F(Channel, DirectoryAddressComesFromItsFile) {
    struct {
        const char* json;
        const char* address;
    } const cases[] = {
        {R"({"default": "b:2", "formal": "a:1"})", "a:1"},
        {R"({"default": "b:2", "formal": 7})", "b:2"},
        {R"({"other": "c:3"})", ""},
        {"[]", ""},
        {"{", ""},
        {"", ""},
    };
    for (const auto& [json, address] : cases) {
        // The address has to follow the file as it changes between rows. A "formal" text wins, a
        // "formal" that is no text falls back to "default", and unusable content gives an empty
        // address.
        resource("dir_url.json", json);
        EXPECT_EQ(channel.getDirURL(), address) << json;
    }
}

}  // namespace
