#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/app/Value.h"
#include "game/user/EnergyPool.h"

namespace pelko {
class CheckPtSaveData;
class MissionState;
class UserData;
}  // namespace pelko

enum eWorldType : int;  // the thousands of a level id

enum eLevelState : int { LEVEL_LOCKED = 0, LEVEL_OPEN = 1, LEVEL_PASSED = 2 };  // as the record has it
constexpr int titleWinner = 1;  // the one title that there is, for 20 matches won in a row

// The player: energy, diamonds, props, levels with their stars, what was bought and what was shown, kept in
// "userdata.db" and written after nearly every change. Some lists of the record are mirrored in maps for
// quick lookup: a full save writes them back first, a record write does not.
class UserObj {
public:
    UserObj();
    virtual ~UserObj();

    // The file
    void initUserObj();  // launch: loads the profile and grants the energy gained meanwhile
    bool loadDataFromFile(const std::string& name);
    void initPlayerData();  // the profile of a new player
    void loadPlayerData();  // record to maps; needed after every change of the whole record
    void saveToFile();      // full save: maps to record, then the file
    void savePlayerData();  // the record as it is
    bool isSaved() const { return !saveWanted; }  // false: the last save is still to come, or has failed
    void update(float seconds);

    // Saves inside an operation that makes several become one at its end: whatever ends the game, the player
    // has all of it or nothing.
    class OneSave {
    public:
        explicit OneSave(UserObj& user) : user(user) { ++user.openSaves; }
        ~OneSave();

    private:
        UserObj& user;
    };

    // While no profile has been read from this device, or taken from the server, nothing is saved or offered
    // to the server, and no energy recovers. Both setters clear that state.
    bool checkNoSavaData() const { return mNoSaveData; }
    void setSaveDataOnLine(bool ready);  // the server has told what it has: the record is no longer new
    void setSaveDataOffLine(bool ready) { mNoSaveData = !ready; }

    // Who the player is
    uint64_t getUin() const;
    void setUin(uint32_t uin);
    std::string getPlayerName() const;  // without one: the start of the open id
    void setPlayerName(const std::string& name);
    std::string getOpenID() const;
    void setOpenID(const std::string& openId);
    std::string getInputID() const;
    void setInputID(const std::string& inputId);
    int getPlayerIconID() const;
    void setPlayerIconID(int icon);

    // Power for levels (Pve) and energy for matches (Pvp)
    int getPvePower() const { return power.value(); }
    void setPvePower(int value) { power.set(value); }
    void addPvePower(int amount, bool noSave) { power.add(amount, noSave); }
    bool resetPvePower(int value) { return power.resetBelowLimit(value); }
    int getPvePowerLimit() const { return power.limit(); }
    void setPvePowerLimit(int limit, bool save) { power.setLimit(limit, save); }
    void addPvePowerLimit(int amount) { power.setLimit(power.limit() + amount, true); }
    uint64_t getPveLastSave() const { return power.lastChange(); }
    int getPvpPower() const { return energy.value(); }
    void setPvpPower(int value) { energy.set(value); }
    void addPvpPower(int amount, bool noSave) { energy.add(amount, noSave); }
    bool resetPvpPower(int value) { return energy.resetBelowLimit(value); }
    int getPvpPowerLimit() const { return energy.limit(); }
    void setPvpPowerLimit(int limit) { energy.setLimit(limit, true); }
    void addPvpPowerLimit(int amount) { energy.setLimit(energy.limit() + amount, true); }
    uint64_t getPvpLastSave() const { return energy.lastChange(); }
    void updatePvePower(float) { power.recoverInFrame(); }
    void updatePvpPower(float) { energy.recoverInFrame(); }
    void resetPower();  // what recovered while the game was closed or in the background

    // Levels. No setter writes the file.
    int getCheckPointState(int id) const;  // an eLevelState
    int getCheckPointStar(int id) const;
    void updateCheckPoint(int id, int state, int stars);  // never lowers anything
    void openLevelsAfter(int id);                         // that a result on this one opens
    void setCheckPointStar(int id, int stars);
    int getTotalStars() const;
    int getTotalStars(eWorldType world) const;
    int getMaxOpenCheckPoint() const;
    void setMaxOpenCheckPoint(int id);

    // Things that happen once
    void setGuideFinish(int id);
    bool getGuideFinish(int id) const;
    bool getReceiveAward(int id) const;  // the gift of a level
    void setReceiveAward(int id);
    int getOneLostPointData(int key) const;  // steps reported to analytics: 1 reported, 0 reached, -1 neither
    void updateLostPointData(int key, bool reported, bool save);
    bool isAchieveTip(int id) const;
    void setAchieveTip(int id);

