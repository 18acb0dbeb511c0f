#include "game/ai/Rule.h"

#include <sstream>

#include "game/app/HelperFunc.h"
#include "game/battle/eCampType.h"

RuleItem::RuleItem(const std::string& text) {
    std::string numbers = text;
    std::istringstream in(HelperFunc::replaceAllCharacters(numbers, "#", "\t"));
    in >> tag;
    for (int value; given < static_cast<int>(parameters.size()) && in >> value; ++given)
        parameters[given] = value;
}

Rule::Rule(const std::string& conditionsText, const std::string& actionText) : action(actionText) {
    for (const std::string& item : HelperFunc::tokenize(conditionsText, "+")) conditions.emplace_back(item);
}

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
