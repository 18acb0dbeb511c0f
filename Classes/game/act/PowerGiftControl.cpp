#include "game/act/PowerGiftControl.h"

#include <algorithm>

#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/net/NetManager.h"
#include "game/ui/dialogs/PowerDialog.h"

// It enters by itself, so that its timer runs in every scene.
PowerGiftControl::PowerGiftControl() {
    onEnter();
    schedule("updateTime", 1, [this](float seconds) { updateTime(seconds); });
}

// Without a connection nobody knows the hours.
void PowerGiftControl::open() {
    constexpr int textNoSnack = 9001, textNoFreeEnergy = 9002;
    if (mIsOpen == 1) {
        sendGetPowerActivityDataRqst();
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_POWER);
    } else if (Singleton<NetManager>::Get()->checkConnect()) {
        GenerlDialog::tell(text(mActID == 1 ? textNoSnack : textNoFreeEnergy));
    }
}

// What has run out rests until the server tells the next hours.
void PowerGiftControl::updateTime(float seconds) {
    const int passed = static_cast<int>(seconds);
    if (mActEndTime > 0 && (mActEndTime -= passed) < 1) sendGetPowerActivityDataRqst();
    if (mActStartTime <= 0) return;
    mActStartTime = std::max(mActStartTime - passed, 0);
    if (mActStartTime == 0) sendGetPowerActivityDataRqst();
    if (!mPowerDialogPtr) return;
    mPowerDialogPtr->getTimeLabel()->setText(formatText("%02d:%02d", mActStartTime / 60, mActStartTime % 60));
}
