/*
 * Draws the props of the prop table as cells in a four-column grid and describes one of them in a
 * separate panel. Entering the window and receiving a message both rebuild the whole grid, after
 * which the panel shows the first prop of the table again. Cells report a tap through a callback,
 * which fills the panel and takes the frame off the other cells.
 */
#include "game/ui/dialogs/BackPackDialog.h"

#include "engine/ui/Find.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ui/PageFunction.h"
#include "game/table/TableManager.h"
#include "game/ui/dialogs/BackPropInfoNode.h"
#include "game/user/UserObj.h"

namespace {

constexpr int columns = 4;
constexpr engine::Vec2 firstCell{170, 265};
constexpr engine::Size gap{90, 30};

}  // namespace

BackPackDialog::BackPackDialog() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_PROP_USER_DATA, this);
}

bool BackPackDialog::init() {
    engine::Node* const root = loadUI("ui/backpackDialog.csb");
    if (!root) return false;
    mItemPanel = engine::find<engine::Node>(root, "ItemPanel");
    mDescription = engine::find<engine::Node>(root, "Panel_Desc");
    // Later methods use both panels without a check, so init has to fail here if one is missing.
    if (!mItemPanel || !mDescription) return false;
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void BackPackDialog::onEnter() {
    ActionWindow::onEnter();
    refreshUI();
}

void BackPackDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name != "onBack") return;
    setShow(false);
    // A cell that offers its prop for sale registers for this message; leaving the backpack ends
    // that wait.
    Singleton<MessageManager>::Get()->removeMessageHandler(MSG_AFTER_BUY_DIAMOND);
    Singleton<PageFunction>::Get()->gotoFunction(PAGE_SELECT_WORLD);
}

void BackPackDialog::onReceiveMassage(GameMessage*) {
    refreshUI();
}

void BackPackDialog::refreshUI() {
    mItemPanel->removeAll();
    const auto props = Singleton<TableManager>::Get()->getPropInfoList();
    int place = 0;
    for (const auto& [id, prop] : props) {
        const auto cell = BackPropInfoNode::create(prop->id, Singleton<UserObj>::Get()->getProp(prop->id));
        const int column = place % columns, line = place / columns;
        // Counted before the null check, so a cell that can't be made leaves a gap and the others
        // keep their places.
        ++place;
        if (!cell) continue;
        const engine::Size size = cell->getNodeSize();
        cell->setPosition(firstCell.x + static_cast<float>(column) * (size.width + gap.width),
                          firstCell.y - static_cast<float>(line) * (size.height + gap.height));
        cell->setPropTouchCallback([this](int propId) { onShowPropDescCallback(propId); });
        mItemPanel->add(cell);
    }
    onShowPropDescCallback(props.empty() ? 0 : props.begin()->second->id);
}

void BackPackDialog::onShowPropDescCallback(int propId) {
    closeOhterSelectFrame(propId);
    const PropInfo* const prop = Singleton<TableManager>::Get()->getPropInfoById(propId);
    const auto show = [&](const char* label, const std::string PropInfo::*text) {
        auto* const widget = engine::findBelow<engine::Text>(mDescription, label);
        if (!widget) return;
        // An id without a prop hides the label, so the text of the previous prop doesn't linger.
        widget->setVisible(prop);
        if (prop) widget->setText(prop->*text);
    };
    show("ItemName", &PropInfo::propName);
    show("ItemDesc", &PropInfo::propDesc);
    show("ItemDesc2", &PropInfo::useHint);
    if (auto* const icon = engine::findBelow<engine::Picture>(mDescription, "ItemIcon")) {
        icon->setVisible(prop);
        if (prop) icon->setPicture(prop->icon);
    }
}

void BackPackDialog::closeOhterSelectFrame(int propId) {
    for (const engine::Ptr<engine::Node>& child : mItemPanel->childrenInOrder()) {
        auto* const cell = dynamic_cast<BackPropInfoNode*>(child.get());
        if (cell && cell->getPropID() != propId) cell->hideSelectFrame();
    }
}
