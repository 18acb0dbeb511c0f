/*
 * Carries out one rule row for one building. doAction finds the function for the row's tag, and
 * that function picks a source and a target from the row, the input or the battle. The battle
 * isn't changed here: orders leave as MSG_MOVE or MSG_UPGRADE messages. The result tells whether
 * the action found something to do, not whether the order succeeded. Random choices among listed
 * buildings draw on the engine's number sequence, so an added or dropped draw shifts the later
 * ones.
 */
#include "game/ai/Actions.h"

#include <algorithm>
#include <deque>
#include <iterator>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/app/shortcuts.h"
#include "game/basic/postMessage.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"
#include "game/table/TableManager.h"

namespace {

// How an order counts its soldiers.
enum class Amount { percent = 0, number = 1 };

// The kind travels as a plain number, so the values of Amount are part of the message and mustn't
// be renumbered.
void send(const BaseBuild& from, const BaseBuild& to, Amount kind, int amount) {
    postMessage(MSG_MOVE, from.getKeyID(), to.getKeyID(), FormationV2::NewId(), static_cast<int>(kind),
                amount);
}

// Buildings with the weakest one in front; the rest in no particular order.
class Ranking {
public:
    void add(BaseBuild* build) {
        // Only a strictly weaker building goes to the front. Strengths 5, 3, 3 added in this order
        // stand as 3, 5, 3, so the order of adding affects what draw can return.
        if (!builds.empty() && build->getOwnPeople() < builds.front()->getOwnPeople()) {
            builds.push_front(build);
        } else {
            builds.push_back(build);
        }
    }

