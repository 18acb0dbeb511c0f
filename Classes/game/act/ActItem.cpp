/*
 * Puts a tab in the place of a node from the layout and shows its state. initWithNode must come
 * first, as it finds the parts that the other methods change. The pictures come from a table by
 * activity type, and the dot follows the marks in ActControl.
 */
#include "game/act/ActItem.h"

#include "engine/ui/Find.h"
#include "game/act/ActControl.h"
#include "game/app/Singleton.h"
#include "game/basic/ui/showDot.h"

namespace {

constexpr const char* plainBackground = "ui/ranking/ranking_bg-4.png";

struct Look {
    int type;
    const char* title;
    const char* chosenBackground = nullptr;  // none: always as the layout has it
};
constexpr Look looks[] = {
    {ACT_FIRST_CHARGE, "ui/act/act_tcjl.png", "ui/Recharge/act_btn_1.png"},
    {ACT_DAILY_CHARGE, "ui/act/act_mrch.png"},
    {ACT_RECHARGE, "ui/act/act_ljcz.png", "ui/Recharge/act_btn_3.png"},
    {ACT_MAIL, "ui/act/act_yj.png"},
};

const Look* lookOf(int type) {  // null: the layout's own
    for (const Look& look : looks) {
        if (look.type == type) return &look;
    }
    return nullptr;
}

}  // namespace

void ActItem::initWithNode(engine::Node* node) {
    // Holds the node while it has no parent. Its parent, position and anchor are read before it is
    // moved, as the tab takes them over.
    mNode = node;
    engine::Node* const parent = node->parent();
    setPosition(node->position());
    setAnchor(node->anchor());
    node->removeFromParent();
    node->setPosition(0, 0);
    add(node);
    // The old drawing order keeps the tab at the same depth among its neighbours.
    parent->add(this, node->order());

    mBackground = engine::findBelow<engine::Picture>(node, "Image_6");
    mTitle = engine::findBelow<engine::Sprite>(node, "Sprite_1");
    const Look* const look = lookOf(mType);
    if (mTitle && look) mTitle->setPicture(look->title);
    updateUI();
    setSelect(false);
}

void ActItem::updateUI() {
    if (!mTitle) return;
    const bool isWaiting = Singleton<ActControl>::Get()->checkActCanGetByType(mType);
    showDot(*mTitle, isWaiting, {mTitle->size().width, mTitle->size().height});
}

void ActItem::setSelect(bool selected) {
    mNode->setScaleX(selected ? 1.05f : 0.9f);
    const Look* const look = lookOf(mType);
    // Daily recharge and mail have no second background, so only their width shows the choice.
    if (!mBackground || !look || !look->chosenBackground) return;
    mBackground->setPicture(selected ? look->chosenBackground : plainBackground);
}
