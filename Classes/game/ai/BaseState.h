#pragma once

#include <sstream>
#include <vector>

#include "engine/core/Object.h"
#include "game/ai/eStateTag.h"
#include "game/battle/eCampType.h"

class BaseBuild;

// A condition of a rule. May hand buildings to the rule's action.
class BaseState : public engine::Object {
public:
    using engine::Object::init;
    virtual bool init(std::stringstream& parameters);
    virtual eStateTag getStateTag() const = 0;
    virtual bool checkState() = 0;  // holds it now, for the target building?

    void setTargetBuild(BaseBuild* build) { target = build; }
    eCampType getOwnCamp() const;  // the owner of the target building
    const std::vector<int>& getOutputBuildings() const { return outputBuildings; }
    void setOutputBuildings(const std::vector<int>& keys);

protected:
    bool checkCamps(eCampType own, eCampType other, int relation) const;

    BaseBuild* target = nullptr;
    int first = 0, second = 0, third = 0;  // parameters; 0 until read

private:
    std::vector<int> outputBuildings;
};

class StateFactory {
public:
    virtual ~StateFactory() = default;
    virtual engine::Ptr<BaseState> create(std::stringstream& parameters) = 0;
};
