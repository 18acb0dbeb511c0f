#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "game/battle/ActionStatus.h"
#include "game/battle/BitSet32.h"
#include "game/battle/BuildInfo.h"
#include "game/battle/eCampType.h"
#include "game/ui/eBuildAni.h"

class BuildView;
class Camp;
struct BuildAttr;

// What the view has to draw anew.
enum eBuildDirty : uint32_t {
    EBUILD_DIRTY_Level = 1,
    EBUILD_DIRTY_People = 2,
    EBUILD_DIRTY_Ani = 4,
    EBUILD_DIRTY_Camp = 8,
    EBUILD_DIRTY_Type = 16,
};

// What goes on at the building.
enum eBuildStatus : uint32_t {
    EBUILD_STATUS_Init = 1,
    EBUILD_STATUS_BeAttack = 2,  // an enemy row has reached it
    EBUILD_STATUS_Sending = 4,   // a formation is leaving from it
    EBUILD_STATUS_BeHelped = 8,  // a friendly row has reached it
};

// A building of the battle: soldiers, a kind, a level, an owner. Its camp owns and steps it. The object may
// be replaced by one of another kind while messages, formations and views are on their way to it, so these
// know it by its key only.
class BaseBuild {
public:
    // Null for an unknown kind. noInit: the caller completes it.
    static std::unique_ptr<BaseBuild> createBuild(const BuildInfo& info, bool noInit);
    std::unique_ptr<BaseBuild> copyWithType(eBulidType type);  // takes over key, soldiers and view
    virtual ~BaseBuild();
    virtual void init();
    virtual void initView();

    // Who and where
    unsigned getKeyID() const { return keyId; }
    const std::string& getKeyString() const { return keyString; }
    int getAttrID() const { return buildInfo.attrId; }
    eBulidType getBuildType() const { return buildInfo.type; }
    eCampType getCamp() const { return buildInfo.camp; }
    eExpressType getExpress() const { return buildInfo.express; }
    engine::Vec2 getPosition() const;
    engine::Rect boundingBox() const;
    BuildView* getBuildView() const { return buildView; }  // null: there is nothing to see
    void setBuildView(BuildView* view);
    ActionStatus* getActionStatu() const { return actionStatu; }

    // Soldiers
    int getOwnPeople() const { return static_cast<int>(ownPeople); }
    void addMinusOwnPeople(float change);
    int requestPeople(int wanted);                    // takes out what there is of them
    bool doFight(eCampType attacker, int attackers);  // true: the building falls to the survivors
    virtual bool doFullPeopel() { return true; }      // false: it takes no more
    int getMaxProduct() const;
    int getMaxHold() const;

    // Levels
    virtual bool checkCanUpgrade();
    void doUpgrade(bool report);  // report: a match's server is told
    bool isCurUpgrade() const;
    void cancelUpgrade();              // without a gain
    void doDegrade();                  // the price of a capture
    void setServerUpLevel(int level);  // another player's upgrade, to be repeated here
    int getServerUpLevel() const { return serverUpLevel; }

    // Each frame
    virtual void update();
    virtual void product() {}
    virtual void updateProductCycle() {}
    virtual void updateUI();
    void updateTime(float seconds);  // ends the noise of a fight
    void showMood();                 // by its face
    void startFightSound();
    void stopFightSound();
    void showBattleTip(bool captured);  // the player's own: upgraded or captured, at most every two seconds

    // The computer's turn, once per second
    void resolveAIState();
    void doAIState();
    bool checkAttacking() const;    // a formation of its is still on the way
    bool checkCurBeAttack() const;  // an enemy formation is

    // State for views and formations
    virtual bool checkCanChange(eBulidType) { return true; }
    bool startChange(float seconds);  // of its kind, see getChangeType(); false: one is going on
    void cancelChange();
    void cleanTimeCalcultor();
    bool getIsDirty() const { return dirty.test(~0u); }
    bool getIsDirty(eBuildDirty bit) const { return dirty.test(bit); }
    void setDirtyTag(eBuildDirty bit) { dirty.set(bit); }
    void clearDirtyTag() { dirty.clear(); }
    bool checkStatus(eBuildStatus bit) const { return status.test(bit); }
    void addStatus(eBuildStatus bit) { status.set(bit); }
    void removeStatus(eBuildStatus bit) { status.clear(bit); }
    bool isVisible() const { return visible; }
    void setVisible(bool show);
    bool isEnable() const { return enable; }  // takes part in the battle
    void setEnable(bool value) { enable = value; }
    bool isComeIngFormation() const { return !comeInFormationIds.empty(); }
    void insertComeInFormationId(int id) { comeInFormationIds.insert(id); }
    void removeComeInFormationId(int id);
    const std::set<int>& getTarFormationIdList() const { return tarFormationIdList; }
    void insertTarFormationId(int id) { tarFormationIdList.insert(id); }
    void removeSendingFormation(int /*targetKey*/, int /*formationId*/) {}
    void resetFormationSendingList() {}

