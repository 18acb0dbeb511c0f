#pragma once

#include <string>

// The pictures of a prop's icon file: the one of bars and lists, and the same for one that can't be had.
inline std::string propIcon(const std::string& file, bool disabled = false) {
    return file.substr(0, file.rfind('.')) + (disabled ? "_small_2.png" : "_small.png");
}
