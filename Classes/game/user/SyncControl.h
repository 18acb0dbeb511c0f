#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/user/SyncProxy.h"

namespace pelko {
class CSGMCmdReq;
class Sync_SyncInfoMsg;
class UserData;
}  // namespace pelko

// Keeps the player's data in step with the server. What the server must hear of (payments, spent diamonds,
// won levels, changes of the stock of props) stays in "sync_savedata.db" until the server confirms it, so it
// also arrives when it happened offline. At the start, the server's copy of the save record is fetched.
class SyncControl {
public:
    SyncControl();
    ~SyncControl();

    void init();    // launch: loads what is still open
    void update();  // every frame, before all else: the time limit of the download
    SyncProxy* getSyncProxy() { return &mProxy; }

    // Each entry is on the disk before the call returns.
    void addSyncGetDiamondData(const std::string& orderId, int productId, int channelId);
    void addSyncUseDiamondData(int itemId, int count, int price);  // call it once the price has been taken
    void addSyncCheckPointData(int checkPointId, int stars, unsigned seconds);  // sends it as well
    void addSyncUsePropData(int propId, int count);                             // below 0: used

    // While the player is logged in, each sends all that is open of its kind, again and again until it is
    // confirmed.
    void sendSyncGetDiamondRqst();
    void sendSyncUseDiamondRqst();
    void sendSyncCheckPointRqst();
    void sendSyncUsePropRqst();
    void sendSyncDiamond();  // what was spent, then what was paid
    void sendSyncPlayerInfoRqst();

    // The server has taken these: for each key the earliest entry that has it leaves.
    void clearDiamondGetData(const std::vector<std::string>& orderIds);
    void clearDiamondUseData(const std::vector<int64_t>& ids);
    void clearSyncCheckPointRsp(const std::vector<int64_t>& checkPointIds);
    void clearSyncUsePropRsp(const std::vector<int64_t>& propIds);
    void doGmCmdRsp(const pelko::CSGMCmdReq& command);  // a gift of the server's

    // The server's copy of the save record: adopted in place of a new one, merged into any other.
    void sendSyncSaveDataRqst();
    void resetSyncSaveData(const std::string& record);
    void compareSyncSaveData(const pelko::UserData& record);
    void sendUpLoadSaveDataRqst();  // what the merge gave, once per run
    void createSyncTimer();         // after 5 s without an answer the page is told
    void removeSyncTimer();

    // Whether the download is over, or not to be waited for.
    bool checkSyncSaveDataOver() const { return mSaveDataOver; }
    void setSyncSaveDataOver(bool over) { mSaveDataOver = over; }

private:
    void loadFromFile();
    void saveToFile();
    uint32_t createKeyID();

    std::unique_ptr<pelko::Sync_SyncInfoMsg> mRecord;
    SyncProxy mProxy;
    bool mSaveDataOver = false, mUploaded = false;
};
