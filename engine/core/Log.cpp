/*
 * Sends lines to the terminal or a log file, and to a listener if there is one. log, logOnce and
 * reportFault all end in write, which keeps the shared lock until the line is out everywhere, so
 * lines of several threads don't mix.
 */
#include "engine/core/Log.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <set>
#include <string_view>

#include "engine/core/LogFile.h"

namespace engine {

namespace {

struct State {
    std::recursive_mutex lock;  // a listener may log as well
    std::function<void(const std::string&)> listener;
    std::set<std::string> once;
    std::FILE* file = nullptr;
};

State& state() {
    static State& state = *new State;  // objects that die at exit still log
    return state;
}

bool isMarked(std::string_view line, std::initializer_list<std::string_view> marks) {
    return std::any_of(marks.begin(), marks.end(),
                       [&](std::string_view mark) { return line.starts_with(mark); });
}

void write(const std::string& line, bool isWrong) {
    const std::lock_guard guard(state().lock);
    if (state().file) std::fprintf(state().file, "%s\n", line.c_str());
    if (isWrong || !state().file) std::fprintf(stderr, "%s\n", line.c_str());
    // Called under the lock and for its own lines too: a listener that logs at every call would
    // never come to an end.
    if (state().listener) state().listener(line);
}

// Formats twice, first only to measure. That uses up an argument list, hence the copy. For 42 as
// "%d" the length is 2, and the size passed is 3 to leave room for the final null. If measuring
// fails, the bare format is the line.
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
    const std::string line = print(format, arguments);
    va_end(arguments);
    // Without the closing bracket, "[warn" fits "[warn]" and "[warning]" alike, but only at the
    // start of the line.
    write(line, isMarked(line, {"[warn", "[err", "[ERR", "[fault"}));
}

void logOnce(const std::string& line) {
    // Held from the lookup to the writing; write takes it again, which the recursive mutex allows.
    const std::lock_guard guard(state().lock);
    if (state().once.insert(line).second) write(line, !isMarked(line, {"[trace"}));
}

void reportFault(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(print(format, arguments), true);
    va_end(arguments);
}

void setLogListener(std::function<void(const std::string& line)> listener) {
    const std::lock_guard guard(state().lock);
    state().listener = std::move(listener);
}

bool writeLogTo(const std::string& file) {
    std::FILE* const opened = std::fopen(file.c_str(), "w");
    // The former file, if any, stays in use.
    if (!opened) return false;
    std::setvbuf(opened, nullptr, _IOLBF, 0);  // what ends the program still finds its way into the file
    const std::lock_guard guard(state().lock);
    if (state().file) std::fclose(state().file);
    state().file = opened;
    return true;
}

}  // namespace engine
