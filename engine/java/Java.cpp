#include "engine/java/Java.h"

#include <SDL_stdinc.h>

#include <memory>
#include <string_view>

#include "engine/core/Log.h"

namespace engine {

namespace {

JavaVM* theMachine = nullptr;

std::string& activityClass() {
    // Never deleted, so it stays usable while other static objects are destroyed at the end of the
    // program.
    static std::string& name = *new std::string;
    return name;
}

Java::StandIn& standIn() {
    static auto& standIn = *new Java::StandIn;
    return standIn;
}

std::optional<std::string> askStandIn(const std::string& method,
                                      const std::vector<Java::Argument>& arguments) {
    auto answer = standIn() ? standIn()(method, arguments) : std::nullopt;
    if (!answer) logOnce("[trace]No Java machine: \"" + method + "\" is not called");
    return answer;
}

// The machine's own UTF-8 differs from the real one beyond the common characters, so texts pass as UTF-16.
// Both end with a zero, which is converted with them.
std::unique_ptr<char, decltype(&SDL_free)> converted(const char* to, const char* from, const void* text,
                                                     size_t size) {
    // Null when the conversion fails. The buffer belongs to SDL and has to go back through
    // SDL_free, which the pointer sees to.
    return {SDL_iconv_string(to, from, static_cast<const char*>(text), size), &SDL_free};
}

jstring newText(JNIEnv* java, const std::string& text) {
    // The extra byte takes the closing zero along. The view below finds its end by that zero, so a
    // text with a zero inside ends there.
    const auto wide = converted("UTF-16LE", "UTF-8", text.c_str(), text.size() + 1);
    if (!wide) return java->NewStringUTF("");
    const std::u16string_view characters = reinterpret_cast<const char16_t*>(wide.get());
    return java->NewString(reinterpret_cast<const jchar*>(characters.data()),
                           static_cast<jsize>(characters.size()));
}

jobject newMap(JNIEnv* java, const Java::Texts& texts) {
    const jclass type = java->FindClass("java/util/HashMap");
    const jmethodID put =
        java->GetMethodID(type, "put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;");
    const jobject map = java->NewObject(type, java->GetMethodID(type, "<init>", "()V"));
    for (const auto& [key, value] : texts) {
        const jstring name = newText(java, key), text = newText(java, value);
        java->CallObjectMethod(map, put, name, text);  // each key is new: no answer
        // Released at once rather than with the frame: a map of 100 entries would otherwise hold
        // 200 references, while the frame asks for room for 32.
        java->DeleteLocalRef(name);
        java->DeleteLocalRef(text);
    }
    return map;
}

// Puts each argument into the member of the jvalue union that fits its C++ type. Java reads the
// member that the signature names, so the two must agree: int with I, int64_t with J, float with
// F, double with D.
struct Converter {
    JNIEnv* java;
    jvalue operator()(const std::string& text) const { return {.l = newText(java, text)}; }
    jvalue operator()(const Java::Texts& texts) const { return {.l = newMap(java, texts)}; }
    jvalue operator()(int number) const { return {.i = number}; }
    jvalue operator()(int64_t number) const { return {.j = number}; }
    jvalue operator()(float number) const { return {.f = number}; }
    jvalue operator()(double number) const { return {.d = number}; }
};

std::vector<jvalue> values(JNIEnv* java, const std::vector<Java::Argument>& arguments) {
    std::vector<jvalue> values;
    for (const Java::Argument& argument : arguments) values.push_back(std::visit(Converter{java}, argument));
    values.emplace_back();  // never empty: the machine gets its address
    return values;
}

// One call from here to the Java side: what it makes there is released at its end, and an exception is
// logged.
class Call {
public:
    explicit Call(const std::string& method) : name(method), java(Java::environment()) {
        // A frame that couldn't be pushed must not be popped. With java null the Call counts as
        // false and its destructor does nothing.
        if (java && java->PushLocalFrame(32) != 0) java = nullptr;
    }
    ~Call() {
        if (!java) return;
        // Before the frame goes, because report() makes local references of its own.
        report();
        java->PopLocalFrame(nullptr);
    }
    Call(const Call&) = delete;
    Call& operator=(const Call&) = delete;

    explicit operator bool() const { return java; }
    JNIEnv* operator->() const { return java; }
    JNIEnv* environment() const { return java; }

    // Leaves id null when the class or the method is missing. The exception of the failed lookup
    // stays pending, so callers must return without further lookups; the destructor then logs it.
    jclass findStatic(const std::string& className, const std::string& signature, jmethodID& id) const {
        const jclass type = java->FindClass(className.c_str());
        id = type ? java->GetStaticMethodID(type, name.c_str(), signature.c_str()) : nullptr;
        return type;
    }

