#include "engine/ui/Widgets.h"

#include "Screen.h"
#include "Sketch.h"
#include "engine/draw/Skeleton.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

class Widgets : public Screen {
protected:
    static void tap(Vec2 at) {  // and not as the second half of a double tap
        run(0.6f);
        Screen::tap(at);
    }
};

TEST_F(Widgets, ATouchBelongsToTheWidgetWhereItBegan) {
    std::string events, others;
    follow(place(Button::create(), {200, 200}), events);
    follow(place(Button::create(), {400, 200}), others);

    tap({240, 240});
    EXPECT_EQ(events, "02c");

    events.clear();
    press({200, 200});
    move({400, 200});
    lift({400, 200});
    EXPECT_EQ(events, "013") << "a release outside is cancelled, and no click";

    events.clear();
    press({200, 200});
    move({400, 200});
    move({210, 200});
    lift({210, 200});
    EXPECT_EQ(events, "0112c");
    EXPECT_EQ(others, "");
}

TEST_F(Widgets, WhoTakesTouches) {
    std::string below;
    follow(place(Panel::create(), {200, 200}, {400, 400}), below);
    const struct {
        const char* what;
        Ptr<Widget> widget;
        bool byNature, withListener;
    } cases[] = {
        {"button", Button::create(), true, true},   {"check box", CheckBox::create(), true, true},
        {"text", Text::create("Tip"), false, true}, {"picture", Picture::create(), false, true},
        {"panel", Panel::create(), false, true},
    };
    for (const auto& [what, widget, byNature, withListener] : cases) {
        place(widget, {200, 200});
        below.clear();
        tap({200, 200});
        EXPECT_EQ(below.empty(), byNature) << what;

        widget->onClick([](Widget*) {});
        below.clear();
        tap({200, 200});
        EXPECT_EQ(below.empty(), withListener) << what << " with a listener";

        widget->setTouchable(false);
        widget->onClick([](Widget*) {});
        below.clear();
        tap({200, 200});
        EXPECT_EQ(below, "02c") << what << " switched off: the touch passes to what lies below";
        widget->removeFromParent();
    }
}

TEST_F(Widgets, SwallowingIsDecidedWithinTheTouchItself) {
    std::string below;
    follow(place(Button::create(), {200, 200}), below);
    const auto layer = place(Panel::create(), {200, 200}, {1280, 720});
    bool passes = false;
    layer->onTouch([&](Widget* sender, TouchPhase phase) {
        if (phase == TouchPhase::began) sender->setSwallowing(!passes);
    });
    tap({200, 200});
    EXPECT_EQ(below, "");
    passes = true;
    tap({200, 200});
    EXPECT_EQ(below, "02c");
}

TEST_F(Widgets, AModalPanelStopsASecondFinger) {
    std::string below;
    follow(place(Button::create(), {200, 200}), below);
    place(Panel::create(), {640, 360}, {1280, 720})->setTouchable(true);
    press({900, 500}, 0);
    press({200, 200}, 1);
    lift({200, 200}, 1);
    lift({900, 500}, 0);
    EXPECT_EQ(below, "");
}

// Nobody has read yet what the first half has brought under the finger.
TEST_F(Widgets, TheSecondHalfOfADoubleTapIsForWhatWasTapped) {
    std::string below, tapped, answered;
    follow(place(Panel::create(), {200, 200}, {400, 400}), below);
    const auto button = place(Button::create(), {200, 200});
    follow(button, tapped);
    button->setSwallowing(false);
    tap({200, 200});
    Screen::tap({200, 200});
    EXPECT_EQ(tapped, "02c02c");
    EXPECT_EQ(below, "02c02c");

    const auto box = Button::create();
    follow(box, answered);
    for (const float slowPhone : {60, 8}) {
        SCOPED_TRACE(slowPhone);
        answered = below = "";
        tap({200, 200});
        place(box, {200, 200}, {300, 300});
        step(1);  // it took long to build, and he tapped meanwhile
        for (float left = 0.375f; left > 0.001f; left -= 1 / slowPhone) step(1 / slowPhone);
        Screen::tap({230, 200});
        EXPECT_EQ(answered, "");
        EXPECT_EQ(below, "02c");
        Screen::tap({300, 200});
        EXPECT_EQ(answered, "02c") << "too far away";
        box->removeFromParent();
    }

    scene->add(box);
    box->onClick([&](Widget*) {  // the same box asks the next question
        box->removeFromParent();
        scene->add(box);
    });
    answered = "";
    tap({200, 200});
    Screen::tap({200, 200});
    EXPECT_EQ(answered, "02");
    tap({200, 200});
    EXPECT_EQ(answered, "0202");

    for (const Ptr<Widget>& ground : {Ptr<Widget>(Panel::create()), Ptr<Widget>(ScrollView::create())}) {
        place(ground, {800, 200}, {400, 400})->setTouchable(true);
        place(button, {800, 200});
        tapped = "";
        tap({740, 200});
        Screen::tap({760, 200});
        EXPECT_EQ(tapped, "02c") << "he missed it before";
        press({760, 200});
        lift({900, 200});
        Screen::tap({760, 200});
        EXPECT_EQ(tapped, "02c0302c") << "a drag between two taps";
    }
}