    // Morale that it is worth
    float getUpgradeBuildMoraleValue() const;
    float getOccupyBuildMoraleValue() const;
    float getLostBuildMoraleValue() const;

    // A match: what its host says of this building. Values that it cannot have are ignored or held in range.
    void s2cLevel(int level);
    void s2cCamp(eCampType camp);
    void s2cNum(int people);
    void s2cFormationList(const std::set<int>& ids);
    void addDiffList(int formationId);  // the host knows of this formation, we don't
    void noteChange();                  // of soldiers, owner or kind, but not what is bred
    bool isAheadOfSnapshot();           // it has just changed; asked once for each

    virtual eCampType getBaseCamp() const { return baseCamp; }  // its owner at the start
    virtual void setBaseCamp(eCampType camp) { baseCamp = camp; }
    virtual BuildInfo getBuildInfo() const { return buildInfo; }
    virtual void setBuildInfo(BuildInfo info);
    virtual unsigned getLevel() const { return level; }  // 1 to 5; 0: an institute of the map
    virtual void setLevel(unsigned value);
    virtual eBuildAni getCurentAni() const { return curentAni; }
    virtual void setCurentAni(eBuildAni ani);
    virtual eBulidType getChangeType() const { return changeType; }  // what it is being changed to, or none
    virtual void setChangeType(eBulidType type) { changeType = type; }
    virtual bool getHaveDestroy() const { return haveDestroy; }
    virtual void setHaveDestroy(bool value) { haveDestroy = value; }
    virtual bool getEnableBattleTip() const { return enableBattleTip; }
    virtual void setEnableBattleTip(bool value) { enableBattleTip = value; }

protected:
    // Keys of its countdowns.
    struct Timers {
        std::string upgrade, change, attact, battleTip, product;
    };
    struct FightResult {
        bool falls = false;
        int survivors = 0;  // of the attackers, when it falls
        float killed = 0;   // defenders, when it holds
    };
    static constexpr float fillPeople = 50;  // what the fill prop brings

    static FightResult fight(int attackers, float defenders, float attack, float defence);
    static int getAttack(const Camp& attacker);  // percent, without buffs
    static unsigned countOf(float people);

    BaseBuild();
    void setOwnPeople(float people);
    void setAttrId(int id);
    const BuildAttr* getAttr() const { return attr; }  // null: no such row
    Camp* getHolder() const { return holder; }         // whose table it is in: its owner's
    float getShotInterval() const;                     // seconds, with the owner's buffs; 0: never shoots

    BuildInfo buildInfo;
    Timers timers;
    unsigned level = 1;
    float ownPeople = 0;

private:
    friend class Camp;
    void setKey(unsigned key);
    void renewAttrId();  // after a change of kind or level
    void changeLevel(unsigned value);
    void updateBattleTip();
    void updateUpgrade();
    void finishUpgrade();
    void repeatServerUpgrade();
    void updateChange();
    void updateShot();
    void updateMood();

    Camp* holder = nullptr;
    const BuildAttr* attr = nullptr;
    engine::Ptr<BuildView> buildView;
    eCampType baseCamp = ECAMP_TYPE_Neutral;
    eBuildAni curentAni = EBUILD_ANI_Stand;
    eBulidType changeType = EBUILD_TYPE_None;
    float changeSeconds = 0;  // that the exchange takes
    double changeTime = 0;    // when one was noted last
    int missedSnapshots = 0;  // in a row, since then
    bool haveDestroy = false, enableBattleTip = true;
    std::vector<int> aiStateList;      // AI rows, in the order in which they are tried
    std::set<int> tarFormationIdList;  // formations that have ended here
    std::set<int> comeInFormationIds;  // formations that are arriving
    std::map<int, int> diffList;       // formations that only the host knows: how often it named them
    BitSet32 dirty = ~0u, status = EBUILD_STATUS_Init;
    bool visible = true, enable = true;
    unsigned keyId = 0;
    std::string keyString;
    int serverUpLevel = 0;  // 0: none, -1: without a level
    unsigned fightSoundId = 0;
    float fightSoundTime = 0;  // seconds
    engine::Ptr<ActionStatus> actionStatu;
};
