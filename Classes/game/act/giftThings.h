#pragma once

#include <vector>

#include "engine/stage/Node.h"

// One thing of a gift: so many of it.
struct GiftThing {
    int count, itemId;
};

// In the order in which pages show them: diamonds, power, energy, props. Empty: there is no such gift.
std::vector<GiftThing> giftThings(int giftId);
void showGiftThing(const engine::Node* place, const GiftThing& thing);  // a place from "ui/ItemNode.csb"
