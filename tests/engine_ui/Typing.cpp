/*
 * Feeds the shared TextInput with characters, backspace and return, and checks what the open field
 * or box makes of them. Input goes to whichever was opened last by a tap or openKeyboard() and is
 * lost when none is open. Each field event is written as its number, 0 opened, 1 closed, 2 typed,
 * 3 deleted, followed by the text at that moment.
 */
#include "Screen.h"
#include "engine/ui/EditBox.h"
#include "engine/ui/TextField.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"

using namespace engine;

class Typing : public Screen {
protected:
    static void type(const char* text) { TextInput::get().type(text); }
};

TEST_F(Typing, AFieldFromItsTapToReturn) {
    const auto field = place(TextField::create(), {300, 300}, {200, 40});
    std::string events;
    field->onText([&](TextField* sender, TextEvent event) {
        events += std::to_string(static_cast<int>(event)) + sender->text() + " ";
    });
    type("nobody listens");
    tap({300, 300});
    type("包子!");
    // Counts characters and not bytes; each backspace likewise takes a whole character.
    EXPECT_EQ(field->length(), 3);
    TextInput::get().backspace();
    TextInput::get().backspace();
    EXPECT_EQ(events, "0 2包子! 3包子 3包 ");

    // The send button still finds the text, and the field stays open.
    events.clear();
    std::string sent;
    place(Button::create(), {600, 300})->onClick([&](Widget*) { sent = field->text(); });
    // A tap on another widget must not close the field.
    tap({600, 300});
    EXPECT_EQ(sent, "包");
    EXPECT_EQ(events, "");
    TextInput::get().enter();
    type("x");
    EXPECT_EQ(events, "1包 ");
    EXPECT_FALSE(TextInput::get().isOpen());
}

TEST_F(Typing, TheLimitCountsCharacters) {
    const auto field = place(TextField::create(), {300, 300}, {200, 40});
    int events = 0;
    field->setLimit(4);
    field->openKeyboard();
    // Set after opening, so the opening is not counted. The character beyond the limit is dropped
    // without an event, which leaves one.
    field->onText([&](TextField*, TextEvent) { ++events; });
    type("饺子ab");
    type("c");
    EXPECT_EQ(field->text(), "饺子ab");
    EXPECT_EQ(events, 1);
}

TEST_F(Typing, LeavingTheStageClosesSilently) {
    const auto first = place(TextField::create(), {300, 300}),
               second = place(TextField::create(), {600, 300});
    int closed = 0;
    for (const auto& field : {first, second}) {
        field->onText([&](TextField*, TextEvent event) { closed += event == TextEvent::closed; });
    }
    tap({300, 300});
    // Moves the input to the second field. Neither this change nor the removal below may tell that
    // a field was closed.
    tap({600, 300});
    type("a");
    second->removeFromParent();
    type("b");
    EXPECT_EQ(first->text() + second->text(), "a");
    EXPECT_EQ(closed, 0);
}

TEST_F(Typing, AHiddenBoxShowsItsTextAtTheLowerEdge) {
    const auto box = place(EditBox::create(), {0, 0}, {0, 0});
    box->setVisible(false);
    std::string searched;
    box->onReturn([&](EditBox* sender) { searched = sender->text(); });
    const int before = scene->childCount();
    box->openKeyboard();
    type("cook");
    ASSERT_EQ(scene->childCount(), before + 1);
    // The last child is the one drawn on top: the line that exists while the box is open and goes
    // with return.
    const Ptr<Node> line = scene->childrenInOrder().back();
    EXPECT_EQ(line->boundingBox().bottom(), 0);
    EXPECT_EQ(dynamic_cast<Label&>(*line->childrenInOrder().front()).text(), "cook|");
    // Return both reports the text and removes the line.
    TextInput::get().enter();
    EXPECT_EQ(searched, "cook");
    EXPECT_EQ(scene->childCount(), before);
}
