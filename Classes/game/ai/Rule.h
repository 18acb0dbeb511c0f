#pragma once

#include <array>
#include <string>
#include <vector>

class BaseBuild;

// One item of a row of the AI table, "tag#parameter#parameter": a condition or an action.
struct RuleItem {
    explicit RuleItem(const std::string& text);

    int operator[](int index) const { return parameters[index]; }  // 0 for one that the row lacks

    int tag = 0;
    int given = 0;  // number of parameters in the row
    std::array<int, 6> parameters{};
};

// A whole row: when all conditions hold for a building, it acts.
struct Rule {
    Rule(const std::string& conditions, const std::string& action);

    std::vector<RuleItem> conditions;
    RuleItem action;
};

// How a rule sees the owner of another building: 1 own camp, 2 another one but not the neutral, 3 the
// neutral.
bool areRelated(int ownCamp, int otherCamp, int relation);

constexpr float rangeUnit = 20;  // pixels; ranges of the table are given in it
