#pragma once

#include <functional>

#include "engine/ui/Widget.h"

struct CheckPoint;

// What stands on a level's place of the map: its kind, its name, the stars won there, and a present for those
// who have them all. refresh() brings it up to the player's record.
class LevelButton : public engine::Node {
public:
    static engine::Ptr<LevelButton> create(const CheckPoint& level);  // null: its layout can't be read
    void refresh();
    void onGift(std::function<void()> taken);

    static bool isMainLine(int level) { return level % 10 == 0; }
    static bool isPlayable(int level);  // the first one always is

private:
    void setLevelStar(int count);
    void offerGift(const CheckPoint& level);

    engine::Ptr<engine::Node> root;
    int id = 0;
    std::function<void()> giftTaken;
};
