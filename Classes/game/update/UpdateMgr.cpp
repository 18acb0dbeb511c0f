/*
 * Brings the game's resources up to date on a thread of its own. doUpdate goes the whole way: it
 * fetches the version list, picks the packages newer than the installed version, then downloads
 * each one, compares its MD5, unpacks it and records its version. That order matters, as the next
 * start goes on from the recorded version. The screen reads the state through GetStatus; mLock
 * guards mStatus, while the percent is atomic and stands apart. Downloads share one HttpProxy,
 * through which stopUpdate ends them early.
 */
#include "game/update/UpdateMgr.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "engine/core/Log.h"
#include "game/app/ChannelApi.h"
#include "game/app/Singleton.h"
#include "game/update/FZipFile.h"
#include "game/update/HttpProxy.h"
#include "game/update/JsonFile.h"
#include "game/update/TempFile.h"
#include "game/update/UpdateHelper.h"

namespace {

constexpr const char* VERSION_FILE_NAME = "version.json";

void onDownloadProgress(void* percent, curl_off_t total, curl_off_t now) {
    // The total is 0 while the size is unknown. 3 of 12 MB give 25.
    if (total > 0) *static_cast<std::atomic<int>*>(percent) = static_cast<int>(now * 100 / total);
}

bool isForPlatform(const rapidjson::Value& package, const std::string& platform) {
    const rapidjson::Value& all = JsonFile::member(package, "all_platform");
    // A number other than 0 takes in all platforms; otherwise the list must name this one, and a
    // package with neither is for none.
    if (all.IsNumber() && all.GetDouble() != 0) return true;
    const rapidjson::Value& platforms = JsonFile::member(package, "platforms");
    if (!platforms.IsArray()) return false;
    for (const rapidjson::Value& each : platforms.GetArray()) {
        if (JsonFile::text(each, "name") == platform) return true;
    }
    return false;
}

bool hasArrived(int result, const std::string& url) {
    engine::log("[trace]UpdateMgr::DownloadFile,iRet:[%d], rsp:[%s]", result,
                curl_easy_strerror(static_cast<CURLcode>(result)));
    if (result == CURLE_OK) return true;
    engine::log("[trace]UpdateMgr::DownloadFile fetch data from %s failed!", url.c_str());
    return false;
}

}  // namespace

void UpdateMgr::startUpdate() {
    // The thread object stays after its work has ended, so a second call starts nothing.
    if (mThread) return;
    engine::log("[trace]UpdateMgr::startUpdate new thread!");
    Singleton<HttpProxy>::Get();  // made here: both threads use it
    mThread = std::make_unique<std::thread>([this] { doUpdate(); });
}

void UpdateMgr::stopUpdate() {
    if (!mThread || !mThread->joinable()) return;
    // First the flag, then the wait: it ends a running transfer and makes later ones fail, so
    // doUpdate soon returns. Unpacking doesn't look at the flag, so the wait lasts until that is
    // through.
    Singleton<HttpProxy>::Get()->stop();
    mThread->join();
}

UpdateMgr::Status UpdateMgr::GetStatus() const {
    const std::lock_guard guard(mLock);
    Status status = mStatus;
    // Kept outside mStatus, so that the download and the unpacking can write it without the lock.
    status.percent = mPercent;
    return status;
}

void UpdateMgr::SetStage(Stage stage) {
    const std::lock_guard guard(mLock);
    mStatus.stage = stage;
    engine::log("[trace]UpdateMgr::SetStage stage:%d!", stage);
}

void UpdateMgr::setError(int errorCode) {
    const std::lock_guard guard(mLock);
    mStatus.errorCode = errorCode;
}

// The screen must not see one without the other.
void UpdateMgr::finishWithError(int errorCode) {
    const std::lock_guard guard(mLock);
    mStatus.errorCode = errorCode;
    mStatus.stage = DONE;
}

