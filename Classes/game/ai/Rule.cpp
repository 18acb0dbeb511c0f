/*
 * Turns the text of AI table rows into numbers that conditions and actions can use, and classifies
 * camps by relation.
 */
#include "game/ai/Rule.h"

#include <algorithm>
#include <cstdlib>

#include "game/app/splitStr.h"
#include "game/battle/eCampType.h"

// "16#2##30" gives tag 16, parameters 2 and 30, and given 2. Parameters beyond the array's six are
// dropped.
RuleItem::RuleItem(const std::string& text) {
    std::vector<std::string> pieces = splitStr(text, "#");
    tag = std::atoi(pieces.front().c_str());
    pieces.erase(pieces.begin());
    std::erase(pieces, "");  // one "#" too many is no parameter
    given = static_cast<int>(std::min(pieces.size(), parameters.size()));
    for (int i = 0; i < given; ++i) parameters[i] = std::atoi(pieces[i].c_str());
}

Rule::Rule(const std::string& conditionsText, const std::string& actionText) : action(actionText) {
    for (const std::string& item : splitStr(conditionsText, "+")) conditions.emplace_back(item);
}

// Relation 2 includes the creeps; an unknown relation matches nobody.
bool areRelated(int ownCamp, int otherCamp, int relation) {
    switch (relation) {
        case 1:
            return otherCamp == ownCamp;
        case 2:
            return otherCamp != ownCamp && otherCamp != ECAMP_TYPE_Neutral;
        case 3:
            return otherCamp == ECAMP_TYPE_Neutral;
        default:
            return false;
    }
}
