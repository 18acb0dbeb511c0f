/*
 * Shows whether the free gift is still to come, ready or over, as read from PowerGiftControl.
 * onShow() registers the dialog there and redraws everything, and it runs again at a refresh, so
 * it must bear repetition. The figure is made before the state, which plays on it; onClose()
 * withdraws the pointer.
 */
#include "game/ui/dialogs/PowerDialog.h"

#include "engine/ui/Find.h"
#include "game/act/PowerGiftControl.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/table/TableManager.h"

namespace {

constexpr int powerForLevels = 1;  // the activity; others give energy for matches
constexpr int textSnack = 9005, textEnergy = 9006;
constexpr int eatenUp = 74;  // frame

PowerGiftControl& gift() {
    return *Singleton<PowerGiftControl>::Get();
}

}  // namespace

bool PowerDialog::init() {
    engine::Node* const root = loadUI("ui/PowerDialog.csb");
    if (!root) return false;
    mButton = engine::find<engine::Widget>(root, "BtnPower");
    mTimeLabel = engine::find<engine::Text>(mButton, "mTimeLabel");
    mTake = engine::find<engine::Node>(mButton, "Sprite_1");
    mTaken = engine::find<engine::Node>(mButton, "Sprite_2");
    mTitle = engine::find<engine::Text>(root, "mTitleText_1");
    mHolder = engine::find<engine::Node>(root, "Node_5");
    if (!mTimeLabel || !mTake || !mTaken || !mTitle || !mHolder) return false;
    onLocateClickCallback(root);
    return true;
}

void PowerDialog::onShow() {
    gift().setPowerDialogPtr(this);
    showFigure();
    showState();
}

void PowerDialog::onClose() {
    gift().setPowerDialogPtr(nullptr);
}

void PowerDialog::showFigure() {
    const bool snack = gift().getActID() == powerForLevels;
    // A refresh would otherwise leave the old figure in the holder beside the new one.
    if (mFigure) mFigure->removeFromParent();
    mFigure = engine::Skeleton::create(snack ? "fla_mianbao" : "fla_tili");
    mHolder->add(mFigure);
    mTitle->setText(Singleton<TableManager>::Get()->getText(snack ? textSnack : textEnergy));
}

void PowerDialog::showState() {
    const int wait = gift().getActStartTime();
    const bool waiting = wait > 0;
    // The controller's getIsGet() of 1 goes with a gift ready to take, while this dialog's own
    // mIsGet of 1 means just taken.
    const bool takeable = !waiting && gift().getIsGet() == 1 && gift().getActEndTime() > 0;
    const bool over = !waiting && !takeable;
    mTimeLabel->setVisible(waiting);
    // Minutes and seconds without hours: 125 gives 02:05, 3725 gives 62:05.
    mTimeLabel->setText(formatText("%02d:%02d", wait / 60, wait % 60));
    mButton->setBright(takeable);
    mTake->setVisible(takeable);
    mTaken->setVisible(over);
    if (!over) return;
    mFigure->play("play");
    // A gift taken earlier shows its end at once; one just taken plays through. mIsGet then falls
    // back to 0, so the next refresh goes straight to the end.
    if (mIsGet == 0) mFigure->showFrame(eatenUp);
    mIsGet = 0;
}

void PowerDialog::onMenuItemAction(std::string name, engine::Widget*) {
    if (name == "onClose") setShow(false);
    if (name == "onPower") gift().sendReceivePowerEnergyRqst();
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onClose" ? EFFECT_BACK : EFFECT_CLICK, false);
}
