#pragma once

#include "engine/ui/Text.h"
#include "game/basic/ui/ActionWindow.h"

// The shared message box: a title, a text, OK and perhaps a close button. There is one of it, which keeps its
// texts and buttons from one showing to the next. A callback takes the place of what a button does otherwise,
// so it has to close the box itself, with hide().
class GenerlDialog : public ActionWindow {
public:
    using Callback = engine::Widget::ClickListener;

    // The title is "Notice" where none is given. Of a question the close button is the "no"; when the player
    // has something to read, both buttons do what follows.
    static void tell(const std::string& news) { show(notice(), news, false); }
    static void tell(const std::string& news, const Callback& after) {
        show(notice(), news, after, true, true);
    }
    static void ask(const std::string& question, const Callback& agreed) { ask(notice(), question, agreed); }
    static void ask(const std::string& title, const std::string& question, const Callback& agreed) {
        show(title, question, agreed, false, true);
    }

    static void show(const std::string& title, const std::string& text, bool withClose);
    static void show(const std::string& title, const std::string& text, const Callback& callback,
                     bool closeRunsCallback, bool withClose);  // OK runs the callback
    static void hide();                                        // the buttons are as before any callback

    // Without showing it. The second text comes from the layout.
    static void setHeadText(const std::string& text);
    static void setContentText(const std::string& text);  // hides the second text
    static void setContentShow();                         // shows it
    void setCancel(const Callback&) {}                    // the box has no cancel button to be seen

    static engine::Ptr<GenerlDialog> create() { return engine::make<GenerlDialog>(); }
    bool init() override;
    using ActionWindow::onMenuItemAction;
    void onMenuItemAction(std::string name, engine::Widget* sender) override;

private:
    static GenerlDialog* get();  // null: it cannot be made
    static std::string notice();
    bool open(const std::string& title, const std::string& text);
    void write(const std::string& text);
    void onClickSureCallBack(engine::Widget* sender);

    engine::Text *mHeadLabel = nullptr, *mContentLabel = nullptr;
    engine::Widget *mSure = nullptr, *mCancel = nullptr, *mClose = nullptr;
    engine::Node* mSecondContent = nullptr;
    float mFontSize = 0;  // of the text, unless it is too long for that
};
