#pragma once

#include "game/battle/BaseBuild.h"

// Does nothing by itself: the number of its institutes strengthens a camp.
class Institute : public BaseBuild {
public:
    void init() override;
    bool doFullPeopel() override;
};
