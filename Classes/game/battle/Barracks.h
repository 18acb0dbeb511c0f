#pragma once

#include "game/battle/BaseBuild.h"

// Breeds soldiers, up to what it and its camp can hold.
class Barracks : public BaseBuild {
public:
    void init() override;
    void updateProductCycle() override;
    bool doFullPeopel() override;
    void product() override;

private:
    bool isFull() const;
    float getCycle() const;  // seconds per soldier, with the owner's buffs; 0: breeds none
};
