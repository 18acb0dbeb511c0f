#pragma once

#include <string>

#include "engine/draw/ProgressDisplay.h"
#include "game/battle/eBuffType.h"

// The picture of a buff, darkened, and over it the share of its time that is left.
class BuffView : public engine::Node {
public:
    static engine::Ptr<BuffView> create() { return engine::make<BuffView>(); }

    bool initBuffView(eBuffType type);  // false: this type has no picture
    void updateBuffView(float percent);
    void hideBuffView();

private:
    void initBg(const std::string& picture);
    void initProgress(const std::string& picture);

    engine::Ptr<engine::Sprite> background;
    engine::Ptr<engine::ProgressDisplay> progress;
};
