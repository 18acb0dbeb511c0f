/*
 * Fetches small files over HTTP on one worker thread, which the first get() starts. Requests pass
 * through a locked list to that thread, which alone adds, drives and removes the curl transfers. A
 * finished one goes to the stage's later() together with its callback, so no callback runs on the
 * worker. stop() ends the thread and drops what is unanswered.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>

#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/stage/Stage.h"

namespace engine {

namespace {

constexpr long patience = 8;           // seconds
constexpr size_t mostBytes = 1 << 16;  // what never ends would take all memory

// Here, before any thread runs: the game's own downloads begin beside ours.
[[maybe_unused]] const bool isReady = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;

struct Request {
    std::string url;
    HttpAnswer answer;
    std::function<void(const HttpAnswer&)> callback;
};

size_t append(const char* bytes, size_t, size_t count, void* target) {
    std::string& body = *static_cast<std::string*>(target);
    // With 65,000 bytes in the body, 536 more just fit and 537 do not. Any answer other than count
    // makes curl end the transfer with CURLE_WRITE_ERROR, which finish() turns into its own
    // message.
    if (body.size() + count > mostBytes) return 0;  // ends the transfer
    body.append(bytes, count);
    return count;
}

class Worker {
public:
    Worker() : transfers(curl_multi_init()), thread([this] { run(); }) {}
    ~Worker() {
        {
            const std::lock_guard guard(lock);
            stopping = true;
        }
        curl_multi_wakeup(transfers);
        // run() uses the curl handle until its end, so the cleanup has to wait for the thread.
        thread.join();
        curl_multi_cleanup(transfers);
    }

    void add(std::unique_ptr<Request> request) {
        const std::lock_guard guard(lock);
        asked.push_back(std::move(request));
        curl_multi_wakeup(transfers);
    }

private:
    void run();
    void begin(std::unique_ptr<Request> request);
    void finish(CURL* transfer, CURLcode result);

    CURLM* transfers;
    std::mutex lock;
    std::vector<std::unique_ptr<Request>> asked;
    bool stopping = false;
    std::vector<CURL*> running;
    std::thread thread;  // last: it uses all of the above
};

void Worker::run() {
    while (true) {
        std::vector<std::unique_ptr<Request>> added;
        {
            const std::lock_guard guard(lock);
            if (stopping) break;
            added.swap(asked);
        }
        for (std::unique_ptr<Request>& request : added) begin(std::move(request));

        int count = 0;
        curl_multi_perform(transfers, &count);
        while (const CURLMsg* message = curl_multi_info_read(transfers, &count)) {
            if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
        }
        // Sleeps until a transfer has news, add() or the destructor wakes it, or a second has
        // passed. A wakeup that comes just before the poll is kept for it.
        curl_multi_poll(transfers, nullptr, 0, 1000, nullptr);
    }
    while (!running.empty()) finish(running.back(), CURLE_ABORTED_BY_CALLBACK);
}

void Worker::begin(std::unique_ptr<Request> request) {
    CURL* transfer = curl_easy_init();
    curl_easy_setopt(transfer, CURLOPT_URL, request->url.c_str());
    curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(transfer, CURLOPT_QUICK_EXIT, 1L);  // stop() waits for no name server
    curl_easy_setopt(transfer, CURLOPT_CONNECTTIMEOUT, patience);
    curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(transfer, CURLOPT_LOW_SPEED_TIME, patience);
    curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, &append);
    curl_easy_setopt(transfer, CURLOPT_WRITEDATA, &request->answer.body);
    // From here the transfer carries the request as a bare pointer, and finish() must take it back
    // or it leaks. The request stays where it is on the heap, so the body pointer given above
    // holds.
    curl_easy_setopt(transfer, CURLOPT_PRIVATE, request.release());
    curl_multi_add_handle(transfers, transfer);
    running.push_back(transfer);
}

void Worker::finish(CURL* transfer, CURLcode result) {
    char* data = nullptr;
    curl_easy_getinfo(transfer, CURLINFO_PRIVATE, &data);
    // Shared, because the function given to later() captures it and a std::function must be
    // copyable.
    std::shared_ptr<Request> request(reinterpret_cast<Request*>(data));
    long code = 0;
    if (result == CURLE_OK) curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &code);
    curl_multi_remove_handle(transfers, transfer);
    curl_easy_cleanup(transfer);
    std::erase(running, transfer);
    // run() passes this result on its way out: the request is freed without its callback.
    if (result == CURLE_ABORTED_BY_CALLBACK) return;

    if (result != CURLE_OK) {
        const char* reason = result == CURLE_WRITE_ERROR ? "more than 64 KB" : curl_easy_strerror(result);
        log("No answer from \"%s\": %s", request->url.c_str(), reason);
        request->answer.body.clear();  // half a file is none
    }
    // A 404 counts as CURLE_OK, so it arrives with its code and body; after a failed transfer the
    // code is still 0.
    request->answer.code = static_cast<int>(code);
    Stage::get().later([request] { request->callback(request->answer); });
}

std::unique_ptr<Worker>& worker() {
    static auto& worker = *new std::unique_ptr<Worker>;
    return worker;
}

}  // namespace

void Http::get(const std::string& url, const std::string& tag, void* userData,
               std::function<void(const HttpAnswer&)> callback) {
    if (!worker()) worker() = std::make_unique<Worker>();
    worker()->add(std::make_unique<Request>(Request{url, {tag, userData, 0, ""}, std::move(callback)}));
}

void Http::stop() {
    worker().reset();
}

}  // namespace engine
