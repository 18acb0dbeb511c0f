/*
 * Runs one table row for one building: the row is parsed on first use, its conditions are checked
 * in order, and the action follows only if all of them hold.
 */
#include "game/ai/PolicyManager.h"

#include "engine/core/Log.h"
#include "game/ai/Actions.h"
#include "game/ai/Conditions.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

const Rule* PolicyManager::ruleOf(const StateAction& row) {
    auto& rule = rules[&row];
    // A row without conditions keeps a null entry and never acts.
    if (!rule && !row.states.empty()) rule = std::make_unique<Rule>(row.states, row.action);
    return rule.get();
}

bool PolicyManager::doBuildAIState(BaseBuild* build, int rowId) {
    const StateAction* row = Singleton<TableManager>::Get()->getStateActionByID(rowId);
    if (!row || !build) {
        engine::log("[error]PolicyManager::doBuildAIState getStateActionByID eTag:%d error!", rowId);
        return false;
    }
    const Rule* rule = ruleOf(*row);
    if (!rule) return false;
    int found = 0;  // the last condition that finds a building decides
    for (const RuleItem& condition : rule->conditions) {
        // The first failure ends the row, so later conditions don't run.
        if (!checkCondition(*build, condition, found)) return false;
    }
    return doAction(*build, rule->action, found);
}
