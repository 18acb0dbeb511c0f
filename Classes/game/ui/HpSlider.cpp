/*
 * Draws a strip cut into neighbouring segments, one for each camp of the running battle that has a
 * share and a slot. init() reads the layout and collects up to four slots; initSlider() dresses
 * the slots for the camps present and links each camp to its slot in segments. From then on
 * refreshSliderPercent() works out widths, places and numbers from the camps' soldiers, while
 * setPeopleWithCamp() changes just one number between two refreshes. initSlider() has to run after
 * init() and before the other two, since a camp missing from segments is not drawn.
 */
#include "game/ui/HpSlider.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/battle/BattleControl.h"

namespace {

constexpr int slotCount = 4;
constexpr float floorOfAll = 1.0f / 6;  // what each camp is shown with on top of its soldiers
constexpr float edges = 4;              // what icon and number leave free beside them
constexpr float growth = 0.0005f;       // of what has shrunk, each frame: no number trembles with its digits

struct Look {
    const char *segment, *icon;
};
// Indexed by camp minus ECAMP_TYPE_Player, so the rows must stay in the order of the enum, and
// each camp that hasShare() accepts needs a row.
constexpr Look looks[] = {
    {"ui/battle/Battle_ju_2.png", "ui/general/general_baozi1.png"},
    {"ui/battle/Battle_lan_2.png", "ui/general/general_zongzi1.png"},
    {"ui/battle/Battle_hong_2.png", "ui/general/general_hanb1.png"},
    {"ui/battle/Battle_lv_2.png", "ui/general/general_cake_1.png"},
    {"ui/battle/Battle_jdt_red.png", "ui/general/general_baozi_red.png"},
    {"ui/battle/Battle_jdt_blue.png", "ui/general/general_baozi_blue.png"},
    {"ui/battle/Battle_jdt_violet.png", "ui/general/general_baozi_violet.png"},
    {"ui/battle/Battle_jdt_yellow.png", "ui/general/baozi_yellow.png"},
};

// Neither the neutral camp nor the creeps have a share.
bool hasShare(eCampType camp) {
    return camp >= ECAMP_TYPE_Player && camp <= ECAMP_TYPE_Pvp4;
}

// Camps whose values lie four apart use the same slot: value 3 takes slot 3, and so does 7, as 7 -
// 4 = 3.
int slotOf(eCampType camp) {
    return camp > slotCount ? camp - slotCount : camp;
}

}  // namespace

bool HpSlider::init() {
    const auto root = engine::loadLayout("HpSlider.csb");
    if (!root) {
        engine::log("[error]HpSlider::init no layout");
        return false;
    }
    root->setAnchor({0.5f, 0.5f});
    barSize = root->size();
    add(root);
    for (int slot = 1; slot <= slotCount; ++slot) findSegment(slot);
    return Node::init();
}

// A slot whose bar is missing gets no entry in slots, so each entry has a bar and initSlider() can
// use it unchecked. Numbers, text and icon may stay null and are checked where they are used.
void HpSlider::findSegment(int slot) {
    auto* bar = dynamic_cast<engine::Picture*>(findDeep("mPlayer" + std::to_string(slot)));
    if (!bar) return;
    Segment& segment = slots[slot];
    segment.bar = bar;
    segment.numbers = bar->findName("mNumNode" + std::to_string(slot));
    if (!segment.numbers) return;
    segment.count = dynamic_cast<engine::Text*>(segment.numbers->findName("mLabel"));
    segment.icon = dynamic_cast<engine::Sprite*>(segment.numbers->findName("general_baozi1_2"));
    if (segment.count) segment.countX = std::trunc(segment.count->position().x);
    if (segment.icon) segment.iconX = std::trunc(segment.icon->position().x);
}

void HpSlider::initSlider() {
    segments.clear();
    for (auto& [slot, segment] : slots) segment.bar->setVisible(false);
    for (const auto& [type, camp] : Singleton<BattleControl>::Get()->getCampList()) {
        const auto slot = hasShare(type) ? slots.find(slotOf(type)) : slots.end();
        if (slot == slots.end()) continue;
        Segment& segment = slot->second;
        segment.bar->setPicture(getTextureName(type));
        segment.bar->setAnchor({0.5f, 0.5f});
        segment.bar->setVisible(true);
        if (segment.count) segment.count->setVisible(true);
        if (segment.icon) segment.icon->setPicture(getIconName(type));
        // Makes showPeople() write the text anew, even if the slot last showed the same number for
        // another camp.
        segment.shownCount = -1;
        // Points into the map slots, whose elements keep their address while others are added.
        segments[type] = &segment;
    }
    refreshSliderPercent();
}