    // Diamonds, props and what was bought
    int getGoldCoin() const;
    void setGoldCoin(int count, bool save);
    void addGoldCoin(int amount);  // never below 0: diamonds are stored unsigned
    int getProp(int id) const;
    void setProp(int id, int count, bool save);
    void addProp(int id, int amount);
    std::map<int, int> getPropList() const { return mPropMap; }
    int getPropItem(int slot) const;  // the prop in battle slot 1 to 3, 0 when empty
    void setPropItem(int slot, int id);
    void cleanPropItem(int id);
    bool receveGift(int giftId);
    int getBuyHisCountByID(int id) const;
    void setBuyHisData(int id, int count);
    void addBuyHisData(int id, int amount);
    void buyProp(int id, int count, int price);
    int getPvpFlag() const;
    void setPvpFlag(int value);
    void addPvpFlag(int amount) { setPvpFlag(getPvpFlag() + amount); }

    // What was credited, as long as the file that it came from may hold it still
    std::vector<int> getCreditedMails() const;
    void addCreditedMail(int id);
    void clearCreditedMails();
    std::string getCreditedPayments() const;  // the file's content; empty: none
    void setCreditedPayments(const std::string& payments);

    // Servers and time
    static void setDefaultLoginServer(const std::string& address);  // host:port, a setting of the build
    uint64_t getNowTime() const;  // the server's time once known, else the device's
    bool isInitLoginData();
    uint64_t getLastServerTime();
    void setGameServerId(const std::string& name);
    std::string getGameServerName();
    void setLoginServerDir(const std::string& address);
    std::string getLoginServerDir();
    void setGameServerDir(const std::string& address);
    std::string getGameServerDir() const;
    void updateLastServerTime();

    // Month card, spending limits, daily missions
    bool isCanGetMonthCard() const;
    void buyMonthCard();
    int getMonthCardLeft() const;  // whole days
    bool isInitCostData();
    void addCostMoney(int amount);
    bool isCostMax(int amount);  // would this payment pass a limit?
    pelko::MissionState* getMissionStateObjById(int id);
    bool updateMissionInfo(int id, int state);
    bool updateMissinValue(int id, int value);
    int getMissionStateById(int id) const;
    int getMissionValueById(int id) const;
    void setMissionUpdateTime(int time);
    int getMissionUpdateTime() const;

    // The server's copy of the record
    std::string getPlayerDataStr() const;  // for the upload; empty while there is no profile
    bool isNew() const;                    // made here, or damaged, and no server has told since what it has
    void setPlayerDataStr(const std::string& data);  // adopts it whole, and adds what the player has won
    bool syncSaveDataServer(const pelko::UserData& server);  // adopts it for a new record, else merges it
    unsigned getCurSaveDataVersion() const;
    void setCurSaveDataVersion(int version);
    bool syncProp(const pelko::UserData& server);
    bool syncCheckPoint(const pelko::UserData& server);
    bool syncGuide(const pelko::UserData& other);

    // Known only while the program runs
    VALUE(bool, AwaitsRecord, false);  // a new record has asked for the server's copy
    VALUE(bool, IsHost, false);        // this device plays the shared opponents of the running match
    VALUE(uint32_t, WaitNum, 0);       // place in the game server's queue
    VALUE(int, PlayerTitle, 0);        // for winning streaks
    VALUE(int, Ranking, 0);
    VALUE(int, PvpScore, 0);
    VALUE(float, WinRate, 0);
    VALUE(int, ChangeNameCount, 0);
    VALUE(int, EnergyBuyCount, 1);  // number of the next purchase, which sets its price
    VALUE(int, RankGroup, 1);
    VALUE(int, AchieveLv, 0);

private:
    // Answers how much of it is read: up to the first damaged field. 0: the old record stays.
    size_t replaceRecord(const std::string& bytes);
    void completeLoginData();
    void beginNew();
    void markIfNew();
    void addNewRecords(const pelko::UserData& other);
    void keepOwn(pelko::UserData& own);  // what was won, bought or paid without the server's copy
    void returnGift(int level);
    void syncPurchases(const pelko::UserData& other, bool addsUp);  // month card and counts
    pelko::MissionState* missionToChange(int id);  // a new one if need be; null without mission data

    bool mNoSaveData = true;
    std::unique_ptr<pelko::UserData> mUserData;
    std::map<int, pelko::CheckPtSaveData*> mCheckPointMap;  // the record's own entries
    std::map<int, int> mPropMap, mPropItemMap, mLostPointMap, mAchieveTipMap;
    EnergyPool power, energy;
    int openSaves = 0;  // nested OneSave
    bool saveWanted = false;
    bool serverTimeUnsaved = false;  // the first server time after entering a server is stored at once
};
