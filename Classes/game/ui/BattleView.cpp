#include "game/ui/BattleView.h"

#include "engine/core/Random.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Sprite.h"
#include "engine/stage/Actions.h"
#include "game/app/Singleton.h"
#include "game/battle/BaseBuild.h"
#include "game/battle/BattleControl.h"

namespace {

constexpr int shellOrder = 2, returningOrder = 110;
constexpr float shellSeconds = 0.3f, shellHeight = 100, returnSeconds = 0.5f;

}  // namespace

bool BattleView::load() {
    return true;
}

void BattleView::updateUI(float seconds) {
    for (const auto& [key, build] : Singleton<BattleControl>::Get()->getBuildList()) {
        if (!build->isVisible()) continue;
        build->updateUI();
        build->updateTime(seconds);
    }
}

void BattleView::clean() {
    removeAll();
    forceBar = nullptr;
    touchEnabled = false;
}

void BattleView::playBombShootAni(engine::Vec2 start, engine::Vec2 end, std::function<void()> landed) {
    const auto shell = engine::Sprite::create("bulletNor.png");
    shell->setPosition(start);
    shell->run(engine::sequence({engine::easeSineIn(engine::jumpTo(shellSeconds, end, shellHeight, 1)),
                                 engine::call(std::move(landed)), engine::removeSelf()}));
    add(shell, shellOrder);
}

void BattleView::playReturnSoliderParticle(engine::Vec2 start, engine::Vec2 end,
                                           std::function<void()> landed) {
    const auto soldiers = engine::Particles::create("solider_return.plist");
    soldiers->setPosition(start);
    soldiers->setRemovesItself(true);

    const engine::Vec2 half = (end - start) / 2;
    const engine::Vec2 bulges[] = {half.turnedLeft() / 2, {}, half.turnedRight() / 2};
    const engine::Vec2 control = start + half + bulges[engine::Random::integer(0, 2)];
    soldiers->run(engine::sequence(
        {engine::curveTo(returnSeconds, control, control, end), engine::call(std::move(landed))}));
    add(soldiers, returningOrder);
}
