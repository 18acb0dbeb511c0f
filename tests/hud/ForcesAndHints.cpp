/*
 * Tests the bar that compares the camps' forces and the hints that appear during a battle. Both
 * suites use the fixture under another name, but they skip show(): putUp() lays out the buildings,
 * and the widgets are created directly. The bar is judged by the widths and labels of its named
 * parts, the hints by the text visible after a given time.
 */
#include <set>

#include "game/ui/HpSlider.h"
#include "game/ui/LittleTips.h"
#include "hud/BattleScreen.h"

namespace {

using Forces = BattleScreen;
using Hints = BattleScreen;

TEST_F(Forces, AreSharedAmongTheCamps) {
    struct Case {
        int own, enemy;
        float part;  // of the bar
        const char* text;
    };
    // The widths fit an eighth of the bar reserved for each of the two camps, with the other three
    // quarters divided by strength. 30 of 40 gives 0.125 + 0.75 * 0.75 = 0.6875, and 0 of 60
    // leaves 0.125. With nobody on either side the bar is halved. The 40 people of the building
    // without a camp do not count.
    for (const Case& c :
         {Case{30, 10, 0.6875f, "x30(max)"}, Case{0, 60, 0.125f, "x0"}, Case{0, 0, 0.5f, "x0"}}) {
        SCOPED_TRACE(c.own + c.enemy);
        putUp({{.key = 1, .camp = ECAMP_TYPE_Player, .people = c.own, .at = {300, 300}},
               {.key = 2, .camp = ECAMP_TYPE_Computer1, .people = c.enemy, .at = {900, 300}},
               {.key = 3, .people = 40, .at = {600, 300}}});
        const auto bar = HpSlider::create();
        ASSERT_TRUE(bar);
        bar->initSlider();
        const auto* own = dynamic_cast<engine::Picture*>(bar->findDeep("mPlayer1"));
        const engine::Node* enemy = bar->findDeep("mPlayer2");
        const float whole = own->size().width + enemy->size().width;
        EXPECT_NEAR(own->size().width / whole, c.part, 1e-4);
        EXPECT_NEAR(enemy->boundingBox().left(), own->boundingBox().right(), 1e-2);
        EXPECT_EQ(dynamic_cast<engine::Text*>(own->findDeep("mLabel"))->text(), c.text);
        EXPECT_FALSE(bar->findDeep("mPlayer3")->isVisible());
        game.preEndGame();
    }
}

TEST_F(Forces, FitIntoASmallPart) {
    putUp({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 30, .at = {300, 300}},
           {.key = 2, .camp = ECAMP_TYPE_Computer1, .people = 300, .at = {900, 300}},
           {.key = 3, .camp = ECAMP_TYPE_Computer2, .people = 300, .at = {600, 300}}});
    const auto bar = HpSlider::create();
    bar->initSlider();
    const engine::Node *part = bar->findDeep("mPlayer1"), *numbers = part->findName("mNumNode1");
    const engine::Node *count = numbers->findName("mLabel"), *icon = numbers->findName("general_baozi1_2");
    // The boxes are in the coordinates of the numbers' node, so both edges are converted to its
    // parent's before they are compared with the part's range from 0 to its width.
    EXPECT_LT(numbers->toParent().apply({count->boundingBox().right(), 0}).x, part->size().width);
    EXPECT_GT(numbers->toParent().apply({icon->boundingBox().left(), 0}).x, 0);
}

TEST_F(Forces, AreCountedWhileTheyEnterABuilding) {
    putUp({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 30, .at = {300, 300}},
           {.key = 2, .camp = ECAMP_TYPE_Player, .at = {600, 300}}});
    const auto bar = HpSlider::create();
    bar->initSlider();
    battle.getBattleView()->setSlider(bar);
    send(1, 2);
    int last = 30;
    for (int frame = 0; frame < 600; ++frame) {
        step();
        // Drops the leading "x"; stoi then stops at the first character that is no digit, so
        // "x30(max)" reads as 30.
        const int shown = std::stoi(dynamic_cast<engine::Text*>(bar->findDeep("mLabel"))->text().substr(1));
        ASSERT_EQ(shown, camp(ECAMP_TYPE_Player).getAllUnit()) << frame;
        // Checked in each frame, because people on their way in could be missing from the total
        // for just a moment.
        ASSERT_GE(shown, last) << frame;
        last = shown;
    }
    EXPECT_GT(last, 30) << "they breed";
}

TEST_F(Hints, ComeEveryEightSecondsAndNeverTwice) {
    putUp({{.key = 1, .camp = ECAMP_TYPE_Player, .people = 5, .at = {300, 300}}});
    const auto tips = LittleTips::create(LittleTips::left, true);
    scene->add(tips);
    const auto shown = [&] {
        for (const auto& child : tips->childrenInOrder()) {
            for (const auto& inner : child->childrenInOrder()) {
                if (const auto* text = dynamic_cast<engine::Text*>(inner.get())) return text->text();
            }
        }
        return std::string();
    };
    // The 20 seconds of the pause must not count: 5 + 2.9 = 7.9 seconds show nothing yet, and 0.2
    // more pass the eighth.
    step(5);
    tips->pause();
    step(20);
    tips->resume();
    step(2.9f);
    EXPECT_EQ(shown(), "");
    step(0.2f);
    std::string last = shown();
    EXPECT_NE(last, "");
    step(0.6f);  // later ones turn the old text away first
    for (int i = 0; i < 30; ++i) {
        step(8);
        // Compares neighbours only; an older hint may come back later.
        EXPECT_NE(shown(), last);
        last = shown();
    }
}

}  // namespace
