#include "engine/stage/Events.h"

#include <deque>
#include <unordered_map>

namespace engine {

namespace {

using Listeners = std::deque<std::function<void(void*)>>;  // stay in place when another one is added

std::unordered_map<std::string, Listeners>& events() {
    static auto& events = *new std::unordered_map<std::string, Listeners>;
    return events;
}

}  // namespace

void onEvent(const std::string& name, std::function<void(void* data)> listener) {
    if (listener) events()[name].push_back(std::move(listener));
}

void raiseEvent(const std::string& name, void* data) {
    const auto event = events().find(name);
    if (event == events().end()) return;
    Listeners& listeners = event->second;
    const size_t count = listeners.size();  // those added meanwhile wait for the next time
    for (size_t i = 0; i < count; ++i) listeners[i](data);
}

}  // namespace engine
