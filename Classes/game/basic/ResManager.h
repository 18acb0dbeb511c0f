#pragma once

#include <map>
#include <string>

#include "engine/core/Object.h"
#include "game/basic/RecourcePath.h"

// Where files are searched, and the way out of the loading screen: tables and pictures are loaded one per
// frame, then the game goes on to the sync page or, offline, to the hub.
class ResManager : public engine::Object {
public:
    ResManager();

    void setResourcePath();                          // launch: the packaged folders
    void setUpdateResPath();                         // then those of downloaded updates, in front of them
    void asyncLoadCsvData();                         // the tables
    void syncLoadData();                             // the pictures
    float getProgress() const { return mProgress; }  // 0 to 1: all is there
    void update(float seconds) override;

private:
    enum eResourceType { RES_SHEET = 0, RES_SKELETON = 1, RES_PICTURE = 2 };

    void initSyncLoadData();
    void doLoadRes(const std::string& name, eResourceType type);
    void doLoadOver();

    RecourcePath mRecourcePath;
    std::map<std::string, eResourceType> mSyncRes;  // still to load, in this order
    size_t mTotal = 1;                              // their number at the start, and one for the tables
    float mProgress = 0;
};
