/*
 * Fills the page that rewards recharging with the dates, the progress, the state of the buttons
 * and a scrolling row of reward cells. init loads the layout once and then calls onShow, which
 * updateInfo of the base class runs again for a refresh. Each run looks up the present stage by
 * the id that ActControl holds, so the page keeps no copy that could grow stale.
 */
#include "game/act/ActRecharge.h"

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/act/giftThings.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/splitStr.h"
#include "game/table/TableManager.h"

namespace {

constexpr int textFromTo = 704;

// "0#20200101000000" is shown as 2020-01-01, anything else as it is.
std::string dateOf(const std::string& time) {
    // Only the length is tested, not whether these are digits. It keeps the three substr calls
    // within the string.
    constexpr size_t wholeTime = 14;
    const std::vector<std::string> parts = splitStr(time, "#");
    if (parts.size() != 2 || parts[1].size() < wholeTime) return time;
    return parts[1].substr(0, 4) + "-" + parts[1].substr(4, 2) + "-" + parts[1].substr(6, 2);
}

}  // namespace

bool ActRecharge::init() {
    if (!load("ui/ActRecharge.csb")) return false;
    auto* const board = engine::find<engine::Node>(mRoot, "Sprite_118");
    if (!board) return false;
    addFigure(board, "fla_LeiJiCZ", {600, 235});
    onShow();
    return true;
}

void ActRecharge::onShow() {
    const ActControl& control = *Singleton<ActControl>::Get();
    const RechargeData* const stage =
        Singleton<TableManager>::Get()->getRechargeData(control.getRechargeId());
    // Without a row for the id the page stays as it was.
    if (!stage) return;
    showTime(*stage);
    showProgress(*stage, control.getRechargeCount(), "GoldNum_2", "GoldNum_1");
    showStatus(stage->getIsGet());
    showReward(stage->getReward());
}

void ActRecharge::showTime(const RechargeData& stage) {
    auto* const text = engine::find<engine::Text>(mRoot, "TextOpenTime");
    if (!text) return;
    text->setText(formatText(Singleton<TableManager>::Get()->getText(textFromTo),
                             dateOf(stage.getStartTime()), dateOf(stage.getEndTime())));
}

void ActRecharge::showReward(int giftId) {
    constexpr float gap = 88;
    auto* const view = engine::find<engine::ScrollView>(mRoot, "ScrollView_1");
    if (!view) return;
    // onShow can run many times, so the old cells must go first or the rows would pile up.
    view->removeAll();
    const std::vector<GiftThing> things = giftThings(giftId);
    // Three things make a container 264 wide, with cells at 44, 132 and 220.
    view->container()->setSize({gap * static_cast<float>(things.size()), view->size().height});
    float x = gap / 2;
    for (const GiftThing& thing : things) {
        const auto cell = createRowNode(thing);
        // A cell that fails to load ends the row; those before it stay.
        if (!cell) return;
        cell->setPosition(x, view->size().height);
        view->add(cell);
        x += gap;
    }
}

engine::Ptr<engine::Node> ActRecharge::createRowNode(const GiftThing& thing) {
    const auto cell = engine::loadLayout("ui/ItemNode.csb");
    if (!cell) return nullptr;
    showGiftThing(cell, thing);
    cell->setScale(0.5f);
    return cell;
}
