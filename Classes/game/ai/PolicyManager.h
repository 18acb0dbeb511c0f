#pragma once

#include <map>
#include <memory>

#include "game/ai/Rule.h"

struct StateAction;

// Evaluates the rules of the computer players for one building.
class PolicyManager {
public:
    bool doBuildAIState(BaseBuild* build, int rowId);  // true: the row's action did what it is for

private:
    const Rule* ruleOf(const StateAction& row);  // null: it has no conditions

    std::map<const StateAction*, std::unique_ptr<Rule>> rules;  // rows stay valid, so each is read once
};
