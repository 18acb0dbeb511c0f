/*
 * Checks how dialogs open, close and share touches, first with a bare dialog and then with the
 * shared message boxes. Diary stands in for a real window and records the hooks and button names
 * it hears, and a case empties that record with take() before the part it wants to judge. The
 * Dialogs fixture supplies a page to lie underneath and registers diaries in the window cache.
 * Boxes builds on it but fetches real boxes by their layout key. Opening and closing take time, so
 * the order of show, run and tap matters throughout.
 */
#include <gmock/gmock.h>

#include "GameScreen.h"
#include "engine/ui/Widgets.h"
#include "engine_draw/Canvas.h"
#include "game/basic/ui/ActionWindow.h"
#include "game/basic/ui/GeneralDialogOther.h"
#include "game/basic/ui/GenerlDialog.h"
#include "game/meta/NoticeDialog.h"

using engine::TouchPhase;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A dialog on the big board, that writes down what it hears.
class Diary : public ActionWindow {
public:
    // Builds an empty root in place of a loaded layout. Buttons are added to this root later, so
    // it has to be set before addButton() is used.
    bool init() override {
        const auto root = engine::Node::create();
        setUIRoot(root);
        add(root);
        setPopType(POP_BIG_BOARD);
        return true;
    }
    // Gives the button the name and type that a layout would give it, but does not connect it. The
    // dialog hears it only if onLocateClickCallback() runs after the button was added.
    engine::Ptr<engine::Button> addButton(const std::string& name, const std::string& type, engine::Vec2 at) {
        auto button = engine::Button::create();
        button->setSize({100, 100});
        button->setPosition(at);
        button->setCallbackName(name);
        button->setCallbackType(type);
        getUIRoot()->add(button);
        return button;
    }

    void onActionShow() override { heard.emplace_back("opening"); }
    void onShow() override { heard.emplace_back("shown"); }
    void onActionClose() override { heard.emplace_back("closing"); }
    void onClose() override { heard.emplace_back("closed"); }
    // This override would hide other overloads of the same name in the base class, so the using
    // declaration brings them back into view.
    void onMenuItemAction(std::string name, engine::Widget*) override { heard.push_back(name); }
    using ActionWindow::onMenuItemAction;

    // Hands over the record and leaves it empty, so that each expectation sees just what was heard
    // since the last call.
    std::vector<std::string> take() { return std::exchange(heard, {}); }

private:
    std::vector<std::string> heard;
};

class Dialogs : public GameScreen {
protected:
    Dialogs() {
        page = addPage<GameScene>("SelectWorldPage.csb");
        go(PAGE_SELECT_WORLD);
    }
    static Diary* addDialog(const std::string& key) {
        const auto dialog = engine::make<Diary>();
        dialog->_initWindow(Window::PRIORITY_NORMAL, nullptr);
        // The cache entry keeps the dialog alive after the local pointer is gone, and lets Window
        // find it by its key.
        Window::CACHE_WINDOWS[key] = dialog;
        return dialog.get();
    }
    // Covers the page.
    engine::Ptr<engine::Button> addButtonBelow(int& taps) const {
        const auto below = engine::Button::create();
        below->setSize({1280, 720});
        below->setPosition(640, 360);
        // Keeps a reference to the counter, which therefore has to live as long as the button can
        // be tapped.
        below->onClick([&taps](engine::Widget*) { ++taps; });
        page->add(below);
        return below;
    }
    GameScene* page;
};

TEST_F(Dialogs, CountAsShownUntilTheirBoardIsGone) {
    Diary* const dialog = addDialog("diary");
    dialog->setShow(true);
    // A repeated request must not open the dialog again, so "opening" is expected once.
    dialog->setShow(true);
    run(1);
    EXPECT_THAT(dialog->take(), ElementsAre("opening", "shown"));
    EXPECT_NEAR(middleOf(dialog->getUIRoot()).x, 640, 0.01);

    dialog->setShow(false);
    // Closing has merely begun: the dialog counts as shown until the board has left, and "closed"
    // comes only then.
    EXPECT_TRUE(dialog->isShow());
    EXPECT_THAT(dialog->take(), ElementsAre("closing"));
    run(0.1f);
    Window::setAllWindowHide();  // once more from the start
    // By now 0.25 seconds have passed since the first request but 0.15 since the second, which
    // began the closing anew. Another 0.2 seconds complete it.
    run(0.15f);
    EXPECT_TRUE(dialog->isShow());
    run(0.2f);
    EXPECT_FALSE(dialog->isShow());
    EXPECT_THAT(dialog->take(), ElementsAre("closing", "closed"));
    EXPECT_THAT(Window::ALL_WINDOWS, IsEmpty());

    dialog->setShow(true);
    EXPECT_TRUE(dialog->isOnStage());
}

