#include "game/basic/ui/FriendSystem.h"

#include <array>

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
