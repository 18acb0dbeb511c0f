/*
 * Goes through a name byte by byte and returns at the first one that decides, so forbidden gets
 * one character at most, and none if a blank or the length decides first.
 */
#include "game/basic/ui/checkCharacter.h"

namespace {

constexpr size_t longestPlain = 12;  // bytes
constexpr size_t longestOther = 6;   // characters, three bytes for one that isn't plain

bool isPlain(char byte) {
    return byte > ' ' && byte < 0x7f;
}

}  // namespace

bool checkCharacter(const std::string& name, std::string& forbidden) {
    if (name.empty() || name.find(' ') != std::string::npos) return false;
    size_t others = 0;
    for (size_t i = 0; i < name.size(); ++i) {
        if (std::string(".'\"%,=;$&*\\+").find(name[i]) != std::string::npos) {
            forbidden += name[i];
            return false;
        }
        others += !isPlain(name[i]);
        if (others == 0) {
            if (name.size() > longestPlain) return false;
        } else if (i + 1 - others + others / 3 >= longestOther) {
            return i + 1 == name.size();
        }
    }
    return true;
}
