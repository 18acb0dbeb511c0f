#pragma once

#include <map>
#include <memory>
#include <set>
#include <vector>

#include "engine/core/Geometry.h"
#include "game/ai/AI.h"
#include "game/battle/BuildInfo.h"
#include "game/battle/FormationV2.h"

class BaseBuild;
class Camp;

using BuildList = std::map<int, BaseBuild*>;                         // by building key
using CampList = std::map<eCampType, Camp*>;                         // in the order in which they act
using FormationList = std::map<unsigned, engine::Ptr<FormationV2>>;  // by formation id

// One side of a battle: its buildings, its formations on the march, and the computer that plays it.
//
// A camp owns the buildings in its table, and a building is in one table only: whoever takes it over takes it
// out of the table that it was in.
class Camp {
public:
    static constexpr float marchSpeed = 50;  // map units per second, without buffs

    static Camp* createCamp(eCampType type);  // the caller's
    Camp() = default;
    virtual ~Camp();
    bool init(eCampType type);
    void update(float seconds);

    // Buildings
    void addBuild(BuildInfo* info);  // makes it
    BaseBuild* getBuild(int key) const;
    const BuildList& getBuildList() const { return builds; }
    bool isHasBuild() const { return !builds.empty(); }
    BaseBuild* getBuildByPos(engine::Vec2 point) const;
    int getBuildNumByType(eBulidType type) const;
    int getInstituteNum() const { return getBuildNumByType(EBUILD_TYPE_Institute); }

    void occupyBuild(BaseBuild* build, bool markDirty);  // a capture, with all that it costs the building
    void insertBuild(BaseBuild* build);                  // only one that names this camp as its owner
    void removeBuild(int key);                           // it belongs to the caller then
    void changeToNeutral(Camp* target);                  // dissolves the camp: its buildings go there

    // Soldiers
    int getCampCurProduct() const { return people; }  // in the buildings
    int getAllUnit() const;                           // and on the march
    int getUnitContent() const { return content; }    // breeding stops there
    bool checkIsMax() const;

    // Formations
    void pushFormation(FormationV2* formation);  // an id that is known already: ignored
    const FormationList& getFormationList() const { return formations; }
    FormationV2* getFormationById(int id) const;
    float getFormationMoveSpeed() const;
    void freezeAllFormation(float seconds);
    void dissolveFormation(int id);  // nobody of it fights any more
    Solider* getAliveSoliderInEllipse(engine::Vec2 centre, float a, float b) const;
    void getAliveSoliderListInEllipse(engine::Vec2 centre, float a, float b,
                                      std::vector<Solider*>& found) const;

    void addAi();
    void removeAi() { ai.reset(); }

    // Counters that rules, stars and results read
    void getCurAttCampList(std::set<int>& camps) const { camps.clear(); }  // nobody keeps this list
    void addKillPeople(unsigned count) { killed += count; }
    int getKillPeople() const { return static_cast<int>(killed); }
    void addProductPeople(unsigned count) { produced += count; }
    int getProductPeople() const { return static_cast<int>(produced); }
    virtual float getResScore() const { return resScore; }
    virtual void setResScore(float score) { resScore = score; }
    virtual eCampType getCampType() const { return campType; }
    virtual void setCampType(eCampType type) { campType = type; }
    virtual bool getHasBuild() const { return hasBuild; }  // false once the last building was lost, for good
    virtual void setHasBuild(bool has) { hasBuild = has; }

private:
    friend class BaseBuild;  // tells of its soldiers and its level
    void hold(BaseBuild* build);
    void produce(FormationV2& formation, float seconds);

    float resScore = 0;
    eCampType campType = ECAMP_TYPE_Neutral;
    bool hasBuild = true;
    BuildList builds;
    FormationList formations;
    bool active = true;  // until it is dissolved
    unsigned killed = 0, produced = 0;
    std::unique_ptr<AI> ai;
    int people = 0, content = 0;  // sums over the buildings, kept as they change
};
