/*
 * Plays fingers and frames against a scroll view and a list view and reads the result from the
 * position of their container. Scrolling moves the container and not the view, so going right
 * makes x negative, down to the view's width less the content's, here 400 - 1000 = -600. Callbacks
 * write touches into strings and count scroll events, which shows who received a touch and who
 * lost it. The tests with exact distances rest on the rule that a finger must travel about 10
 * before its touch becomes a drag.
 */
#include "Screen.h"
#include "Sketch.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"

using namespace engine;

// A map 1000 wide in a window of 400 x 200 whose lower-left corner lies at (100, 100).
class Scrolling : public Screen {
protected:
    Scrolling() : view(place(ScrollView::create(), {300, 200}, {400, 200})) {
        // The height of 0 is raised to the view's 200, as TheContainerKeepsItsUpperEdge checks.
        view->container()->setSize({1000, 0});
        view->onScroll([this](Widget*, ScrollEvent event) {
            EXPECT_EQ(static_cast<int>(event), 4);
            ++told;
        });
    }

    // Positions count within the container, because the view hands its children on to it. At (100,
    // 100) the button's middle is at (200, 200) on the screen.
    Ptr<Button> addButton(const Ptr<Node>& parent, Vec2 at, Size size = {50, 50}) {
        const auto button = Button::create();
        button->setSize(size);
        button->setPosition(at);
        parent->add(button);
        return button;
    }
    float x() const { return view->container()->position().x; }

    Ptr<ScrollView> view;
    int told = 0;
};

TEST_F(Scrolling, ADragScrollsAndTapsNothing) {
    // A button that swallows its touch must still let the view scroll; the difference is just
    // whether the view's own touch callbacks hear of it.
    for (const bool swallows : {true, false}) {
        std::string events, onView;
        const auto level = addButton(Ptr<Node>(view), {100, 100});
        level->setSwallowing(swallows);
        follow(level, events);
        follow(view, onView);
        EXPECT_EQ(level->parent(), view->container());

        tap({200, 200});
        EXPECT_EQ(events, "02c");
        press({200, 200});
        move({195, 200});
        EXPECT_EQ(events, "02c01") << "a finger trembles";
        move({150, 200});
        move({120, 200});
        EXPECT_EQ(events, "02c013") << "the button moves along with the finger";
        // Counted from 195, not from 200: the first 5 were still a tremble and are not made up
        // for, so 120 - 195 = -75.
        EXPECT_EQ(x(), -75);
        lift({120, 200});
        EXPECT_EQ(events, "02c013");
        EXPECT_EQ(onView, swallows ? "" : "02c013");
        // Puts the view back for the second round: no button, no movement left over, container at
        // its start.
        view->removeAll();
        view->stopScrolling();
        view->container()->setX(0);
        run(0.6f);  // the next tap is no second half of a double tap
    }
}

TEST_F(Scrolling, AThumbThatRestsKeepsNoOtherAway) {
    std::string events;
    follow(addButton(Ptr<Node>(view), {300, 100}), events);
    press({400, 200}, 1);  // on the button
    drag({300, 200}, {200, 200});
    EXPECT_EQ(x(), -100);
    // The button's middle has gone from 400 to 300 on the screen, so it now covers 275 to 325 and
    // the thumb at 350 is beside it. Its touch ends with 3 and without a click.
    move({350, 200}, 1);
    lift({350, 200}, 1);
    EXPECT_EQ(x(), -100);
    EXPECT_EQ(events, "03") << "it has moved away below the thumb";

    press({300, 200});
    move({250, 200});
    // Taken once finger 0 is scrolling, so any change after this would come from the second
    // finger.
    const float before = x();
    press({400, 200}, 1);
    move({300, 200}, 1);
    EXPECT_EQ(x(), before) << "one that scrolls does";
    lift({250, 200});
    lift({300, 200}, 1);

    view->stopScrolling();
    const float start = x();
    // Here neither finger scrolls yet. Finger 1 comes, goes and comes again, which must not cost
    // finger 0 its claim.
    press({300, 200});
    press({400, 200}, 1);
    lift({400, 200}, 1);
    press({400, 200}, 1);
    move({320, 200});
    EXPECT_EQ(x(), start + 20) << "the first one may still scroll";
    lift({320, 200});

    // A resting finger must not hold up a scroll started by code.
    press({400, 200}, 1);
    view->scrollToPercentHorizontal(100);
    run(1);
    EXPECT_EQ(x(), view->furthest().x) << "by a button beside the list";
}