void UpdateMgr::doUpdate() {
    // Before the settings are read, which an update may have replaced, too.
    if (IsApkNewest()) delResDataDir();
    // Only this failure ends as FAILED; the later ones end as DONE with an error code.
    if (!initUpdate()) return SetStage(FAILED);
    if (!checkNeedPackage()) return finishWithError(LIST_NOT_FETCHED);
    if (mPackages.empty()) {
        engine::log("[trace]UpdateMgr::doUpdate,no pkg need to be updated.");
        return SetStage(DONE);
    }
    // What an unfinished package leaves belongs to a version as well: a newer app then drops it.
    if (!UpdateVersion(GetCurrentVersion())) return finishWithError(PACKAGE_FAILED);
    for (const DownloadPackage& package : mPackages) {
        if (!UpdateSinglePkg(package)) return finishWithError(PACKAGE_FAILED);
        // Its version is recorded already, so the next start goes on with the package after it.
        if (GetStatus().needRestart) break;  // the rest comes after it
    }
    SetStage(DONE);
}

bool UpdateMgr::checkNeedPackage() {
    UpdateHelper::RemoveParts(GetTempDownloadPath(""));  // of a killed start: this list may have other names
    // delResDataDir may just have removed it.
    UpdateHelper::MakeDirs(GetExtractPath() + "/Resources/");
    const std::string list = GetTempDownloadPath(VERSION_FILE_NAME);
    if (!DownloadVersionFile(list, GetPkgUrl(VERSION_FILE_NAME))) return false;
    GetNeedPackageList(list, GetCurrentVersion());
    return true;
}

bool UpdateMgr::DownloadVersionFile(const std::string& path, const std::string& url) {
    std::FILE* const file = std::fopen(path.c_str(), "wb");
    if (!file) return false;
    long status = 0;
    const int result =
        Singleton<HttpProxy>::Get()->HttpGet(url, file, writeToFile, nullptr, nullptr, &status);
    const bool written = std::fclose(file) == 0;
    // libcurl calls a "not found" page a success, so the status decides as well; 0 means that the
    // transfer had no such status.
    if (hasArrived(result, url) && written && (status == 200 || status == 0)) return true;
    unlink(path.c_str());
    return false;
}

// All packages are compared with the installed version, not with each other: the list is in ascending order.
void UpdateMgr::GetNeedPackageList(const std::string& path, const std::string& installed) {
    const rapidjson::Document list = JsonFile::read(path);
    int error = list.IsArray() ? 0 : NOT_JSON;
    const std::string platform = Singleton<ChannelApi>::Get()->getPlatformName();
    // The error is looked at first, as Size() may only be asked of an array.
    for (rapidjson::SizeType i = 0; error == 0 && i < list.Size(); ++i) {
        const rapidjson::Value& package = list[i];
        const std::string version = JsonFile::text(package, "ver");
        if (!package.IsObject()) {
            engine::log("[error]UpdateMgr::GetNeedPackageList, package %u is none", i);
            error = NOT_JSON;  // what stands before it counts
        } else if (isUpdate(version, installed) && isForPlatform(package, platform)) {
            PushNeedPackage(JsonFile::text(package, "pkg"), JsonFile::text(package, "sign"), version);
        }
    }
    const std::lock_guard guard(mLock);
    // Error, count and stage change under one lock, so the screen sees them together.
    mStatus.errorCode = error;
    mStatus.pkgCount = static_cast<int>(mPackages.size());
    if (!mPackages.empty()) mStatus.stage = DOWNLOADING;
}

void UpdateMgr::PushNeedPackage(const std::string& name, const std::string& sign,
                                const std::string& version) {
    engine::log("[trace]need pkg=%s,sign=%s,version=%s", name.c_str(), sign.c_str(), version.c_str());
    mPackages.push_back({name, sign, version});
}

