/*
 * Passes the game's requests on to the channel, either to the activity in the Java machine or,
 * when that can't be started, to a short table here. The constructor settles which, and from then
 * on a null activity means the table. Requests to the table aren't answered on the spot: standIn
 * queues them, and the next call of answer raises their events.
 */
#include "host/JavaSide.h"

#include "engine/java/Java.h"
#include "engine/media/VideoPlayer.h"
#include "engine/stage/Events.h"
#include "game/app/ChannelCallbacks.h"

using engine::Java;

namespace {

constexpr const char* activityClass = "com/vomar/channel/DesktopActivity";
constexpr const char* channelGetter = "getChannelAPI";
constexpr const char* channelGetterSignature = "()Lcom/vomar/channel/ChannelAPI;";

// The event carries a pointer to this call's own copy, which is gone once raiseEvent has returned.
template <class Record>
void raise(const char* event, Record record) {
    engine::raiseEvent(event, &record);
}

void failLogin(const Settings& settings) {
    ChannelLoginCallbackInfo login;
    login.channelId = settings.channel.id;
    login.operatorId = settings.channel.operatorId;
    login.version = settings.device.version;
    login.imei = settings.device.id;
    raise("Channel Login", login);
}

// What the game can't do without when there is no channel.
constexpr struct {
    const char* method;
    void (*answer)(const Settings&);
} requests[] = {
    {"callLogin", failLogin},
    {"onOpeningVideoOver", [](const Settings&) { raise("Channel Piantou Finish", true); }},
    {"restartGame",
     [](const Settings&) {
         raise("Channel Quit", ChannelQuitCallbackInfo{true, ""});
     }},
};

}  // namespace

JavaSide::JavaSide(JavaVM* machine, const Settings& settings) : settings(settings) {
    // start sets the machine before it can fail, so it has to be taken back here.
    if (!machine || !start(machine)) Java::setMachine(nullptr, activityClass);
    // The function keeps this object's address, so the destructor must remove it.
    Java::setStandIn([this](const std::string& method, const auto&) { return standIn(method); });
    engine::VideoPlayer::onOver([] {  // the game has no other video than the opening one
        Java::callObject(channelGetter, channelGetterSignature, "onOpeningVideoOver", "()V");
    });
}

JavaSide::~JavaSide() {
    engine::VideoPlayer::onOver(nullptr);
    Java::setStandIn(nullptr);
}

// False when it has no channel: then it couldn't load the game's library.
bool JavaSide::start(JavaVM* machine) {
    Java::setMachine(machine, activityClass);
    // The values have to stand in the order of the signature: text, text, int, text, int, text,
    // text.
    const bool started = Java::callStatic(
        activityClass, "start",
        "(Ljava/lang/String;Ljava/lang/String;ILjava/lang/String;I"
        "Ljava/lang/String;Ljava/lang/String;)V",
        {settings.channel.openId, settings.channel.session, settings.channel.id, settings.channel.pushToken,
         settings.channel.operatorId, settings.device.version, settings.device.id});
    if (!started) return false;
    JNIEnv* java = Java::environment();
    const jclass type = java->FindClass(activityClass);
    const jmethodID getChannel = java->GetStaticMethodID(type, channelGetter, channelGetterSignature);
    if (!java->CallStaticObjectMethod(type, getChannel)) return false;
    // FindClass gives a local reference only; the global one keeps the class, and with it the
    // method's ID, valid for later frames.
    activity = static_cast<jclass>(java->NewGlobalRef(type));
    answerWaiting = java->GetStaticMethodID(activity, "answer", "()V");
    return true;
}

void JavaSide::answer() {
    if (activity) {
        JNIEnv* java = Java::environment();
        java->CallStaticVoidMethod(activity, answerWaiting);
        if (java->ExceptionCheck()) java->ExceptionDescribe();  // and forgets it
        return;
    }
    // The queue is emptied before the first answer, so a request that an answer brings about waits
    // for the next call and doesn't disturb this loop.
    for (const auto answer : std::exchange(answers, {})) answer(settings);
}

std::optional<std::string> JavaSide::standIn(const std::string& method) {
    if (method == "getDeviceId") return settings.device.id;
    if (method == "getUID") return settings.channel.openId;
    // The first time exchange gives false and the request goes on to the table; from the second
    // time on it ends here, so only one quit event is queued.
    if (method == "restartGame" && std::exchange(restartWanted, true)) return "";  // asked again and again
    for (const auto& [request, answer] : requests) {
        if (method != request) continue;
        answers.push_back(answer);
        return "";
    }
    return std::nullopt;
}

bool JavaSide::isRestartWanted() const {
    if (!activity) return restartWanted;
    JNIEnv* java = Java::environment();
    const jclass helper = java->FindClass("com/vomar/channel/JavaHelper");
    const jmethodID asked = helper ? java->GetStaticMethodID(helper, "isRestartWanted", "()Z") : nullptr;
    return asked && java->CallStaticBooleanMethod(helper, asked);
}
