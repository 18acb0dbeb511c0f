/*
 * Builds node trees from parsed layouts. Both public functions go through buildFile, which gets
 * the plan from findLayout and hands it to build. That makes a node, applies the setters and calls
 * itself for the children. Plans are shared between calls and stay unchanged, while the nodes are
 * made through the plan's make on every build.
 */
#include "engine/ui/Layouts.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/stage/Stage.h"
#include "engine/ui/LayoutData.h"
#include "engine/ui/ScrollingView.h"

namespace engine {

namespace {

// By full path: a downloaded file takes the place of the one that was shipped. A damaged one doesn't, else
// its screen would be shut until the next download.
const LayoutNode* findLayout(const std::string& path) {
    static auto& known = *new std::unordered_map<std::string, std::shared_ptr<const LayoutNode>>;
    const std::string file = Files::fullPath(path);
    const auto found = known.find(file);
    if (found != known.end()) return found->second.get();
    auto layout = readLayout(path);
    for (const std::string& folder : Files::searchPaths()) {
        const std::string other = folder + path;
        if (!layout && other != file && Files::exists(other)) layout = readLayout(other);
    }
    // Keeps the plan alive behind the bare pointer returned here. A failure isn't kept, so the
    // next call tries to read the file again.
    if (layout) known[file] = layout;
    return layout.get();
}

// Children of a scrolling view lie in its container, which can be larger than the view.
Size roomOf(const Node& node) {
    const auto* view = dynamic_cast<const ScrollingView*>(&node);
    return view ? view->container()->size() : node.size();
}

Ptr<Node> build(const LayoutNode& plan, Size around, bool isRoot) {
    const Ptr<Node> node = plan.make(around);
    if (!node) return nullptr;
    // Defaults, set before the setters run so that those can override them.
    if (plan.isPlacedByMiddle) node->setAnchor(isRoot ? Vec2{0, 0} : Vec2{0.5f, 0.5f});
    if (!isRoot) node->setPosition(around.width / 2, around.height / 2);
    for (const LayoutNode::Setter& set : plan.setters) set(*node, around);
    // Comes after the setters, since a size set there is what the children are placed in.
    for (const LayoutNode& child : plan.children) {
        if (const Ptr<Node> built = build(child, roomOf(*node), false)) node->add(built);
    }
    return node;
}

// Null also for a layout within itself.
Ptr<Node> buildFile(const std::string& path, Size around, bool isRoot) {
    // Paths being built at the moment, outermost first. They are taken off again below, so one
    // layout can still occur twice side by side.
    static std::vector<std::string> open;
    if (std::find(open.begin(), open.end(), path) != open.end()) {
        logOnce("Layout within itself: " + path);
        return nullptr;
    }
    const LayoutNode* layout = findLayout(path);
    if (!layout) return nullptr;
    open.push_back(path);
    const Ptr<Node> root = build(*layout, around, isRoot);
    open.pop_back();
    return root;
}

}  // namespace

Ptr<Node> loadLayout(const std::string& path) {
    return buildFile(path, designSize, true);
}
Ptr<Node> buildInnerLayout(const std::string& path, Size around) {
    return buildFile(path, around, false);
}

}  // namespace engine
