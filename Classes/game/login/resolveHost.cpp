/*
 * Resolves a host name without blocking the caller: resolveHost packs name and callback into a
 * Search, work looks it up on a new thread, and Stage carries the result back.
 */
#include "game/login/resolveHost.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <memory>

#include "engine/stage/Stage.h"
#include "game/net/toolkit/ThreadBase.h"

namespace {

struct Search {
    std::string host;
    std::function<void(const std::string&)> found;
};

std::string addressOf(const std::string& host) {
    addrinfo wanted{}, *first = nullptr;
    // The cast to sockaddr_in below relies on getting IPv4 only.
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &first) != 0) return "";
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(first->ai_addr)->sin_addr, text, sizeof text);
    freeaddrinfo(first);
    return text;
}

void* work(void* argument) {
    const std::unique_ptr<Search> search(static_cast<Search*>(argument));
    const std::string address = addressOf(search->host);
    // The closure copies both, because the Search dies when work returns.
    if (!address.empty()) engine::Stage::get().later([found = search->found, address] { found(address); });
    return nullptr;
}

}  // namespace

void resolveHost(const std::string& host, const std::function<void(const std::string&)>& found) {
    if (host.empty()) return;
    auto search = std::make_unique<Search>(Search{host, found});
    // A failed start leaves the Search with this function, which frees it.
    if (GameCom::ThreadBase().start(work, search.get()) == 0) search.release();  // the thread's from now on
}
