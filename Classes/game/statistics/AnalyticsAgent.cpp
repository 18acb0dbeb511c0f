#include "game/statistics/AnalyticsAgent.h"

namespace {

// By the argument's place in Java::Argument.
std::string signatureOf(const std::vector<engine::Java::Argument>& arguments) {
    static constexpr const char* types[] = {"Ljava/lang/String;", "I", "J", "F", "D", "Ljava/util/Map;"};
    static_assert(std::variant_size_v<engine::Java::Argument> == std::size(types));
    std::string signature = "(";
    for (const engine::Java::Argument& argument : arguments) signature += types[argument.index()];
    return signature + ")V";
}

}  // namespace

void AnalyticsAgent::call(const char* method, const std::vector<engine::Java::Argument>& arguments) const {
    if (mEnabled) engine::Java::callStatic(mJavaClass, method, signatureOf(arguments), arguments);
}

std::string AnalyticsAgent::ask(const char* method) const {
    return mEnabled ? engine::Java::askStatic(mJavaClass, method, "()Ljava/lang/String;") : "";
}
