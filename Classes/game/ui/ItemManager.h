#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"

// Brings a battle's pictures into the engine's caches: the sheets, the walking animations of the soldiers,
// which their views look up by name, and the bar of an exchange.
class ItemManager : public engine::Object {
public:
    using Object::init;
    virtual bool init(int);  // at the start and whenever a battle goes on; sheets stay loaded

    void loadWalkCycles();  // of all camps, before the first battle; init() renews only some
    void loadExchangeBar();

    // Frames 1, 3, 5 ... up to count. The first name is for numbers of one digit, the second for the others.
    void prelodAnimation(const std::string& shortNumbers, const std::string& longNumbers, int count,
                         const std::string& name, bool = false);

    // Skeletal animations in the background; progress is told in percent.
    void initArmatureData();
    void loadResDataAsync();
    void loadArmatureCallback(float);
    void setProgress(int* percent) { mProgress = percent; }

private:
    int* mProgress = nullptr;
    std::vector<std::string> mArmatureFiles;
};
