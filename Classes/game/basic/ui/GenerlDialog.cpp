/*
 * Fills and opens the shared message box that has a title, a text and an optional close button.
 * Both show() functions pass through open(), which writes the texts and shows the box, and then
 * set the listeners of the buttons. Apart from the two labels, which open() needs, parts missing
 * from the layout are passed over.
 */
#include "game/basic/ui/GenerlDialog.h"

#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/app/shortcuts.h"
#include "game/basic/SoundManager.h"

std::string GenerlDialog::notice() {
    return text(400);
}

GenerlDialog* GenerlDialog::get() {
    return dynamic_cast<GenerlDialog*>(Window::Create("GenerlDialog.csb"));
}

bool GenerlDialog::init() {
    engine::Node* const root = loadUI("ui/GenerlDialog.csb");
    if (!root) return false;

    mHeadLabel = engine::find<engine::Text>(root, "mHeadLabel");
    mContentLabel = engine::find<engine::Text>(root, "mContentLabel");
    if (mContentLabel) {
        // write() starts from this size each time, so a short text after a long one is large
        // again.
        mFontSize = mContentLabel->fontSize();
        mContentLabel->setArea({400, 0});
        mContentLabel->setAlignment(engine::Align::centre, engine::Align::centre);
    }
    mSure = engine::find<engine::Widget>(root, "m_sure");
    mCancel = engine::find<engine::Widget>(root, "m_cancel");
    mClose = engine::find<engine::Widget>(root, "m_close");
    mSecondContent = root->findName("mContentLabel_0");
    onLocateClickCallback(root);
    return true;
}

void GenerlDialog::onMenuItemAction(std::string name, engine::Widget*) {
    const bool isSure = name == "onSure";
    // Three names close the box, and only "onSure" has the click sound; the other two sound like
    // going back.
    if (!isSure && name != "onCancel" && name != "onClose") return;
    setShow(false);
    Singleton<SoundManager>::Get()->playMusicEffect(isSure ? EFFECT_CLICK : EFFECT_BACK, false);
}

void GenerlDialog::onClickSureCallBack(engine::Widget*) {
    if (mSecondContent) mSecondContent->setVisible(false);
    setShow(false);
}

bool GenerlDialog::open(const std::string& title, const std::string& text) {
    // Without both labels the box stays closed, and show() leaves the buttons alone.
    if (!mHeadLabel || !mContentLabel) return false;
    mHeadLabel->setText(title);
    // An empty title hides the ribbon as well, and the next one with a title brings it back.
    if (engine::Node* ribbon = getUIRoot()->findName("mHead")) ribbon->setVisible(!title.empty());
    write(text);
    setShow(true);
    return true;
}

// The server may have more to say than fits above OK.
void GenerlDialog::write(const std::string& text) {
    constexpr float room = 240;
    mContentLabel->setText(text);
    // Goes down by 1 until the text fits: if it is 262 high at size 24, 251 at 23 and 239 at 22,
    // it stays at 22. If no size fits, the smallest one tried remains. The caller makes sure of
    // the label.
    for (float size = mFontSize; size > 0; --size) {
        mContentLabel->setFontSize(size);
        if (mContentLabel->size().height <= room) break;
    }
}

void GenerlDialog::show(const std::string& title, const std::string& text, bool withClose) {
    GenerlDialog* const box = get();
    if (!box || !box->open(title, text)) return;
    const Callback close = [box](engine::Widget* sender) { box->onClickSureCallBack(sender); };
    if (box->mSure) box->mSure->onClick(close);
    // Visibility is changed only if all three buttons are there.
    if (!box->mClose || !box->mCancel || !box->mSure) return;
    box->mCancel->setVisible(false);
    box->mSure->setVisible(true);
    box->mClose->setVisible(withClose);
    if (withClose) box->mClose->onClick(close);
}

void GenerlDialog::show(const std::string& title, const std::string& text, const Callback& callback,
                        bool closeRunsCallback, bool withClose) {
    GenerlDialog* const box = get();
    if (!box || !box->open(title, text)) return;
    // OK only runs the callback, which has to close the box with hide().
    if (box->mSure) box->mSure->onClick(callback);
    if (box->mCancel) box->mCancel->setVisible(false);
    if (!box->mClose) return;
    box->mClose->setVisible(withClose);
    // The close button runs the callback only if both flags are set; otherwise it just closes the
    // box. Setting it each time also replaces the listener of an earlier message.
    box->mClose->onClick(withClose && closeRunsCallback ? callback : [box](engine::Widget* sender) {
        box->onClickSureCallBack(sender);
    });
}

void GenerlDialog::hide() {
    GenerlDialog* const box = get();
    if (!box) return;
    box->setShow(false);
    // Takes the callbacks off the buttons, after which they close the box themselves.
    box->onLocateClickCallback(box->getUIRoot());
    if (box->mSecondContent) box->mSecondContent->setVisible(false);
}

void GenerlDialog::setHeadText(const std::string& text) {
    GenerlDialog* const box = get();
    // The ribbon stays shown or hidden as open() left it.
    if (box && box->mHeadLabel) box->mHeadLabel->setText(text);
}

void GenerlDialog::setContentText(const std::string& text) {
    GenerlDialog* const box = get();
    if (!box || !box->mContentLabel) return;
    // Fits the font size anew, as the new text may be longer or shorter. It doesn't open the box.
    box->write(text);
    if (box->mSecondContent) box->mSecondContent->setVisible(false);
}

void GenerlDialog::setContentShow() {
    GenerlDialog* const box = get();
    if (box && box->mSecondContent) box->mSecondContent->setVisible(true);
}
