/*
 * Fills, empties and shows the places of the prop bar, which are kept in items in the order of
 * ePropPos; a prop id of 0 means an empty place. The level's table row decides which places are
 * seen and, in a match, what lies in them. Otherwise initSaveProp() fills them from the player's
 * saved props, and addPropItem() and removePropItem() write changes back.
 */
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/user/UserObj.h"

// The places of the prop bar, and what lies in them.

namespace {

// What the present level says about a place: 0 closed, else open; in a match the prop that lies in it.
int levelSlot(ePropPos place) {
    const int level = Singleton<GamePrecedure>::Get()->getCurMapInfo()->checkPointId;
    const CheckPoint* row = Singleton<TableManager>::Get()->getCheckPointByID(level);
    // A level without a row closes all places.
    if (!row) return 0;
    switch (place) {
        case EPROP_POS_1:
            return static_cast<int>(row->propSlot1);
        case EPROP_POS_2:
            return static_cast<int>(row->propSlot2);
        case EPROP_POS_3:
            return static_cast<int>(row->propSlot3);
    }
    return 0;
}

}  // namespace

PropItem* PropsControl::getPropItem(ePropPos place) const {
    const auto item = items.find(place);
    return item == items.end() ? nullptr : item->second.get();
}

// Asked for id 0, it finds the first empty place.
PropItem* PropsControl::getPropItem(int id) const {
    for (const auto& [place, item] : items) {
        if (item->getPropId() == id) return item;
    }
    return nullptr;
}

int PropsControl::getPosPropId(ePropPos place) const {
    const PropItem* item = getPropItem(place);
    return item ? item->getPropId() : 0;
}

int PropsControl::getSelectPropNum() const {
    int count = 0;
    for (const auto& [place, item] : items) count += item->getPropId() != 0;
    return count;
}

bool PropsControl::checkPropInLevel(ePropPos place) const {
    return levelSlot(place) != 0;
}

void PropsControl::updatePropItemShow() {
    for (const auto& [place, item] : items) item->setVisible(checkPropInLevel(place));
}

// Only hides; updatePropItemShow() makes the places visible again.
void PropsControl::hideOtherItem(int id) {
    for (const auto& [place, item] : items) {
        if (item->getPropId() != id) item->setVisible(false);
    }
}

void PropsControl::pushPropItem(ePropPos place, const engine::Ptr<PropItem>& item) {
    if (item) items[place] = item;
}

void PropsControl::addPropItem(int id) {
    // Taken out first so that no prop lies in two places. If place 1 is empty and place 2 holds
    // prop 7, adding 7 moves it to place 1.
    if (PropItem* before = getPropItem(id)) before->cleanData();
    for (const auto& [place, item] : items) {
        if (item->getPropId() != 0) continue;
        item->updateUI(id);
        // In a match the level sets the bar, so the player's saved props must stay untouched.
        const bool saves =
            !Singleton<BattleControl>::Get()->getIsPvp() && Singleton<GuideManager>::Get()->knowsProps();
        if (saves) Singleton<UserObj>::Get()->setPropItem(place, id);
        return;
    }
}

// Collects the remaining props while emptying all places, then refills from the first: removing 5
// from 5, 7, 9 gives 7, 9 and an empty place.
void PropsControl::removePropItem(int id) {
    std::vector<int> left;
    for (const auto& [place, item] : items) {
        if (item->getPropId() != 0 && item->getPropId() != id) left.push_back(item->getPropId());
        item->cleanData();
    }
    for (size_t i = 0; i < left.size(); ++i) {
        // Relies on the places being numbered without gaps from EPROP_POS_1.
        const auto place = static_cast<ePropPos>(EPROP_POS_1 + i);
        Singleton<UserObj>::Get()->setPropItem(place, left[i]);
        if (PropItem* item = getPropItem(place)) item->updateUI(left[i]);
    }
}

void PropsControl::updatePropItem(int id) {
    for (const auto& [place, item] : items) {
        if (item->getPropId() != id) continue;
        item->updatePropNum();
        // Shows a full wait at once; chechCdTimeOver() lowers it from the timer afterwards.
        item->setCdPercentage(100);
    }
}

void PropsControl::initSaveProp() {
    for (const auto& [place, item] : items) {
        const int id = Singleton<UserObj>::Get()->getPropItem(place);
        // A saved id that the table lacks leaves the place as it is.
        if (Singleton<TableManager>::Get()->getPropInfoById(id)) item->updateUI(id);
    }
}

void PropsControl::initPvpProp() {
    if (!Singleton<BattleControl>::Get()->getIsPvp()) return;
    // Emptying first matters because closed places are skipped below and would keep their old
    // prop.
    clean();
    for (const auto& [place, item] : items) {
        const int id = levelSlot(place);
        if (id != 0) item->updateUI(id);
    }
}
