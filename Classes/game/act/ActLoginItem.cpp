/*
 * Fills one card of the sign-in row and turns a tap on it into a claim request. The parts of the
 * layout are looked up once in init, after which updateInfo may be called any number of times,
 * each time for another day. A tap takes two steps: the button's callback notes in mPressed
 * whether the touch ended there, and onTouch, which the table triggers afterwards, sends the
 * request only if that note is set.
 */
#include "game/act/ActLoginItem.h"

#include "engine/core/Log.h"
#include "engine/ui/Find.h"
#include "engine/ui/Layouts.h"
#include "game/act/ActControl.h"
#include "game/act/giftThings.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"
#include "game/guide/GuideManager.h"
#include "game/table/TableManager.h"

namespace {

constexpr engine::Vec2 middle = {90, 211};

void endGuide() {
    Singleton<GuideManager>::Get()->unRegistGuideMessage(false);
    engine::log("[GUIDE]### END to get Fuli message");
}

}  // namespace

bool ActLoginItem::init() {
    const auto card = engine::loadLayout("ui/ActLoginAwardItem.csb");
    if (!card) return false;
    card->setPosition(middle);
    add(card);
    mDay = engine::find<engine::Text>(card, "Text_1");
    mName = engine::find<engine::Text>(card, "Text_18_0");
    mThing = engine::find<engine::Node>(card, "ProjectNode_1");
    mClaimableImage = engine::find<engine::Node>(card, "Image_47");
    mNotYetImage = engine::find<engine::Node>(card, "Image_47_1");
    mClaimedImage = engine::find<engine::Node>(card, "Image_47_0");
    mButton = engine::find<engine::Widget>(card, "Button_3");
    if (!mDay || !mName || !mThing || !mClaimableImage || !mNotYetImage || !mClaimedImage || !mButton)
        return false;
    // The label's own text is the format for the day. It is kept before updateInfo overwrites it,
    // so a reused card can be formatted again.
    mDayFormat = mDay->text();
    // The touch has to reach the table behind the button as well, because the table's report is
    // what leads to onTouch.
    mButton->setSwallowing(false);
    mButton->onTouch(
        [this](engine::Widget* sender, engine::TouchPhase phase) { onBtnClickCallBack(sender, phase); });
    return true;
}

void ActLoginItem::updateInfo(int day, bool claimed, bool reached, int giftId) {
    mDay->setText(formatText(mDayFormat, day));
    // Claimed wins over reached: a day that is both shows as CLAIMED and loses its button.
    showState(claimed ? CLAIMED : reached ? CLAIMABLE : NOT_YET);
    showGift(giftId);
    if (claimed) endGuide();
}

void ActLoginItem::showState(eState state) {
    mButton->setVisible(state != CLAIMED);
    mButton->setTouchable(state == CLAIMABLE);
    mButton->setBright(state == CLAIMABLE);
    mClaimableImage->setVisible(state == CLAIMABLE);
    mNotYetImage->setVisible(state == NOT_YET);
    mClaimedImage->setVisible(state == CLAIMED);
}

// A card has room for one thing of the gift.
void ActLoginItem::showGift(int giftId) {
    const std::vector<GiftThing> things = giftThings(giftId);
    // A gift without things shows a default GiftThing, so front() is not called on an empty
    // vector.
    const GiftThing shown = things.empty() ? GiftThing{} : things.front();
    showGiftThing(mThing, shown);
    mName->setText(Singleton<TableManager>::Get()->getItemName(shown.itemId));
}

void ActLoginItem::onBtnClickCallBack(engine::Widget*, engine::TouchPhase phase) {
    if (Singleton<GuideManager>::Get()->getGuideLock()) return;
    // Any phase other than ended clears the flag, so a cancelled touch leaves nothing for onTouch
    // to send.
    mPressed = phase == engine::TouchPhase::ended;
    if (mPressed) endGuide();
}

void ActLoginItem::onTouch() {
    if (!mPressed) return;
    // Cleared before the request goes out, so one press sends at most one claim.
    mPressed = false;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    Singleton<ActControl>::Get()->sendGetActLogin();
}
