/*
 * Answers whether one condition of an AI rule holds for a building, judged from the battle as it
 * stands: buildings, camps, formations under way, buffs, morale and time left. checkCondition
 * looks up the item's tag in a table and calls the function it finds with the item's parameters.
 * These functions are built from a few helpers that measure ranges, add up approaching soldiers
 * and compare with thresholds. Those that search for a building go through choose, which writes
 * the winner's key to output for the rule's action. A parameter that the row lacks reads as 0, so
 * a missing mode makes a threshold test fail.
 */
#include "game/ai/Conditions.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/balance/BalanceControl.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/battle/BuffManager.h"
#include "game/battle/MoraleManager.h"

namespace {

// Most conditions compare with a threshold: mode 1 below it, 2 from it on.
template <class Value>
bool matches(int mode, Value value, int threshold) {
    // With threshold 10, mode 1 holds at 9 and mode 2 at 10. A mode other than 1 or 2 never holds.
    return mode == 1 ? value < threshold : mode == 2 && value >= threshold;
}

float distance(const BaseBuild& a, const BaseBuild& b) {
    return a.getPosition().distance(b.getPosition());
}

// The edge counts: range 5 reaches 5 * 20 = 100 pixels, and a building exactly 100 away is in. A
// building is at distance 0 from itself, so a condition about others has to leave it out
// explicitly.
bool isInRange(const BaseBuild& a, const BaseBuild& b, int range) {
    return distance(a, b) <= static_cast<float>(range) * rangeUnit;
}

// Soldiers of the formations on their way to a building.
template <class Filter>
int incoming(const BaseBuild& build, Filter filter) {
    // The sum stays 0 when no formation is listed; several conditions below treat that as a case
    // of its own.
    std::vector<FormationV2*> formations;
    battle().getApproachingBuildFormations(static_cast<int>(build.getKeyID()), formations, filter);
    int people = 0;
    for (const FormationV2* formation : formations) people += formation->getExpectedCount();
    return people;
}

// Compares with getDstCamp, while two searches further down use getCurDstCamp; don't merge the
// filters without checking both.
bool isHostile(const FormationV2* formation) {
    return formation->getSrcCamp() != formation->getDstCamp();
}

// Stops at the first match and is false for an empty list. The building whose turn it is gets
// tested as well.
template <class Condition>
bool isAnyBuild(Condition condition) {
    const BuildList& builds = battle().getBuildList();
    return std::any_of(builds.begin(), builds.end(),
                       [&](const auto& entry) { return condition(*entry.second); });
}

// The building of the greatest value, the lower key on a tie; it must beat the bar. The value function
// answers the bar itself for a building that does not qualify.
template <class Value>
bool choose(int bar, Value value, int& output) {
    // Stays null until a building beats the bar, which tells "nobody qualifies" apart from a
    // winner with a low value.
    const BaseBuild* best = nullptr;
    for (const auto& [key, build] : battle().getBuildList()) {
        const int found = value(*build);
        // Skips both the unqualified, who answer the starting bar, and ties. With bar -1 and
        // values -1, 5, 5, 3 the first 5 wins, because the bar is 5 from then on.
        if (found <= bar) continue;
        bar = found;
        best = build;
    }
    // Output stays untouched here, so a key that an earlier condition of the rule found survives.
    if (!best) return false;
    output = static_cast<int>(best->getKeyID());
    engine::log("output buildId:%d", output);
    return true;
}

// Multiplying instead of dividing avoids rounding: 7 soldiers of 20 at 35 percent gives 700 >= 700
// and holds. Without a positive cap the percentage is ignored and a single soldier is enough.
bool isFull(const BaseBuild& build, int cap, int percent) {
    return cap > 0 ? build.getOwnPeople() * 100 >= percent * cap : build.getOwnPeople() > 0;
}

// ---- One function per condition; p holds the row's parameters.

bool StateUpgradeBuild(BaseBuild& build, const RuleItem&, int&) {
    return build.checkCanUpgrade();
}

bool StateProductRate(BaseBuild& build, const RuleItem& p, int&) {
    return isFull(build, build.getMaxProduct(), p[0]);
}

// The bound is inclusive: with p[0] = 50 a camp of 50 passes. A camp that the battle doesn't find
// fails.
bool CampPeopleMoreN(BaseBuild& build, const RuleItem& p, int&) {
    const Camp* camp = battle().getTargetCamp(build.getCamp());
    return camp && camp->getCampCurProduct() >= p[0];
}

// Same test as StateProductRate, but measured against getMaxHold.
bool HoldPeopleMoreN(BaseBuild& build, const RuleItem& p, int&) {
    return isFull(build, build.getMaxHold(), p[0]);
}

// A neighbour is about to fall.
bool BuildInNBeAttack(BaseBuild& build, const RuleItem& p, int&) {
    // Leaves the building itself out and asks for strictly more attackers than defenders: 30
    // coming against 30 inside is not enough.
    return isAnyBuild([&](const BaseBuild& other) {
        return &other != &build && other.getCamp() == build.getCamp() && isInRange(build, other, p[0]) &&
               incoming(other, isHostile) > other.getOwnPeople();
    });
}

bool NeutralBuildInN(BaseBuild& build, const RuleItem& p, int&) {
    return isAnyBuild([&](const BaseBuild& other) {
        return other.getCamp() == ECAMP_TYPE_Neutral && isInRange(build, other, p[0]);
    });
}

// Compares only with the camp that getOwnCamp names, not with other rivals. The lead must exceed
// p[0]: 120 against 100 fails for p[0] = 20.
bool PeopleMoreEnemyN(BaseBuild& build, const RuleItem& p, int&) {
    const Camp* own = battle().getTargetCamp(build.getCamp());
    const Camp* player = battle().getTargetCamp(battle().getOwnCamp());
    return own && player && own->getCampCurProduct() - player->getCampCurProduct() > p[0];
}

// p[0] is the mode and p[1] the number of buildings: mode 1 with 3 holds for a camp of two.
bool HaveBuildMoreN(BaseBuild& build, const RuleItem& p, int&) {
    const Camp* camp = battle().getTargetCamp(build.getCamp());
    return camp && matches(p[0], static_cast<int>(camp->getBuildList().size()), p[1]);
}

bool OAttON(BaseBuild& build, const RuleItem&, int&) {
    return battle().getIfOtherTwoInBattle(build.getCamp());
}

bool OccuMonster(BaseBuild& build, const RuleItem& p, int&) {
    return isAnyBuild([&](const BaseBuild& other) {
        return other.getCamp() == ECAMP_TYPE_Creeps && other.isEnable() && isInRange(build, other, p[0]);
    });
}

// Keeps "no enemies at all" apart from "none in range", which the counts alone can't tell.
struct Crowd {
    bool exists;  // enemies, wherever they are
    int builds = 0, people = 0;
};

// An enemy that is disabled or too far away still sets exists but adds nothing to the counts. One
// enemy out of range therefore gives exists true with 0 buildings and 0 people.
Crowd enemiesInRange(const BaseBuild& build, int range) {
    BuildList enemies;
    battle().getEnemyBuildList(build.getCamp(), enemies);
    Crowd crowd{!enemies.empty()};
    for (const auto& [key, enemy] : enemies) {
        if (!enemy->isEnable() || !isInRange(build, *enemy, range)) continue;
        ++crowd.builds;
        crowd.people += enemy->getOwnPeople();
    }
    return crowd;
}

// Strictly more: with p[1] = 0 a single enabled enemy building in range is enough.
bool EneBuildsMoreN(BaseBuild& build, const RuleItem& p, int&) {
    const Crowd crowd = enemiesInRange(build, p[0]);
    return crowd.exists && crowd.builds > p[1];
}

bool EnePeopleMoreN(BaseBuild& build, const RuleItem& p, int&) {
    const Crowd crowd = enemiesInRange(build, p[0]);
    return crowd.exists && crowd.people > p[1];
}

// Also holds when all enemies are out of range, since 0 people is below a positive p[1]. Once no
// enemy is left it fails.
bool EnePeopleLessN(BaseBuild& build, const RuleItem& p, int&) {
    const Crowd crowd = enemiesInRange(build, p[0]);
    return crowd.exists && crowd.people < p[1];
}

// Looks at the whole camp, this building included; OwnerNotDamage asks about this building alone.
bool BuildsNoAttack(BaseBuild& build, const RuleItem&, int&) {
    return !isAnyBuild([&](const BaseBuild& other) {
        return other.getCamp() == build.getCamp() && other.checkCurBeAttack();
    });
}

bool BuildPeopleNumN(BaseBuild& build, const RuleItem& p, int&) {
    return build.getOwnPeople() >= p[0];
}

// Parameters: mode, range, threshold, relation. The value is the gap to the threshold, so mode 2
// finds the fullest building and mode 1 the emptiest: with threshold 20, 50 soldiers (gap 30) beat
// 25 (gap 5). The bar is -1 because a gap of 0 must still count. With relation 1 the building can
// find itself.
bool PeopleCountInN(BaseBuild& build, const RuleItem& p, int& output) {
    return choose(
        -1,
        [&](const BaseBuild& other) {
            const int people = other.getOwnPeople();
            const bool fits = other.isEnable() && areRelated(build.getCamp(), other.getCamp(), p[3]) &&
                              matches(p[0], people, p[2]) && isInRange(build, other, p[1]);
            return fits ? std::abs(people - p[2]) : -1;
        },
        output);
}

bool HaveXXbuffer(BaseBuild& build, const RuleItem& p, int&) {
    return Singleton<BuffManager>::Get()->getExistBuff(build.getCamp(), p[0]);
}

bool MoraleGtN(BaseBuild& build, const RuleItem& p, int&) {
    return matches(p[0], Singleton<MoraleManager>::Get()->getMoraleValueByCamp(build.getCamp()), p[1]);
}

bool OwnerNotDamage(BaseBuild& build, const RuleItem&, int&) {
    return !build.checkCurBeAttack();
}

// Like CampPeopleMoreN, but the mode in p[0] picks the direction.
bool OwnerCampPeople(BaseBuild& build, const RuleItem& p, int&) {
    const Camp* camp = battle().getTargetCamp(build.getCamp());
    return camp && matches(p[0], camp->getCampCurProduct(), p[1]);
}

// The building whose turn it is plays no part: p[0] names the one to look at, and the condition
// fails if there is no such building.
bool RunTransformCommand(BaseBuild&, const RuleItem& p, int&) {
    const BaseBuild* other = battle().getTargetBuildByIns(p[0]);
    return other && incoming(*other, isHostile) > other->getOwnPeople();
}

bool CountDownSurplus(BaseBuild&, const RuleItem& p, int&) {
    const float left = Singleton<BalanceControl>::Get()->getTimeLeft();
    // -1 stands for no time to compare; without this check it would pass mode 1 as a very short
    // time.
    return left != -1 && matches(p[0], left, p[1]);
}

// Parameters: building, mode, threshold, relation. The relation is seen from the camp whose turn
// it is.
bool BuildSoldierNum(BaseBuild& build, const RuleItem& p, int&) {
    const BaseBuild* other = battle().getTargetBuildByIns(p[0]);
    return other && other->isEnable() && areRelated(build.getCamp(), other->getCamp(), p[3]) &&
           matches(p[1], other->getOwnPeople(), p[2]);
}

bool EnemySubDstSoldierNum(BaseBuild& build, const RuleItem& p, int&) {
    // Friends and foes count alike here. With 30 coming and 12 inside the difference is 18, which
    // passes mode 2 with threshold 10. If nobody is coming the condition fails in either mode.
    const int people = incoming(build, [](const FormationV2*) { return true; });
    return people != 0 && matches(p[0], people - build.getOwnPeople(), p[1]);
}

// The neighbour in the greatest danger.
bool EnemySubFriendSoldierNum(BaseBuild& build, const RuleItem& p, int& output) {
    // Serves as the answer for "does not qualify" and as the floor: only an excess above it can
    // win.
    constexpr int bar = -9999;
    return choose(
        bar,
        [&](const BaseBuild& other) {
            if (other.getCamp() != build.getCamp() || !isInRange(build, other, p[0])) return bar;
            // The excess may be negative: 10 attackers against 25 defenders give -15, which mode 1
            // with threshold 0 accepts.
            const int people = incoming(other, isHostile), excess = people - other.getOwnPeople();
            return people != 0 && matches(p[1], excess, p[2]) ? excess : bar;
        },
        output);
}

// The building of somebody else whose fight is the closest.
bool EnemySubOtherSoldierNum(BaseBuild& build, const RuleItem& p, int& output) {
    // Must lie below every value that should win, and the values here are 0 or negative.
    constexpr int bar = -999999;
    return choose(
        bar,
        [&](const BaseBuild& other) {
            if (!other.isEnable() || other.getCamp() == build.getCamp() || !isInRange(build, other, p[0]))
                return bar;
            const int people =
                incoming(other, [](const FormationV2* f) { return f->getSrcCamp() != f->getCurDstCamp(); });
            const int excess = people - other.getOwnPeople();
            // Negated so that the smallest gap is the greatest value: an excess of 3 gives -3 and
            // beats one of -8, which gives -8.
            return people != 0 && matches(p[1], excess, p[2]) ? -std::abs(excess) : bar;
        },
        output);
}

// The weakest building of somebody else that has just sent soldiers away.
bool EnemyBuildAfterSendNum(BaseBuild& build, const RuleItem& p, int& output) {
    constexpr int bar = -999999;
    return choose(
        bar,
        [&](const BaseBuild& other) {
            // The range excludes its edge, unlike isInRange: with p[0] = 5 a building exactly 100
            // pixels away is out.
            const bool fits =
                other.getCamp() != build.getCamp() && matches(p[1], other.getOwnPeople(), p[2]) &&
                distance(build, other) < static_cast<float>(p[0]) * rangeUnit && other.checkAttacking();
            // Negated because choose takes the greatest value: 12 soldiers (-12) win over 30
            // (-30).
            return fits ? -other.getOwnPeople() : bar;
        },
        output);
}

// The one that stays the weakest even with the reinforcements on their way to it.
bool EnemyBuildAfterReceiveNum(BaseBuild& build, const RuleItem& p, int& output) {
    constexpr int bar = -9999;
    return choose(
        bar,
        [&](const BaseBuild& other) {
            if (other.getCamp() == build.getCamp() ||
                distance(build, other) >= static_cast<float>(p[0]) * rangeUnit) {
                return bar;
            }
            const int help =
                incoming(other, [](const FormationV2* f) { return f->getSrcCamp() == f->getCurDstCamp(); });
            // 8 soldiers inside and 20 on their way count as 28, and the threshold is applied to
            // that sum.
            const int people = other.getOwnPeople() + help;
            // A building without reinforcements is passed over, however weak it is.
            return help != 0 && matches(p[1], people, p[2]) ? -people : bar;
        },
        output);
}

bool SelfBuildLevel(BaseBuild& build, const RuleItem& p, int&) {
    return matches(p[0], static_cast<int>(build.getLevel()), p[1]);
}

// Parameters: building type, mode, number. The type is checked against the enum's range before the
// cast, so a number outside it fails instead of reaching the camp.
bool BuildTypeNum(BaseBuild& build, const RuleItem& p, int&) {
    const Camp* camp = battle().getTargetCamp(build.getCamp());
    return p[0] >= EBUILD_TYPE_Barracks && p[0] <= EBUILD_TYPE_Institute && camp &&
           matches(p[1], camp->getBuildNumByType(eBulidType(p[0])), p[2]);
}

struct Condition {
    int tag;
    bool (*holds)(BaseBuild&, const RuleItem&, int& output);
};
// Ties the tags in the table's rows to functions. Tags must stay unique, since the search takes
// the first match; the order is otherwise free.
constexpr Condition conditions[] = {
    {1, StateUpgradeBuild},
    {2, StateProductRate},
    {3, CampPeopleMoreN},
    {4, HoldPeopleMoreN},
    {5, BuildInNBeAttack},
    {6, NeutralBuildInN},
    {7, PeopleMoreEnemyN},
    {8, HaveBuildMoreN},
    {9, OAttON},
    {10, OccuMonster},
    {11, EneBuildsMoreN},
    {12, EnePeopleMoreN},
    {13, EnePeopleLessN},
    {14, BuildsNoAttack},
    {15, BuildPeopleNumN},
    {16, PeopleCountInN},
    {17, HaveXXbuffer},
    {18, MoraleGtN},
    {19, OwnerNotDamage},
    {20, OwnerCampPeople},
    {21, RunTransformCommand},
    {22, CountDownSurplus},
    {23, BuildSoldierNum},
    {24, EnemySubDstSoldierNum},
    {25, EnemySubFriendSoldierNum},
    {26, EnemySubOtherSoldierNum},
    {27, EnemyBuildAfterSendNum},
    {28, EnemyBuildAfterReceiveNum},
    {29, SelfBuildLevel},
    {30, BuildTypeNum},
};

}  // namespace

bool checkCondition(BaseBuild& build, const RuleItem& condition, int& output) {
    const auto found = std::find_if(std::begin(conditions), std::end(conditions),
                                    [&](const Condition& each) { return each.tag == condition.tag; });
    if (found != std::end(conditions)) return found->holds(build, condition, output);
    // An item whose tag is not a number also reads as 0 and passes silently, while 31, for
    // example, passes with a warning.
    if (condition.tag != 0) {  // 0: always
        // Logged once, because rules are evaluated again turn after turn.
        engine::logOnce("[warn]AI.csv: there is no condition " + std::to_string(condition.tag));
    }
    return true;
}
