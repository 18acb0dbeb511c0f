#include "Features.h"
#include "engine/core/Clock.h"

// Achievements, daily missions and gift codes. What a player has reached the server doesn't count: it takes
// the client's word, and remembers what was claimed.

using namespace pelko;

namespace {

constexpr uint32_t notComplete = 2, claimed = 0;
constexpr uint32_t pointsEach = 10, pointsPerLevel = 30;

void achievements(Question& question) {
    const Progress& progress = question.world.progress[question.player->uin];
    CSGetAchievementResp& answer = *question.answer.mutable_getachievement_resp();
    for (const uint32_t id : {1001, 1002, 1003, 2001, 2002, 2003, 3001, 3002, 3003}) {
        CSGetAchievementInfo& entry = *answer.add_data();
        const bool isClaimed = progress.achievements.contains(id);
        entry.set_id(id);
        entry.set_status(isClaimed ? claimed : notComplete);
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
    answer.set_missionday(uint32_t((engine::Clock::now() + question.world.clockOffset) / 86400));
    for (const uint32_t id : question.world.progress[question.player->uin].missions) {
        CSMission& mission = *answer.add_missions();
        mission.set_missionid(id);
        mission.set_completed(true);
    }
}

void claimMission(Question& question) {
    const uint32_t id = question.message.missioncomplete_req().missionid();
    question.world.progress[question.player->uin].missions.insert(id);
    CSMission& mission = *question.answer.mutable_missioncomplete_resp()->mutable_mission();
    mission.set_missionid(id);
    mission.set_diamond(5);
}

void giftCode(Question& question) {
    CSUseGiftCodeResp& answer = *question.answer.mutable_usegiftcode_resp();
    answer.set_ret(question.message.usegiftcode_req().giftcode() == "FOODCAMPS" ? 0 : 2016);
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