TEST_F(Scrolling, WhatIsCutOffTakesNoTouch) {
    std::string events, inner;
    follow(addButton(Ptr<Node>(view), {450, 100}, {200, 50}), events);  // from 450 to 650 on the screen
    // The button reaches to 650, but the view ends at 500, so a touch at 520 is on the button and
    // still must not reach it.
    tap({520, 200});
    EXPECT_EQ(events, "");
    tap({490, 200});
    EXPECT_EQ(events, "02c");
    press({490, 200});
    // Released on the button but beyond the view's edge, which counts as leaving it: 3 instead of
    // 2, and no click.
    lift({510, 200});
    EXPECT_EQ(events, "02c03");
}

TEST_F(Scrolling, OnlyFingerAndAnimationTell) {
    // None of these three changes made by code may be reported as a scroll event.
    view->container()->setX(-100);
    view->jumpToBottom();
    view->container()->setSize({1200, 0});
    EXPECT_EQ(told, 0);

    view->onScroll([this](Widget*, ScrollEvent) {
        ++told;
        // Moving the container inside the callback, even to where it is, must not upset the
        // running drag.
        view->container()->setX(x());  // as the level map does
    });
    drag({300, 200}, {250, 200});
    // Ten moves of 5: the first stays below the threshold, the other nine tell and scroll, so x is
    // -100 - 9 * 5 = -145.
    EXPECT_EQ(told, 9);
    EXPECT_EQ(x(), -145) << "the first step only tells that it is a drag";
    told = 0;
    // 250 percent is cut to 100, and with a width of 1200 the end is 400 - 1200 = -800. The view
    // is still under way after 0.3 seconds and there after 0.55.
    view->scrollToPercentHorizontal(250);
    run(0.3f);
    EXPECT_GT(told, 10);
    EXPECT_GT(x(), -800);
    run(0.25f);
    EXPECT_EQ(x(), -800) << "limited to the end";
}

TEST_F(Scrolling, TheEnds) {
    view->setBouncing(false);
    drag({300, 200}, {450, 200});
    EXPECT_EQ(x(), 0);
    view->setBouncing(true);
    press({300, 200});
    move({400, 200});
    // Beyond an end the content follows at half the finger's way, 100 / 2 = 50; once released, it
    // returns to 0.
    EXPECT_EQ(x(), 50);
    lift({400, 200});
    run(1.5f);
    EXPECT_EQ(x(), 0);

    // A flick glides on, and a view that leaves the stage meanwhile is found in order again.
    press({300, 200});
    for (int i = 1; i <= 5; ++i) {
        move({300 - 20.0f * i, 200});
        step();
    }
    // Lifted without the rest that drag() makes, so the speed of the last moves carries on.
    lift({200, 200});
    const float released = x();
    run(0.2f);
    EXPECT_LT(x(), released - 50);
    run(3);
    const float rest = x();
    run(0.1f);
    EXPECT_EQ(x(), rest);

    press({300, 200});
    move({500, 200});
    move({900, 200});
    EXPECT_GT(x(), 0);
    // Leaves the stage with the finger still down and the content pulled beyond its end. The view
    // has to go back to 0 at once and forget that finger, or the drag after its return would not
    // work.
    view->removeFromParent();
    EXPECT_EQ(x(), 0);
    scene->add(view);
    drag({300, 200}, {250, 200});
    EXPECT_LT(x(), -30);
}

// Pages are cleaned up and shown again.
TEST_F(Scrolling, GoesOnAfterACleanUp) {
    press({300, 200});
    move({250, 200});
    // Falls into the middle of a drag, so the lift that follows belongs to a touch the view may no
    // longer know.
    view->cleanUp();
    lift({250, 200});
    const float before = x();
    drag({300, 200}, {200, 200});
    EXPECT_NEAR(x(), before - 100, 0.01f);
    view->scrollToPercentHorizontal(100);
    run(0.1f);
    // Cuts the animation off after 0.1 seconds; a new one has to start and still reach the end.
    view->cleanUp();
    view->scrollToPercentHorizontal(100);
    run(0.6f);
    EXPECT_EQ(x(), -600);
}

TEST_F(Scrolling, TheContainerKeepsItsUpperEdge) {
    const auto place = [&] { return view->container()->position(); };
    EXPECT_EQ(view->container()->size(), (Size{1000, 200})) << "never smaller than the view";
    view->container()->setSize({400, 500});
    // The upper edges meet: 200 - 500 = -300.
    EXPECT_EQ(place(), (Vec2{0, -300}));
    view->jumpToPercentVertical(50);
    EXPECT_EQ(place(), (Vec2{0, -150}));
    view->container()->setSize({400, 700});
    // The upper edge was at -150 + 500 = 350 and stays there: 350 - 700 = -350.
    EXPECT_EQ(place(), (Vec2{0, -350}));
    view->jumpToBottom();
    // Shrinks to the size of the view, where 0 is the one position left, although the upper edge
    // stood far higher.
    view->container()->setSize({0, 0});
    EXPECT_EQ(place(), Vec2());
}

