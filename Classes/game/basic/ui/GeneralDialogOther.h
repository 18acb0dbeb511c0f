#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Text.h"
#include "game/basic/ui/ActionWindow.h"

// The second shared message box: a text, OK and perhaps cancel. As with GenerlDialog, there is one of it, and
// a callback closes it with hide().
class GeneralDialogOther : public ActionWindow {
public:
    using Callback = engine::Widget::ClickListener;

    // What is offered has "accept" on the OK button. Cancel is the "no".
    static void tell(const std::string& news) { show(news, 1); }
    static void ask(const std::string& question, const Callback& agreed) { show(question, 1, agreed); }
    static void offer(const std::string& invitation, const Callback& accepted) {
        show(invitation, 2, accepted);
    }

    // Kinds: 1 "sure" on the OK button, 2 "accept", 4 only cancel is there and runs the callback.
    static void show(const std::string& text, int kind);                            // OK closes it
    static void show(const std::string& text, int kind, const Callback& callback);  // OK runs the callback
    static void show(const std::string& text, int kind, const Callback& okCallback,
                     const Callback& cancelCallback);
    static void hide();  // the buttons are as before any callback

    static void setContentText(const std::string& text);
    static void setContentShow();  // the second text, which comes from the layout

    static engine::Ptr<GeneralDialogOther> create() { return engine::make<GeneralDialogOther>(); }
    bool init() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    static GeneralDialogOther* get();  // null: it cannot be made
    void openWithTwoButtons(const std::string& text, const Callback& okCallback);
    void setCaption(int kind);
    void onClickSureCallBack(engine::Widget* sender);

    engine::Text* mContentLabel = nullptr;
    engine::Node* mSecondContent = nullptr;
    engine::Widget *mSure = nullptr, *mCancel = nullptr;
    engine::Sprite *mSureCaption = nullptr, *mCancelCaption = nullptr;
};
