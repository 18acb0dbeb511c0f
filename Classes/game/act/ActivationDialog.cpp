/*
 * Takes a gift code from a text field, checks its length and hands it to ActivationControl. The
 * answer doesn't come back through that call: a refusal arrives as a message, for which the
 * constructor registers the dialog, and is shown as a short tip. Sending leaves the window open
 * and the text in place, while cancelling clears the field and hides the window.
 */
#include "game/act/ActivationDialog.h"

#include "engine/ui/Find.h"
#include "game/act/ActivationControl.h"
#include "game/app/Singleton.h"
#include "game/basic/MessageManager.h"
#include "game/basic/ScreenMessages.h"
#include "game/basic/SoundManager.h"
#include "game/table/TableManager.h"

namespace {

constexpr int shortestCode = 8;  // characters
constexpr int textEmpty = 2014, textTooShort = 2015;

}  // namespace

ActivationDialog::ActivationDialog() {
    Singleton<MessageManager>::Get()->regisiterMessageHandler(MSG_ACTIVATION_TIP, this);
}

bool ActivationDialog::init() {
    engine::Node* const root = loadUI("ui/ActivationDialog.csb");
    mField = engine::find<engine::TextField>(root, "TextFieldCode");
    mHint = engine::find<engine::Node>(root, "TextDes");
    if (!mField || !mHint) return false;
    mField->onText([this](engine::TextField*, engine::TextEvent event) {
        if (event == engine::TextEvent::inserted || event == engine::TextEvent::deleted) showHint();
    });
    onLocateClickCallback(root);
    return true;
}

void ActivationDialog::showHint() {
    mHint->setVisible(mField->text().empty());
}

void ActivationDialog::onMenuItemAction(std::string name, engine::Widget*) {
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_CLICK, false);
    if (name == "onGet") send();
    if (name != "onCancel") return;
    Singleton<SoundManager>::Get()->playMusicEffect(EFFECT_BACK, false);
    mField->setText("");
    // Brings the hint back for the cleared field without relying on setText to raise a text event.
    showHint();
    setShow(false);
}

void ActivationDialog::send() {
    if (mField->length() == 0) return showErrorTextTip(textEmpty);
    // A code of 7 characters stops here, one of 8 goes out.
    if (mField->length() < shortestCode) return showErrorTextTip(textTooShort);
    Singleton<ActivationControl>::Get()->sendGiftCodeRqst(mField->text());
}

void ActivationDialog::onReceiveMassage(GameMessage* message) {
    // Messages of other types give null and are ignored.
    const auto* const refusal = dynamic_cast<MessageActivationTip*>(message);
    if (refusal) showErrorTextTip(refusal->getStatusId());
}

void ActivationDialog::showErrorTextTip(int textId) {
    // The status id of a refusal serves directly as a text id. One without a text shows nothing.
    const std::string text = Singleton<TableManager>::Get()->getText(textId);
    if (!text.empty()) showTextTip(text);
}
