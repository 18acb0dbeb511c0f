#include "game/ui/ArrowWidget.h"

#include <cmath>

namespace {

constexpr float shortestWay = 80;
constexpr float shareBeforeTarget = 0.05f;

}  // namespace

engine::Ptr<ArrowWidget> ArrowWidget::create() {
    const auto arrow = engine::make<ArrowWidget>();
    return arrow->initUI() ? arrow : nullptr;
}

bool ArrowWidget::initUI() {
    mArrowArmature = engine::Skeleton::create("fla_Battle_arrow_tou");
    add(mArrowArmature);
    reset();
    return true;
}

void ArrowWidget::stat2end(engine::Vec2 start, engine::Vec2 end, bool onTarget) {
    const engine::Vec2 way = end - start;
    const auto length = static_cast<float>(std::hypot(static_cast<double>(way.x), way.y));
    if (!(length >= shortestWay)) return;

    mArrowArmature->setVisible(true);
    const float fullLength = mArrowArmature->size().width;
    if (fullLength > 0) setScaleX(length / fullLength * (onTarget ? 1 - shareBeforeTarget : 1));
    setPosition(start);
    setRotation(static_cast<float>(std::atan2(way.x, way.y) * 180 / 3.1415926 - 90));
    if (!mArrowArmature->isPlaying()) mArrowArmature->playIndex(0);
}

void ArrowWidget::reset() {
    mArrowArmature->setPosition({});
    mArrowArmature->stopMovement();
    mArrowArmature->setVisible(false);
}
