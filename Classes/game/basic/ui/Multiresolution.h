#pragma once

#include "engine/core/Geometry.h"

// The size that all layouts are drawn for. The stage always shows the whole of it at one scale.
class Multiresolution {
public:
    static void setDesignResolutionSize(float width, float height);
    static engine::Size getInnerSize() { return innerSize; }
    static engine::Size getInnerSizeInPixels();
    static engine::Vec2 getInnerOrigin();  // centres it in the window

private:
    static engine::Size innerSize;
};
