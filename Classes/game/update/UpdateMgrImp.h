#pragma once

#include "game/update/UpdateMgr.h"

// The one updater: where its files lie and what its settings say.
//
//   update.json          settings, packaged and updatable: address of the server, texts of the screen
//   res_version.json     version of the packaged resources
//   local_version.json   in the writable directory: version of the installed updates
//   data/Resources/      there, too: the updates themselves, searched before the packaged files
class UpdateMgrImp : public UpdateMgr {
public:
    static UpdateMgrImp* getInstance();

    void startUpdate() override;

    // Set by whoever shows the update screen: it comes once in a run.
    bool getIsUpdateSceneShow() const { return mIsUpdateSceneShow; }
    void setIsUpdateSceneShow(bool shown) { mIsUpdateSceneShow = shown; }

protected:
    bool initUpdate() override;
    std::string GetPkgUrl(const std::string& name) const override { return mResUrl + name; }
    std::string GetTempDownloadPath(const std::string& name) const override {
        return m_writableFolder + name;
    }
    std::string GetExtractPath() const override { return m_writableFolder + "data"; }
    std::string GetCurrentVersion() const override;
    bool UpdateVersion(const std::string& version) override;
    bool IsApkNewest() const override;
    bool isRoadSafe() const override;
    void delResDataDir() override;

private:
    UpdateMgrImp();
    bool queryDirConfig(bool asksServer);

    bool mIsUpdateSceneShow = false;
    std::string mConfigUrl;  // from the settings
    std::string mResUrl;     // where versions and packages lie: the same, or what the server there answers
    const std::string m_writableFolder;
};
