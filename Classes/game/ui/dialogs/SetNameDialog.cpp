/*
 * Lets the player type a new name or draw a random one, checks it here and then asks the server.
 * rename remembers the name and whether it is free before sending; the answer comes as a message,
 * and only a success reaches applyName, which stores the name, takes the diamonds and closes the
 * dialog. A refusal is just written under the field. The price shown and the price taken both
 * depend on how often the name was changed before.
 */
#include "game/ui/dialogs/SetNameDialog.h"

#include <algorithm>
#include <utility>

#include "engine/core/PropertyList.h"
#include "engine/core/Random.h"
#include "engine/ui/Find.h"
#include "game/app/FormatText.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/basic/TimeCalculator.h"
#include "game/basic/postMessage.h"
#include "game/basic/ui/PageFunction.h"
#include "game/basic/ui/WordChecker.h"
#include "game/basic/ui/checkCharacter.h"
#include "game/net/NetManager.h"
#include "game/net/NetPack.h"
#include "game/user/SyncControl.h"
#include "game/user/SyncProxy.h"
#include "game/user/UserObj.h"
#include "game/user/changeDiamonds.h"

namespace {

constexpr int price = 99;  // diamonds, from the second new name on

constexpr int textPrice = 821, textNoDiamonds = 822, textTaken = 823, textSameName = 824,
              textNotAllowed = 825, textFree = 826, textForbidden = 827;

// What the answer's Result can say. Other values are ignored in onReceiveMassage and leave the
// dialog as it is.
enum eAnswer {
    NAME_CHANGED = 0,
    PLAYER_RENEWED = 1,
    NAME_TAKEN = 2003,
    NAME_SAME = 2004,
    NAME_FORBIDDEN = 2014,
    NO_DIAMONDS = 6002
};

}  // namespace

SetNameDialog::SetNameDialog() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_CHANGE_NAME, this);
}

bool SetNameDialog::init() {
    engine::Node* const root = loadUI("ui/SetNameDialog.csb");
    if (!root) return false;
    mField = engine::find<engine::TextField>(root, "TextField_1");
    const auto* const button = engine::find<engine::Widget>(root, "mRename");
    mPrice = engine::find<engine::Text>(root, "Text_7");
    mTip = engine::find<engine::Text>(root, "Text_Tip");
    // The button is looked up only to make sure that the layout has it. The other three are used
    // later without a check.
    if (!mField || !button || !mPrice || !mTip) return false;
    onLocateClickCallback(root);
    return true;
}

void SetNameDialog::onShow() {
    showPrice();
    mField->setText(getRandName());
    tell("");
}

void SetNameDialog::showPrice() {
    mPrice->setText(text(player().getChangeNameCount() == 0 ? textFree : textPrice));
}

void SetNameDialog::tell(const std::string& error) {
    mTip->setText(error);
}

void SetNameDialog::onMenuItemAction(std::string name, engine::Widget*) {
    Singleton<SoundManager>::Get()->playMusicEffect(name == "onClose" ? EFFECT_BACK : EFFECT_CLICK, false);
    if (name == "onClose") setShow(false);
    if (name == "onRename") rename();
    if (name == "onRandom") {
        mField->setText(getRandName());
        tell("");
    }
}

// The local checks run first and askOnce last, so a name refused here never counts as a question
// to the server.
void SetNameDialog::rename() {
    const std::string name = mField->text();
    std::string forbidden;
    // When a particular piece of text is at fault it comes back in forbidden and is quoted;
    // otherwise the general message is shown.
    if (!checkCharacter(name, forbidden)) {
        return tell(forbidden.empty() ? text(textNotAllowed) : formatText(text(textForbidden), forbidden));
    }
    if (name == player().getPlayerName()) return tell(text(textSameName));
    // The name must come through the filter unchanged: if anything was replaced, it is refused,
    // not sent with asterisks.
    if (WordChecker::Get().replaceSensitiveWord(name, "*", 1) != name) return tell(text(textNotAllowed));
    // The first change is free and skips this. After that 98 diamonds lead to the shop, while 99
    // are enough.
    if (player().getChangeNameCount() != 0 && player().getGoldCoin() < price) {
        Singleton<PageFunction>::Get()->gotoFunction(PAGE_SHOP);
        return tell(text(textNoDiamonds));
    }
    // On false nothing is sent, and the name and price remembered from the earlier question stay
    // untouched.
    if (!Singleton<NetManager>::Get()->askOnce(pelko::CMD_CHANGENAME)) return;
    tell("");
    mSentName = name;
    // Fixed at the time of asking, because an earlier answer may raise the count before this one
    // arrives.
    mIsFree = player().getChangeNameCount() == 0;
    Singleton<SyncControl>::Get()->getSyncProxy()->sendChangeName(name);
}

void SetNameDialog::onReceiveMassage(GameMessage* message) {
    // Gives null for a message of another type, which is then ignored.
    const auto* const answer = dynamic_cast<MessageChangeName*>(message);
    if (!answer) return;
    switch (answer->Result) {
        case NAME_CHANGED:
            return applyName();
        case PLAYER_RENEWED:
            return showPrice();
        case NAME_TAKEN:
            return tell(text(textTaken));
        case NAME_SAME:
            return tell(text(textSameName));
        case NAME_FORBIDDEN:
            return tell(text(textNotAllowed));
        case NO_DIAMONDS:
            return tell(text(textNoDiamonds));
        default:
            return;
    }
}

// After a long silence the player may have asked again, and both questions are answered: he pays once.
void SetNameDialog::applyName() {
    if (mSentName.empty()) return;
    // Taking the name also empties mSentName, so a second answer stops at the test above and costs
    // nothing.
    player().setPlayerName(std::exchange(mSentName, {}));
    if (!mIsFree) changeDiamonds(-price, "SetNameDialog::onReceiveMassage");
    player().setChangeNameCount(player().getChangeNameCount() + 1);
    postMessage(MSG_CHANGE_NAME, 1);
    setShow(false);
}

// ---- suggestions

std::string SetNameDialog::getRandName() {
    const std::string gender = engine::Random::nextInSequence() % 2 == 0 ? "man" : "woman";
    const std::string first = randomStrFromPlist(gender + "_first_name.plist");
    return first + randomStrFromPlist(gender + "_last_name.plist");
}

// Seeded with the second, so that both parts of a name come from one draw.
std::string SetNameDialog::randomStrFromPlist(const std::string& file) {
    engine::Random::seedSequence(static_cast<int32_t>(TimeCalculator::getSystemTime()));
    const auto names = engine::readPropertyList(file);
    // Also keeps the remainder below from dividing by zero.
    if (!names || names->empty()) return "";
    const size_t drawn = engine::Random::nextInSequence() % names->size();
    // The keys are numbers from "1", so a draw of 0 is raised to 1. With 100 names, 250 from the
    // sequence gives 50 and so the key "50".
    const auto name = names->find(std::to_string(std::max<size_t>(drawn, 1)));
    return name == names->end() ? "" : name->second;
}
