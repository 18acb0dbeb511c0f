/*
 * Answers questions about achievements, daily missions and gift codes out of one Progress per
 * player, found by his uin. Claims write to it, while lists and point sums are worked out from it
 * anew for each question, with targets, points and rewards read from the game's own tables. The
 * points of the claimed achievements decide in turn whether the next point level can be claimed.
 */
#include <algorithm>
#include <utility>

#include "Features.h"
#include "game/meta/DayMission.h"
#include "game/table/AchievePointAwardTable.h"
#include "game/table/AchievementAwardTable.h"
#include "game/table/DayTaskTable.h"

// Achievements, daily missions and gift codes. The server takes the client's word for what a player has
// reached, and remembers what was claimed.

using namespace pelko;

namespace {

// The numbers go to the client as they are, so the order counts: 0, 1, 2.
enum Status : uint32_t { claimed, claimable, notComplete };

// What the player's cards say.
template <class Table>
const Table& read() {
    // Each table type has its own pair of statics, filled on the first call. The table has to come
    // first, as isRead is there only to run init() on it once.
    static Table table;
    [[maybe_unused]] static const bool isRead = table.init();
    return table;
}

uint32_t pointsOf(const Progress& progress) {
    uint32_t points = 0;
    for (const uint32_t id : progress.achievements) {
        const AchievementAward* const award = read<AchievementAwardTable>().getAchievementById(int(id));
        // An id that the table doesn't know can be among the claims. It adds nothing.
        if (award) points += uint32_t(award->point);
    }
    return points;
}

// Of the stars the client knows itself.
uint32_t countFor(const AchievementAward& award, const Progress& progress, const Player& player) {
    constexpr int levels = 1;
    // Running totals: kind 1 counts the distinct entries of wins, other kinds take the player's
    // number of wins.
    if (award.category == ACHIEVE_AddUp) {
        return award.addUpKind == levels ? uint32_t(progress.wins.size()) : player.wins;
    }
    // Counts the wins whose level is the award's: with {3, 10}, {3, 20} and {5, 30}, an award for
    // level 3 gets 2.
    return uint32_t(std::ranges::count(progress.wins, uint32_t(award.pointCheckPoint),
                                       &std::pair<uint32_t, uint32_t>::first));
}

void achievements(Question& question) {
    const Progress& progress = question.world.progress[question.player->uin];
    const AchievementAwardTable& awards = read<AchievementAwardTable>();
    CSGetAchievementResp& answer = *question.answer.mutable_getachievement_resp();
    for (const int category : {ACHIEVE_CheckPoint, ACHIEVE_Star, ACHIEVE_AddUp}) {
        for (int place = 0; place < awards.getAchievementCount(category); ++place) {
            const AchievementAward& award = *awards.getAchievementByKey(category, place);
            CSGetAchievementInfo& entry = *answer.add_data();
            const bool isClaimed = progress.achievements.contains(uint32_t(award.id));
            const uint32_t count = countFor(award, progress, *question.player);
            // A target of 0 is raised to 1, or a count of 0 would already reach it.
            const bool isReached = count >= std::max(uint32_t(award.addUpTarget), 1u);
            entry.set_id(uint32_t(award.id));
            // The claim is looked at first, since it is stored without regard to the count and has
            // to show even where the count is too low.
            entry.set_status(isClaimed ? claimed : isReached ? claimable : notComplete);
            entry.set_receiveplayercount(isClaimed ? 1 : 0);
            entry.set_completecount(count);
        }
    }
    answer.set_achievementpointcount(pointsOf(progress));
    answer.set_achievementlevel(progress.level);
}

void claimAchievement(Question& question) {
    const uint32_t id = question.message.receiveachievement_req().achievementid();
    // In a set, a claim that comes twice gives its points once, and is answered alike both times.
    question.world.progress[question.player->uin].achievements.insert(id);
    CSReceiveAchievementResp& answer = *question.answer.mutable_receiveachievement_resp();
    answer.set_ret(0);
    answer.set_achievementid(id);
}

void claimLevel(Question& question) {
    Progress& progress = question.world.progress[question.player->uin];
    CSReceiveAchievementRewardResp& answer = *question.answer.mutable_receiveachievementreward_resp();
    const AchievePointAward* const level =
        read<AchievePointAwardTable>().getAchievePointAward(int(progress.level));
    // Without a row for this level there is nothing to reach, and the claim is refused. Points are
    // compared but not used up.
    const bool isReached = level && pointsOf(progress) >= uint32_t(level->needPoint);
    answer.set_ret(isReached ? 0 : 400);
    answer.set_achievementlevel(progress.level);
    // Comes after the answer, which names the level just claimed. With 60 points at level 1, which
    // needs 50, the client hears 0 and level 1, and its next claim is for level 2.
    if (isReached) ++progress.level;
}

void missions(Question& question) {
    CSMissionListResp& answer = *question.answer.mutable_missionlist_resp();
    const uint64_t today = question.world.today();
    answer.set_missionday(uint32_t(today));
    for (const auto& [id, day] : question.world.progress[question.player->uin].missions) {
        // Claims of earlier days stay in the map but aren't listed, so a mission is open again on
        // the next day.
        if (day != today) continue;
        CSMission& mission = *answer.add_missions();
        mission.set_missionid(id);
        mission.set_completed(true);
    }
}

// What the mission's card shows.
void reward(CSMission& mission) {
    // Held in a variable, because find() and end() must belong to the same container.
    const auto rows = read<DayTaskTable>().getDayTaskList();
    const auto row = rows.find(mission.missionid());
    // A mission without a row goes out with its id alone.
    if (row == rows.end()) return;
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
    // One entry a mission: a later claim overwrites the day of the earlier one.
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
    // The order matters: a wrong code ends the test before std::exchange, so it doesn't use up the
    // player's one try. The right code gives 0 the first time and usedCode from then on.
    answer.set_ret(!isCode ? unknownCode : std::exchange(hasUsedCode, true) ? usedCode : 0);
    answer.set_reward(1001);
}

constexpr Handler handlers[] = {
    {CMD_GETACHIEVEMENT, achievements},         {CMD_RECEIVEACHIEVEMENT, claimAchievement},
    {CMD_RECEIVEACHIEVEMENTREWARD, claimLevel}, {CMD_MISSIONLIST, missions},
    {CMD_MISSIONCOMPLETE, claimMission},        {CMD_USEGIFTCODE, giftCode},
};

}  // namespace

// A const at namespace scope is visible only in its own file unless it is declared extern first.
extern const Feature progressFeature;
const Feature progressFeature = {.handlers = handlers};
