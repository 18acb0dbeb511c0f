/*
 * Connects the game with the Android channel layer. Calls go out to a Java object through
 * callChannel, and the answers come back later as named events, which init ties to the callbacks;
 * init therefore has to run before an answer is expected. The login answer fills in session,
 * account and channel data, and the channel's operator decides which login and payment kind
 * applies. Payments are recorded and, once the shop is known, reported to the server.
 */
#include "game/app/ChannelApi.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/java/Java.h"
#include "engine/stage/Events.h"
#include "engine/stage/Stage.h"
#include "game/app/ChannelCallbacks.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/login/LoginProxy.h"
#include "game/meta/EarlyPayments.h"
#include "game/table/TableManager.h"
#include "game/user/SyncControl.h"
#include "game/user/UserObj.h"

namespace {

// Fetches the Java object anew for each call. The signature is in JNI form and must match both the
// Java method and the order of the arguments.
void callChannel(const char* method, const char* signature,
                 const std::vector<engine::Java::Argument>& arguments = {}) {
    engine::Java::callObject("getChannelAPI", "()Lcom/vomar/channel/ChannelAPI;", method, signature,
                             arguments);
}

const char* yesOrNo(bool flag) {
    return flag ? "True" : "False";
}

}  // namespace

void ChannelApi::init() {
    // The listeners keep this object's pointer, so it has to outlive them. The record arrives
    // untyped and is cast to the type the callback takes, so each event name must be paired with
    // the callback for the record its sender passes. Events without a record are dropped.
    const auto listen = [this]<class Record>(const char* event, void (ChannelApi::*callback)(const Record&)) {
        engine::onEvent(event, [this, callback](void* record) {
            if (record) (this->*callback)(*static_cast<const Record*>(record));
        });
    };
    listen("Channel Login", &ChannelApi::loginCallback);
    listen("Channel Logout", &ChannelApi::logoutCallback);
    listen("Channel Pay", &ChannelApi::payCallback);
    listen("Channel Quit", &ChannelApi::quitCallback);
    // These two carry no data, so they bypass listen, which would ignore them when the record is
    // null.
    engine::onEvent("Channel ACCOUNT", [this](void*) { accountCallback(); });
    engine::onEvent("Channel Piantou Finish", [this](void*) { playPiantoFinishCallback(); });
}

void ChannelApi::callLogin() {
    callChannel("callLogin", "()V");
}

void ChannelApi::channelLogout() {
    callChannel("onLogout", "()V");
}

void ChannelApi::channelPay(int productId, const std::string& textA, float price, const std::string& textB) {
    // "IF" stands for int and float: the product id comes before the price here, unlike in this
    // method's own parameter list.
    callChannel("onPay", "(Ljava/lang/String;Ljava/lang/String;IF)V", {textA, textB, productId, price});
}

void ChannelApi::callMoreGame() {
    callChannel("callMoreGame", "()V");
}

std::string ChannelApi::getPlatformName() const {
    return Singleton<TableManager>::Get()->getPlatformName(mChannelId);
}

void ChannelApi::setChannelInfo(int channelId, int operatorId) {
    mChannelId = channelId;
    mOperatorId = operatorId;
    // An operator not listed leaves mOnlineSdk and mPaySdkType as they were, while both ids are
    // stored in any case.
    switch (operatorId) {
        case 0:
        case 1:
            mOnlineSdk = true;
            mPaySdkType = 2;
            break;
        case 2:
        case 3:
        case 4:
            mOnlineSdk = false;
            mPaySdkType = 0;
            break;
        case 5:
            mOnlineSdk = false;
            mPaySdkType = 1;
            break;
        case 999:
            mOnlineSdk = false;
            mPaySdkType = 2;
            break;
    }
}

// The start goes on after a failed login too, and ends in offline play. An answer without an open id leaves
// the player's account as it was.
void ChannelApi::loginCallback(const ChannelLoginCallbackInfo& login) {
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_VIDEO);
    if (login.success) setSession(login.session);
    // Push token, channel, version and IMEI are taken over after a failed login as well; session
    // and open id only after a successful one.
    setXGPushToken(login.pushToken);
    if (login.success && !login.openId.empty()) Singleton<UserObj>::Get()->setOpenID(login.openId);
    setChannelInfo(login.channelId, login.operatorId);
    mVersion = login.version;
    mImei = login.imei;
    // Comes last, so that session, open id and channel are already set when the request is made.
    if (login.success) Singleton<LoginProxy>::Get()->sendGetServerRqst(false);
}

void ChannelApi::logoutCallback(const ChannelLogoutCallbackInfo& logout) {
    engine::log("ChannelApi::logoutCallback %s, %s", yesOrNo(logout.flag), logout.message.c_str());
    // Without the flag the answer is only logged and the game hears nothing of it.
    if (logout.flag) postMessage(MSG_CHANNEL_LOGOUT, 1, logout.message);
}

void ChannelApi::payCallback(const ChannelPayCallbackInfo& payment) {
    // Both must agree: a success with a state other than 0 is not counted as paid.
    if (!payment.success || payment.state != 0) return;
    EarlyPayments& payments = *Singleton<EarlyPayments>::Get();
    // Recorded before the shop is asked for, so the payment is kept even when the method returns
    // on the next line.
    payments.add(payment.productId, payment.orderId, payment.channelId);
    if (!payments.hasShop()) return;  // nobody knows its price yet: the server hears of it from the shop
    SyncControl& sync = *Singleton<SyncControl>::Get();
    sync.addSyncGetDiamondData(payment.orderId, payment.productId, payment.channelId);
    sync.sendSyncGetDiamondRqst();
}

void ChannelApi::quitCallback(const ChannelQuitCallbackInfo& quit) {
    engine::log("ChannelApi::quitCallback %s, %s", yesOrNo(quit.flag), quit.message.c_str());
    // The stage ends whatever the flag says; flag and message only go to the log.
    engine::Stage::get().end();
}

void ChannelApi::accountCallback() {
    engine::log("ChannelApi::accountCallback");
}

void ChannelApi::playPiantoFinishCallback() {
    Singleton<SoundManager>::Get()->setCanPlayMusic(true);
}

std::string ChannelApi::getDirURL() const {
    constexpr const char* file = "dir_url.json";
    constexpr const char* selector = "formal";
    rapidjson::Document addresses;
    // Parse copies what it needs, so the temporary text may vanish after this line.
    addresses.Parse(engine::Files::read(file).c_str());
    if (addresses.HasParseError()) {
        engine::log("[error]ChannelApi::getDirURL,json file %s,parse error %s", file,
                    rapidjson::GetParseError_En(addresses.GetParseError()));
        return "";
    }
    std::string address;
    // The selector's own entry wins, and "default" steps in when it is absent or not a string. If
    // neither fits, the address stays empty.
    for (const char* name : {selector, "default"}) {
        // The order matters: HasMember may only be asked of an object, and the member may only be
        // read once it is known to exist.
        if (!addresses.IsObject() || !addresses.HasMember(name) || !addresses[name].IsString()) continue;
        address = addresses[name].GetString();
        break;
    }
    engine::log("[trace]ChannelApi::getDirURL,in android,channel=[%s],dir=[%s]", selector, address.c_str());
    return address;
}
