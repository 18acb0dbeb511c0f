#pragma once

#include "engine/draw/Sprite.h"

// Draws a node without colours, as for something that can't be had yet. Null: nothing happens.
inline void setGray(engine::Node* node) {
    engine::drawGrey(node);
}
