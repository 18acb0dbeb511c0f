/*
 * Shows the present for the first recharge and lets the charge button move with an animated
 * figure. init loads the layout, gathers the slots, hangs the button into the figure and only then
 * calls onShow, whose status also starts or stops the movement.
 */
#include "game/act/ActFirstCharge.h"

#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

namespace {
constexpr int slots = 7;
}

bool ActFirstCharge::init() {
    if (!load("ui/ActFirstCharge.csb")) return false;
    for (int i = 0; i < slots; ++i) {
        auto* const slot = engine::find<engine::Node>(mRoot, formatText("Sprite_%d", i));
        if (!addSlot(slot, engine::find<engine::Node>(slot, formatText("Node_%d", i)))) return false;
    }
    addFigure(mRoot, "fla_scjl_ADDITIVE", {-140, 70})->setBlend(engine::Blend::additive);
    hangUpButton(addFigure(mRoot, "fla_scjl", {-100, 80}));
    onShow();
    return true;
}

// It hangs in a figure that hangs in the big one.
void ActFirstCharge::hangUpButton(const engine::Skeleton* figure) {
    const engine::Bone* const holder = figure->bone("guge_AnNiu");
    mButtonFigure = holder ? holder->skeleton() : nullptr;
    // If a bone or the inner figure is missing, the button stays where the layout put it.
    engine::Bone* const hook = mButtonFigure ? mButtonFigure->bone("scjl_scjl") : nullptr;
    if (!hook) return;
    // From here on its place is relative to the bone.
    mCharge->setPosition(0, 0);
    hook->setPicture(mCharge, 0);
}

void ActFirstCharge::onShow() {
    const TableManager& tables = *Singleton<TableManager>::Get();
    const RechargeData* const stage = tables.getRechargeData(Singleton<ActControl>::Get()->getFirstId());
    if (!stage || !tables.getGiftAward(stage->getReward())) return;
    fillSlots(stage->getReward());
    showStatus(stage->getIsGet());
}

void ActFirstCharge::showStatus(int status) {
    // Runs first, because the brightness of the button is read afterwards to decide whether the
    // figure moves.
    RechargePage::showStatus(status);
    if (!mButtonFigure) return;
    mCharge->isBright() ? mButtonFigure->resumeMovement() : mButtonFigure->pauseMovement();
}
