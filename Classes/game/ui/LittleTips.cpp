/*
 * Shows a hint in a stretchable panel beside an animated figure and replaces it on a timer. init()
 * builds everything hidden and starts the timer; change() tilts the old text away and showTips()
 * draws another hint, which place() sizes and puts at the chosen edge. The create() that takes a
 * text builds on the same init() but stops the timer, so its bubble never changes by itself.
 */
#include "game/ui/LittleTips.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/stage/Actions.h"
#include "engine/stage/Stage.h"
#include "game/app/Singleton.h"
#include "game/table/TableManager.h"

namespace {

constexpr const char* panelPicture = "ui/battle/tipsPanel.png";
constexpr const char* font = "font.TTF";
constexpr float fontSize = 22;
constexpr engine::Colour textColour = {133, 72, 15, 255};

constexpr int firstHint = 11001, hintCount = 10;
constexpr float interval = 8;
constexpr float turnSeconds = 0.5f, turnDegrees = 60;
constexpr int textOrder = 1000;

// Parts of the screen
constexpr float widthOfUnit = 0.0065f, panelHeight = 0.1f, margin = 0.015f;

// A rough measure of a text: letters and digits are as wide as two bytes of an Asian character.
int widthUnits(const std::string& text) {
    int units = 0;
    // Bytes above 47, from the digit 0 on, count 2; blanks and signs such as ! count 1, so "Hi!"
    // makes 5. The cast makes the bytes of Asian characters negative on platforms with an unsigned
    // char too, so these count 1 each.
    for (const char c : text) units += static_cast<signed char>(c) > 47 ? 2 : 1;
    return units;
}

engine::Size screen() {
    return engine::Stage::get().windowSize();
}

}  // namespace

bool LittleTips::init() {
    if (!Node::init()) return false;
    panel = engine::Picture::create(panelPicture);
    const engine::Size corner = {panel->size().width / 3, panel->size().height / 3};
    // The corners, a third of the picture each way, keep their size when place() stretches the
    // panel to the text.
    panel->setSlices({{corner.width, corner.height}, corner});
    panel->setAnchor({0, 0.5f});
    panel->setVisible(false);
    text = engine::Text::create("", font, fontSize);
    text->setTextColour(textColour);
    panel->add(text, textOrder);
    add(panel);

    figure = engine::Skeleton::create("fla_battle_xiaotishi");
    figure->setVisible(false);
    add(figure, panel->order() + 1);
    schedule("change", interval, [this](float seconds) { change(seconds); });
    return true;
}

engine::Ptr<LittleTips> LittleTips::create(EDT side, const std::string& text, bool, engine::Vec2 position,
                                           bool withPortrait) {
    const auto tips = create(side, false);
    // Without this the timer from init() would replace the text with a hint.
    tips->unschedule("change");
    tips->panel->setPicture("dhk.png");
    tips->panel->setVisible(true);
    tips->text->setText(text);
    tips->text->setPosition(tips->panel->size().width / 2, tips->panel->size().height / 2);
    tips->setPosition(position);
    if (withPortrait) {
        const auto portrait = engine::Sprite::create("npc2small.png");
        portrait->setFlippedX(side == left);
        tips->add(portrait);
    }
    return tips;
}

void LittleTips::turnText(float degrees) {
    text->run(engine::tiltBy(turnSeconds, degrees));
}

void LittleTips::change(float) {
    // shownCount is still 1 until the first hint has appeared, so there is no old text to tilt
    // away.
    if (shownCount == 1) {
        showTips();
        return;
    }
    // The text is swapped when the tilt is over, and showTips() then turns it back by the same 60
    // degrees. Both turns must cancel out, or the text would lean further with each hint.
    text->run(
        engine::sequence({engine::tiltBy(turnSeconds, turnDegrees), engine::call([this] { showTips(); })}));
}

void LittleTips::showTips() {
    engine::Random::seedSequence(static_cast<int32_t>(engine::Clock::seconds()));
    int hint;
    // Draws until the hint differs from the last one, which needs a hintCount of at least 2. The
    // -1 at the start lets the first draw pass.
    do {
        hint = engine::Random::nextInSequence() % hintCount;
    } while (hint == lastHint);
    lastHint = hint;

    figure->setVisible(true);
    figure->play("play");
    panel->setVisible(true);
    place(Singleton<TableManager>::Get()->getText(firstHint + hint));
    if (shownCount != 1) turnText(-turnDegrees);
    ++shownCount;
}

void LittleTips::place(const std::string& hint) {
    // A hint of 20 units takes 20 * 0.0065 = 0.13 of the screen's width.
    const engine::Size size = {screen().width * widthOfUnit * static_cast<float>(widthUnits(hint)),
                               screen().height * panelHeight};
    panel->setSize(size);
    // The panel is anchored at its left edge, so on the right its own width has to come off: on a
    // screen 1000 wide a panel of 130 stands at 985 - 130 = 855, on the left at 15.
    const float x = side == left ? screen().width * margin : screen().width * (1 - margin) - size.width;
    panel->setPosition(x, size.height / 2);
    text->setPosition(size.width / 2, size.height / 2);
    text->setText(hint);
    figure->setPosition(x + screen().width * 0.05f, panel->position().y + size.height * 0.6f);
}
