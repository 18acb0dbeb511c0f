#pragma once

#include <map>
#include <string>

#include "engine/draw/Sprite.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/battle/eCampType.h"

// The bar across the battle page: how the soldiers of the battle are shared among the camps. Each camp has a
// segment with its icon and its number of soldiers; one without soldiers keeps a sliver. The page makes a new
// bar for every battle, the battle layer fills it.
class HpSlider : public engine::Node {
public:
    static engine::Ptr<HpSlider> create() { return engine::make<HpSlider>(); }
    bool init() override;

    void initSlider();            // a segment for each camp of the battle
    void refreshSliderPercent();  // every frame

    void updateBar(engine::Picture* segment, float left, float width);
    void reset(engine::Picture* segment, float scale, float& left);  // moves left on to the segment's end
    void setPeopleWithCamp(int count, eCampType camp);
    std::string getTextureName(eCampType camp) const;
    std::string getIconName(eCampType camp) const;
    virtual void onMenuItemAction(std::string /*name*/, engine::Object* /*sender*/) {}

private:
    struct Segment {
        engine::Picture* bar = nullptr;
        engine::Node* numbers = nullptr;  // holds the next two, and stays in the middle of the bar
        engine::Text* count = nullptr;
        engine::Sprite* icon = nullptr;
        float countX = 0, iconX = 0;  // as the layout has them
        float numbersWidth = 0;       // what both need
        int shownCount = -1;
        bool shownMax = false;
    };

    void findSegment(int slot);
    void showPeople(Segment& segment, int count, bool isMax);

    engine::Size barSize;
    std::map<int, Segment> slots;            // of the layout, from 1
    std::map<eCampType, Segment*> segments;  // of the camps in this battle
};
