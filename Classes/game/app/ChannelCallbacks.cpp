/*
 * Carries the answers of the channel's Java SDK into the game. The exported functions turn Java
 * strings and booleans into C++ values, pack them and pass them to raise(), which fires an engine
 * event. The event's name alone tells a listener what type lies behind the pointer, so the two
 * have to change together.
 */
#include "game/app/ChannelCallbacks.h"

#include "engine/java/Java.h"
#include "engine/stage/Events.h"

namespace {

// The record is raise()'s own copy and ends with it; a listener copies what it wants to keep.
template <class Record>
void raise(const char* event, Record record) {
    engine::raiseEvent(event, &record);
}

}  // namespace

#define CHANNEL_CALLBACK(name) JNIEXPORT void JNICALL Java_com_vomar_channel_ChannelAPI_##name

extern "C" {

CHANNEL_CALLBACK(nativeLoginCallback)
(JNIEnv* java, jobject, jboolean success, jstring openId, jstring session, jint channelId, jstring pushToken,
 jint operatorId, jstring version, jstring imei) {
    const auto text = [java](jstring value) { return engine::Java::text(java, value); };
    raise("Channel Login", ChannelLoginCallbackInfo{success != 0, text(openId), text(session), channelId,
                                                    text(pushToken), operatorId, text(version), text(imei)});
}

CHANNEL_CALLBACK(nativeLoginToTokenCallback)
(JNIEnv* java, jobject, jboolean success, jstring session) {
    // Only two fields are known here. The ids stay 0 and the other texts empty, which a listener
    // must not take for the SDK's values.
    ChannelLoginCallbackInfo login;
    login.success = success != 0;
    login.session = engine::Java::text(java, session);
    raise("Channel Login", login);
}

CHANNEL_CALLBACK(nativeLogoutCallback)(JNIEnv* java, jobject, jboolean flag, jstring message) {
    raise("Channel Logout", ChannelLogoutCallbackInfo{flag != 0, engine::Java::text(java, message)});
}

CHANNEL_CALLBACK(nativePayCallback)
(JNIEnv* java, jobject, jboolean success, jint productId, jint state, jstring orderId, jint channelId) {
    raise("Channel Pay", ChannelPayCallbackInfo{productId, success != 0, state,
                                                engine::Java::text(java, orderId), channelId});
}

CHANNEL_CALLBACK(nativeAccountCallback)(JNIEnv*, jobject) {
    raise("Channel ACCOUNT", ChannelLoginCallbackInfo{});
}

CHANNEL_CALLBACK(nativeQuitCallback)(JNIEnv* java, jobject, jboolean flag, jstring message) {
    raise("Channel Quit", ChannelQuitCallbackInfo{flag != 0, engine::Java::text(java, message)});
}

CHANNEL_CALLBACK(nativePlayPiantoFinishCallback)(JNIEnv*, jobject, jboolean finished) {
    // The pointer leads to a bool here, not to a record. An unfinished one raises nothing.
    if (finished) raise("Channel Piantou Finish", true);
}

}  // extern "C"