// A second tap, or a second finger, must not start or pay for anything once more.
TEST_F(Dialogs, TakeNoTouchesWhileTheyClose) {
    int taps = 0;
    addButtonBelow(taps);
    Diary* const dialog = addDialog("diary");
    const auto start = dialog->addButton("onStart", "Click", {-200, 0});
    const auto back = dialog->addButton("onBack", "Touch", {200, 0});
    dialog->onLocateClickCallback(dialog->getUIRoot());
    // Set after the wiring and takes its place, so this tap closes the dialog and no "onStart" is
    // heard.
    start->onClick([&](engine::Widget*) { dialog->setShow(false); });
    dialog->setShow(true);
    run(1);
    dialog->take();
    // This finger goes down while the dialog is open and is lifted when it is already closing, so
    // even a touch that began in time must not be heard.
    touch(TouchPhase::began, back, 1);
    tap(start);
    touch(TouchPhase::ended, back, 1);
    tap(start);
    tap(back);
    EXPECT_THAT(dialog->take(), ElementsAre("closing"));
    // The closing dialog still holds the touches back from the page, or a second tap would land on
    // what lies below.
    EXPECT_EQ(taps, 0);
    const engine::Node* const shade = dialog->parent()->findName("mShade");
    EXPECT_LT(shade->order(), dialog->order()) << "it would go dark";

    run(0.1f);
    const int opacity = shade->opacity();
    EXPECT_LT(opacity, 200);
    dialog->setShow(true);  // asked for again
    EXPECT_EQ(shade->opacity(), opacity) << "it would flash";
    // Asking again ends the running close at once, so "closed" comes before the new opening and
    // without a run in between. The old closing must not take the dialog away later, which the
    // next second checks.
    EXPECT_THAT(dialog->take(), ElementsAre("closed", "opening", "shown"));
    run(1);
    EXPECT_TRUE(dialog->isShow());
    tap(back);
    EXPECT_THAT(dialog->take(), ElementsAre("onBack"));
}

TEST_F(Dialogs, HearTheButtonsThatTheirLayoutNames) {
    // A button is heard if it has a name and its type is Click or Touch. The other rows break one
    // of these two conditions.
    const struct {
        const char *name, *type;
        std::vector<std::string> heard;
    } cases[] = {
        {"onBuy", "Click", {"onBuy"}},
        {"onBuy", "Touch", {"onBuy"}},
        {"onBuy", "Other", {}},
        {"onBuy", "", {}},
        {"", "Click", {}},
    };
    Diary* const dialog = addDialog("diary");
    dialog->setShow(true);
    for (const auto& example : cases) {
        run(1);
        dialog->take();
        const auto button = dialog->addButton(example.name, example.type, {});
        const auto inner = engine::Button::create();  // found on every level
        inner->setCallbackName("onInner");
        inner->setCallbackType("Click");
        inner->setSize({10, 10});
        // Lies near a corner of the outer button, which is 100 wide, so that a tap on the middle
        // of the outer one misses it.
        inner->setPosition(90, 90);
        button->add(inner);
        dialog->onLocateClickCallback(dialog->getUIRoot());
        tap(button);
        EXPECT_EQ(dialog->take(), example.heard) << example.name << " " << example.type;
        tap(inner);
        EXPECT_THAT(dialog->take(), ElementsAre("onInner"));

        if (!example.heard.empty()) {
            // The name is looked up when the button is tapped and not when it is connected, so a
            // later change takes effect without new wiring.
            button->setCallbackName("onOther");
            tap(button);
            EXPECT_THAT(dialog->take(), ElementsAre("onOther"));
            touch(TouchPhase::began, button);
            touch(TouchPhase::cancelled, button);
            EXPECT_THAT(dialog->take(), IsEmpty());
        }
        // The next case puts its button in the same place, so this one has to go first.
        button->removeFromParent();
    }
}

TEST_F(Dialogs, LetEachFingerActOnItsOwnButton) {
    Diary* const dialog = addDialog("diary");
    const auto left = dialog->addButton("onLeft", "Touch", {-200, 0});
    const auto right = dialog->addButton("onRight", "Touch", {200, 0});
    dialog->onLocateClickCallback(dialog->getUIRoot());
    dialog->setShow(true);
    run(1);
    dialog->take();
    // The last argument tells the fingers apart. Both buttons are held at the same time, so the
    // second touch must not replace the first, or "onLeft" would be lost.
    touch(TouchPhase::began, left, 1);
    touch(TouchPhase::began, right, 2);
    touch(TouchPhase::ended, left, 1);
    touch(TouchPhase::ended, right, 2);
    EXPECT_THAT(dialog->take(), ElementsAre("onLeft", "onRight"));
}

