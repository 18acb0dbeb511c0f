#include "engine/core/Log.h"

#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <set>

namespace engine {

namespace {

struct State {
    std::recursive_mutex lock;  // a listener may log as well
    std::function<void(const std::string&)> listener;
    std::set<std::string> once;
};

State& state() {
    static State& state = *new State;  // objects that die at exit still log
    return state;
}

void write(const std::string& line) {
    const std::lock_guard guard(state().lock);
    std::fwrite((line + '\n').data(), 1, line.size() + 1, stderr);
    if (state().listener) state().listener(line);
}

std::string print(const char* format, va_list arguments) {
    va_list again;
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, again);
    va_end(again);
    if (length < 0) return format;
    std::string line(length, '\0');
    std::vsnprintf(line.data(), line.size() + 1, format, arguments);
    return line;
}

}  // namespace

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(print(format, arguments));
    va_end(arguments);
}

void logOnce(const std::string& line) {
    const std::lock_guard guard(state().lock);
    if (state().once.insert(line).second) write(line);
}

void reportFault(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(print(format, arguments));
    va_end(arguments);
}

void setLogListener(std::function<void(const std::string& line)> listener) {
    const std::lock_guard guard(state().lock);
    state().listener = std::move(listener);
}

}  // namespace engine
