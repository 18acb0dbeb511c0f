#pragma once

#include "game/table/KeyedTable.h"

// A building on a map: the map's objects name these rows.
struct BuildIns {
    int id = 0;
    int gateId = 0;  // level
    int attrId = 0;  // BuildAttr: the kind and level that it starts with
    unsigned maxLevel = 0;
    unsigned startPeople = 0;  // a neutral building breeds up to this many
    unsigned camp = 0;
    unsigned express = 0;        // look
    std::string aiList;          // AI rows joined by "+", tried in this order; "0": none
    unsigned modeTarget = 0;     // 1: the win rule is about this building
    unsigned guardTarget = 0;    // 1: to be kept in guard mode
    unsigned scoreInterval = 0;  // seconds per point in resource mode
    int creepsPointId = 0;       // of a creeps building

    void readline(TableRow& row) {
        row >> id >> gateId >> attrId >> maxLevel >> startPeople >> camp >> express >> aiList >> modeTarget >>
            guardTarget >> scoreInterval >> creepsPointId;
    }
};

class BuildInsTable : public KeyedTable<BuildIns, &BuildIns::id> {
public:
    BuildInsTable();

    const BuildIns* getBuildInsByID(int id) const { return find(id); }
};
