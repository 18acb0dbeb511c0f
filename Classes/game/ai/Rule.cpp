#include "game/ai/Rule.h"

#include <algorithm>

#include "game/basic/ui/splitStr.h"
#include "game/battle/eCampType.h"

RuleItem::RuleItem(const std::string& text) {
    const std::vector<int> numbers = splitStrToInt(text, "#");
    tag = numbers.front();
    given = static_cast<int>(std::min(numbers.size() - 1, parameters.size()));
    std::copy_n(numbers.begin() + 1, given, parameters.begin());
}

Rule::Rule(const std::string& conditionsText, const std::string& actionText) : action(actionText) {
    for (const std::string& item : splitStr(conditionsText, "+")) conditions.emplace_back(item);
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
