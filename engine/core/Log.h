#pragma once

#include <functional>
#include <string>

namespace engine {

// One line per call, of any length, from any thread, kept as written.
void log(const char* format, ...) __attribute__((format(printf, 1, 2)));

// The same, but each text only once in a run: a missing picture is asked for in every frame.
void logOnce(const std::string& line);

// A broken assumption is written down and the game goes on, in every build.
void reportFault(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Sees every line as well; for tests. Null ends it.
void setLogListener(std::function<void(const std::string& line)> listener);

}  // namespace engine
