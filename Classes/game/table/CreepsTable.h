#pragma once

#include "game/table/KeyedTable.h"

// Creeps that appear on a creeps point.
class Creeps {
public:
    int getID() const { return id; }
    int getType() const { return type; }      // 1 to 6
    float getProb() const { return prob; }    // weight among the creeps of the point
    int getBuffId() const { return buffId; }  // for whoever beats them
    const std::string& getEffectFile() const { return effectFile; }

    void readline(TableRow& row) { row >> id >> type >> prob >> buffId >> effectFile; }

private:
    int id = 0;
    int type = 0;
    float prob = 0;
    int buffId = 0;
    std::string effectFile;
};

class CreepsTable : public KeyedTable<Creeps, &Creeps::getID> {
public:
    CreepsTable();

    const Creeps* getCreeps(int id) const { return find(id); }
};
