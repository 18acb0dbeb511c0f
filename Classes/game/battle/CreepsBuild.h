#pragma once

#include "game/battle/BaseBuild.h"

class Creeps;

// Stands closed on a creeps point until creeps appear. They never change sides: who beats them gets their
// buff and his soldiers back, and the building closes again.
class CreepsBuild : public BaseBuild {
public:
    struct FormationOnWayInfo {
        int formationId = 0;
        eCampType camp = ECAMP_TYPE_None;
        int srcBuildKey = 0;
        int returnNum = 0;  // soldiers to be sent back
    };

    ~CreepsBuild() override;
    void init() override;
    void update() override;
    void product() override;  // fills the creeps up when nobody has fought them for a while

    bool doOpen(const Creeps* creeps);
    int getCurrentCreepsID() const { return curCreepsId; }  // 0: none have come yet

    void recordOnWayFormation(int formationId, eCampType camp, int srcBuildKey);
    void eraseOnWayFormation(int formationId);
    FormationOnWayInfo* getFormationOnWayInfo(int formationId);  // null: not on its way here

    bool doDefend(eCampType attacker, int attackers, int formationId);  // true: the creeps are beaten
    bool checkOccupy() const { return buffId != 0; }
    int takeBuffID();
    void doOccupy();
    bool checkClose() const { return buffId == 0 && onWayFormations.empty(); }
    void doClose();

    void resetPeople(int count);
    void cleanup();

private:
    int creepsPointId = 0;
    int curCreepsId = 0;
    int buffId = 0;  // for whoever beats them; 0: taken
    std::string productKey;
    std::map<int, FormationOnWayInfo> onWayFormations;
};
