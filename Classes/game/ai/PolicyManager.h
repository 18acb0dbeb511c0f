#pragma once

#include <map>
#include <vector>

#include "engine/core/Object.h"
#include "game/ai/eActionTag.h"
#include "game/ai/eStateTag.h"

class ActionFactory;
class BaseBuild;
class BaseState;
class StateFactory;

// Evaluates the rules of the computer players: when all conditions of a row hold for a building, its action
// runs.
class PolicyManager {
public:
    PolicyManager() { init(); }
    bool init();

    bool doBuildAIState(BaseBuild* build, int rowId);  // true: the action did what it is for
    bool checkStates(BaseBuild* build, int rowId, std::vector<engine::Ptr<BaseState>>& states);

    // The first factory of a tag stays, for good.
    void registerStateFactory(eStateTag tag, StateFactory* factory);
    void registerActionFactory(eActionTag tag, ActionFactory* factory);
    StateFactory* getStateFactory(eStateTag tag) const;
    ActionFactory* getActionFactory(eActionTag tag) const;
    void unregisterStateFactory(eStateTag tag) { stateFactories.erase(tag); }
    void unregisterActionFactory(eActionTag tag) { actionFactories.erase(tag); }

private:
    std::map<eStateTag, StateFactory*> stateFactories;
    std::map<eActionTag, ActionFactory*> actionFactories;
};
