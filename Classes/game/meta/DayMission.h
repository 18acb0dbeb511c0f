#pragma once

#include <string>
#include <utility>
#include <vector>

class DayTaskData;

// A mission of the day. It can be claimed once it is complete, until its reward was taken.
struct DayMission {
    explicit DayMission(const DayTaskData& row);

    int id;
    int hardLevel;  // stars - 1
    std::string title, desc;
    int diamond, pvePower, pvpPower;
    std::string rewards;  // props: "7=1#6=1", "0": none

    bool isComplete = false, isGet = false;

    bool isClaimable() const { return isComplete && !isGet; }
};

// The props of such a text, each with its count. What isn't a pair is skipped.
std::vector<std::pair<int, int>> readRewards(const std::string& rewards);
