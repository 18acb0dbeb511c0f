/*
 * Keeps the holes in the node's own coordinates and hands the painter a copy in world coordinates
 * at each draw, so that they follow the node.
 */
#include "engine/draw/DimmedScreen.h"

#include "engine/draw/Painter.h"

namespace engine {

Ptr<DimmedScreen> DimmedScreen::create(Colour colour) {
    const auto screen = make<DimmedScreen>();
    screen->setColour(colour);
    return screen;
}

void DimmedScreen::setHole(int index, std::vector<Vec2> corners) {
    if (index < 0) return;
    // Indices may be skipped: setting hole 3 first leaves 0 to 2 without corners.
    if (static_cast<size_t>(index) >= holes.size()) holes.resize(index + 1);
    holes[index] = std::move(corners);
}

void DimmedScreen::draw(Painter& painter, const Transform& toWorld, float opacity) {
    std::vector<std::vector<Vec2>> placed = holes;
    for (std::vector<Vec2>& hole : placed) {
        for (Vec2& corner : hole) corner = toWorld.apply(corner);
    }
    painter.dim(faded(colour(), opacity), placed);
}

}  // namespace engine
