#include "game/battle/BuffIconNode.h"

#include "game/basic/TimeCalculator.h"
#include "game/battle/BuffView.h"

BuffIconNode::BuffIconNode() : view(BuffView::create()) {}

BuffIconNode::~BuffIconNode() = default;

void BuffIconNode::setPosition(engine::Vec2 position) {
    view->setPosition(position);
}

void BuffIconNode::start(eCampType camp, eBuffType type, float seconds) {
    countdowns().removeTimeCalcultor(timer);
    campType = camp;
    buffType = type;
    timer = "buffIcon_" + std::to_string(camp) + "_" + std::to_string(type);
    countdowns().createTimeCalcultor(timer, seconds);
    total = seconds;
    view->initBuffView(type);
    lock = true;
}

// Another icon of the same buff may have ended the countdown that both had: then this one is over, too.
void BuffIconNode::update() {
    const float left = countdowns().getTimeLeft(timer);
    view->updateBuffView(total > 0 ? left / total * 100 : 0);
    if (left > 0) return;
    view->hideBuffView();
    countdowns().removeTimeCalcultor(timer);
    lock = false;
}

void BuffIconNode::clearNode() {
    lock = false;
    view->hideBuffView();
}
