/*
 * Draws a soldier as a child sprite that loops the walking animation of its camp, and plays a
 * ghost when it dies. init creates the sprite and calls refresh, which can be repeated to pick the
 * animation anew; cleanUp drops both pointers.
 */
#include "game/battle/SoliderView.h"

#include <algorithm>

#include "engine/draw/FrameAnimation.h"
#include "engine/draw/Skeleton.h"
#include "game/app/Singleton.h"
#include "game/battle/BattleControl.h"
#include "game/battle/Solider.h"
#include "game/table/TableManager.h"

namespace {

constexpr engine::Size spriteSize = {45, 45};
constexpr int highestLevel = 4;  // of the walking animations
constexpr engine::Vec2 ghostPosition = {0, -10};

}  // namespace

engine::Ptr<SoliderView> SoliderView::create(Solider* solider) {
    return engine::make<SoliderView>(solider);
}

bool SoliderView::init() {
    if (!solider) return false;
    sprite = engine::Sprite::create();
    sprite->setSize(spriteSize);
    add(sprite);
    refresh();
    return true;
}

void SoliderView::cleanUp() {
    if (sprite) remove(sprite);
    // From here on refresh, face and show do nothing, since they check the pointers cleared here.
    sprite = nullptr;
    solider = nullptr;
    Node::cleanUp();
}

void SoliderView::refresh() {
    if (!solider || !sprite) return;
    const eCampType camp = solider->getSrcCamp();
    // The number is capped and ends the animation's name: 2 gives the suffix 2, 6 gives 4.
    const int level = std::min(Singleton<BattleControl>::Get()->getInstituteNum(camp), highestLevel);
    const std::string name =
        Singleton<TableManager>::Get()->getAnimationNameByCamp(camp) + std::to_string(level);
    const engine::Ptr<engine::FrameAnimation> walk = engine::FrameAnimations::get().find(name);
    if (!walk || walk->frames().empty()) return;
    sprite->setFrame(walk->frames().front());
    // A walk from an earlier refresh would otherwise go on and compete for the sprite's frame.
    sprite->stopActions();
    sprite->run(engine::repeat(engine::animate(walk)));
}

void SoliderView::pause() {
    Node::pause();
    if (sprite) sprite->pause();
}

void SoliderView::resume() {
    Node::resume();
    if (sprite) sprite->resume();
}

void SoliderView::face(bool left) {
    if (sprite) sprite->setFlippedX(left);
}

void SoliderView::show(bool visible) {
    if (sprite) sprite->setVisible(visible);
}

engine::Vec2 SoliderView::getWorldPosition() const {
    return parent() ? parent()->toWorld(position()) : engine::Vec2{};
}

void SoliderView::playDeadAni() {
    const auto ghost = engine::Skeleton::create("fla_ghost");
    ghost->setPosition(ghostPosition);
    ghost->onMovement([](engine::Skeleton* skeleton, engine::MovementEvent event, const std::string&) {
        // The dead soldier stays in its slot, so the ghost has to remove itself once it has
        // played.
        if (event == engine::MovementEvent::complete) skeleton->removeFromParent();
    });
    ghost->play("play");
    add(ghost);
}
