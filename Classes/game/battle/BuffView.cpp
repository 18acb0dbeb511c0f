/*
 * Shows a buff as two layers of the same picture: a darkened sprite below, and a radial progress
 * display above it that shrinks as time runs out. A call of initBuffView builds both layers anew,
 * updateBuffView then sets the share that is shown, and hideBuffView puts both out of sight until
 * the next initBuffView.
 */
#include "game/battle/BuffView.h"

#include <map>

#include "engine/stage/Actions.h"

namespace {

constexpr float darkness = 0.65f;
constexpr int progressOrder = 99999;
constexpr float fadeSeconds = 1.2f;

const std::map<eBuffType, std::string> pictures = {
    {EBUFF_TYPE_MoveSpeed, "SpeedBuff.png"}, {EBUFF_TYPE_AttackSpeed, "AttackBuff.png"},
    {EBUFF_TYPE_Defence, "DefenceBuff.png"}, {EBUFF_TYPE_ProduceSpeed, "ProduceBuff.png"},
    {EBUFF_TYPE_Attack, "AttackBuff.png"},
};

}  // namespace

bool BuffView::initBuffView(eBuffType type) {
    const auto picture = pictures.find(type);
    // Without a picture the layers of the buff before stay as they are.
    if (picture == pictures.end()) return false;
    initBg(picture->second);
    initProgress(picture->second);
    return true;
}

void BuffView::initBg(const std::string& picture) {
    if (background) background->removeFromParent();
    background = engine::Sprite::create(picture);
    // Cuts off the fraction: 255 becomes 165. The alpha is left alone below, so the picture gets
    // darker but not more transparent.
    const auto darken = [](uint8_t part) { return static_cast<uint8_t>(part * darkness); };
    const engine::Colour colour = background->colour();
    background->setColour({darken(colour.r), darken(colour.g), darken(colour.b), colour.a});
    add(background);
}

void BuffView::initProgress(const std::string& picture) {
    if (progress) progress->removeFromParent();
    progress = engine::ProgressDisplay::create(engine::Sprite::create(picture),
                                               engine::ProgressDisplay::Kind::radial);
    progress->setRate({0, 1});
    progress->setFixedPoint({0.5f, 0.5f});
    progress->setPercent(100);
    progress->run(engine::fadeIn(fadeSeconds));
    add(progress, progressOrder);
}

void BuffView::updateBuffView(float percent) {
    // In percent, not as a fraction: 3 of 12 seconds left is 25. Before the first initBuffView
    // there is nothing to update.
    if (progress) progress->setPercent(percent);
}

void BuffView::hideBuffView() {
    if (!background || !progress) return;
    progress->setPercent(100);
    background->setVisible(false);
    progress->setVisible(false);
}