TEST_F(Scrolling, TheContentIsCutAtTheView) {
    picture("dot", 10, 10);
    view->add(Sprite::create("dot"));
    // The sprite sits with its middle on the view's lower-left corner, so its box starts at 95. It
    // is drawn whole; the cutting is left to the clip, whose brackets enclose it.
    EXPECT_EQ(Sketch::of(*scene), "[ 100,100 400x200 dot 95,95 10x10 ]");
}

class Lists : public Screen {
protected:
    Lists() : list(place(ListView::create(), {200, 200}, {200, 300})) {}  // from (100, 50)

    Ptr<Button> row(float height, const char* name = "") {
        const auto button = Button::create();
        button->setSize({200, height});
        button->setName(name);
        return button;
    }
    // Gives each item as name, left edge and upper edge. The container's y is added to the latter,
    // so it counts from the list's lower edge and an unscrolled first item reads 300.
    std::string places() const {
        std::string text;
        for (int i = 0; i < list->itemCount(); ++i) {
            const Rect box = list->item(i)->boundingBox();
            text += list->item(i)->name() + std::to_string(static_cast<int>(box.left())) + "," +
                    std::to_string(static_cast<int>(box.top() + list->container()->position().y)) + " ";
        }
        return text;
    }

    Ptr<ListView> list;
};

TEST_F(Lists, ItemsStandInOrderFromTheTop) {
    const auto a = row(100, "a"), b = row(50, "b"), c = row(200, "c");
    // Another anchor must not shift the item: the list lays out by bounding boxes.
    a->setAnchor({0, 1});
    list->append(a);
    list->append(b);
    EXPECT_EQ(places(), "a0,300 b0,200 ");
    list->add(c, 5, 77);
    EXPECT_EQ(places(), "a0,300 b0,200 c0,150 ");
    EXPECT_EQ(list->findTag(77), c.get());
    EXPECT_EQ(list->childrenInOrder(), (std::vector<Ptr<Node>>{a, b, c}));
    EXPECT_EQ(list->indexOf(c), 2);
    EXPECT_EQ(list->item(3), nullptr);

    b->setSize({200, 80});
    list->layOut();
    list->setGap(10);
    // With a gap of 10, b starts at 300 - 100 - 10 = 190 and c at 190 - 80 - 10 = 100. That makes
    // 400 in all, so jumping to the bottom lifts everything by 100.
    EXPECT_EQ(places(), "a0,300 b0,190 c0,100 ");
    list->jumpToBottom();
    EXPECT_EQ(places(), "a0,400 b0,290 c0,200 ");
    list->jumpToTop();
    list->remove(a);
    EXPECT_EQ(places(), "b0,300 c0,210 ");
    EXPECT_EQ(a->parent(), nullptr);
    list->append(a);
    // Comes back as the last item: 210 - 200 - 10 = 0.
    EXPECT_EQ(places(), "b0,300 c0,210 a0,0 ");
    list->removeAll();
    EXPECT_EQ(list->itemCount(), 0);
    EXPECT_EQ(list->container()->size(), list->size());

    list->setHorizontal(true);
    for (const auto& item : {a, b}) list->append(item);
    // The items are 200 wide, so the second starts at 200 + 10, and both keep to the upper edge
    // despite their different heights.
    EXPECT_EQ(places(), "a0,300 b210,300 ");
}

TEST_F(Lists, AListInAListScrollsItsOwnWay) {
    const auto shelf = ListView::create();
    shelf->setHorizontal(true);
    shelf->setSize({200, 100});
    for (int i = 0; i < 5; ++i) shelf->append(row(100));
    std::string events;
    follow(dynamic_cast<Widget*>(shelf->item(0)), events);
    list->append(shelf);
    for (int i = 0; i < 5; ++i) list->append(row(100));
    // The shelf and five rows make 600 in a list of 300, so the top is at -300.
    ASSERT_EQ(list->container()->position().y, -300);

    tap({200, 300});
    drag({200, 300}, {150, 305});
    EXPECT_LT(shelf->container()->position().x, -30);
    EXPECT_EQ(list->container()->position().y, -300);
    shelf->jumpToTop();
    const float across = shelf->container()->position().x;
    drag({150, 300}, {155, 340});
    EXPECT_GT(list->container()->position().y, -280);
    EXPECT_EQ(shelf->container()->position().x, across);
    // The tap gives "02c". The sideways drag gives "013", as its second move reaches 10. The
    // upward one goes by 4, so 4 and 8 still count as trembling and 12 scrolls: "0113".
    EXPECT_EQ(events, "02c0130113");

    const Ptr<Widget> copy = shelf->clone();
    EXPECT_EQ(dynamic_cast<ListView*>(copy.get())->itemCount(), 5);
    EXPECT_EQ(copy->findTag(shelf->item(0)->tag())->boundingBox().size, (Size{200, 100}));
}
