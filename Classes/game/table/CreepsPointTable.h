/*
 * Holds the creeps points by id: a row gives a chance, an interval and the ids of its creeps.
 */
#pragma once

#include "game/table/KeyedTable.h"

// A place where creeps may appear.
class CreepsPoint {
public:
    int getID() const { return id; }
    float getProb() const { return prob; }          // percent, per refresh
    float getInterval() const { return interval; }  // seconds between refreshes
    const std::vector<int>& getCreepsList() const { return creepsList; }

    void readline(TableRow& row);

private:
    int id = 0;
    float prob = 0;
    float interval = 0;
    std::vector<int> creepsList;
};

class CreepsPointTable : public KeyedTable<CreepsPoint, &CreepsPoint::getID> {
public:
    CreepsPointTable();

    // Null for an unknown id; the pointer stays valid as long as the table lives.
    const CreepsPoint* getCreepsPoint(int id) const { return find(id); }
};
