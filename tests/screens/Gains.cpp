/*
 * Checks the pictures that fly to a counter, and the floating tips. addGain() joins a gain to a
 * receiver with a text and to a partner that takes the receiver's place when the flights are over.
 * The cases then let time pass in relation to the length of a flight and compare the text, the
 * visibility and the number of children. The tips need no receiver: they are put into the scene
 * and started with run().
 */
#include "GameScreen.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Text.h"
#include "game/basic/ui/ActionGain.h"
#include "game/basic/ui/ActionTip.h"

namespace {

class Gains : public GameScreen {
protected:
    Gains() {
        scene = engine::Scene::create();
        engine::Stage::get().show(scene);
        step();
    }
    engine::Ptr<ActionGain> addGain(eReceiverType type) {
        auto gain = ActionGain::create();
        scene->add(gain);
        receiver = engine::Node::create();
        count = engine::Text::create();
        // The gain is handed just the receiver, so it needs this name to find the text inside.
        count->setName("Text_1");
        receiver->add(count);
        partner = engine::Node::create();
        gain->addReceiver(type, receiver, {1000, 600}, false, partner);
        gain->addReceiver(type, engine::Node::create(), {}, true, nullptr);  // the first one stays
        return gain;
    }

    engine::Ptr<engine::Scene> scene;
    engine::Ptr<engine::Node> receiver, partner;
    engine::Ptr<engine::Text> count;
};

constexpr float flight = 3;  // until the arrival

TEST_F(Gains, CountUpAsTheyArrive) {
    const auto gain = addGain(RECEIVER_COUNT);
    EXPECT_FALSE(receiver->isVisible());
    for (int i = 0; i < 3; ++i) {
        // The last number is the sum to start from, and it counts for the first item alone: the
        // 999 of the later ones must not show.
        gain->addItem("ui/general/energy.png", {300, 300}, 50, i == 0 ? 10 : 999);
        EXPECT_EQ(count->text(), "10");
        EXPECT_FALSE(partner->isVisible());
        run(0.5f);
    }
    // Stops at 2.9 seconds, just before the first arrival. The items left at 0, 0.5 and 1 second
    // and land at 3, 3.5 and 4, so the looks at 2.9, 3.4, 3.9 and 4.4 find 10 and then 50 more
    // each time.
    run(flight - 1.5f - 0.1f);
    for (const char* sum : {"10", "60", "110", "160"}) {
        EXPECT_EQ(count->text(), sum);
        run(0.5f);
    }
    EXPECT_TRUE(partner->isVisible());
    EXPECT_FALSE(receiver->isVisible());
}

TEST_F(Gains, CountNothingAfterTheirListWasCleared) {
    for (const eReceiverType type : {RECEIVER_COUNT, RECEIVER_BOUNCE}) {
        const auto gain = addGain(type);
        for (int i = 0; i < 2; ++i) gain->addItem("ui/general/energy.png", {300, 300}, 50, 10);
        gain->clearItemList();
        // Goes past the arrival of both items, which may no longer add their 50 but still have to
        // bring the partner back.
        run(flight + 1);
        EXPECT_EQ(count->text(), type == RECEIVER_COUNT ? "10" : "");
        EXPECT_FALSE(receiver->isVisible());
        EXPECT_TRUE(partner->isVisible());
    }
}

TEST_F(Gains, FlashOnceForManyArrivals) {
    const auto gain = addGain(RECEIVER_BOUNCE);
    for (int i = 0; i < 5; ++i) gain->addItem("ui/general/energy.png", {300, 300}, 1, 0);
    run(flight + 0.2f);
    EXPECT_EQ(receiver->childCount(), 2) << "its text and one flash";
    run(1);
    EXPECT_EQ(receiver->childCount(), 1);
}

TEST_F(Gains, CanBeStopped) {
    const auto gain = addGain(RECEIVER_COUNT);
    gain->addItem("ui/general/energy.png", {300, 300}, 50, 10);
    // The item is still on its way, as a flight takes 3 seconds. The 2 seconds after the stop go
    // past its arrival, and the sum must stay at 10.
    run(2.6f);
    gain->stopActionGain();
    EXPECT_TRUE(partner->isVisible());
    run(2);
    EXPECT_EQ(count->text(), "10");
}

// Floating tips

TEST_F(Gains, TipsPileUpTheirLines) {
    const auto tip = ActionTip::create(ActionTip::Texts{"one", "", "two"}, {0, 100}, 2);
    tip->setFontSize(36);
    tip->setPosition(400, 300);
    scene->add(tip);
    tip->run();
    // A second start must not add the lines again. The empty text gets no line, so two are
    // expected.
    tip->run();
    const int height = static_cast<int>(engine::Sprite::create("ui/battle/Battle_arrow.png")->size().height);
    ASSERT_GT(height, 0);
    const auto lines = tip->childrenInOrder();
    ASSERT_EQ(lines.size(), 2u);
    // These are whole numbers: a height of 33 would give -16 and -49. The tip itself moves up by
    // two full lines.
    EXPECT_EQ(lines[0]->position().y, -height / 2);
    EXPECT_EQ(lines[1]->position().y, -height / 2 - height);
    EXPECT_EQ(tip->position(), (engine::Vec2{400, 300.0f + 2 * height}));
    run(2.1f);
    EXPECT_EQ(tip->childCount(), 0);

    const auto empty = ActionTip::create("", nullptr);
    scene->add(empty);
    // Without a line to show, the tip leaves the scene as soon as it is started.
    empty->run();
    EXPECT_EQ(empty->parent(), nullptr);
}

// The callback belongs to a line that is gone by then.
TEST_F(Gains, TipsTellWhenALineIsOver) {
    std::string told;
    const auto tip = ActionTip::create("one", engine::fadeOut(0.5f));
    scene->add(tip);
    tip->run();
    // A hundred characters are too many to be stored inside the string object, so the callback's
    // copy owns memory of its own. It arrives whole only if the callback outlives the line that
    // held it.
    const std::string word(100, 'x');
    dynamic_cast<ActionTip*>(tip->childrenInOrder()[0].get())->setCallBackFunc([&told, word] {
        told += word;
    });
    run(0.6f);
    EXPECT_EQ(told, word);
}

}  // namespace
