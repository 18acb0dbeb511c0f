/*
 * Keeps three records of the chosen props in step: the ids in props, the prop bar, and the views
 * in the layout's holders. initPropPanel() rebuilds the places from the bar; after that, taps on
 * the list, the buttons of the places and automatic filling go through addPropView() and
 * removeOtherProp(), which update all three. current names the place the next prop goes to, and
 * checkNextPropPos() moves it to a free one. Whether the list is open decides if a view flies in
 * or appears at once.
 */
#include "engine/stage/Actions.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/guide/GuideManager.h"
#include "game/meta/ShopDetailed.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/ui/dialogs/LevelDialog.h"
#include "game/user/UserObj.h"

// The places of the dialog before a level, and the list that fills them. What lies in a place here lies in
// the prop bar as well, though not always in the same one: there the others move up when a prop is taken out.

namespace {

constexpr ePropPos slots[] = {EPROP_POS_1, EPROP_POS_2, EPROP_POS_3};
constexpr const char *viewName = "propView", *longPress = "LevelDialog::onClick";
constexpr float moveSeconds = 0.3f, longPressSeconds = 0.5f;
constexpr float iconScale = 0.4f;

PropsControl& bar() {
    return *Singleton<PropsControl>::Get();
}

int owned(int prop) {
    return Singleton<UserObj>::Get()->getProp(prop);
}

const PropInfo* rowOf(int prop) {
    return Singleton<TableManager>::Get()->getPropInfoById(prop);
}

engine::Node* part(const engine::Node* root, const char* name, ePropPos slot) {
    return engine::findBelow<engine::Node>(root, name + std::to_string(slot));
}

int openSlots() {
    int count = 0;
    for (const ePropPos slot : slots) count += bar().checkPropInLevel(slot);
    return count;
}

}  // namespace

void LevelDialog::showPropPanel(bool show) {
    const engine::Node* const board = root->findName("uiAtlas_Level_bg");
    if (engine::Node* hint = board ? board->findName("Text_2") : nullptr) hint->setVisible(show);
    for (const char* name : {"Panel_2", "Panel_2_0", "Panel_2_0_0"}) {
        if (engine::Node* panel = root->findName(name)) panel->setVisible(show);
    }
    for (const ePropPos slot : slots) {
        if (engine::Node* holder = part(root, "prop_node", slot)) holder->setVisible(show);
    }
}

// ---- the places

void LevelDialog::initPropPanel() {
    // The list is marked closed before the places are filled: addPropView() would otherwise let
    // the views fly in and close the list itself.
    list->setVisible(false);
    list->setisShow(false);
    for (const ePropPos slot : slots) initSlot(slot);
    list->refreshData();
    showAutoSelect();
}

// A level without any open place leaves the player's choice as it is.
void LevelDialog::initSlot(ePropPos slot) {
    const bool isOpen = bar().checkPropInLevel(slot);
    if (engine::Node* holder = part(root, "prop_node", slot)) holder->removeAll();
    if (engine::Node* plus = part(root, "prop_add", slot)) plus->setVisible(isOpen);
    if (openSlots() == 0) return;
    propIn(slot) = 0;
    PropItem* const item = bar().getPropItem(slot);
    if (!item || item->getPropId() == 0) return;
    // addPropView() fills current, not slot, and may move current on when it is done, so each
    // filled place sets it anew.
    current = slot;
    if (isOpen && owned(item->getPropId()) > 0) {
        addPropView(rowOf(item->getPropId()));
    } else {
        item->cleanData();
    }
}

bool LevelDialog::checkNextPropPos() {
    // The lowest open and empty place wins: with all three open and 1 and 3 taken, current becomes
    // 2. When none is free, current keeps its old value.
    for (const ePropPos slot : slots) {
        if (!bar().checkPropInLevel(slot) || propIn(slot) != 0) continue;
        current = slot;
        return true;
    }
    return false;
}

void LevelDialog::addPropView(const PropInfo* prop) {
    if (!prop) return;
    if (engine::Node* holder = part(root, "prop_node", current)) {
        bar().addPropItem(prop->id);
        addPropView(holder, *prop);
        propIn(current) = prop->id;
        showCounts();
        if (engine::Node* button = part(root, "prop_btn", current)) button->setVisible(false);
        Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
    }
    showAutoSelect();
    // Moves current on for the next prop; with no place left there is nothing more to add, so the
    // list closes.
    if (!checkNextPropPos() && list->getisShow()) list->onHide();
}

// It flies in from the list, if that is open.
void LevelDialog::addPropView(engine::Node* holder, const PropInfo& prop) {
    holder->removeAll();
    const auto layout = engine::loadLayout("PropView.csb");
    // This pointer keeps the view alive between leaving the loaded layout and joining the holder.
    const engine::Ptr<engine::Widget> view = engine::find<engine::Widget>(layout, "mTouch");
    if (!view) return;
    view->removeFromParent();
    view->removeName("mAdd");
    view->setName(viewName);
    view->setAnchor({0.5f, 0.5f});
    view->setPosition(0, 0);
    view->setTouchable(false);  // a tap is meant for the place
    if (auto* cell = engine::find<engine::Widget>(view, "mBg")) cell->setTouchable(false);
    if (auto* icon = engine::find<engine::Button>(view, "mIcon")) {
        icon->setNormalPicture(prop.icon);
        icon->setSize(icon->pictureSize());
        icon->setScale(iconScale);
    }
    holder->add(view, list->order());

    const engine::Ptr<engine::Node> close = engine::find<engine::Node>(view, "mClose");
    if (list->getisShow()) {
        // The view starts over its own cell in the list and reaches the place after 0.3 seconds;
        // the close mark waits just as long, so it does not fly along.
        view->setPosition(cellOf(prop.id, holder));
        view->run(engine::moveTo(moveSeconds, {0, 0}));
        if (close) close->run(engine::sequence({engine::wait(moveSeconds), engine::showStep()}));
    } else if (close) {
        close->setVisible(true);
    }
    list->updateView(prop.id);
}