TEST_F(Dialogs, KeepTouchesFromWhatLiesBelow) {
    int taps = 0;
    const auto below = addButtonBelow(taps);
    Diary* const first = addDialog("first");
    Diary* const second = addDialog("second");
    // Both dialogs get a button in the same place, right above the middle of the page, so one tap
    // could reach any of the three buttons.
    for (Diary* dialog : {first, second}) {
        dialog->addButton("onTap", "Click", {});
        dialog->onLocateClickCallback(dialog->getUIRoot());
    }
    second->setShow(true);
    first->setShow(true);
    run(1);
    first->take();
    second->take();
    tap(below);
    EXPECT_THAT(first->take(), ElementsAre("onTap"));  // shown last, so on top
    EXPECT_THAT(second->take(), IsEmpty());
    Window::setAllWindowHide();
    run(1);
    tap(below);
    EXPECT_EQ(taps, 1);
}

TEST_F(Dialogs, LetTextsRiseOneAfterAnother) {
    const engine::Node* overlay = engine::Stage::get().overlay();
    Window::showTextTip(std::map<int32_t, int32_t>());
    EXPECT_EQ(overlay->childCount(), 0);
    // The map sorts by key, so the tips come as 99, 10001 and 20001 whatever the order written
    // here. The unknown 99 still gets its line, with an empty name.
    Window::showTextTip({{20001, 5}, {10001, 2}, {99, 1}});
    ASSERT_EQ(overlay->childCount(), 3);
    const auto tips = overlay->childrenInOrder();
    const auto text = [&](int i) { return dynamic_cast<engine::Text*>(tips[i].get())->text(); };
    EXPECT_EQ(text(0), "Received []X 1");
    EXPECT_EQ(text(1), "Received [Steam Basket]X 2");
    EXPECT_EQ(text(2), "Received [Diamonds]X 5");
    // The tips start one after another: the third is still invisible after 1.15 seconds and has
    // begun to show 0.3 seconds later.
    run(1.15f);
    EXPECT_GT(tips[1]->opacity(), 0);
    EXPECT_EQ(tips[2]->opacity(), 0);
    run(0.3f);
    EXPECT_GT(tips[2]->opacity(), 0);
    run(3);
    EXPECT_EQ(overlay->childCount(), 0);
}

// The shared message boxes

class Boxes : public Dialogs {
protected:
    // Gives the same box that the show() functions use, so a pointer fetched before the call can
    // be checked after it.
    static ActionWindow* box(const std::string& key) {
        return dynamic_cast<ActionWindow*>(Window::Create(key));
    }
    static std::string buttons(const ActionWindow* box) {  // the visible ones, from the left
        std::string names;
        // The order of the result comes from this list and not from the positions. A button that
        // the layout lacks is left out like a hidden one.
        for (const char* name : {"m_cancel", "m_sure", "m_close"}) {
            const engine::Node* button = find(box, name);
            if (button && button->isVisible()) names += std::string(name).substr(2) + " ";
        }
        return names;
    }
};

TEST_F(Boxes, ShowWhatTheLastCallAskedFor) {
    const ActionWindow* notice = box("GenerlDialog.csb");
    const ActionWindow* question = box("GenerlDialog2.csb");
    int taps = 0;
    const auto count = [&](engine::Widget*) { ++taps; };
    // The boxes are not closed between the rows, so each call has to undo what the one before it
    // set. OK stands at 120 beside Cancel and moves back to 0 when it is alone. With 4 it is
    // hidden but keeps its 120.
    const struct {
        std::function<void()> show;
        const ActionWindow* box;
        std::string buttons;
        float sureX;
    } cases[] = {
        {[] { GenerlDialog::show("a", "b", false); }, notice, "sure ", 0},
        {[] { GenerlDialog::show("a", "b", true); }, notice, "sure close ", 0},
        {[&] { GenerlDialog::show("a", "b", count, false, true); }, notice, "sure close ", 0},
        {[&] { GenerlDialog::show("a", "b", count, true, false); }, notice, "sure ", 0},
        {[&] { GeneralDialogOther::show("b", 1, count); }, question, "cancel sure ", 120},
        {[&] { GeneralDialogOther::show("b", 4, count); }, question, "cancel ", 120},
        {[&] { GeneralDialogOther::show("b", 2, count, count); }, question, "cancel sure ", 120},
        {[] { GeneralDialogOther::show("b", 1); }, question, "sure ", 0},
    };
    for (const auto& example : cases) {
        example.show();
        EXPECT_TRUE(example.box->isShow());
        EXPECT_EQ(buttons(example.box), example.buttons);
        EXPECT_EQ(find(example.box, "m_sure")->position().x, example.sureX);
        EXPECT_EQ(dynamic_cast<engine::Text*>(find(example.box, "mContentLabel"))->text(), "b");
    }
}

