#pragma once

#include <string>

// Keeps what the server has yet to hear of until it has confirmed it: payments, level results, props.
class SyncControl {
public:
    void init();    // launch: loads what is still open
    void update();  // every frame: the time limits of login and download

    void addSyncGetDiamondData(const std::string& orderId, int productId, int, int channelId);
    void sendSyncGetDiamondRqst();
    void addSyncCheckPointData(int checkPointId, int stars, unsigned seconds);

    // Not built yet: the store of used props and spent diamonds
    void addSyncUsePropData(int /*propId*/, int /*count*/) {}  // below 0: used
    void addSyncUseDiamondData(int /*itemId*/, int /*count*/, int /*price*/) {}

    // Whether the download of the server's save record is over, or not to be waited for.
    bool checkSyncSaveDataOver() const { return mSaveDataOver; }
    void setSyncSaveDataOver(bool over) { mSaveDataOver = over; }

private:
    bool mSaveDataOver = false;
};
