/*
 * Fetches one URL with libcurl and hands the bytes to a write function as they come. During the
 * transfer libcurl keeps calling watch, which tells the progress and looks at the stop flag. The
 * functions at the end are write functions to choose from, for a text, an open file or a TempFile.
 */
#include "game/update/HttpProxy.h"

#include <cstdio>
#include <memory>

#include "engine/core/Log.h"
#include "game/update/TempFile.h"

namespace {

constexpr long patience = 10;  // seconds for a whole file

struct Watch {
    const std::atomic<bool>& stopped;
    void* target;
    HttpProxy::ProgressCallback progress;
};

int watch(void* data, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
    const Watch& watch = *static_cast<Watch*>(data);
    if (watch.progress) watch.progress(watch.target, total, now);
    return watch.stopped;  // true ends the transfer
}

}  // namespace

int HttpProxy::HttpGet(const std::string& url, void* target, WriteCallback write, void* progressTarget,
                       ProgressCallback progress, long* status) {
    if (status) *status = 0;
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> transfer(curl_easy_init(), &curl_easy_cleanup);
    if (!transfer) return CURLE_FAILED_INIT;

    // It may live on the stack, as curl_easy_perform returns only when the transfer is over.
    Watch watched{mStopped, progressTarget, progress};
    CURL* const curl = transfer.get();
    curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, write);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, target);
    // libcurl calls the progress function only with this at 0; otherwise stop() would go
    // unnoticed.
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, &watch);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &watched);
    // Keeps libcurl from using signals, which don't go well with several threads.
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // no name server holds up the end of the program
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, patience);
    const CURLcode result = curl_easy_perform(curl);
    if (status) curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, status);
    return result;
}

// libcurl takes an answer other than the number of bytes it gave as a write error. Its size is 1,
// so the count is that number.
size_t appendResponseData(const char* bytes, size_t size, size_t count, void* text) {
    static_cast<std::string*>(text)->append(bytes, size * count);
    return count;
}

size_t writeToFile(const char* bytes, size_t size, size_t count, void* file) {
    return std::fwrite(bytes, size, count, static_cast<std::FILE*>(file));
}

size_t saveToTempFile(const char* bytes, size_t size, size_t count, void* tempFile) {
    const size_t written = static_cast<TempFile*>(tempFile)->Write(bytes, size, count);
    if (written < count) engine::log("Fail to serialize to local disk");
    return written;
}
