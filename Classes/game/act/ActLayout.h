#pragma once

#include <vector>

#include "engine/stage/Layer.h"

// Base of the pages of the activities window, one for each kind of activity. It lies with its lower-left
// corner on the window's "Node_1".
class ActLayout : public engine::Layer {
public:
    virtual void updateInfo() {}                                // it comes to the front, or has news to show
    virtual void delCell(const std::vector<int>& /*codes*/) {}  // the server's answer to a mail claim
};