    // One of the equally weak ones at the front; null when there is none at all.
    BaseBuild* draw() const {
        // A sole candidate is returned without using up a random number.
        if (builds.size() < 2) return builds.empty() ? nullptr : builds.front();
        const auto differs = [](const BaseBuild* a, const BaseBuild* b) {
            return a->getOwnPeople() != b->getOwnPeople();
        };
        // Finds the last building of the equal run at the front. For 3, 3, 5 that is index 1, so
        // equal is 2 and the draw is between the first two. Without a differing pair all are
        // equally weak.
        const auto last = std::adjacent_find(builds.begin(), builds.end(), differs);
        const size_t equal =
            last == builds.end() ? builds.size() : static_cast<size_t>(last - builds.begin()) + 1;
        return builds[static_cast<size_t>(engine::Random::nextInSequence()) % equal];
    }

private:
    std::deque<BaseBuild*> builds;
};

// ---- Attacks on buildings that the row names: ids, then the amount. -1 counts as not given.

std::vector<int> givenParameters(const RuleItem& rule) {
    // Only the first rule.given places are read, so given mustn't exceed the number of parameters.
    // The places 12, -1, 15, 30 with given at 4 become 12, 15, 30.
    std::vector<int> given(rule.parameters.begin(), rule.parameters.begin() + rule.given);
    std::erase(given, -1);
    return given;
}

// Prefers the weakest enemy among the named buildings. If none is left it returns a random one of
// the acting camp, so a caller that wants only enemies has to test the camp itself, as attack
// does.
BaseBuild* chooseEnemy(const BaseBuild& acting, const RuleItem& rule) {
    std::vector<int> candidates = givenParameters(rule);
    // The last value is the amount, not an id: 12, 15, 30 leaves the candidates 12 and 15.
    if (!candidates.empty()) candidates.pop_back();
    std::reverse(candidates.begin(), candidates.end());
    Ranking enemies;
    std::vector<BaseBuild*> own;
    for (const int id : candidates) {
        BaseBuild* build = battle().getTargetBuildByIns(id);
        // Ids without a building and disabled buildings drop out before the camps are compared.
        if (!build || !build->isEnable()) continue;
        if (build->getCamp() == acting.getCamp()) {
            own.push_back(build);
        } else {
            enemies.add(build);
        }
    }
    if (BaseBuild* enemy = enemies.draw()) return enemy;
    if (own.empty()) {
        engine::log("[fault]ActionAttackNum::getRuleBuildIns id:%d params error!", rule.tag);
        return nullptr;
    }
    return own.size() == 1 ? own[0] : own[static_cast<size_t>(engine::Random::nextInSequence()) % own.size()];
}

bool sendGiven(const BaseBuild& acting, const BaseBuild& target, const RuleItem& rule, Amount kind,
               const char* name) {
    const std::vector<int> given = givenParameters(rule);
    if (given.empty()) {
        engine::log("[error] %s::doAction get param error!", name);
        return false;
    }
    send(acting, target, kind, given.back());
    return true;
}

template <Amount kind>
bool attack(BaseBuild& acting, const RuleItem& rule, int input) {
    // An input other than 0 is the id of the target and overrides the ids of the row. The amount
    // still comes from the row.
    const BaseBuild* target = input ? battle().getTargetBuildByIns(input) : chooseEnemy(acting, rule);
    return target && target->getCamp() != acting.getCamp() &&
           sendGiven(acting, *target, rule, kind,
                     kind == Amount::number ? "ActionAttackNum" : "ActionAttackRate");
}

// Doesn't ask whose the building is.
template <Amount kind>
bool attackMonster(BaseBuild& acting, const RuleItem& rule, int) {
    // The input is ignored; the target always comes from the row.
    const BaseBuild* target = chooseEnemy(acting, rule);
    return target && target->getBuildInfo().active && target->isEnable() &&
           sendGiven(acting, *target, rule, kind,
                     kind == Amount::number ? "ActionMonsterNum" : "ActionMonsterRate");
}

// ---- Help: to a building of the row, or from the nearest one that can spare soldiers.

template <Amount kind>
bool shift(BaseBuild& acting, const RuleItem& rule, int input) {
    std::vector<int> values(rule.parameters.begin(), rule.parameters.end());
    // Unused places are marked by 0 here, not by -1. The row 7, 9, 20, 0, 0 sends 20 to the weaker
    // of the buildings 7 and 9.
    std::erase(values, 0);
    if (values.empty()) return false;
    const int amount = values.back();
    values.pop_back();
    const BaseBuild* target = input ? battle().getTargetBuildByIns(input) : nullptr;
    if (!input) {
        Ranking friends;
        for (const int id : values) {
            BaseBuild* build = battle().getTargetBuildByIns(id);
            if (build && build->getCamp() == acting.getCamp()) friends.add(build);
        }
        target = friends.draw();
    }
    // Covers a target named by the input too, which hasn't been compared with the acting camp yet.
    if (!target || target->getCamp() != acting.getCamp()) return false;
    send(acting, *target, kind, amount);
    return true;
}

// Required: the least soldiers that a helper must have.
template <class Required>
BaseBuild* findHelper(const BaseBuild& acting, Required required) {
    // Starts as the greatest distance allowed and shrinks with each find. Distances are cut to
    // whole numbers, and on a tie the later building in the list wins.
    int nearest = 1600;
    BaseBuild* helper = nullptr;
    const Camp* camp = battle().getTargetCamp(acting.getCamp());
    if (!camp) return nullptr;
    for (const auto& [key, build] : camp->getBuildList()) {
        const int distance =
            static_cast<int>(build->boundingBox().origin.distance(acting.boundingBox().origin));
        // A building under attack isn't asked for help, however many soldiers it has.
        if (build->checkCurBeAttack() || distance > nearest || build->getOwnPeople() < required(*build))
            continue;
        nearest = distance;
        helper = build;
    }
    return helper;
}

bool ActionHelpNum(BaseBuild& acting, const RuleItem& rule, int) {
    // rule[1] is what the helper must have, rule[0] what it sends.
    const BaseBuild* helper = findHelper(acting, [&](const BaseBuild&) { return rule[1]; });
    if (!helper) return false;
    send(*helper, acting, Amount::number, rule[0]);
    return true;
}

bool ActionHelpRate(BaseBuild& acting, const RuleItem& rule, int) {
    const BaseBuild* helper = findHelper(acting, [&](const BaseBuild& build) {
        const BuildAttr* row = tables().getBuildAttr(build.getAttrID());
        // The threshold is a percentage of the helper's own maximum, rounded down: 60 percent of
        // 50 asks for 30 soldiers. Without a table row rule[1] counts as a plain number of
        // soldiers.
        return row ? static_cast<int>(row->maxProduct) * rule[1] / 100 : rule[1];
    });
    engine::log("[trace]ActionHelpRate::doAction helpBuild:%d!",
                helper ? static_cast<int>(helper->getKeyID()) : 0);
    // The acting building can turn out nearest to itself, at distance 0, if it meets the
    // threshold. Then no order goes out.
    if (!helper || helper == &acting) return false;
    send(*helper, acting, Amount::percent, rule[0]);
    return true;
}

// ---- Attacks on what is near

// The building of another camp for which the value is the lowest, the higher key on a tie. Below 0: it
// doesn't count.
template <class Value>
const BaseBuild* findLowest(const BaseBuild& acting, Value value) {
    const BaseBuild* best = nullptr;
    float lowest = 0;
    for (const auto& [key, build] : battle().getBuildList()) {
        if (!build->isEnable() || build->getCamp() == acting.getCamp()) continue;
        const float found = value(*build, build->getPosition().distance(acting.getPosition()));
        // The test for best lets the first valid value through, whatever lowest holds. An equal
        // value replaces the earlier one.
        if (found < 0 || (best && found > lowest)) continue;
        lowest = found;
        best = build;
    }
    return best;
}

template <Amount kind>
bool attackInRange(BaseBuild& acting, const RuleItem& rule, int) {
    // rule[0] is the range in units of rangeUnit, rule[1] the amount.
    const float range = static_cast<float>(rule[0]) * rangeUnit;
    const BaseBuild* weakest = findLowest(acting, [range](const BaseBuild& build, float distance) {
        // The -1 makes findLowest pass over what is out of range; within it the fewest soldiers
        // win.
        return distance <= range ? static_cast<float>(build.getOwnPeople()) : -1;
    });
    if (weakest) send(acting, *weakest, kind, rule[1]);
    return weakest;
}

template <Amount kind>
bool attackNearest(BaseBuild& acting, const RuleItem& rule, int) {
    // A distance is never negative, so no enabled building of another camp is passed over.
    const BaseBuild* nearest = findLowest(acting, [](const BaseBuild&, float distance) { return distance; });
    if (nearest) send(acting, *nearest, kind, rule[0]);
    return nearest;
}

// ---- The others

bool ActionDoNothing(BaseBuild&, const RuleItem&, int) {
    return true;
}

bool ActionBuildUpgrade(BaseBuild& acting, const RuleItem&, int) {
    // Only asks for the upgrade; true doesn't mean that it takes place.
    postMessage(MSG_UPGRADE, acting.getKeyID());
    return true;
}

// The whole camp attacks, each building one of the three enemies nearest to the acting one.
bool ActionAllAttack(BaseBuild& acting, const RuleItem&, int) {
    constexpr int otherCamps = 2, percent = 80, mostTargets = 3;
    std::vector<const BaseBuild*> enemies;
    for (const auto& [key, build] : battle().getBuildList()) {
        if (build->getBuildInfo().active && build->isEnable() &&
            areRelated(acting.getCamp(), build->getCamp(), otherCamps)) {
            enemies.push_back(build);
        }
    }
    const Camp* camp = battle().getTargetCamp(acting.getCamp());
    if (!camp || enemies.empty()) return false;
    const engine::Vec2 centre = acting.getPosition();
    // Squared distances give the same order without the square root.
    std::stable_sort(enemies.begin(), enemies.end(), [centre](const BaseBuild* a, const BaseBuild* b) {
        return a->getPosition().distanceSquared(centre) < b->getPosition().distanceSquared(centre);
    });
    // Five enemies give the indices 0 to 2, two give 0 and 1. The list isn't empty here, so last
    // is at least 0.
    const int last = std::min(mostTargets, static_cast<int>(enemies.size())) - 1;
    for (const auto& [key, build] : camp->getBuildList()) {
        // Drawn anew for each building, so the camp may split up among the targets.
        send(*build, *enemies[static_cast<size_t>(engine::Random::integer(0, last))], Amount::percent,
             percent);
    }
    return true;
}

// Many come in two forms: with a number of soldiers, and with a percentage of them.
struct Action {
    int tag;
    bool (*act)(BaseBuild&, const RuleItem&, int input);
};
// The tags are matched against those of the rule rows, so renumbering one changes what existing
// rows do. The lookup takes the first match, so tags must stay unique; their order is free.
constexpr Action actions[] = {
    {1, ActionDoNothing},
    {2, ActionAllAttack},
    {3, ActionBuildUpgrade},
    {4, shift<Amount::number>},
    {5, shift<Amount::percent>},
    {6, attack<Amount::number>},
    {7, attack<Amount::percent>},
    {8, ActionHelpNum},
    {9, ActionHelpRate},
    {10, attackMonster<Amount::number>},
    {11, attackMonster<Amount::percent>},
    {12, attackInRange<Amount::number>},
    {13, attackNearest<Amount::number>},
    {14, attackInRange<Amount::percent>},
    {15, attackNearest<Amount::percent>},
};

}  // namespace

bool doAction(BaseBuild& build, const RuleItem& action, int input) {
    const auto found = std::find_if(std::begin(actions), std::end(actions),
                                    [&](const Action& each) { return each.tag == action.tag; });
    // An unknown tag counts as an action that failed, and the warning names it.
    if (found != std::end(actions)) return found->act(build, action, input);
    engine::logOnce("[warn]AI.csv: there is no action " + std::to_string(action.tag));
    return false;
}
