/*
 * Waits out a half-second countdown, then dims the screen and shows the dialog with the current
 * row's text. From then on each tap moves on one row until none is left; that tap unlocks the
 * close button, which reports the step as done. If the layout can't be loaded, init still
 * succeeds: the screen is only dimmed, and the first tap ends the step.
 */
#include "game/guide/DescGuideLayer.h"

#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/app/Singleton.h"
#include "game/basic/TimeCalculator.h"
#include "game/table/TableManager.h"

namespace {

constexpr const char* delay = "DescGuideLayerWait";  // goes on while the battle is paused
constexpr int pageTag = 455, hintTag = 289;
constexpr int panelTags[] = {134, 341, 62, 478};

}  // namespace

bool DescGuideLayer::init() {
    if (!BaseGuideLayer::init()) return false;
    countdowns().createTimeCalcultor(delay, 0.5f);
    const auto dialog = engine::loadLayout("GuideDescDialog.csb");
    if (!dialog) return true;
    dialog->setVisible(false);
    add(dialog, fogOrder + 1);
    mDialog = dialog;
    mPage = dynamic_cast<engine::Text*>(dialog->findTag(pageTag));
    mTapHint = dynamic_cast<engine::Text*>(dialog->findTag(hintTag));
    mClose = engine::find<engine::Button>(dialog, "Button_3");
    if (mClose) {
        mClose->onClick([this](engine::Widget*) { reportDone(); });
        mClose->setTouchable(false);
        mClose->setBright(false);
    }
    return true;
}

// The end of a battle takes the countdown away.
void DescGuideLayer::update(float) {
    if (mFog || countdowns().getTimeLeft(delay) > 0) return;
    countdowns().removeTimeCalcultor(delay);
    open();
}

void DescGuideLayer::open() {
    showFog(0);
    mTurnsPages = true;
    if (!mDialog) return;
    mDialog->setVisible(true);
    loadGuideType();
    showPage();
}

void DescGuideLayer::loadGuideType() {
    // open has just shown the dialog, so type 0 hides it again, and onTapped then takes the first
    // tap as the end.
    if (mGuideType == 0) return mDialog->setVisible(false);
    for (const int tag : panelTags) {
        if (engine::Node* const panel = mDialog->findTag(tag)) panel->setVisible(tag == mGuideType);
    }
}

void DescGuideLayer::showPage() {
    if (mPage) mPage->setText(Singleton<TableManager>::Get()->getText(currentRow()->getGuideTextID()));
}

void DescGuideLayer::onTapped() {
    if (!mTurnsPages) return;
    // mClose is set only from a loaded dialog, so testing it first keeps a null mDialog from being
    // read.
    const bool canBeClosed = mClose && mDialog->isVisible();
    // From index 0 with three rows, two taps show rows two and three, and the third falls through
    // to unlock the button.
    if (canBeClosed && ++mIndex < mRows.size()) return showPage();
    mTurnsPages = false;
    if (!canBeClosed) return reportDone();  // nothing to read, and no button that could end it
    if (mTapHint) mTapHint->setVisible(false);
    mClose->setTouchable(true);
    mClose->setBright(true);
}

void DescGuideLayer::onGuideCallback() {
    doExtraAction();
    BaseGuideLayer::onGuideCallback();
}
