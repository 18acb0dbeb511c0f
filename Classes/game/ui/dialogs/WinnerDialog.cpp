/*
 * Shows how many matches the player has won in a row, what that pays now and what one more win
 * would pay, and lets him claim it. The WinnerControl singleton holds the count and whether the
 * reward was taken; updateUI draws from it, and the requests go out through it. From onShow to
 * onClose the control holds a pointer to this window. A claim goes from the button through a login
 * check and a question to callBack, which sends it.
 */
#include "game/ui/dialogs/WinnerDialog.h"

#include <algorithm>

#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/basic/ui/PageFunction.h"
#include "game/login/LoginProxy.h"
#include "game/net/NetManager.h"
#include "game/pvp/WinnerControl.h"
#include "game/table/TableManager.h"
#include "game/user/UserObj.h"

namespace {

constexpr int textClaimed = 841, textClaim = 843;

WinnerControl& streak() {
    return *Singleton<WinnerControl>::Get();
}

// Longer streaks than the table has pay as its last one.
int rewardFor(int wins) {
    // With a table of 10 rows, 12 wins read row 10; a row that is missing pays 0.
    const WinnerData* const row = tables().getWinnerData(std::min(wins, tables().getWinnerDataNum()));
    return row ? row->getGoldNum() : 0;
}

}  // namespace

bool WinnerDialog::init() {
    engine::Node* const root = loadUI("ui/WinnerDialog.csb");
    if (!root) return false;
    engine::Node* const frame = engine::find<engine::Node>(root, "MainFrame");
    streakText = engine::find<engine::Text>(frame, "WinNum_1");
    rewardText = engine::find<engine::Text>(frame, "GoldNum_1");
    nextText = engine::find<engine::Text>(frame, "GoldNum_2");
    claimButton = engine::find<engine::Widget>(frame, "GetBtn");
    crown = engine::find<engine::Sprite>(frame, "Sprite_2");
    title = engine::find<engine::Sprite>(frame, "Sprite_2_0");
    state = engine::find<engine::Node>(frame, "GettedSprite");
    stateSign = engine::find<engine::Sprite>(state, "Sprite_0");
    claimedText = engine::find<engine::Text>(state, "TextGetted");
    // A layout that lacks one of these parts fails here, so updateUI can use the pointers
    // unchecked.
    if (!streakText || !rewardText || !nextText || !claimButton || !crown || !title || !stateSign ||
        !claimedText) {
        return false;
    }
    setPopType(POP_BIG_BOARD);
    onLocateClickCallback(root);
    return true;
}

void WinnerDialog::onShow() {
    streak().sendWinnerValueRqst();
    streak().setWinnerDialogPtr(this);
    // Drawn at once from what the control already holds, without waiting for the answer.
    updateUI(false);
}

void WinnerDialog::onClose() {
    streak().setWinnerDialogPtr(nullptr);
}

void WinnerDialog::updateUI(bool claimedNow) {
    const int wins = streak().getWinnerCount(), reward = rewardFor(wins), next = rewardFor(wins + 1);
    // From the table's last row on both rewards are the same, so this is 0 there.
    extraDiamonds = next - reward;
    streakText->setText(std::to_string(wins));
    rewardText->setText(std::to_string(reward));
    nextText->setText(std::to_string(next));

    // Button and sign exclude each other: the sign shows when the reward was taken or when there
    // is no win yet, and its picture tells which.
    const bool isClaimed = streak().getIsGet(), canClaim = !isClaimed && wins > 0;
    claimButton->setVisible(canClaim);
    state->setVisible(!canClaim);
    stateSign->setPicture(isClaimed ? "ui/winner/Btn_lq_2.png" : "ui/winner/Btn_lq_1.png");
    claimedText->setVisible(isClaimed);

    const bool isWinner = player().getPlayerTitle() == titleWinner;
    crown->setPicture(isWinner ? "ui/winner/Winner.png" : "ui/winner/Winnerhui.png");
    title->setPicture(isWinner ? "ui/general/PlayerTitle_1.png" : "ui/general/PlayerTitle_1_0.png");
    if (claimedNow) showTextTip(text(textClaimed));
}

void WinnerDialog::onMenuItemAction(std::string name, engine::Widget*) {
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onBack" ? EFFECT_BACK : EFFECT_CLICK, false);
    PageFunction& navigator = *Singleton<PageFunction>::Get();
    if (name == "onBack") {
        setShow(false);
        navigator.enableOptionButton(true);
    }
    if (name == "onGold") navigator.gotoFunction(PAGE_SHOP);
    // Going back or to the shop needs no login; these two do.
    if (name != "onAgain" && name != "onGet") return;
    if (!Singleton<LoginProxy>::Get()->checkLogin(true)) return;
    if (name == "onAgain") {
        setShow(false);
        navigator.gotoFunction(PAGE_PVP);
        return;
    }
    GenerlDialog::ask("", formatText(text(textClaim), extraDiamonds),
                      [this](engine::Widget* sender) { callBack(sender); });
}

void WinnerDialog::callBack(engine::Widget*) {
    // Without a connection the question stays open, so the player can try again.
    if (!Singleton<NetManager>::Get()->checkConnect()) return;
    GenerlDialog::hide();
    streak().sendGetRqst();
}
