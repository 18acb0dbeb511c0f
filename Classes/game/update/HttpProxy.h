#pragma once

#include <curl/curl.h>

#include <atomic>
#include <string>

// Downloads for the resource update: the calling thread waits until all has come.
class HttpProxy {
public:
    using WriteCallback = size_t (*)(const char* bytes, size_t size, size_t count, void* target);
    using ProgressCallback = void (*)(void* target, curl_off_t total, curl_off_t now);  // bytes

    // Answers libcurl's result. An answer of the server that says "not found" is a success, too: `status`
    // tells it, 0 when there is none.
    int HttpGet(const std::string& url, void* target, WriteCallback write, void* progressTarget = nullptr,
                ProgressCallback progress = nullptr, long* status = nullptr);

    void stop() { mStopped = true; }  // from another thread: ends what runs, and all that follows

private:
    std::atomic<bool> mStopped = false;
};

size_t appendResponseData(const char* bytes, size_t size, size_t count, void* text);  // to a std::string
size_t writeToFile(const char* bytes, size_t size, size_t count, void* file);         // to a std::FILE
size_t saveToTempFile(const char* bytes, size_t size, size_t count, void* tempFile);
