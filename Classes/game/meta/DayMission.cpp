/*
 * Copies a row of the mission table into a DayMission and splits reward texts into props and
 * counts, "7=1#6=1" becoming (7, 1) and (6, 1).
 */
#include "game/meta/DayMission.h"

#include <cstdlib>

#include "game/app/splitStr.h"
#include "game/table/DayTaskTable.h"

DayMission::DayMission(const DayTaskData& row)
    : id(row.getID()),
      hardLevel(row.getHardLevel()),
      title(row.getTitle()),
      desc(row.getDesc()),
      diamond(row.getDiamond()),
      pvePower(row.getPvePower()),
      pvpPower(row.getPvpPower()),
      rewards(row.getRewards()) {}

std::vector<std::pair<int, int>> readRewards(const std::string& rewards) {
    std::vector<std::pair<int, int>> props;
    for (const std::string& entry : splitStr(rewards, "#")) {
        const std::vector<std::string> pair = splitStr(entry, "=");
        // The text "0" has no "=", so it gives no pair.
        if (pair.size() == 2) props.emplace_back(std::atoi(pair[0].c_str()), std::atoi(pair[1].c_str()));
    }
    return props;
}