bool UpdateMgr::UpdateSinglePkg(const DownloadPackage& package) {
    {
        const std::lock_guard guard(mLock);
        ++mStatus.pkgIndex;
        mStatus.file = package.name;
        // GetStatus takes the same lock, so the new file never shows with the percent of the last
        // one.
        mPercent = 0;
    }
    // Its download is gone before the version counts: from then on nobody comes back for it.
    bool holdsProgram = false;
    if (!installFiles(package, holdsProgram) || !UpdateVersion(package.version)) return false;

    const std::lock_guard guard(mLock);
    mPercent = 100;
    // A plain assignment is enough, as doUpdate stops at the first package that makes it true.
    mStatus.needRestart = holdsProgram;
    return true;
}

// The TempFile is local, so the download is deleted on every way out after it is made, and before
// UpdateSinglePkg records the version.
bool UpdateMgr::installFiles(const DownloadPackage& package, bool& holdsProgram) {
    const std::string path = GetTempDownloadPath(package.name + ".part");  // never a file of the game's own
    // The name comes from the list, and one with ".." in it could lead elsewhere.
    if (!UpdateHelper::IsBelow(GetTempDownloadPath(""), path)) {
        engine::log("[error]UpdateMgr::UpdateSinglePkg, refused name \"%s\"", package.name.c_str());
        return false;
    }
    TempFile file(path);
    if (!DownloadFile(file, GetPkgUrl(package.name))) return false;
    // DownloadFile doesn't look at the server's status, so an error page counts as arrived there;
    // it fails here, since its sum differs.
    if (const std::string sign = file.GetSign(); sign != package.sign) {
        engine::log("[error]pkg %s's sign not equal,tmp file sign=%s,need sign=%s", package.name.c_str(),
                    sign.c_str(), package.sign.c_str());
        return false;
    }
    return ExtractFile(file, holdsProgram);
}

bool UpdateMgr::DownloadFile(TempFile& file, const std::string& url) {
    if (!file.Open("wb")) {
        engine::log("[error]Fail to open local file to write %s", file.GetPath().c_str());
        return false;
    }
    const int result =
        Singleton<HttpProxy>::Get()->HttpGet(url, &file, saveToTempFile, &mPercent, onDownloadProgress);
    return hasArrived(result, url);
}

bool UpdateMgr::ExtractFile(TempFile& file, bool& holdsProgram) {
    // Ends the handle that GetSign left open; the archive opens the path itself.
    file.Close();
    FZipFile archive(file.GetPath(), &mPercent);
    SetStage(EXTRACTING);
    if (!archive.IsOpen()) {
        engine::log("[error]UpdateMgr::ExtractFile,Fail to open zip file %s", file.GetPath().c_str());
        return false;
    }
    // The package as a whole: new resources may need the new program.
    if (archive.holdsNativeCode() && !isRoadSafe()) {
        engine::log("[error]UpdateMgr::ExtractFile, native code from an unsafe address: %s",
                    file.GetPath().c_str());
        return false;
    }
    // After a failure, files already put in place stay there. The version isn't recorded then, so
    // the next start takes the package again.
    if (archive.ExtractTo(GetExtractPath()) != 0) {
        engine::log("[error]UpdateMgr::ExtractFile,Fail to extract zip file %s", file.GetPath().c_str());
        return false;
    }
    holdsProgram = archive.getIsHaveSo();
    return true;
}

void UpdateMgr::delResDataDir() {
    engine::log("[trace]UpdateMgr::delResDataDir");
    UpdateHelper::RemoveDir(GetExtractPath() + "/Resources/");
}

// Compares the parts as numbers from the left: 1.10 is newer than 1.9, because 10 is more than 9.
// Equal versions give false, and parts that only one of the two has don't count.
bool UpdateMgr::isUpdate(const std::string& version, const std::string& than) {
    std::istringstream parts(version + "."), otherParts(than + ".");  // an empty part counts, as 0
    for (std::string part, other; std::getline(parts, part, '.') && std::getline(otherParts, other, '.');) {
        const int number = std::atoi(part.c_str()), otherNumber = std::atoi(other.c_str());
        if (number != otherNumber) return number > otherNumber;
    }
    return false;
}
