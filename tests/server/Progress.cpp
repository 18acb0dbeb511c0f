#include <utility>

#include "Features.h"
#include "game/meta/DayMission.h"
#include "game/table/DayTaskTable.h"

// Achievements, daily missions and gift codes. What a player has reached the server doesn't count: it takes
// the client's word, and remembers what was claimed.

using namespace pelko;

namespace {

enum Status : uint32_t { claimed, claimable, notComplete };
constexpr struct {
    uint32_t id, level;  // 0: for something else
} all[] = {{1001, 1010}, {1002, 1040}, {1003, 1080}, {2001, 0}, {2002, 0},
           {2003, 0},    {3001, 0},    {3002, 0},    {3003, 0}};
constexpr uint32_t pointsEach = 10, pointsPerLevel = 30;

void achievements(Question& question) {
    const Progress& progress = question.world.progress[question.player->uin];
    CSGetAchievementResp& answer = *question.answer.mutable_getachievement_resp();
    for (const auto& [id, level] : all) {
        CSGetAchievementInfo& entry = *answer.add_data();
        const bool isClaimed = progress.achievements.contains(id);
        entry.set_id(id);
        entry.set_status(isClaimed ? claimed : progress.levels.contains(level) ? claimable : notComplete);
        entry.set_receiveplayercount(isClaimed ? 1 : 0);
    }
    answer.set_achievementpointcount(uint32_t(progress.achievements.size()) * pointsEach);
    answer.set_achievementlevel(progress.level);
}

void claimAchievement(Question& question) {
    const uint32_t id = question.message.receiveachievement_req().achievementid();
    question.world.progress[question.player->uin].achievements.insert(id);
    CSReceiveAchievementResp& answer = *question.answer.mutable_receiveachievement_resp();
    answer.set_ret(0);
    answer.set_achievementid(id);
}

void claimLevel(Question& question) {
    Progress& progress = question.world.progress[question.player->uin];
    CSReceiveAchievementRewardResp& answer = *question.answer.mutable_receiveachievementreward_resp();
    const bool isReached = progress.achievements.size() * pointsEach >= progress.level * pointsPerLevel;
    answer.set_ret(isReached ? 0 : 400);
    answer.set_achievementlevel(progress.level);
    if (isReached) ++progress.level;
}

void missions(Question& question) {
    CSMissionListResp& answer = *question.answer.mutable_missionlist_resp();
    const uint64_t today = question.world.today();
    answer.set_missionday(uint32_t(today));
    for (const auto& [id, day] : question.world.progress[question.player->uin].missions) {
        if (day != today) continue;
        CSMission& mission = *answer.add_missions();
        mission.set_missionid(id);
        mission.set_completed(true);
    }
}

// What the mission's card shows.
void reward(CSMission& mission) {
    static DayTaskTable table;
    static const bool isRead = table.init();
    const auto rows = table.getDayTaskList();
    const auto row = rows.find(mission.missionid());
    if (!isRead || row == rows.end()) return;
    const DayMission card(*row->second);
    mission.set_diamond(uint32_t(card.diamond));
    mission.set_power(uint32_t(card.pvePower));
    mission.set_energy(uint32_t(card.pvpPower));
    for (const auto& [prop, count] : readRewards(card.rewards)) {
        CSItem& item = *mission.add_items();
        item.set_itemid(uint32_t(prop));
        item.set_count(uint32_t(count));
    }
}

void claimMission(Question& question) {
    const uint32_t id = question.message.missioncomplete_req().missionid();
    question.world.progress[question.player->uin].missions[id] = question.world.today();
    CSMission& mission = *question.answer.mutable_missioncomplete_resp()->mutable_mission();
    mission.set_missionid(id);
    reward(mission);
}

void giftCode(Question& question) {
    constexpr uint32_t unknownCode = 2016, usedCode = 2017;  // texts
    CSUseGiftCodeResp& answer = *question.answer.mutable_usegiftcode_resp();
    bool& hasUsedCode = question.world.progress[question.player->uin].hasUsedCode;
    const bool isCode = question.message.usegiftcode_req().giftcode() == "FOODCAMPS";
    answer.set_ret(!isCode ? unknownCode : std::exchange(hasUsedCode, true) ? usedCode : 0);
    answer.set_reward(1001);
}

constexpr Handler handlers[] = {
    {CMD_GETACHIEVEMENT, achievements},         {CMD_RECEIVEACHIEVEMENT, claimAchievement},
    {CMD_RECEIVEACHIEVEMENTREWARD, claimLevel}, {CMD_MISSIONLIST, missions},
    {CMD_MISSIONCOMPLETE, claimMission},        {CMD_USEGIFTCODE, giftCode},
};

}  // namespace

extern const Feature progressFeature;
const Feature progressFeature = {.handlers = handlers};
