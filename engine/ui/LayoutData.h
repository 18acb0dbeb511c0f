#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/stage/Node.h"

namespace engine {

// A node of a layout file, parsed: how it is made, what is set on it, what hangs in it.
struct LayoutNode {
    using Setter = std::function<void(Node& node, Size around)>;  // around: the size of its parent

    std::function<Ptr<Node>(Size around)> make;  // null when it cannot be
    bool isPlacedByMiddle = true;                // skeletons are placed by an origin of their own
    std::vector<Setter> setters;
    std::vector<LayoutNode> children;
};

// Null, and one log line, when the file is missing, damaged or makes no sense.
std::shared_ptr<const LayoutNode> readLayout(const std::string& path);

// A layout in another one: placed like any other child.
Ptr<Node> buildInnerLayout(const std::string& path, Size around);

}  // namespace engine
