#pragma once

#include "game/battle/eCampType.h"

class AI;
class Camp;

// The clock of a computer player: once per second every building of its camp has its turn.
class Policy {
public:
    virtual ~Policy() = default;
    void update(float seconds);

    virtual AI* getAITarget() const { return target; }
    virtual void setAITarget(AI* ai) { target = ai; }
    eCampType getPolicyCamp() const;
    Camp* getTargetCamp() const;

private:
    AI* target = nullptr;
    float clock = 0;  // seconds since the last turn
};