void LevelDialog::showCounts() {
    for (const ePropPos slot : slots) {
        const engine::Node* const holder = propIn(slot) != 0 ? part(root, "prop_node", slot) : nullptr;
        auto* const count = holder ? dynamic_cast<engine::Text*>(holder->findDeep("mPropNum")) : nullptr;
        if (count) count->setText("x" + std::to_string(owned(propIn(slot))));
    }
}

bool LevelDialog::removeOtherProp(int id) {
    // The place is free at once, while its view flies back to the list and removes itself after
    // 0.3 seconds. The id must not be 0, which would match the empty places.
    for (const ePropPos slot : slots) {
        if (propIn(slot) != id) continue;
        propIn(slot) = 0;
        engine::Node* const holder = part(root, "prop_node", slot);
        engine::Node* const view = holder ? holder->findName(viewName) : nullptr;
        if (!view) continue;
        if (engine::Node* close = view->findName("mClose")) close->setVisible(false);
        view->run(engine::sequence({engine::moveTo(moveSeconds, cellOf(id, holder)), engine::removeSelf()}));
        bar().removePropItem(id);
        list->updateView(id);
        return true;
    }
    return false;
}

engine::Vec2 LevelDialog::cellOf(int prop, const engine::Node* holder) const {
    return holder->fromWorldToAnchor(list->getItemPosition(prop));
}

// ---- filled by the dialog

const PropInfo* LevelDialog::getNextPropInfo() const {
    // Among the props that are owned and not yet in the bar, the lowest sortOrder wins; on a tie
    // the first one met stays. The result is null when nothing is left.
    const PropInfo* next = nullptr;
    for (const auto& [id, prop] : Singleton<TableManager>::Get()->getPropInfoList()) {
        if (bar().getPropItem(prop->id) || owned(prop->id) <= 0) continue;
        if (!next || prop->sortOrder < next->sortOrder) next = prop;
    }
    return next;
}

bool LevelDialog::checkShowAutoSelect() const {
    return bar().getSelectPropNum() < openSlots() && getNextPropInfo();
}

void LevelDialog::showAutoSelect() {
    if (autoSelect) autoSelect->setVisible(checkShowAutoSelect());
}

void LevelDialog::fillSlots() {
    // The next prop is asked for again each time, because addPropView() has put the last one into
    // the bar and so out of the choice.
    for (const PropInfo* prop = getNextPropInfo(); prop && checkNextPropPos(); prop = getNextPropInfo()) {
        addPropView(prop);
        // Without this exit getNextPropInfo() would return the same prop again, and the loop would
        // not end.
        if (!bar().getPropItem(prop->id)) return;  // the layout has no holder for it
    }
}

// ---- chosen from the list

// A place that is full gives its prop back.
void LevelDialog::showAddPropPanel(ePropPos slot) {
    if (!bar().checkPropInLevel(slot)) return;
    // The prop is noted now, at the tap, and given back when choose runs. After that the lowest
    // free place becomes current: if place 2 is empty, a tap on a full place 3 makes 2 the target.
    const auto choose = [this, before = propIn(slot)] {
        if (before != 0) removeOtherProp(before);
        checkNextPropPos();
        showAutoSelect();
    };
    if (list->getisShow()) {
        choose();
    } else {
        list->onShow(choose);
    }
}

void LevelDialog::onClick(engine::Widget* cell, engine::TouchPhase phase) {
    if (phase == engine::TouchPhase::moved) return;
    const int prop = cell->tag();
    // A new touch, a lift or a cancel stops the timer; a mere move does not. Lifting after 0.3
    // seconds counts as a tap; after 0.7 the description is open, and wasLong keeps the lift from
    // placing the prop.
    unschedule(longPress);
    const bool wasLong = std::exchange(heldLong, false);
    if (phase == engine::TouchPhase::ended && !wasLong) tapProp(prop);
    if (phase != engine::TouchPhase::began) return;
    scheduleAfterTouch(longPress, longPressSeconds, [this, prop](float) {
        list->hideOrShowDesc(false);
        list->hideOrShowDescDialog(prop, true);
        heldLong = true;
    });
}

void LevelDialog::tapProp(int id) {
    // A tap on a prop that is already placed takes it out again, so this is tried before the stock
    // is looked at.
    if (removeOtherProp(id)) {
        checkNextPropPos();
        showAutoSelect();
    } else if (owned(id) <= 0) {
        ShopDetailed::show(id);
    } else if (checkNextPropPos()) {  // not yet while the list slides in for a place that is full
        addPropView(rowOf(id));
    }
}

bool LevelDialog::touchOutsideList(const engine::Touch& touch) {
    if (list->getisShow() && !list->getRect().contains(list->fromWorld(touch.position))) {
        list->onHide();
        showAutoSelect();
    }
    return true;
}