    bool report() const {  // whether there was an exception
        const jthrowable exception = java->ExceptionOccurred();
        if (!exception) return false;
        // JNI allows very few calls while an exception is pending, so it is cleared before its
        // text is asked for.
        java->ExceptionClear();
        const jclass type = java->GetObjectClass(exception);
        const jmethodID describe = java->GetMethodID(type, "toString", "()Ljava/lang/String;");
        const auto text = static_cast<jstring>(java->CallObjectMethod(exception, describe));
        // toString() may throw as well; then the text is null and reads as empty.
        java->ExceptionClear();
        log("[warn]Java method \"%s\": %s", name.c_str(), Java::text(java, text).c_str());
        return true;
    }

private:
    // Only a reference: the caller's string must outlive the Call, whose destructor still logs it.
    const std::string& name;
    JNIEnv* java;
};

}  // namespace

void Java::setMachine(JavaVM* machine, const std::string& activity) {
    theMachine = machine;
    // Passed to FindClass as it is, so it has to be written with slashes, as in
    // "java/util/HashMap".
    activityClass() = activity;
}

JavaVM* Java::machine() {
    return theMachine;
}

JNIEnv* Java::environment() {
    struct Attachment {  // a thread that came later must leave before it ends
        ~Attachment() {
            if (attached) theMachine->DetachCurrentThread();
        }
        // Set only for threads attached here. A thread that the machine already knew is left
        // attached when it ends.
        bool attached = false;
    };
    thread_local Attachment attachment;

    if (!theMachine) return nullptr;
    void* java = nullptr;
    if (theMachine->GetEnv(&java, JNI_VERSION_1_8) == JNI_EDETACHED) {
        // As a daemon the thread doesn't keep the machine from shutting down.
        attachment.attached = theMachine->AttachCurrentThreadAsDaemon(&java, nullptr) == JNI_OK;
    }
    return static_cast<JNIEnv*>(java);
}

void Java::setStandIn(StandIn function) {
    standIn() = std::move(function);
}

bool Java::callStatic(const std::string& className, const std::string& method, const std::string& signature,
                      const std::vector<Argument>& arguments) {
    if (!theMachine) return askStandIn(method, arguments).has_value();
    const Call call(method);
    if (!call) return false;
    jmethodID id = nullptr;
    const jclass type = call.findStatic(className, signature, id);
    if (!id) return false;
    // The temporary vector lives to the end of this statement, and so through the whole call.
    call->CallStaticVoidMethodA(type, id, values(call.environment(), arguments).data());
    // Says that the method was found and called. If it threw, the result is still true and the
    // exception goes to the log.
    return true;
}

std::string Java::askStatic(const std::string& className, const std::string& method,
                            const std::string& signature, const std::vector<Argument>& arguments) {
    if (!theMachine) return askStandIn(method, arguments).value_or("");
    const Call call(method);
    if (!call) return "";
    jmethodID id = nullptr;
    const jclass type = call.findStatic(className, signature, id);
    if (!id) return "";
    // The signature must name a String as the result, because the cast below doesn't check it.
    const jobject answer =
        call->CallStaticObjectMethodA(type, id, values(call.environment(), arguments).data());
    // An exception is looked for first, since the answer means nothing after one. The text is
    // copied before the Call releases the reference.
    return call.report() ? "" : text(call.environment(), static_cast<jstring>(answer));
}

bool Java::callObject(const std::string& getter, const std::string& getterSignature,
                      const std::string& method, const std::string& signature,
                      const std::vector<Argument>& arguments) {
    if (!theMachine) return askStandIn(method, arguments).has_value();
    const Call call(method);
    if (!call) return false;
    const jclass activity = call->FindClass(activityClass().c_str());
    const jmethodID get =
        activity ? call->GetStaticMethodID(activity, getter.c_str(), getterSignature.c_str()) : nullptr;
    const jobject object = get ? call->CallStaticObjectMethod(activity, get) : nullptr;
    // A null object ends the call here, with any exception left to the destructor. Otherwise
    // report() makes sure that none is pending before the next lookup.
    if (!object || call.report()) return false;
    const jmethodID id = call->GetMethodID(call->GetObjectClass(object), method.c_str(), signature.c_str());
    if (!id) return false;
    call->CallVoidMethodA(object, id, values(call.environment(), arguments).data());
    return true;
}

std::string Java::text(JNIEnv* java, jstring text) {
    if (!java || !text) return "";
    // The length counts UTF-16 units, so a character beyond the common range takes two. The region
    // is copied into this buffer, and nothing has to be given back to Java.
    std::u16string wide(java->GetStringLength(text), u'\0');
    java->GetStringRegion(text, 0, static_cast<jsize>(wide.size()), reinterpret_cast<jchar*>(wide.data()));
    // The size is in bytes and includes the closing zero: three units make (3 + 1) * 2 = 8.
    const auto narrow = converted("UTF-8", "UTF-16LE", wide.c_str(), (wide.size() + 1) * sizeof(char16_t));
    return narrow ? narrow.get() : "";
}

}  // namespace engine
