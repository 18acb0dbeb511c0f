#pragma once

#include "game/battle/BaseBuild.h"

// Shoots soldiers that march past.
class Turret : public BaseBuild {
public:
    void init() override;
    bool doFullPeopel() override;
};
