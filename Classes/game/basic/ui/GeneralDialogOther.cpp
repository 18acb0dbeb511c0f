/*
 * Fills and opens one shared message box for callers who use only static functions. Each show()
 * fetches the box, sets its text, opens it and then arranges the buttons and their listeners.
 * These listeners remain on the box afterwards, so hide() and the show() with one callback put the
 * default ones back.
 */
#include "game/basic/ui/GeneralDialogOther.h"

#include "engine/ui/Find.h"
#include "game/app/Singleton.h"
#include "game/basic/SoundManager.h"

GeneralDialogOther* GeneralDialogOther::get() {
    return dynamic_cast<GeneralDialogOther*>(Window::Create("GenerlDialog2.csb"));
}

// Its operations rely on the text and both buttons, so there is no box without them.
bool GeneralDialogOther::init() {
    engine::Node* const root = loadUI("ui/GenerlDialog2.csb");
    if (!root) return false;

    mContentLabel = engine::find<engine::Text>(root, "mContentLabel");
    mSure = engine::find<engine::Widget>(root, "m_sure");
    mCancel = engine::find<engine::Widget>(root, "m_cancel");
    if (!mContentLabel || !mSure || !mCancel) return false;
    mContentLabel->setArea({400, 200});
    mContentLabel->setAlignment(engine::Align::centre, engine::Align::centre);
    mSureCaption = engine::find<engine::Sprite>(mSure, "Sprite_1");
    mCancelCaption = engine::find<engine::Sprite>(mCancel, "Sprite_1");
    mSecondContent = root->findName("mContentLabel_0");
    onLocateClickCallback(root);
    return true;
}

void GeneralDialogOther::onMenuItemAction(std::string name, engine::Widget*) {
    const bool isSure = name == "onSure";
    // Other names are left alone: the box stays open and no sound is played.
    if (!isSure && name != "onCancel") return;
    setShow(false);
    Singleton<SoundManager>::Get()->playMusicEffect(isSure ? EFFECT_CLICK : EFFECT_BACK, false);
}

void GeneralDialogOther::onClickSureCallBack(engine::Widget*) {
    if (mSecondContent) mSecondContent->setVisible(false);
    setShow(false);
}

void GeneralDialogOther::setCaption(int kind) {
    // The caption may be missing from the layout, unlike the buttons. Kinds other than 1 and 2
    // keep the picture that was there.
    if (!mSureCaption) return;
    if (kind == 1) mSureCaption->setPicture("ui/general/general_ziti sure.png");
    if (kind == 2) mSureCaption->setPicture("ui/general/general_btn_accept.png");
}

void GeneralDialogOther::openWithTwoButtons(const std::string& text, const Callback& okCallback) {
    constexpr float besideCancel = 120;
    mContentLabel->setText(text);
    setShow(true);
    mSure->setVisible(true);
    mCancel->setVisible(true);
    mSure->setX(besideCancel);
    // This listener doesn't close the box, so the callback has to call hide(). What cancel does is
    // left to the caller.
    mSure->onClick(okCallback);
}

void GeneralDialogOther::show(const std::string& text, int) {
    GeneralDialogOther* const box = get();
    if (!box) return;
    box->mContentLabel->setText(text);
    box->setShow(true);
    box->mSure->setVisible(true);
    box->mCancel->setVisible(false);
    box->mSure->setX(0);
    // An offer before this one may have left "accept" on the button.
    box->setCaption(1);
    box->mSure->onClick([box](engine::Widget* sender) { box->onClickSureCallBack(sender); });
}

void GeneralDialogOther::show(const std::string& text, int kind, const Callback& callback) {
    GeneralDialogOther* const box = get();
    if (!box) return;
    // Cancel may still have the callback of an earlier question; this makes it close the box
    // again. It has to come before the callbacks are set, or it would replace them.
    box->onLocateClickCallback(box->getUIRoot());
    box->openWithTwoButtons(text, callback);
    box->setCaption(kind);
    // For 4 the callback moves to cancel, and the OK button, which also has it, is hidden.
    if (kind != 4) return;
    box->mSure->setVisible(false);
    box->mCancel->onClick(callback);
}

void GeneralDialogOther::show(const std::string& text, int kind, const Callback& okCallback,
                              const Callback& cancelCallback) {
    GeneralDialogOther* const box = get();
    if (!box) return;
    box->openWithTwoButtons(text, okCallback);
    box->mCancel->onClick(cancelCallback);
    box->setCaption(kind);
}

void GeneralDialogOther::hide() {
    GeneralDialogOther* const box = get();
    if (!box) return;
    box->setShow(false);
    // Drops the callbacks, so that the next user of the box doesn't run them.
    box->onLocateClickCallback(box->getUIRoot());
    if (box->mSecondContent) box->mSecondContent->setVisible(false);
}

void GeneralDialogOther::setContentText(const std::string& text) {
    if (GeneralDialogOther* const box = get()) box->mContentLabel->setText(text);
}

void GeneralDialogOther::setContentShow() {
    GeneralDialogOther* const box = get();
    // It stays visible until hide() or the plain OK hides it.
    if (box && box->mSecondContent) box->mSecondContent->setVisible(true);
}
