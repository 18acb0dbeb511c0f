#include "host/JavaSide.h"

#include "engine/java/Java.h"
#include "engine/stage/Events.h"
#include "game/app/ChannelCallbacks.h"

using engine::Java;

namespace {

constexpr const char* activityClass = "com/vomar/channel/DesktopActivity";

}  // namespace

JavaSide::JavaSide(JavaVM* machine, const Settings& settings) : settings(settings) {
    Java::setMachine(machine, activityClass);
    const bool started =
        machine && Java::callStatic(activityClass, "start",
                                    "(Ljava/lang/String;Ljava/lang/String;ILjava/lang/String;I"
                                    "Ljava/lang/String;Ljava/lang/String;)V",
                                    {settings.channel.openId, settings.channel.session, settings.channel.id,
                                     settings.channel.pushToken, settings.channel.operatorId,
                                     settings.device.version, settings.device.id});
    if (started) {
        JNIEnv* java = Java::environment();
        activity = static_cast<jclass>(java->NewGlobalRef(java->FindClass(activityClass)));
        answerWaiting = java->GetStaticMethodID(activity, "answer", "()V");
        return;
    }
    Java::setMachine(nullptr, activityClass);
    Java::setStandIn([this](const std::string& method) { loginWaits = loginWaits || method == "callLogin"; });
}

void JavaSide::answer() {
    if (activity) {
        JNIEnv* java = Java::environment();
        java->CallStaticVoidMethod(activity, answerWaiting);
        if (java->ExceptionCheck()) java->ExceptionDescribe();  // and forgets it
        return;
    }
    if (!loginWaits) return;
    loginWaits = false;
    ChannelLoginCallbackInfo failed;
    failed.channelId = settings.channel.id;
    failed.operatorId = settings.channel.operatorId;
    failed.version = settings.device.version;
    failed.imei = settings.device.id;
    engine::raiseEvent("Channel Login", &failed);
}

bool JavaSide::isRestartWanted() const {
    JNIEnv* java = Java::environment();
    const jclass helper = java ? java->FindClass("com/vomar/channel/JavaHelper") : nullptr;
    const jmethodID asked = helper ? java->GetStaticMethodID(helper, "isRestartWanted", "()Z") : nullptr;
    return asked && java->CallStaticBooleanMethod(helper, asked);
}
