#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/app/Singleton.h"
#include "game/net/toolkit/ThreadTask.h"
#include "game/table/AchievePointAwardTable.h"
#include "game/table/AchievementAwardTable.h"
#include "game/table/ActLoginTable.h"
#include "game/table/BuffDataTable.h"
#include "game/table/BuildAttrTable.h"
#include "game/table/BuildInsTable.h"
#include "game/table/CheckPointTable.h"
#include "game/table/CreepsPointTable.h"
#include "game/table/CreepsTable.h"
#include "game/table/DayTaskTable.h"
#include "game/table/ErrorCodeTable.h"
#include "game/table/GiftTable.h"
#include "game/table/GuideDataTable.h"
#include "game/table/InsistuteAddAttrTable.h"
#include "game/table/ItemBuyTable.h"
#include "game/table/JungleDataTable.h"
#include "game/table/MoraleBuffDataTable.h"
#include "game/table/MoraleDefenceDataTable.h"
#include "game/table/MusicTable.h"
#include "game/table/NewPlayGiftTable.h"
#include "game/table/NoticeDataTable.h"
#include "game/table/PayLimitTable.h"
#include "game/table/PlatformTable.h"
#include "game/table/PowerBuyTable.h"
#include "game/table/PropTable.h"
#include "game/table/PvpChatTable.h"
#include "game/table/RechargeActivityTable.h"
#include "game/table/ShopTable.h"
#include "game/table/StateActionTable.h"
#include "game/table/TextHelperTable.h"
#include "game/table/WinnerDataTable.h"

// One table waiting to be read. Until then the one that it replaces answers.
class CsvLoadTask : public GameCom::ThreadTask {
public:
    explicit CsvLoadTask(std::function<TableReader&()> renew) : renew(std::move(renew)) {}
    int run() override { return renew().init() ? 0 : -1; }

private:
    std::function<TableReader&()> renew;
};

// Owns every table of the game and answers all lookups. Rows stay valid for good, also when their table is
// read anew; a missing row gives null. Nothing is found in a table that has not been read yet.
class TableManager : public engine::Object {
public:
    enum eCsvLoadState { loading = 0, notStarted = 1, loaded = 2 };

    TableManager();  // here and not inline, else each file that asks for a table compiles them all
    ~TableManager() override;

    // Loading. All tables come one per frame, so that no frame stalls; some are wanted before that.
    void loadAllTables() { queueAllTables(); }
    eCsvLoadState getLoadState() const { return loadState; }
    void setLoadState(eCsvLoadState state) { loadState = state; }
    void update(float seconds) override;
    void loadAllTablesNow();     // for a start without a loading screen
    void loadErrorCodeTables();  // at launch, with what else the first screens need
    void loadGuideTable();
    void loadNoticeTable();
    void loadShopTable();

    // Texts, sounds, notices
    const TextHelper* getTextHelperByID(int id) const;
    std::string getText(int id) const;  // the text itself, empty when there is none
    const ErrorCode* getErrorCodeByID(int code) const;
    const MusicInfo* getMusicInfoByID(int id) const;
    const PvpChat* getPvpChat(int id) const { return pvpChats->getPvpChat(id); }
    const std::vector<const PvpChat*>* getChatType(int type) const { return pvpChats->getChatType(type); }
    PvpChatTable::Groups getPvpChatMap() const { return pvpChats->getPvpChatMap(); }
    std::vector<const NoticeData*> getNoticeDataVec() const { return notices->getNoticeDataVec(); }
    std::string getPlatformName(int channelId) const { return platforms->getPlatformName(channelId); }
    std::vector<GuideData*> getGuideDataVec() const { return guides->getGuideDataVec(); }

    // Levels
    const CheckPoint* getCheckPointByID(int id) const;
    const CheckPoint* getMapCPoint(int matchType, int mapNumber) const;  // the map "pvp_%d_%d"
    std::map<unsigned, const CheckPoint*> getCheckPoint() const { return checkPoints->getCheckPointMap(); }
    std::vector<int> getNextCheckPoints(int id, int stars) const;  // what a result on this level opens
    int getWolrdAllStar(int world) const;                          // stars that the world can give
    int getCheckPointStars(int id) const;                          // stars that the level can give

    // Battle
    const BuildAttr* getBuildAttr(int id) const;
    const BuildIns* getBuildIns(int id) const;
    const InsistuteAddAttr* getInsistuteAddAttr(int institutes) const {
        return institutesAdd->getInsistuteAddAttrByID(institutes);
    }
    const StateAction* getStateActionByID(int id) const;
    std::vector<const JungleData*> getJungleDataVecByID(int gateId) const {
        return jungles->getJungleDataVecByID(gateId);
    }
    const JungleData* getJungleDataByID(int buildId) const { return jungles->getJungleDataByID(buildId); }
    const CreepsPoint* getCreepsPoint(int id) const;
    const Creeps* getCreeps(int id) const;
    const BuffData* getBuffDataByID(int id) const { return buffs->getBuffDataByID(id); }
    const MoraleDefenceData* getMoraleDefenceDataByRange(float morale) const {
        return moraleDefences->getMoraleDefenceDataByRange(morale);
    }
    std::vector<const MoraleBuffData*> getMoraleBuffDataVecByRange(float morale) const {
        return moraleBuffs->getMoraleBuffDataVecByRange(morale);
    }
    int getMoraleLevel(float morale) const { return moraleBuffs->getMoraleValueLevel(morale); }

