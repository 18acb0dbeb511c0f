#pragma once

#include <functional>
#include <string>

// Looks a name up on a thread of its own and hands over its IPv4 address in a later frame, on the render
// thread. A name without an address is never answered.
void resolveHost(const std::string& host, const std::function<void(const std::string& address)>& found);
