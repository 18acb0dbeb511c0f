#include "game/user/SyncControl.h"

#include "engine/core/Log.h"

// Not built yet: the store of open records and their way to the server
void SyncControl::init() {}
void SyncControl::update() {}

void SyncControl::addSyncGetDiamondData(const std::string& orderId, int productId, int, int) {
    engine::log("[warn]SyncControl::addSyncGetDiamondData product:%d order:%s is not kept", productId,
                orderId.c_str());
}

void SyncControl::sendSyncGetDiamondRqst() {}
void SyncControl::addSyncCheckPointData(int, int, unsigned) {}