    // Names of the skeletal animations, by eCampType or eExpressType
    std::string getAnimationNameByCamp(int camp) const;
    std::string getFlagNameByCamp(int camp) const;
    std::string getAnimationNameByExpress(int express) const;

    // Props and shop
    const PropInfo* getPropInfoById(int id) const { return props->getPropInfoByID(id); }
    std::map<unsigned, const PropInfo*> getPropInfoList() const { return props->getPropList(); }
    int getPropIdByType(int type) const;    // the lowest id of this ePropType, or -1
    std::string getItemName(int id) const;  // a prop's, or that of diamonds, power and energy
    const ShopInfo* getShopInfoById(int id) const;
    std::map<unsigned, const ShopInfo*> getShopList() const { return shop->getShopList(); }
    const ItemBuyInfo* getItemBuyById(int id) const;
    std::map<unsigned, const ItemBuyInfo*> getItemBuyList() const { return itemBuys->getItemBuyList(); }
    RechargeData* getRechargeData(int id) const { return recharges->getRechargeData(id); }
    std::map<unsigned, RechargeData*> getRechargeList() const { return recharges->getRechargeList(); }
    const PowerBuy* getPowerBuy(int purchases) const { return powerBuys->getPowerBuy(purchases); }
    const PayLimit* getPayLimit() const { return payLimits->getPayLimit(); }

    // Rewards, achievements (by AchieveCategory), missions
    const GiftAward* getGiftAward(int id) const { return gifts->getGiftAwardById(id); }
    const AchievementAward* getAchievementAwardByID(int category, int position) const {
        return achievements->getAchievementByKey(category, position);
    }
    const AchievementAward* getAchievementById(int id) const { return achievements->getAchievementById(id); }
    int getAchievementAwardCount(int category) const { return achievements->getAchievementCount(category); }
    bool isAchieveMentAwardComplent(int category) const {
        return achievements->isAchieveMentAwardComplent(category);
    }
    void sortAchievementAward(const std::map<int, AchievementAward::AchieveInfo>& states) {
        achievements->sortAchievementAward(states);
    }
    const AchievePointAward* getAchievePointAwardById(int level) const {
        return achievePoints->getAchievePointAward(level);
    }
    const WinnerData* getWinnerData(int streak) const { return winners->getWinnerData(streak); }
    int getWinnerDataNum() const { return winners->getWinnerDataNum(); }
    const ActLogin* getActLogin(int day) const { return signIns->getActLogin(day); }
    std::map<unsigned, const DayTaskData*> getDayTaskList() const { return missions->getDayTaskList(); }
    const NewPlayGiftData* getNewPlayGiftDataByType(int type) const {
        return newPlayGifts->getNewPlayGiftDataByType(type);
    }
    std::map<unsigned, const NewPlayGiftData*> getNewPlayGiftList() const {
        return newPlayGifts->getNewPlayGiftList();
    }

private:
    // A table, empty at first, and the ones that it replaced: their rows are still in use.
    template <class Table>
    class Versions {
    public:
        Versions() { renew(); }
        Table& renew() { return *versions.emplace_back(std::make_unique<Table>()); }
        Table* operator->() const { return versions.back().get(); }

    private:
        std::vector<std::unique_ptr<Table>> versions;
    };

    void queueAllTables();
    void syncLoadCsv();

    eCsvLoadState loadState = notStarted;
    std::deque<CsvLoadTask> loadQueue;

    Versions<BuildAttrTable> buildAttrs;
    Versions<BuildInsTable> buildings;
    Versions<CheckPointTable> checkPoints;
    Versions<MusicTable> sounds;
    Versions<StateActionTable> stateActions;
    Versions<TextHelperTable> texts;
    Versions<InsistuteAddAttrTable> institutesAdd;
    Versions<PropTable> props;
    Versions<GuideDataTable> guides;
    Versions<AchievementAwardTable> achievements;
    Versions<GiftTable> gifts;
    Versions<AchievePointAwardTable> achievePoints;
    Versions<JungleDataTable> jungles;
    Versions<MoraleDefenceDataTable> moraleDefences;
    Versions<MoraleBuffDataTable> moraleBuffs;
    Versions<BuffDataTable> buffs;
    Versions<WinnerDataTable> winners;
    Versions<ShopTable> shop;
    Versions<ItemBuyTable> itemBuys;
    Versions<RechargeActivityTable> recharges;
    Versions<PowerBuyTable> powerBuys;
    Versions<DayTaskTable> missions;
    Versions<NewPlayGiftTable> newPlayGifts;
    Versions<NoticeDataTable> notices;
    Versions<CreepsPointTable> creepsPoints;
    Versions<CreepsTable> creeps;
    Versions<ActLoginTable> signIns;
    Versions<PvpChatTable> pvpChats;
    Versions<PlatformTable> platforms;
    Versions<PayLimitTable> payLimits;
    Versions<ErrorCodeTable> errorCodes;
};
