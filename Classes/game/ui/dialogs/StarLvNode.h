#pragma once

#include "engine/stage/Node.h"

// The star conditions of the level just played, each with a mark that tells whether it was met.
class StarLvNode : public engine::Node {
public:
    static engine::Ptr<StarLvNode> create();
    bool init() override;
    void resetStarStr();

private:
    engine::Ptr<engine::Node> mRoot;
};
