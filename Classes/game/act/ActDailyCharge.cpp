/*
 * Shows the daily recharge stage that ActControl has chosen, with its progress, status and
 * presents; init prepares the slots and then fills them through onShow.
 */
#include "game/act/ActDailyCharge.h"

#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

namespace {
constexpr int slots = 7;
}

bool ActDailyCharge::init() {
    if (!load("ui/ActDailyCharge.csb")) return false;
    for (int i = 0; i < slots; ++i) {
        auto* const slot = engine::find<engine::Node>(mRoot, formatText("Node_%d", i));
        if (!addSlot(slot, slot)) return false;
    }
    onShow();
    return true;
}

void ActDailyCharge::onShow() {
    const ActControl& control = *Singleton<ActControl>::Get();
    const RechargeData* const stage = Singleton<TableManager>::Get()->getRechargeData(control.getDailyId());
    // Without a row for the id, the page keeps what it showed before.
    if (!stage) return;
    showProgress(*stage, control.getDailyCount(), "GoldNum_1", "GoldNum_2");
    showStatus(stage->getIsGet());
    fillSlots(stage->getReward());
}
