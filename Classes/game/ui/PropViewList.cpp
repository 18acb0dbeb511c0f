/*
 * Shows a sliding panel with a cell for each prop in the table that could be built, and a popup
 * that describes a single prop. onShow() brings the cells up to date through refreshData() and
 * slides the panel in; onHide() slides it back. The cells are built once, kept by prop id and
 * afterwards only filled again by initCell(), which also serves updateView() for a single prop. A
 * touch on a cell is passed on to a LevelDialog.
 */
#include "game/ui/PropViewList.h"

#include "engine/stage/Actions.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/ui/dialogs/LevelDialog.h"
#include "game/ui/propIcon.h"
#include "game/user/UserObj.h"

namespace {

constexpr float slideSeconds = 0.3f;

template <class T>
T* child(const engine::Node* parent, const char* name) {
    // Gives null for a missing parent, a missing name or a node of another type, so callers need
    // just one check.
    return parent ? dynamic_cast<T*>(parent->findName(name)) : nullptr;
}

const PropInfo* propOf(int id) {
    return Singleton<TableManager>::Get()->getPropInfoById(id);
}

}  // namespace

bool PropViewList::init() {
    root = engine::loadLayout("PropViewList.csb");
    list = child<engine::ListView>(root, "mListView");
    // A layout that can't be loaded ends here too, since child() then gives no list; root is not
    // used before this check.
    if (!Node::init() || !list) return false;
    popup = root->findName("mDesDialog");
    description = root->findName("mDescription");
    root->setAnchor({1, 0.5f});
    add(root);
    return true;
}

void PropViewList::refreshData() {
    // The first call builds the cells from the table, later ones fill the existing cells again.
    if (cells.empty()) {
        for (const auto& [id, prop] : Singleton<TableManager>::Get()->getPropInfoList()) addCell(*prop);
        return;
    }
    for (const auto& [id, cell] : cells) initCell(cell, propOf(id));
}

void PropViewList::addCell(const PropInfo& prop) {
    const auto layout = engine::loadLayout("PropView.csb");
    // Held by a Ptr, because between removeFromParent() and append() no parent keeps the cell.
    const engine::Ptr<engine::Widget> cell = child<engine::Widget>(layout, "mTouch");
    if (!cell) return;
    cell->removeFromParent();
    cell->setAnchor({0.5f, 0.5f});
    initCell(cell, &prop);
    cells[prop.id] = cell;
    list->append(cell);
}

// Runs again on cells already in use, so each state is set both ways: a prop that was used up gets
// back its bright icon and loses its plus once some are owned.
void PropViewList::initCell(engine::Widget* cell, const PropInfo* prop) {
    if (!cell || !prop) return;
    const int owned = Singleton<UserObj>::Get()->getProp(prop->id);
    cell->setTag(prop->id);
    cell->onTouch([](engine::Widget* sender, engine::TouchPhase phase) {
        auto* dialog = dynamic_cast<LevelDialog*>(Window::Create("LevelDialog.csb"));
        if (dialog) dialog->onClick(sender, phase);
    });

    if (auto* background = child<engine::Button>(cell, "mBg")) {
        background->setSwallowing(false);
        // Dim while PropsControl already has an item for this prop.
        background->setBright(!Singleton<PropsControl>::Get()->getPropItem(prop->id));
    }
    if (auto* icon = child<engine::Button>(cell, "mIcon")) {
        icon->setPictures(propIcon(prop->icon), "", propIcon(prop->icon, true));
        icon->setSize(icon->pictureSize());
        icon->setScale(1);
        icon->setBright(owned != 0);
    }
    if (auto* count = child<engine::Text>(cell, "mPropNum")) count->setText("x" + std::to_string(owned));
    if (engine::Node* plus = cell->findName("mAdd")) plus->setVisible(owned == 0);
}

void PropViewList::updateView(int id) {
    initCell(getItemView(id), propOf(id));
}

void PropViewList::updateItem(engine::Object*, int id) {
    updateView(id);
}

engine::Widget* PropViewList::getItemView(int id) const {
    const auto cell = cells.find(id);
    return cell == cells.end() ? nullptr : cell->second.get();
}

engine::Vec2 PropViewList::getItemPosition(int id) const {
    const engine::Widget* cell = getItemView(id);
    const engine::Node* background = cell ? cell->findName("mBg") : nullptr;
    // The background's position is relative to the cell, so the cell converts it. Without a cell
    // or background the result is the default Vec2.
    return background ? cell->toWorld(background->position()) : engine::Vec2();
}

engine::Rect PropViewList::getRect() const {
    return root->boundingBox();
}

// ---- opening and closing

void PropViewList::onShow(std::function<void()> whenOpen) {
    refreshData();
    setVisible(true);
    hideOrShowDesc(true);
    shown = true;
    showBornAnimation(std::move(whenOpen));
}

void PropViewList::onHide() {
    shown = false;
    hideOrShowDesc(false);
    showBackAnimation();
    if (popup) popup->setVisible(false);
}

void PropViewList::showBornAnimation(std::function<void()> whenOpen) {
    // The root is anchored at its right edge, so at 0 a panel 300 wide lies from -300 to 0, and
    // the slide takes it to 0 to 300. moveBy() is relative: without a fixed start an interrupted
    // slide would shift the place where the next one ends.
    setPosition(0, 0);
    stopActions();
    const auto slide = engine::easeElasticInOut(engine::moveBy(slideSeconds, {root->size().width, 0}));
    run(whenOpen ? engine::sequence({slide, engine::call(std::move(whenOpen))}) : slide);
}

void PropViewList::showBackAnimation() {
    // Starts from the fully open place, even if the opening slide was not finished.
    setPosition(root->size().width, 0);
    stopActions();
    run(engine::easeElasticInOut(engine::moveBy(slideSeconds, {-root->size().width, 0})));
}

// ---- descriptions

void PropViewList::hideOrShowDesc(bool show) {
    if (description) description->setVisible(show);
    // Hidden in both cases: showing the general description must not bring back the popup of a
    // prop looked at earlier.
    if (popup) popup->setVisible(false);
}

void PropViewList::hideOrShowDescDialog(int id, bool show) {
    const PropInfo* prop = propOf(id);
    // Only showing needs a known prop; hiding works with any id, and prop, which may then be null,
    // is not read.
    if (!popup || (show && !prop)) return;
    if (show) {
        if (auto* icon = child<engine::Sprite>(popup, "Icon_blb_small_2")) {
            icon->setPicture(propIcon(prop->icon));
        }
        if (auto* name = child<engine::Text>(popup, "Text_1")) name->setText(prop->propName);
        if (auto* text = child<engine::Text>(popup, "Text_2")) text->setText(prop->propDesc);
    }
    popup->setVisible(show);
}
