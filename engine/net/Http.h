#pragma once

#include <functional>
#include <string>

namespace engine {

struct HttpAnswer {
    std::string tag;
    void* userData = nullptr;
    int code = 0;  // 0: no answer
    std::string body;
};

// Small files from the net, 64 KB at most, fetched by a worker thread of its own.
class Http {
public:
    // One answer to each request, on the render thread. Waits 8 s at most for the connection, and later for
    // the next byte.
    static void get(const std::string& url, const std::string& tag, void* userData,
                    std::function<void(const HttpAnswer& answer)> callback);

    static void stop();  // end of the program: what still runs is dropped
};

}  // namespace engine
