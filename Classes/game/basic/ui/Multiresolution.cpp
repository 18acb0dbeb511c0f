/*
 * Keeps the design size and derives from it its size in frame pixels and its origin in the window.
 */
#include "game/basic/ui/Multiresolution.h"

#include "engine/stage/Stage.h"

engine::Size Multiresolution::innerSize;

void Multiresolution::setDesignResolutionSize(float width, float height) {
    innerSize = {width, height};
}

engine::Size Multiresolution::getInnerSizeInPixels() {
    const engine::Stage& stage = engine::Stage::get();
    return innerSize * (stage.frameSize().width / stage.windowSize().width);
}

engine::Vec2 Multiresolution::getInnerOrigin() {
    const engine::Size window = engine::Stage::get().windowSize();
    // A window 1200 wide and a design 1000 wide give x = 100.
    return {(window.width - innerSize.width) / 2, (window.height - innerSize.height) / 2};
}