TEST_F(Widgets, AButtonThatLeavesTheStageDoesNotStayPressed) {
    std::string events;
    const auto button = place(Button::create(), {200, 200});
    follow(button, events);
    press({200, 200});
    button->removeFromParent();
    EXPECT_EQ(events, "03");
    EXPECT_FALSE(button->isPressed());

    // The same in its own call: nothing more is sent, and it works again afterwards.
    for (const TouchPhase moment : {TouchPhase::began, TouchPhase::ended}) {
        scene->add(button);
        events.clear();
        button->onTouch([&](Widget* sender, TouchPhase phase) {
            events += static_cast<char>('0' + static_cast<int>(phase));
            if (phase == moment) sender->removeFromParent();
        });
        tap({200, 200});
        EXPECT_EQ(events, moment == TouchPhase::began ? "0" : "02");
        EXPECT_FALSE(button->isPressed());
    }
    scene->add(button);
    follow(button, events);
    events.clear();
    run(0.6f);
    press({200, 200}, 5);
    lift({200, 200}, 5);
    EXPECT_EQ(events, "02c");
}

// A dialog is carried over to another holder while a finger is on its button.
TEST_F(Widgets, AButtonKeepsItsTouchWhenItsDialogIsBackAtTheEndOfTheCall) {
    const Ptr<Node> dialog = Node::create();
    scene->add(dialog);
    const auto button = place(Button::create(), {200, 200});
    dialog->add(Ptr<Node>(button));
    for (const TouchPhase moment : {TouchPhase::began, TouchPhase::moved, TouchPhase::ended}) {
        std::string events;
        follow(button, events);
        button->onTouch([&](Widget*, TouchPhase phase) {
            events += static_cast<char>('0' + static_cast<int>(phase));
            if (phase != moment) return;
            dialog->removeFromParent();
            scene->add(dialog);
        });
        press({200, 200});
        move({201, 200});
        lift({201, 200});
        EXPECT_EQ(events, "012c");
        run(0.6f);
    }

    // Back too late.
    std::string events;
    follow(button, events);
    button->onTouch([&](Widget*, TouchPhase phase) {
        events += static_cast<char>('0' + static_cast<int>(phase));
        if (phase == TouchPhase::moved) dialog->removeFromParent();
    });
    press({200, 200});
    move({201, 200});
    scene->add(dialog);
    move({202, 200});
    lift({202, 200});
    EXPECT_EQ(events, "01");
}

TEST_F(Widgets, ACallbackMayReplaceItselfAndEndItsWidget) {
    int clicks = 0;
    {
        const auto gift = place(Button::create(), {200, 200});
        gift->onClick([&clicks, text = std::string(100, 'x')](Widget* sender) {
            sender->onClick([&clicks](Widget*) { clicks += 10; });
            sender->removeFromParent();  // the last reference goes
            clicks += text == std::string(100, 'x') ? 1 : 1000;
        });
    }
    tap({200, 200});
    tap({200, 200});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Widgets, ASqueezedWidgetTakesNoTouch) {
    std::string events;
    const auto button = place(Button::create(), {50, 50});
    follow(button, events);
    button->setScale(0);
    tap({50, 50});
    button->setScale(-2, 2);
    tap({145, 50});
    EXPECT_EQ(events, "02c");
}

TEST_F(Widgets, ACheckBoxTellsItsNewState) {
    const auto box = place(CheckBox::create(), {200, 200});
    std::vector<bool> told;
    box->onClick([&](Widget*) { told.push_back(box->isSelected()); });
    tap({200, 200});
    tap({200, 200});
    press({200, 200});
    lift({500, 500});
    EXPECT_EQ(told, (std::vector<bool>{true, false}));
    EXPECT_FALSE(box->isSelected());
}

