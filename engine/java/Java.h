#pragma once

#include <jni.h>

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace engine {

// Calls to the Java side. The host makes the virtual machine and hands it over; without one a stand-in is
// asked. When a class or method is missing or throws, nothing happens but a log line.
class Java {
public:
    using Texts = std::map<std::string, std::string>;  // a java.util.Map there
    using Argument = std::variant<std::string, int, int64_t, float, double, Texts>;

    // Gets the calls when there is no machine. Answers the method's text, an empty one if it has none, and
    // nothing when it doesn't know the method.
    using StandIn = std::function<std::optional<std::string>(const std::string& method,
                                                             const std::vector<Argument>& arguments)>;

    static void setMachine(JavaVM* machine, const std::string& activityClass);
    static JavaVM* machine();
    static JNIEnv* environment();  // of this thread; null without a machine
    static void setStandIn(StandIn standIn);

    // Methods without a result; false when there is no such method.
    static bool callStatic(const std::string& className, const std::string& method,
                           const std::string& signature, const std::vector<Argument>& arguments = {});
    // The object comes from a static method of the activity class.
    static bool callObject(const std::string& getter, const std::string& getterSignature,
                           const std::string& method, const std::string& signature,
                           const std::vector<Argument>& arguments = {});

    // A static method that answers a text; empty when there is none.
    static std::string askStatic(const std::string& className, const std::string& method,
                                 const std::string& signature, const std::vector<Argument>& arguments = {});

    static std::string text(JNIEnv* environment, jstring text);  // UTF-8; null reads as empty
};

}  // namespace engine
