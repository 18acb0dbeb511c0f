#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class TempFile;

// A package of the server's list that is newer than what is installed.
struct DownloadPackage {
    std::string name;     // below the resource address
    std::string sign;     // MD5 of the file, as TempFile::GetSign() writes it
    std::string version;  // of the resources once it is unpacked
};

// Brings the game's resources up to date at its start, on a thread of its own: reads the server's list of
// versions, then fetches, checks and unpacks one package after the other. The update screen polls the status.
//
// A package counts as installed once all of it is on the disk and its version is recorded. Whatever happens
// before, the next start fetches it again.
class UpdateMgr {
public:
    enum Stage {
        CHECKING = 0,
        DOWNLOADING = 1,
        EXTRACTING = 2,  // from the first package's on, also while the next ones are fetched
        DONE = 3,        // the game goes on, also after most errors
        FAILED = 4,      // for good: without its settings the game doesn't go on
        LOADING = 5,     // set by the update screen: tables and pictures
    };

    enum Error {  // others are libcurl's
        LIST_NOT_FETCHED = 1002,
        PACKAGE_FAILED = 1003,
        NOT_JSON = 1004,
    };

    struct Status {
        Stage stage = CHECKING;
        int pkgCount = 0;
        int pkgIndex = 0;  // from 1 on
        int percent = 0;   // of the download, then of the unpacking
        std::string file;
        int errorCode = 0;         // of the last failure
        bool needRestart = false;  // the program itself has changed
    };

    virtual ~UpdateMgr() = default;

    virtual void startUpdate();  // once in a run
    void stopUpdate();           // end of the program: cuts a download short and waits for the thread
    Status GetStatus() const;
    void SetStage(Stage stage);
    std::thread* getUpdateThread() const { return mThread.get(); }  // null before the start

    static bool isUpdate(const std::string& version, const std::string& than);  // it is newer

protected:
    virtual bool initUpdate() { return true; }
    virtual std::string GetPkgUrl(const std::string& name) const = 0;
    virtual std::string GetTempDownloadPath(const std::string& name) const = 0;
    virtual std::string GetExtractPath() const = 0;
    virtual std::string GetCurrentVersion() const = 0;
    virtual bool UpdateVersion(const std::string& version) = 0;
    virtual bool IsApkNewest() const = 0;  // the app brings newer resources than the installed ones
    virtual bool isRoadSafe() const = 0;   // nobody on the way can have changed what the server sent
    virtual void delResDataDir();

    void setError(int errorCode);

private:
    void doUpdate();
    void finishWithError(int errorCode);
    bool checkNeedPackage();
    bool DownloadVersionFile(const std::string& path, const std::string& url);
    void GetNeedPackageList(const std::string& path, const std::string& installed);
    void PushNeedPackage(const std::string& name, const std::string& sign, const std::string& version);
    bool UpdateSinglePkg(const DownloadPackage& package);
    bool installFiles(const DownloadPackage& package, bool& holdsProgram);
    bool DownloadFile(TempFile& file, const std::string& url);
    bool ExtractFile(TempFile& file, bool& holdsProgram);

    mutable std::mutex mLock;  // of the status
    Status mStatus;
    std::atomic<int> mPercent = 0;  // the status's
    std::vector<DownloadPackage> mPackages;
    std::unique_ptr<std::thread> mThread;
};