TEST_F(Widgets, ASliderFollowsTheFinger) {
    const auto slider = place(Slider::create(), {200, 200});
    std::vector<float> told;
    slider->onChange([&](Slider* sender) { told.push_back(sender->percent()); });
    press({175, 200});
    move({900, 200});
    lift({900, 200});
    slider->setPercent(NAN);
    EXPECT_EQ(told, (std::vector<float>{25, 100}));
}

TEST_F(Widgets, SizesFollowWhatIsShownUntilOneIsGiven) {
    picture("small", 20, 10);
    picture("large", 60, 40);
    const auto button = Button::create("small");
    EXPECT_EQ(button->size(), (Size{20, 10}));
    button->setNormalPicture("missing");
    EXPECT_EQ(button->size(), (Size{20, 10})) << "an unknown picture keeps the old one";
    button->setNormalPicture("large");
    EXPECT_EQ(button->size(), (Size{60, 40}));
    button->setSize({45, 45});
    button->setNormalPicture("small");
    EXPECT_EQ(button->size(), (Size{45, 45}));

    const auto text = Text::create("i", "", 22);
    const Size narrow = text->size();
    text->setText("A longer line of text than before");
    EXPECT_GT(text->size().width, 4 * narrow.width);
    text->setArea({120, 0});
    EXPECT_EQ(text->size().width, 120);
    EXPECT_GT(text->size().height, 2 * narrow.height);
    text->setArea({});
    EXPECT_EQ(text->size().height, narrow.height);
}

TEST_F(Widgets, HowAButtonLooks) {
    for (const char* name : {"normal", "pressed", "disabled"}) picture(name, 40, 20);
    const auto button = Button::create("normal", "pressed");
    button->setPosition(200, 200);
    scene->add(button);
    const auto look = [&] { return Sketch::of(*scene); };
    EXPECT_EQ(look(), "normal 180,190 40x20");
    press({200, 200});
    EXPECT_EQ(look(), "pressed 178.8,189.4 42.4x21.2") << "grown about its middle";
    EXPECT_EQ(button->scale(), 1);
    move({600, 600});
    EXPECT_EQ(look(), "normal 180,190 40x20");
    lift({600, 600});
    button->setHighlighted(true);
    EXPECT_EQ(look(), "pressed 180,190 40x20");
    button->setBright(false);
    EXPECT_EQ(look(), "normal 180,190 40x20 grey");
    button->setDisabledPicture("disabled");
    EXPECT_EQ(look(), "disabled 180,190 40x20");
}

TEST_F(Widgets, ACloneHasTheLookAndNoCallbacks) {
    picture("cell", 80, 40);
    const auto row = Button::create("cell");
    row->setName("row");
    row->setTag(7);
    row->setCallbackName("onRow");
    row->setCallbackType("Click");
    row->setProperty("1010");
    row->setSwallowing(false);
    std::string events;
    follow(row, events);
    const auto name = Text::create("Dumpling", "", 18);
    name->setName("name");
    name->setPosition(40, 20);
    row->add(name);
    const auto icon = Sprite::create("cell");
    icon->setName("icon");
    icon->setScale(0.5f);
    row->add(icon, 3);
    file("fla_flag.xml", "<skeleton size='30 20'> <bone/> <movement name='wave' loop='yes'/> </skeleton>");
    const auto flag = Skeleton::create("fla_flag");
    flag->setName("flag");
    flag->play("wave");
    row->add(flag);

    const Ptr<Widget> copy = row->clone();
    ASSERT_TRUE(dynamic_cast<Button*>(copy.get()));
    EXPECT_EQ(copy->name() + " " + std::to_string(copy->tag()), "row 7");
    EXPECT_EQ(copy->size(), (Size{80, 40}));
    EXPECT_EQ(copy->callbackName() + copy->callbackType(), "");
    EXPECT_EQ(copy->property(), "1010");
    EXPECT_FALSE(copy->isSwallowing());
    const auto* copiedName = dynamic_cast<Text*>(copy->findName("name"));
    ASSERT_TRUE(copiedName);
    EXPECT_EQ(copiedName->text(), "Dumpling");
    EXPECT_EQ(copiedName->size(), name->size());
    EXPECT_EQ(copy->findName("icon")->order(), 3);
    EXPECT_EQ(copy->findName("icon")->scale(), 0.5f);
    const auto* copiedFlag = dynamic_cast<Skeleton*>(copy->findName("flag"));
    ASSERT_TRUE(copiedFlag);
    EXPECT_EQ(copiedFlag->figure() + " " + copiedFlag->movement(), "fla_flag wave");
    EXPECT_EQ(copiedFlag->size(), (Size{30, 20}));
    copy->setPosition(300, 300);
    scene->add(copy);
    tap({300, 300});
    EXPECT_EQ(events, "");
}
