#include "game/basic/ui/FriendSystem.h"

#include <algorithm>
#include <array>

#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

namespace {

constexpr std::array headIcons = {
    "ui/Icon/Icon_head_bz.png",   "ui/Icon/Icon_head_bz.png",     "ui/Icon/Icon_head_zz.png",
    "ui/Icon/Icon_head_cake.png", "ui/Icon/Icon_head_hbb.png",    "ui/Icon/Icon_head_ss.png",
    "ui/Icon/Icon_head_ss2.png",  "ui/Icon/Icon_head_red.png",    "ui/Icon/Icon_head_yellow.png",
    "ui/Icon/Icon_head_blue.png", "ui/Icon/Icon_head_purple.png",
};

// On one line from its first visible character on, without markup, and as many whole characters as fit.
std::string plain(std::string text, size_t mostCharacters, size_t mostBytes) {
    std::erase(text, '\\');
    std::replace_if(
        text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    text.erase(0, text.find_first_not_of(' '));
    size_t end = 0, characters = 0;
    for (size_t at = 0; at <= std::min(text.size(), mostBytes); ++at) {
        const bool isInside = (static_cast<unsigned char>(text[at]) & 0xc0) == 0x80;  // a character
        if (!isInside && characters++ <= mostCharacters) end = at;
    }
    text.resize(end);
    return text;
}

}  // namespace

// The game sends 60 bytes at most; who sends many more only wants to keep others busy.
std::string FriendSystem::GetPlainText(const std::string& written) {
    constexpr size_t most = 200;
    return plain(written, most, most);
}

// As checkCharacter() allows them: 12 plain letters, or fewer that take more bytes.
std::string FriendSystem::GetPlainName(const std::string& name) {
    constexpr size_t mostCharacters = 12, mostBytes = 18;
    return plain(name, mostCharacters, mostBytes);
}

std::string FriendSystem::GetPlayerIconNameFromId(int id) {
    return headIcons[id >= 0 && id < static_cast<int>(headIcons.size()) ? id : 0];
}

std::string FriendSystem::GetRankText(int group, int rank) {
    constexpr int textNotRanked = 1002, textPlace = 1010, lastGroup = 5;
    const TableManager& tables = *Singleton<TableManager>::Get();
    if (group < 0 || group > lastGroup) group = 0;  // other texts follow
    return rank < 1 ? tables.getText(textNotRanked) : formatText(tables.getText(textPlace + group), rank);
}
