/*
 * Runs one slot that holds a prop by its id, with 0 for an empty slot. updateUI() puts a prop in
 * and draws it, updatePropNum() follows the number owned, and the cooldown display is driven from
 * outside through setCdPercentage(). A tap goes through onSelectProp(), which checks the battle,
 * the player's stock and the waiting time in this order before it hands the prop to PropsControl.
 * empty() brings the slot back to its first state.
 */
#include "game/ui/PropItem.h"

#include "engine/ui/Button.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/GamePrecedure.h"
#include "game/app/Singleton.h"
#include "game/basic/postMessage.h"
#include "game/battle/BattleControl.h"
#include "game/guide/GuideManager.h"
#include "game/meta/ShopDetailed.h"
#include "game/pvp/PvpControl.h"
#include "game/table/TableManager.h"
#include "game/ui/PropsControl.h"
#include "game/ui/propIcon.h"
#include "game/user/UserObj.h"

namespace {

constexpr int textOutOfMatch = 416;
constexpr int packSize = 10;
constexpr const char* addButtonName = "add";
constexpr engine::Vec2 addButtonPosition = {30, 30};

PropsControl& props() {
    return *Singleton<PropsControl>::Get();
}

}  // namespace

bool PropItem::init() {
    root = engine::loadLayout("PropItem.csb");
    if (!Node::init() || !root) return false;
    cooldown = engine::ProgressDisplay::create(nullptr, engine::ProgressDisplay::Kind::radial);
    if (engine::Node* centre = root->findName("mCenter")) centre->add(cooldown);
    icon = root->findName("mIcon");
    count = engine::find<engine::Text>(root, "Text_19");
    if (auto* panel = engine::find<engine::Widget>(root, "Panel_1")) {
        panel->onClick([this](engine::Widget*) { onSelectProp(); });
    }
    add(root);
    // Comes last, as it uses the cooldown display and the root without checking them.
    empty();
    return true;
}

void PropItem::updateUI(int id) {
    if (icon) icon->removeAll();
    // Set before updatePropNum() below, which reads the number owned for propId.
    propId = id;
    const PropInfo* prop = Singleton<TableManager>::Get()->getPropInfoById(id);
    root->setVisible(prop);
    if (!prop) return;
    if (icon) icon->add(engine::Sprite::create(propIcon(prop->icon)));
    cooldown->setPicture(engine::Sprite::create("ui/LevelDetail/Battle_prop_bg2.png"));
    cooldown->setPercent(0);
    updatePropNum();
}

void PropItem::updatePropNum() {
    const int owned = Singleton<UserObj>::Get()->getProp(propId);
    if (count) count->setText(std::to_string(owned));
    // Removed on each call, so that repeated updates don't pile up add buttons and a refilled prop
    // loses its button.
    if (icon) icon->removeName(addButtonName);
    if (owned >= 1) return;

    if (icon) {
        const auto button = engine::Button::create("ui/LevelDetail/LevelDetail_prop_add.png");
        button->setName(addButtonName);
        button->setPosition(addButtonPosition);
        button->onTouch([this](engine::Widget*, engine::TouchPhase) { onSelectProp(); });
        icon->add(button);
    }
    postMessage(MSG_PROP_USE_ALL, propId);
}

void PropItem::onSelectProp() {
    const BattleControl& battle = *Singleton<BattleControl>::Get();
    // The checkpoint counts only outside pvp; in a match isDecided is always false and the
    // player's own defeat is checked below instead.
    const bool isDecided = !battle.getIsPvp() && !Singleton<GamePrecedure>::Get()->getIncheckPoint();
    if (!battle.isBorning() || isDecided) return;
    if (battle.getIsPvp() && Singleton<PvpControl>::Get()->getIsDead()) {
        props().showNoticeText(Singleton<TableManager>::Get()->getText(textOutOfMatch));
        return;
    }
    // Asked before the waiting time, so a pack is offered even while the prop still cools down. An
    // empty slot has nothing to offer.
    if (Singleton<UserObj>::Get()->getProp(propId) <= 0) {
        if (propId != 0) offerPack();
        return;
    }
    if (props().checkIsCdTime(propId)) return;
    props().setProp(propId, false);
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
}

void PropItem::offerPack() const {
    for (const auto& [id, pack] : Singleton<TableManager>::Get()->getItemBuyList()) {
        // Only packs of ten count; without one for this prop the tap does nothing.
        if (pack->propId == propId && pack->count == packSize) ShopDetailed::show(propId);
    }
}

void PropItem::setCdPercentage(float percent) {
    cooldown->setPercent(percent);
}

ePropType PropItem::getItemType() const {
    const PropInfo* prop = Singleton<TableManager>::Get()->getPropInfoById(propId);
    return prop ? static_cast<ePropType>(prop->type) : EPROP_TYPE_None;
}

void PropItem::update(engine::Object*) {
    const float wait = cooldown->percent();  // a new count doesn't end it
    // Sets the cooldown back to 0, so a veil at 40 percent would vanish here if it weren't put
    // back afterwards.
    updateUI(propId);
    cooldown->setPercent(wait);
}

void PropItem::cleanData() {
    if (propId != 0 && !Singleton<BattleControl>::Get()->getIsPvp()) {
        // Has to come before empty(), which sets propId to 0.
        Singleton<UserObj>::Get()->cleanPropItem(propId);
    }
    empty();
}

void PropItem::empty() {
    propId = 0;
    if (icon) icon->removeAll();
    if (count) count->setText("0");
    cooldown->setPercent(0);
    root->setVisible(false);
}
