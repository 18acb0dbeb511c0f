#pragma once

#include <memory>
#include <sstream>
#include <vector>

#include "game/ai/eActionTag.h"

class BaseBuild;

// What a rule does for its building, by the same messages that the player's touches send.
class BaseAction {
public:
    virtual ~BaseAction() = default;
    virtual bool init(std::stringstream& /*parameters*/) { return true; }
    virtual bool doAction() = 0;  // true: it did what it is for
    virtual eActionTag getActionTag() const = 0;

    void setTargetBuild(BaseBuild* build) { target = build; }
    void setInputBuildings(const std::vector<int>& keys) { inputBuildings = keys; }

protected:
    BaseBuild* target = nullptr;
    std::vector<int> inputBuildings;  // from the conditions
};

class ActionFactory {
public:
    virtual ~ActionFactory() = default;
    virtual std::unique_ptr<BaseAction> create(std::stringstream& parameters) = 0;
};
