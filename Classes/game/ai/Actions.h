#pragma once

#include "game/ai/Rule.h"

// Lets a building act, by the messages that the player's touches send, too. Input: the key of a building that
// the conditions found, or 0. False: there was nothing to do, or there is no such action.
bool doAction(BaseBuild& build, const RuleItem& action, int input);
