#pragma once

#include <vector>

#include "engine/stage/Node.h"

namespace engine {

// A colour over the whole window with holes, through which what lies below shows as it is. Holes are convex
// and may overlap.
class DimmedScreen : public Node {
public:
    static Ptr<DimmedScreen> create(Colour colour = {0, 0, 0, 180});

    void setHole(int index, std::vector<Vec2> corners);  // replaces the one of that index; no corners: none
    void clearHoles() { holes.clear(); }

    void draw(Painter& painter, const Transform& toWorld, float opacity) override;

private:
    std::vector<std::vector<Vec2>> holes;
};

}  // namespace engine
