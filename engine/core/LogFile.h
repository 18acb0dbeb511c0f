#pragma once

#include <string>

namespace engine {

// From now on this file, begun anew, takes every line of the log, and the terminal shows only what went
// wrong: lines marked [warn], [error] or [fault], faults, and what is said once in a run. Without a file the
// terminal shows all.
bool writeLogTo(const std::string& file);  // false: it can't be written

}  // namespace engine
