#pragma once

#include <string_view>

#include "engine/core/Log.h"
#include "engine/stage/Node.h"

namespace engine {

// The direct child of this name, as what it must be: find<Text>(root, "mLabel"). A layout that lacks it, or
// has something else there, gives null and a line in the log. For parts that may be missing: Node::findName.
template <class Kind>
Kind* find(const Node* root, std::string_view name) {
    Node* const found = root ? root->findName(name) : nullptr;
    auto* const part = dynamic_cast<Kind*>(found);
    if (!part) {
        log("[warn]%s \"%.*s\" in \"%s\"", found ? "Another kind of node is" : "There is no",
            static_cast<int>(name.size()), name.data(), root ? root->name().c_str() : "");
    }
    return part;
}

// The same anywhere below, nearest level first.
template <class Kind>
Kind* findBelow(const Node* root, std::string_view name) {
    auto* const part = root ? dynamic_cast<Kind*>(root->findDeep(name)) : nullptr;
    if (!part) {
        log("[warn]There is no \"%.*s\" below \"%s\"", static_cast<int>(name.size()), name.data(),
            root ? root->name().c_str() : "");
    }
    return part;
}

}  // namespace engine