void HpSlider::refreshSliderPercent() {
    struct Share {
        Segment* segment;
        int soldiers;
        bool isMax;
    };
    Share shares[std::size(looks)];
    int camps = 0;
    float total = 0;
    for (const auto& [type, camp] : Singleton<BattleControl>::Get()->getCampList()) {
        if (!hasShare(type)) continue;
        const int soldiers = camp->getAllUnit();
        const bool isMax = camp->isHasBuild() && soldiers >= camp->getUnitContent();
        // A camp without a segment still adds to the total, so the drawn segments leave its part
        // of the strip free.
        const auto segment = segments.find(type);
        shares[camps++] = {segment == segments.end() ? nullptr : segment->second, soldiers, isMax};
        total += static_cast<float>(soldiers);
    }

    // With 40 and 20 soldiers total is 60, least 10 and all 80, so the widths are 50/80 and 30/80
    // of the strip. With 60 and 0 they are 70/80 and 10/80.
    const float least = total > 0 ? total * floorOfAll : 1;  // nobody has any: equal segments
    const float all = total + static_cast<float>(camps) * least;
    float left = 0;
    for (int i = 0; i < camps; ++i) {
        const Share& share = shares[i];
        if (!share.segment) continue;
        const float width = barSize.width * (static_cast<float>(share.soldiers) + least) / all;
        share.segment->bar->setVisible(true);
        updateBar(share.segment->bar, left, width);
        // Has to come before the scaling below, which divides by the numbersWidth that is set
        // here.
        showPeople(*share.segment, share.soldiers, share.isMax);
        if (engine::Node* numbers = share.segment->numbers) {
            numbers->setX(width / 2);
            // Shrinks at once but grows slowly: with a width of 60 and a numbersWidth of 80 the
            // scale drops to 0.75 in one call, and once there is room again it takes 500 calls to
            // get back to 1.
            numbers->setScale(
                std::min({1.0f, numbers->scale() + growth, width / share.segment->numbersWidth}));
        }
        left += width;
    }
}

void HpSlider::updateBar(engine::Picture* segment, float left, float width) {
    if (!segment) return;
    segment->setWidth(width);
    if (width == 0) segment->setVisible(false);
    // The anchor is in the middle: a segment that begins at 100 and is 60 wide stands at 130.
    segment->setX(left + width / 2);
}

void HpSlider::reset(engine::Picture* segment, float scale, float& left) {
    if (!segment) return;
    segment->setSize({barSize.width * scale, barSize.height});
    segment->setX(left);
    left += segment->size().width;
}

// The widths stay as they are until the next refreshSliderPercent(), which also writes the number
// again from the camp's own count.
void HpSlider::setPeopleWithCamp(int count, eCampType camp) {
    const auto segment = segments.find(camp);
    if (segment == segments.end()) return;
    const Camp* owner = Singleton<BattleControl>::Get()->getTargetCamp(camp);
    if (owner) showPeople(*segment->second, count, owner->checkIsMax());
}

// Icon and number stay in the middle together, however long the number is.
void HpSlider::showPeople(Segment& segment, int count, bool isMax) {
    // The refresh comes here for each segment, so text and places are redone only when the count
    // or the max mark has changed.
    if (!segment.count || (segment.shownCount == count && segment.shownMax == isMax)) return;
    segment.shownCount = count;
    segment.shownMax = isMax;
    segment.count->setText("x" + std::to_string(count) + (isMax ? "(max)" : ""));
    const float iconWidth = segment.icon ? segment.icon->size().width : 0;
    segment.numbersWidth = iconWidth + segment.count->size().width + edges;
    // Half the difference of the two widths: a text of 50 beside an icon of 30 moves both 10 to
    // the left, a text of 20 moves both 5 to the right.
    const float shift = std::trunc(segment.count->size().width / 2 - iconWidth / 2);
    // Counted from the place in the layout, not from the present one, or the shifts would add up
    // with each new number.
    segment.count->setX(segment.countX - shift);
    if (segment.icon) segment.icon->setX(segment.iconX - shift);
}

std::string HpSlider::getTextureName(eCampType camp) const {
    return hasShare(camp) ? looks[camp - ECAMP_TYPE_Player].segment : "";
}

std::string HpSlider::getIconName(eCampType camp) const {
    return hasShare(camp) ? looks[camp - ECAMP_TYPE_Player].icon : "";
}
