/*
 * Supplies the updater with its addresses, paths and version records. initUpdate has to come
 * first: it reads the settings and fills mConfigUrl, and queryDirConfig derives mResUrl from that,
 * on which the package addresses and isRoadSafe depend. The installed version lies in a small JSON
 * file in the writable directory, and while that file is absent the version packaged with the app
 * counts instead.
 */
#include "game/update/UpdateMgrImp.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>
#include <unistd.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/app/Singleton.h"
#include "game/update/HttpProxy.h"
#include "game/update/JsonFile.h"
#include "game/user/StoreFile.h"

using engine::Files;

namespace {

// Read under this bare name the settings may come from an update; with packaged() in front they
// come from the app alone.
constexpr const char* settingsFile = "update.json";
constexpr const char* installedFile = "local_version.json";

// In the app itself: a file of the same name from an update doesn't count.
std::string packaged(const char* name) {
    return Files::resourceRoot() + name;
}

// A file without a "ver" counts as version "0", so callers have a text that they can compare.
std::string getJsonVer(const std::string& path) {
    const std::string version = JsonFile::text(JsonFile::read(path), "ver");
    return version.empty() ? "0" : version;
}

std::string configuredUrl(const rapidjson::Document& settings) {
    return JsonFile::text(JsonFile::member(settings, "config"), "url");
}

std::string part(CURLU* address, CURLUPart which) {
    char* text = nullptr;
    // curl allocates the text, so it has to go back through curl_free. The returned string is
    // copied before the owner releases it.
    if (curl_url_get(address, which, &text, 0) != CURLUE_OK) return "";
    const std::unique_ptr<char, decltype(&curl_free)> owner(text, &curl_free);
    return text;
}

// Taken apart by the library that also goes there.
bool isSafe(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), &curl_url_cleanup);
    // No flag asks curl to guess a scheme, so an address that doesn't name one is refused here.
    if (curl_url_set(address.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return false;
    const std::string scheme = part(address.get(), CURLUPART_SCHEME);
    const std::string host = part(address.get(), CURLUPART_HOST);
    // Plain http passes just for the device itself. The host is compared whole: a longer name that
    // merely begins with "localhost" is refused.
    return scheme == "https" || (scheme == "http" && (host == "127.0.0.1" || host == "localhost"));
}

}  // namespace

UpdateMgrImp* UpdateMgrImp::getInstance() {
    // Built on the first call, which C++ makes safe for several threads at once. Static
    // destruction at exit doesn't touch it, as only the pointer is static.
    static auto* const updater = new UpdateMgrImp;
    return updater;
}

UpdateMgrImp::UpdateMgrImp() : m_writableFolder(Files::writableDirectory()) {}

void UpdateMgrImp::startUpdate() {
    engine::log("UpdateResScreen,WritablePath=%s", m_writableFolder.c_str());
    UpdateMgr::startUpdate();
}

bool UpdateMgrImp::initUpdate() {
    rapidjson::Document settings = JsonFile::read(settingsFile);
    // Damaged by an update: the next one can only mend them if it is found.
    if (configuredUrl(settings).empty()) settings = JsonFile::read(packaged(settingsFile));
    // Judges whichever document was read last. Only text that isn't JSON stops the update here.
    if (settings.HasParseError()) {
        setError(NOT_JSON);
        return false;
    }
    mConfigUrl = configuredUrl(settings);
    // Just a JSON true turns the query on; a 1 or the text "true" leaves it off. The reference
    // points into settings, which must therefore live until it is read.
    const rapidjson::Value& asks = JsonFile::member(JsonFile::member(settings, "config"), "cdn");
    return queryDirConfig(asks.IsTrue());
}

bool UpdateMgrImp::queryDirConfig(bool asksServer) {
    if (!asksServer) {
        engine::log("[trace]UpdateResScreen::queryDirConfig,query dir config, %s", mConfigUrl.c_str());
        mResUrl = mConfigUrl;
        return true;
    }
    // The answer's body is appended to mResUrl and is the address as it stands; GetPkgUrl puts the
    // package's name directly behind it.
    const int result =
        Singleton<HttpProxy>::Get()->HttpGet(mConfigUrl + "/cdnurl", &mResUrl, appendResponseData);
    if (result != CURLE_OK) {
        engine::log("[error]UpdateResScreen::onQueryDirConfigRsp,rsp code %d", result);
        setError(result);
        return false;
    }
    // An empty answer is no error: the method still reports success and leaves no address.
    if (mResUrl.empty()) {
        engine::log("[trace]UpdateResScreen::onQueryDirConfigRsp, dir config is empty,no need update");
    }
    return true;
}

std::string UpdateMgrImp::GetCurrentVersion() const {
    const std::string installed = m_writableFolder + installedFile;
    // Checked on every call, so the answer changes as soon as UpdateVersion has written the file
    // or delResDataDir has removed it.
    const std::string version =
        getJsonVer(access(installed.c_str(), R_OK) == 0 ? installed : packaged("res_version.json"));
    engine::log("[trace]current version = %s", version.c_str());
    return version;
}

bool UpdateMgrImp::UpdateVersion(const std::string& version) {
    rapidjson::StringBuffer text;
    rapidjson::Writer json(text);
    json.StartObject();
    json.Key("ver");
    json.String(version.data(), static_cast<rapidjson::SizeType>(version.size()));
    json.EndObject();
    // For version 1.2.3 the file holds {"ver":"1.2.3"}. False tells the caller that the version
    // isn't recorded.
    if (!StoreFile::write(installedFile, text.GetString())) return false;
    engine::log("[trace]UpdateMgrImp::UpdateVersion,update local version to %s", version.c_str());
    return true;
}

bool UpdateMgrImp::IsApkNewest() const {
    const std::string installed = m_writableFolder + installedFile;
    // Without installed updates there is nothing for the app to be newer than.
    if (access(installed.c_str(), R_OK) != 0) return false;
    const std::string ours = getJsonVer(packaged("res_version.json")), theirs = getJsonVer(installed);
    if (!isUpdate(ours, theirs)) return false;
    engine::log("[trace]UpdateMgrImp::IsApkNewest, apk ver [%s] is newest,local ver [%s]", ours.c_str(),
                theirs.c_str());
    return true;
}

// Whoever sits on the way could otherwise bring code of his own into the game: with a package, or with new
// settings that name his server.
bool UpdateMgrImp::isRoadSafe() const {
    // The second address needs its own check, since it may be a server's answer. The packaged
    // settings are read again for the comparison, so an updated file that names another address
    // makes this false even if that address is https.
    return isSafe(mConfigUrl) && isSafe(mResUrl) &&
           mConfigUrl == configuredUrl(JsonFile::read(packaged(settingsFile)));
}

void UpdateMgrImp::delResDataDir() {
    UpdateMgr::delResDataDir();
    // Once the updates are gone their version must go too, or GetCurrentVersion would go on
    // reporting it instead of the packaged one.
    unlink((m_writableFolder + installedFile).c_str());
}
