/*
 * Gives the recharge pages their shared parts: the two buttons, the progress display and the
 * reward slots. A page calls load first, since the other methods use the nodes found there, and
 * registers its slots with addSlot before fillSlots can show anything. Clicks on both buttons end
 * in _onMenuAction, which either claims the reward through ActProxy or leads to the shop.
 */
#include "game/act/RechargePage.h"

#include <algorithm>

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Text.h"
#include "game/act/ActPanel.h"
#include "game/act/giftThings.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/PageFunction.h"
#include "game/table/RechargeActivityTable.h"

bool RechargePage::load(const char* layout) {
    const auto root = engine::loadLayout(layout);
    mGet = engine::find<engine::Button>(root, "GetBtn");
    mCharge = engine::find<engine::Button>(root, "ChargeBtn");
    // Both pictures lie inside the charge button, so finding them also stands for finding the
    // button.
    mToShop = engine::find<engine::Node>(mCharge, "BtnSprite_0");
    mTaken = engine::find<engine::Node>(mCharge, "BtnSprite_1");
    if (!mGet || !mToShop || !mTaken) return false;
    for (engine::Button* const button : {mGet, mCharge.get()}) {
        button->onClick([this](const engine::Widget* sender) { _onMenuAction(sender); });
    }
    // Set only after the checks, so a failed load leaves it null. It is a plain pointer to a node
    // that the page holds through add.
    mRoot = root;
    add(root);
    return true;
}

engine::Skeleton* RechargePage::addFigure(engine::Node* parent, const char* name, engine::Vec2 position) {
    const auto figure = engine::Skeleton::create(name);
    figure->setPosition(position);
    figure->play("play");
    parent->add(figure);
    return figure;
}

void RechargePage::_onMenuAction(const engine::Widget* sender) {
    if (!sender) return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    ActControl& control = *Singleton<ActControl>::Get();
    // The callback name comes from the layout, so a button renamed there does nothing here.
    if (sender->callbackName() == "onGet") {
        control.getActProxy()->sendReceiveActivityReward(mType);
    } else if (sender->callbackName() == "onCharge") {
        if (ActPanel* const window = control.getActPanel()) window->setShow(false);
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
    }
}

void RechargePage::showStatus(int status) {
    // A status outside the known range leaves the buttons as they are. When the stage is ready
    // only the get button shows; when it is taken the charge button stays visible, but dim,
    // untouchable and with its other picture.
    if (status < STAGE_TAKEN || status > STAGE_NOT_REACHED) return;
    mGet->setVisible(status == STAGE_READY);
    mCharge->setVisible(status != STAGE_READY);
    mCharge->setBright(status != STAGE_TAKEN);
    mCharge->setTouchable(status != STAGE_TAKEN);
    mToShop->setVisible(status != STAGE_TAKEN);
    mTaken->setVisible(status == STAGE_TAKEN);
}

void RechargePage::showProgress(const RechargeData& stage, int count, const char* countLabel,
                                const char* missingLabel) {
    // With a target of 200 and a count of 50 the bar stands at 25 and 150 are missing. With a
    // count of 250 the bar gets 125, while the missing number stops at 0. A target of 0 counts as
    // full and avoids the division.
    const int target = stage.getRechargeNum();
    if (auto* const bar = engine::find<engine::LoadingBar>(mRoot, "LoadingBar_1")) {
        bar->setPercent(target > 0 ? static_cast<float>(count * 100.0 / target) : 100);
    }
    for (const auto& [label, number] :
         {std::pair(countLabel, count), {missingLabel, std::max(target - count, 0)}}) {
        if (auto* const text = engine::find<engine::Text>(mRoot, label))
            text->setText(std::to_string(number));
    }
}

// ---- The reward

bool RechargePage::addSlot(engine::Node* slot, engine::Node* place) {
    // Slots are filled in the order in which they are added, and stay hidden until then.
    if (!slot || !place) return false;
    slot->setVisible(false);
    mSlots.push_back({slot, place});
    return true;
}

void RechargePage::fillSlots(int giftId) {
    const std::vector<GiftThing> things = giftThings(giftId);
    // An unknown or empty gift leaves the slots as they were.
    if (things.empty()) return;
    for (size_t i = 0; i < mSlots.size(); ++i) {
        // With four slots and two things, the last two slots are hidden, which also clears what a
        // longer reward showed before.
        mSlots[i].slot->setVisible(i < things.size());
        if (i < things.size()) showGiftThing(mSlots[i].place, things[i]);
    }
}
