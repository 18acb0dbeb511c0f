#pragma once

#include <jni.h>

#include <functional>
#include <string>
#include <variant>
#include <vector>

namespace engine {

// Calls to the Java side, of methods without a result. The host makes the virtual machine and hands it over;
// without one, or when a class or method is missing or throws, nothing happens but a log line.
class Java {
public:
    using Argument = std::variant<std::string, int, float>;

    static void setMachine(JavaVM* machine, const std::string& activityClass);
    static JavaVM* machine();
    static JNIEnv* environment();  // of this thread; null without a machine
    static void setStandIn(std::function<void(const std::string& method)> standIn);  // without a machine

    static bool callStatic(const std::string& className, const std::string& method,
                           const std::string& signature, const std::vector<Argument>& arguments = {});
    // The object comes from a static method of the activity class.
    static bool callObject(const std::string& getter, const std::string& getterSignature,
                           const std::string& method, const std::string& signature,
                           const std::vector<Argument>& arguments = {});

    static std::string text(JNIEnv* environment, jstring text);  // UTF-8; null reads as empty
};

}  // namespace engine
