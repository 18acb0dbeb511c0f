#pragma once

#include <array>
#include <functional>
#include <memory>
#include <set>
#include <vector>

#include "game/basic/MessageHandler.h"
#include "game/battle/BuffIconNode.h"
#include "game/battle/Camp.h"
#include "game/battle/CreepsManager.h"

class BattleView;
class CreepsBuild;
class MessageFight;

// The heart of a battle: takes the camps that the map has made, steps them every frame, carries out the
// orders of the bus, and answers everybody's questions about buildings and formations.
//
// It owns neither camps nor buildings. A building may change its owner, and its very object, between the
// sending of a message and its delivery, so messages name it by its key and it is looked up here.
class BattleControl : public MessageHandler {
public:
    BattleControl();
    ~BattleControl() override;

    // The course of a battle
    void loadMapData(int mapDataId);
    void setBorning() { released = true; }  // the start countdown is over: all begins to move
    bool isBorning() const { return released; }
    void setCurPause(bool pause);  // behind the result
    void update(float seconds);
    void doGamePause(bool pause);  // for a step of the tutorial
    void stopFightSounds();        // whoever pauses: nobody counts their time then
    void cleanGame();
    void onReceiveMassage(GameMessage* message) override;

    virtual eCampType getOwnCamp() const { return ownCamp; }  // the local player's
    virtual void setOwnCamp(eCampType camp) { ownCamp = camp; }
    virtual int getOutputPercent() const { return outputPercent; }  // of soldiers that a drag sends
    virtual void setOutputPercent(int percent) { outputPercent = percent; }
    virtual bool getIsPvp() const { return isPvp; }
    virtual void setIsPvp(bool pvp) { isPvp = pvp; }
    bool isPvpAndHost() const;

    BattleView* getBattleView() const { return battleView; }
    CreepsManager* getCreepsManager() { return &creepsManager; }

    // Camps and buildings; null and a log line when there is none
    const CampList& getCampList() const { return camps; }
    const BuildList& getBuildList() const { return builds; }
    Camp* getTargetCamp(eCampType type) const;
    BaseBuild* getTargetBuild(int key) const;
    BaseBuild* getTargetBuild(engine::Vec2 point) const;       // whose box holds the point; no creeps
    BaseBuild* getTargetBuildByIns(int insId) const;           // by its BuildIns row
    BaseBuild* getTargetBuildTouch(engine::Vec2 point) const;  // the nearest one, closer than 150

    // Each of these empties the list first
    void getEnemyCamp(CampList& enemies) const;  // the creeps are enemies, the neutral camp is not
    void getTargetBuildList(eCampType owner, BuildList& found) const;
    void getTargetActivedBuildList(eCampType owner, BuildList& found) const;
    void getEnemyBuildList(eCampType camp, BuildList& found) const;  // without those of the creeps

    int getInstituteNum(eCampType camp) const;
    int checkEnmyNum() const;         // other players that still hold a building
    eCampType getPVPWinCamp() const;  // the first of them
    bool getIfOtherTwoInBattle(eCampType camp) const;

    // Formations
    bool checkBuildBeAttack(int key, eCampType owner) const;  // somebody else's is heading for it
    FormationV2* getFormationById(int id) const;
    void dissolveFormation(int id);
    void getApproachingBuildFormations(int key, std::vector<FormationV2*>& found,
                                       const std::function<bool(FormationV2*)>& filter) const;

    // Orders and what comes of them
    void doBuildSoliderMove(GameMessage* message);
    void doBuildSoliderTrans(GameMessage* message);
    void doBuildSoliderFight(GameMessage* message);
    void doBuildUpgrade(GameMessage* message);
    void doBuildAttack(GameMessage* message);
    void doBombHitSolider(Solider* solider, engine::Vec2 point);
    void doReducePeople(GameMessage* message);
    void doFormationOver(GameMessage* message);
    void doCreepsReturnSolider(int creepsKey, eCampType camp, int srcKey, int formationId, int soldiers);
    void doReturnSoliderArrived(int creepsKey, eCampType camp, int srcKey, int formationId, int soldiers);

    // Props
    void doBuildChange(GameMessage* message);
    void doChangeBuildType(int key, eBulidType type);
    void doBuildFullPeopel(GameMessage* message);
    void doBuildFreeze(GameMessage* message);
    void doCallCook();  // the saucer strikes

    // The icons beside the portraits
    void initCampBuffView(engine::Node* slotNode, eCampType camp);
    void doCampBuffShow(GameMessage* message);
    void startCampBuffShow(eCampType camp, eBuffType type, float seconds);
    void addBuffTips(eCampType camp, eBuffType type, int source);
    void updateCampBuffShow();
    void clearCampBuffShow();
    void clearCampBuffShow(eCampType camp);

    // A match
    void s2cUpdateBuild(int level, int key, eBulidType type, eCampType camp, int people,
                        const std::set<int>& formationIds, bool reconnect);
    void changeToNeutral(eCampType camp);  // its player has left
    void checkAddPvpAi();                  // this device has become the host
    void removeCampAi();

private:
    void createBuildList();
    void updateReleased(float seconds);
    bool isRival(eCampType camp) const;
    void fightCreeps(CreepsBuild& build, Camp& attacker, const MessageFight& message);
    void captureBuild(BaseBuild& build, BaseBuild& source, Camp& attacker, Camp& defender);
    BaseBuild* replaceBuild(BaseBuild* build, eBulidType type);  // null: it can't be of this kind
    void switchOwner(BaseBuild& build, eCampType owner);

    engine::Ptr<BattleView> battleView;  // the same one for good
    BuildList builds;
    CampList camps;
    eCampType ownCamp = ECAMP_TYPE_Player;
    int outputPercent = 100;
    bool isPvp = false;
    CreepsManager creepsManager;
    bool released = false;  // after the start countdown
    std::map<eCampType, std::array<std::unique_ptr<BuffIconNode>, 3>> buffIcons;
};
