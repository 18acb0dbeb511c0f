#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/java/Java.h"

// Base of the two analytics services. Their own libraries and keys live on the Java side, as a class with one
// static method for each call: without it, or when it fails, nothing happens but a log line.
class AnalyticsAgent : public engine::Object {
protected:
    using Parameters = engine::Java::Texts;

    explicit AnalyticsAgent(const char* javaClass) : mJavaClass(javaClass) {}

    void call(const char* method, const std::vector<engine::Java::Argument>& arguments) const;
    std::string ask(const char* method) const;

    bool mEnabled = true;

private:
    const char* mJavaClass;
};
