#pragma once

#include <functional>
#include <string>

namespace engine {

// Named events for what comes from outside the game. All listeners of a name run on the calling thread before
// raise() returns; the sender then frees the data.
void onEvent(const std::string& name, std::function<void(void* data)> listener);
void raiseEvent(const std::string& name, void* data = nullptr);

}  // namespace engine
