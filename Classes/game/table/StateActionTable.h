#pragma once

#include "game/table/KeyedTable.h"

// A rule of the computer players. Each item is a tag with its parameters, joined by "#".
struct StateAction {
    int id = 0;
    std::string states;  // conditions joined by "+"
    std::string action;

    void readline(TableRow& row) { row >> id >> states >> action; }
};

class StateActionTable : public KeyedTable<StateAction, &StateAction::id> {
public:
    StateActionTable();

    const StateAction* getStateActionByID(int id) const { return find(id); }
};