TEST_F(Boxes, ShrinkWhatIsTooLongForThem) {
    std::string words;
    // Twelve times 34 characters make 408, too many for the box at its normal font size.
    for (int i = 0; i < 12; ++i) words += "The kitchen closes early tonight. ";
    const ActionWindow* const notice = box("GenerlDialog.csb");
    auto* const text = dynamic_cast<engine::Text*>(find(notice, "mContentLabel"));
    const float fontSize = text->fontSize();
    GenerlDialog::show("a", words, false);
    Seen seen;
    // Drawing into a recorder gives the real places of the letters. The last one has to lie above
    // the upper edge of the OK button.
    text->draw(seen, text->toParent(), 1);
    EXPECT_GT(seen.letters.back().y, find(notice, "m_sure")->boundingBox().top());
    GenerlDialog::show("a", "b", false);
    // The shrinking must not stick to the box: a short text gets the size that was read before the
    // first call.
    EXPECT_EQ(text->fontSize(), fontSize);

    NoticeDialog::show(words, "b");
    const engine::Node* const title = box("NoticeDialog.csb")->getUIRoot()->findDeep("Text_Title");
    EXPECT_LT(title->boundingBox().size.width, 450);
}

TEST_F(Boxes, GiveTheirButtonsBackAfterACallback) {
    ActionWindow* const notice = box("GenerlDialog.csb");
    int taps = 0;
    // Both buttons lead to the same callback here, so the two taps below make 2.
    GenerlDialog::show(
        "a", "b", [&](engine::Widget*) { ++taps; }, true, true);
    run(1);
    tap(find(notice, "m_sure"));
    tap(find(notice, "m_close"));
    EXPECT_EQ(taps, 2);
    EXPECT_TRUE(notice->isShow());  // closing is the callback's business
    GenerlDialog::hide();
    run(1);
    EXPECT_FALSE(notice->isShow());

    // Opened as a page, the same box has no callback of its own. The count stays at 2 because the
    // old callback is forgotten, and OK simply closes the box.
    go(PAGE_GENERL);
    run(1);
    tap(find(notice, "m_sure"));
    run(1);
    EXPECT_EQ(taps, 2);
    EXPECT_FALSE(notice->isShow());
}

// As when the server refuses at once what OK has asked for.
TEST_F(Boxes, ShowTheAnswerThatComesWhileTheyClose) {
    const struct {
        const char* key;
        std::function<void(const std::string& text)> show;
    } cases[] = {
        {"GenerlDialog.csb", [](const std::string& text) { GenerlDialog::show("a", text, false); }},
        {"GenerlDialog2.csb", [](const std::string& text) { GeneralDialogOther::show(text, 1); }},
    };
    for (const auto& example : cases) {
        SCOPED_TRACE(example.key);
        const ActionWindow* const shown = box(example.key);
        example.show("question");
        run(1);
        tap(find(shown, "m_sure"));
        run(0.1f);
        // Comes 0.1 seconds into the closing that the tap began. The box has to stay open with the
        // new text instead of finishing that closing.
        example.show("answer");
        run(1);
        EXPECT_TRUE(shown->isShow());
        EXPECT_EQ(dynamic_cast<engine::Text*>(find(shown, "mContentLabel"))->text(), "answer");
        tap(find(shown, "m_sure"));
        run(1);
        EXPECT_FALSE(shown->isShow());
    }
}

TEST_F(Boxes, CanAskAgainFromTheirOwnCallback) {
    const ActionWindow* question = box("GenerlDialog2.csb");
    std::string answers;
    // The callback replaces itself while it is still running, and the third question even hides
    // the box and shows it again within a single call.
    GeneralDialogOther::show("first", 1, [&](engine::Widget*) {
        answers += "1";
        GeneralDialogOther::show(
            "second", 1, [&](engine::Widget*) { answers += "2"; },
            [&](engine::Widget*) {
                answers += "no";
                GeneralDialogOther::hide();
                GeneralDialogOther::show("third", 1);
            });
    });
    run(1);
    // The first OK asks the second question. The next OK adds "2" and leaves the box open, as the
    // callback does not hide it, so Cancel can still add "no" and ask the third.
    for (const char* button : {"m_sure", "m_sure", "m_cancel"}) tap(find(question, button));
    EXPECT_EQ(answers, "12no");
    run(1);
    EXPECT_TRUE(question->isShow());
    tap(find(question, "m_sure"));
    run(1);
    EXPECT_FALSE(question->isShow());
}

}  // namespace
