#pragma once

#include "game/ai/Rule.h"

// Does this condition hold for the building whose turn it is? Some conditions find a building for the action:
// its key goes to output, which is left alone otherwise. A tag that there isn't counts as holding.
bool checkCondition(BaseBuild& build, const RuleItem& condition, int& output);
