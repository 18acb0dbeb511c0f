#pragma once

#include <map>
#include <string>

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

// Where the goods of such a text go, by item id; entries that are no pair are skipped.
std::map<int, int> readRewards(const std::string& rewards);
