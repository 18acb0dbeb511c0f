#pragma once

#include <string>

#include "engine/stage/Node.h"

namespace engine {

// A new tree from a layout file (".csb", the format is described in Resources/formats/layouts.md). Parsed
// once, then copied. Null when the file is missing or cannot be read.
Ptr<Node> loadLayout(const std::string& path);

}  // namespace engine
