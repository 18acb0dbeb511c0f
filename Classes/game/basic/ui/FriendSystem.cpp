#include "game/basic/ui/FriendSystem.h"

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

}  // namespace

std::string FriendSystem::GetPlayerIconNameFromId(int id) {
    return headIcons[id >= 0 && id < static_cast<int>(headIcons.size()) ? id : 0];
}

std::string FriendSystem::GetRankText(int group, int rank) {
    constexpr int textNotRanked = 1002, textPlace = 1010, lastGroup = 5;
    const TableManager& tables = *Singleton<TableManager>::Get();
    if (group < 0 || group > lastGroup) group = 0;  // other texts follow
    return rank < 1 ? tables.getText(textNotRanked) : formatText(tables.getText(textPlace + group), rank);
}
