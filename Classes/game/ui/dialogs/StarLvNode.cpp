/*
 * Shows the star goals of the level, each with its text and a mark for met or not met. create
 * loads the layout once; resetStarStr must be called again whenever the results change, as it
 * copies them from BalanceControl.
 */
#include "game/ui/dialogs/StarLvNode.h"

#include "engine/core/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "game/app/Singleton.h"
#include "game/balance/BalanceControl.h"

engine::Ptr<StarLvNode> StarLvNode::create() {
    auto panel = engine::make<StarLvNode>();
    if (!panel) engine::log("[trace]StarLvNode init failed");
    return panel;
}

// The layout counts from the left edge of the window, the panel stands in its middle.
bool StarLvNode::init() {
    mRoot = engine::loadLayout("ui/StarLvNode.csb");
    if (!mRoot) return false;
    // In a window 1000 wide the layout is moved to -500, so its left edge meets the window's.
    mRoot->setX(-engine::Stage::get().windowSize().width / 2);
    add(mRoot);
    return Node::init();
}

void StarLvNode::resetStarStr() {
    constexpr int rows = 3;
    const BalanceControl::StarList& stars = Singleton<BalanceControl>::Get()->getStarList();
    setVisible(!stars.empty());
    auto star = stars.begin();
    for (int row = 1; row <= rows; ++row) {
        // The parts are numbered from 1. Goals past the third have no row, and rows without a goal
        // are hidden.
        auto* const text = engine::find<engine::Text>(mRoot, "mLevelLabel" + std::to_string(row));
        auto* const mark = engine::find<engine::Sprite>(mRoot, "Sprite_" + std::to_string(row));
        const bool isUsed = star != stars.end();
        if (text) text->setVisible(isUsed);
        if (mark) mark->setVisible(isUsed);
        // Past the last goal the iterator must be neither read nor advanced.
        if (!isUsed) continue;
        if (text) text->setText(star->second->getStarText());
        if (mark) {
            const bool isMet = star->second->getEndTag() == BaseStar::achieved;
            mark->setPicture(isMet ? "ui/Result/Pve_get.png" : "ui/Result/Pve_Notget.png");
        }
        ++star;
    }
}
